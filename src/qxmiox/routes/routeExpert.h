#pragma once
// Turns one signal of a task into a route of the device's routing fabric.
#include "platform/qxvdxfu/experts.h"
#include "qxmiox/attributes.h"
#include "qxmiox/routes/routeSpecifierStrategy.h"

namespace nOSTRAX100 {
struct tRouteContext {      // what the routes and triggers of one timing expert share
  Object* owner = nullptr;  // an nQXMRU220::iPrimitiveSettingsManager, too
  nQXMRU220::iTerminalUtilities* terminals = nullptr;
  Guid device;
  const iRouteSpecifierStrategyParamBlock* strategy = nullptr;
  tMIOAttributeMap* attributes = nullptr;
  nOSTRA100::iDeferredRouteSpecifierCollector* collector = nullptr;  // null: routes are built at once
};

class tRouteExpert {
 public:
  tRouteExpert() = default;
  tRouteExpert(const tRouteExpert&) = delete;
  virtual ~tRouteExpert() = default;
  void initialize(const tRouteContext& given, Status& status);

  // The group names terminals that the route must pass through; empty: any.
  void routeToDestination(const Wide& source, const Wide& destination, u32 modifiers, const std::string& group,
                          Status& status);
  void routeToDestinations(const Wide& source, const std::vector<Wide>& destinations, u32 modifiers,
                           const std::string& group, Status& status);
  void releaseRoute(Status& status);

  virtual void addCommitControlOperations(iItemAdder<Op>& list, Status& status);
  virtual void addUncommitControlOperations(iItemAdder<Op>& list, Status& status);

 protected:
  u32 adapt(u32 modifiers) const;
  void compile(u32 modifiers, const std::string& group, Status& status);
  void canonicalize(tAttribute<Name>& terminal, Status& status) const;  // "PFI0" becomes "/Dev1/PFI0"

  tRouteContext context;
  std::unique_ptr<iRouteSpecifierStrategy> strategy;
  bool isStale = true;            // the strategy has a source other than the expert's attribute
  bool isDestinationLow = false;  // a single destination is active low: it takes the opposite of every modifier
};
}  // namespace nOSTRAX100
