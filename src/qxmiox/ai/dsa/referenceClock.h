#pragma once
// The reference clock of delta-sigma modules: their phase-locked loop takes 100 MHz, from the module or the backplane.
#include "qxmiox/timing/referenceClock.h"

namespace nOSTRAX100 {
class tPXIe_QV_DSARefClkSubExpert : public tRefClkSubExpert {
 public:
  using tRefClkSubExpert::tRefClkSubExpert;
  void commitReferenceClock(Status& status) override;

 private:
  bool settleSource(Status& status);
  void settleFullRate(u32 line, Status& status);
};
}  // namespace nOSTRAX100
