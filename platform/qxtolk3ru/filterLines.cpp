#include "platform/qxtolk3ru/filterLines.h"

namespace nQXTOLK3X100 {
namespace {
class tFilterLineManager : public iFilterLineManager {  // the simulated terminals have no glitches to filter
 public:
  u32 allocateLine(Status& status) override { return status.isFatal() ? 0 : lines++; }
  void program(const tTriggerFilterLineSpecification&, Status&) override {}
  void release(u32, Status&) override {}
  void finish(Status&) override {}
  void addCommitControlOperations(Adder&, Status&) override {}
  void addUncommitControlOperations(Adder&, Status&) override {}

 private:
  u32 lines = 0;
};
}  // namespace

iFilterLineManager* tFilterLineManagerFactory::createFilterLineManager(const tTriggerFilterLineManagerParameter&,
                                                                       Status& status) {
  return status.isFatal() ? nullptr : new tFilterLineManager;
}
void tFilterLineManagerFactory::destroyFilterLineManager(iFilterLineManager*& manager, Status&) {
  delete std::exchange(manager, nullptr);
}
}  // namespace nQXTOLK3X100
