#pragma once
// What a task does with its devices at one step of its life.
#include "platform/qxvdxfu/synchronization.h"

namespace nQXMSAI100 {
class tOperations : public nQXMEL200::iItemAdder<nQXMAS100::iControlOperation*> {
 public:
  void addItem(nQXMAS100::iControlOperation* operation, Status& status) override {
    if (operation && status.isNotFatal()) operations.emplace_back().reset(operation);
  }
  void clear() { operations.clear(); }
  void runForward(nQXMRL110::iRuntime& runtime, Status& status) const {  // the first error ends it
    for (const auto& operation : operations)
      if (status.isNotFatal()) operation->execute(runtime, status);
  }
  void runBackward(nQXMRL110::iRuntime& runtime, Status& status) const {  // nothing ends it
    for (const auto& operation : operations)
      withOwnStatus(status, [&](Status& own) { operation->execute(runtime, own); });
  }

 private:
  std::vector<std::unique_ptr<nQXMAS100::iControlOperation>> operations;
};
}  // namespace nQXMSAI100
