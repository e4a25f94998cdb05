#pragma once
// Runs one piece of work on a thread of its own. One owner starts, joins and destroys the controller.
#include "foundation/statusProxy.h"
#include "platform/os/system.h"
#include "platform/qxpalu/sync.h"

namespace nOSTRA100::nQXAPAL000 {
using iThread = ::iThread;

class tThreadController {
 public:
  tThreadController() = default;
  tThreadController(const tThreadController&) = delete;
  ~tThreadController();  // does not wait: join first

  void start(iThread& work, tStatusProxy status);  // the work must live until it was joined
  void setPriority(i32 priority, tStatusProxy status);
  void join();
  bool isRunning() const { return running; }  // from a start to the join, even when the work is done

 private:
  void closeThread();
  os::tThread* thread = nullptr;
  u32 id = 0;
  bool running = false;
};
}  // namespace nOSTRA100::nQXAPAL000
