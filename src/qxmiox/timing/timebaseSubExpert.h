#pragma once
// Which clock the timing engine divides, and how fast it runs.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/routes/inputRouteExpert.h"

namespace nOSTRAX100 {
struct tTimebaseSubExpert : virtual Object {  // created by the class name in the capability record
  virtual void initialize(const tRouteContext& context, const nOSTRALP100::tTimebaseCaps& caps, Status&) = 0;
  // The clock that the user chose. Without a choice it is the master timebase divided by the default divisor.
  virtual void commitTimebase(u32 defaultDivisor, const Wide& destination, bool usesMaster, bool releases, Status&) = 0;
  virtual f64k getTimebaseRate(Status&) = 0;  // as committed; none: an external clock of unknown rate
  virtual void addCommitControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addUncommitControlOperations(iItemAdder<Op>&, Status&) = 0;
};
}  // namespace nOSTRAX100
