#pragma once
// How long each output's signal takes to the terminals, measured by its own read-back.
#include "families/r573/calibrationLoader.h"

namespace nOSTRA100 {
void calibrateR573OutputDelays(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                               tPXIe_R573CalibrationLoader& loader, const Wide& deviceName, std::span<const u32> areas,
                               Status& status);
}  // namespace nOSTRA100
