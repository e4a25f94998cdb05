#pragma once
// What the device's phase-locked loop is locked to, and at which rate.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/routes/inputRouteExpert.h"

namespace nOSTRAX100 {
struct tReferenceClocks {  // sources that a loop takes
  struct tSource {
    std::u16string_view terminal;
    f64 rate = 0;  // Hz
    u32 line = 0;  // of the error for a user who sets another rate
  };
  std::string_view file;  // of errors
  u32 onboardLine = 0;
  std::span<const tSource> known;
  u32 externalLine = 0;  // any other terminal needs a rate
};

class tRefClkSubExpert {
 public:
  tRefClkSubExpert(const tRouteContext& context, const nOSTRALP100::tTimebaseCaps& caps, Status& status);
  virtual ~tRefClkSubExpert() = default;

  virtual void commitReferenceClock(Status& status);
  virtual void addStartControlOperations(iItemAdder<Op>&, Status&) {}
  virtual void addStopControlOperations(iItemAdder<Op>&, Status&) {}
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status);
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status);
  bool isUnroutedExternalSource(Status& status);  // the user wants neither the onboard clock nor none

 protected:
  // Of the source that the user wants
  bool isSource(std::u16string_view terminal, Status& status) const;
  bool isOnboardClock() const;  // also: no name

  bool settleRate(const tReferenceClocks& clocks, Status& status);  // false: there is no reference
  void reportConflict(const tError& error, Status& status);         // of source and rate
  void route(bool hasReference, Status& status);                    // the source, and the loop's setting for its rate

  const tRouteContext context;
  const nOSTRALP100::tTimebaseCaps& caps;
  tAttribute<f64> rate{attribute::referenceClockRate};
  tInputRouteExpert input{attribute::referenceClockSource};

 private:
  void requireRate(f64 actual, const tError& error, Status& status);

  tRouteExpert rateRoute;
};
}  // namespace nOSTRAX100
