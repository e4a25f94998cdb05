#pragma once
// The strategy that synchronizes the devices of a task. One device needs none.
#include "platform/qxvdxfu/synchronization.h"
#include "platform/qxvdxfu/task/owned.h"

namespace nQXMSAI100 {
class tStrategy {
 public:
  // The first one that all devices support and that can synchronize the task; keeps what it has.
  nQXMAS100::iSynchronizationStrategy* choose(nQXMAS100::iTask&, Status&);
  static bool isThere(nQXMAS100::iTask&, Status&);  // one that all support, maybe only with others
  void release(Status&);

 private:
  tOwned<nQXMAS100::iSynchronizationStrategy> chosen;
};
}  // namespace nQXMSAI100
