#pragma once
// What the device's phase-locked loop is locked to, and at which rate.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/numbers.h"
#include "qxmiox/routes/inputRouteExpert.h"

namespace nOSTRAX100 {
class tRefClkSubExpert {
 public:
  tRefClkSubExpert(const tRouteContext& context, const nOSTRALP100::tTimebaseCaps& caps, Status& status);
  virtual ~tRefClkSubExpert() = default;

  virtual void commitReferenceClock(Status& status);
  virtual void addStartControlOperations(iItemAdder<Op>&, Status&) {}
  virtual void addStopControlOperations(iItemAdder<Op>&, Status&) {}
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status);
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status);
  bool isUnroutedExternalSource(Status& status);

 protected:
  // Of the source that the user asked for
  bool isSource(std::u16string_view terminal, Status& status) const;
  bool isOnboardClock() const;  // also: no name

  // The source has this rate. Another one that the user set is -200744.
  void requireRate(f64 actual, const tError& place, Status& status);
  void reportConflict(const tError& error, Status& status);  // source and rate
  void route(bool hasReference, Status& status);             // the source, and the loop's setting for its rate

  const tRouteContext context;
  const nOSTRALP100::tTimebaseCaps& caps;
  tAttribute<f64> rate{attribute::referenceClockRate};
  tInputRouteExpert input{attribute::referenceClockSource};

 private:
  tRouteExpert rateRoute;
};
}  // namespace nOSTRAX100
