#pragma once
// How long a signal takes from each output to the converter that reads it back.
#include "families/zaphel/calibrationLoader.h"

namespace nOSTRA100 {
void calibrateZaphelOutputDelays(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                                 tZaphelCalibrationLoader& loader, const Wide& deviceName, std::span<const u32> areas,
                                 Status& status);
}  // namespace nOSTRA100
