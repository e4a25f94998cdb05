#pragma once
// Exports a signal to the terminals that the user names.
#include "qxmiox/routes/routeExpert.h"

namespace nOSTRAX100 {
class tOutputRouteExpert : public tRouteExpert, public virtual Object {
 public:
  void initializeOutputRoute(const tRouteContext& given, i32 terminalsID, Status& status);
  // The special terminal needs an operation of its own in place of a route.
  void configureOutputRoute(const Wide& source, u32 modifiers, Status& status, const Wide* special = nullptr);
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  tAttribute<std::vector<Name>> terminals{0};  // the id comes with the initialization

 private:
  nQXMRU230::tTerminalOperationSpecifier specialOperation;
};
}  // namespace nOSTRAX100
