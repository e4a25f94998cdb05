/*
 * Gives each controller one operating-system thread that calls run() on the caller's work object.
 * A join waits and clears running but leaves the handle open. The next start or the destructor
 * closes it.
 */
#include "foundation/thread.h"

#include "platform/names.h"

namespace nOSTRA100::nQXAPAL000 {
namespace {
constexpr i32 kNormalPriority = 0;
constexpr std::string_view kSource = "qxapal/quarks/thread";

u32 runWork(void* work) {
  static_cast<iThread*>(work)->run();
  return 0;
}
}  // namespace

tThreadController::~tThreadController() { closeThread(); }

void tThreadController::start(iThread& work, tStatusProxy status) {
  if (running) status.raise(code::threadRunning, "qxapal/protons/thread/tThreadController", 56);
  if (running || status.isFatal()) return;
  // After a join the old handle is still held, and beginThread would overwrite it.
  closeThread();
  thread = os::beginThread(runWork, &work, id);
  if (!thread) {
    status.raise(code::threadCallFailed, kSource, 485);
    return;
  }
  running = true;
  if (os::getThreadPriority(thread) != kNormalPriority) setPriority(kNormalPriority, status);
  os::nameThread(thread, "dedoza");
}

void tThreadController::setPriority(i32 priority, tStatusProxy status) {
  if (status.isFatal()) return;
  if (!thread) {
    status.raise(code::noThread, kSource, 877);
  } else if (!os::setThreadPriority(thread, priority)) {
    status.raise(code::threadCallFailed, kSource, 884);
  }
}

void tThreadController::join() {
  // The exchange makes a second join, or one without a start, return at once.
  if (std::exchange(running, false)) os::waitForThread(thread);
}

void tThreadController::closeThread() {
  if (thread) os::closeThread(std::exchange(thread, nullptr));
  id = 0;
}
}  // namespace nOSTRA100::nQXAPAL000
