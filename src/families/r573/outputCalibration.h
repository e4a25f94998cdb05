#pragma once
// Finds the constants of the two outputs, with the inputs as instruments.
#include "families/r573/inputCalibration.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
class tR573OutputCalibration {
 public:
  tR573OutputCalibration(tR573InternalSignals& signals, const nOSTRALP100::tAOCaps& caps,
                         tPXIe_R573CalibrationLoader& loader)
      : signals(signals), caps(caps), loader(loader) {}

  // The inputs have just been measured, too.
  void measure(const tR573InputCalibration& inputs, Status& status);
  void write(u32 area, Status& status);

 private:
  struct tConstants {
    u32 gain = 0;
    i32 offset = 0;
  };
  tR573InternalSignals& signals;
  const nOSTRALP100::tAOCaps& caps;
  tPXIe_R573CalibrationLoader& loader;
  tR573InternalSignals::tOfEach<std::vector<tConstants>> outputs;  // by range
};

// The level that both terminals of an output share. Derives it from the constants of the first area, writes all.
void calibrateR573CommonMode(tR573InternalSignals& signals, tPXIe_R573CalibrationLoader& loader,
                             std::span<const u32> areas, Status& status);
}  // namespace nOSTRA100
