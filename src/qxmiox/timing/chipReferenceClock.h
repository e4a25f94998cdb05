#pragma once
// The reference clock of modules whose timing chip has the phase-locked loop.
#include "platform/qxtolk3ru/chip.h"
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmiox/timing/referenceClock.h"

namespace nOSTRAX100 {
class tTOLK3RefClkSubExpert : public tRefClkSubExpert {
 public:
  tTOLK3RefClkSubExpert(iTaskFacade& store, const tRouteContext& context, const nOSTRALP100::tTimebaseCaps& caps,
                        Status& status);
  void commitReferenceClock(Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;

 private:
  tSettingsManager<nQXTOLK3R100::tPLLSettings> loop;  // in the runtime while the source is external
};
}  // namespace nOSTRAX100
