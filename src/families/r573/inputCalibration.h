#pragma once
// Finds gains and offsets of the two inputs. The module's own reference gives the scale, its outputs give the signals
// for the ranges.
#include "families/r573/calibrationLoader.h"
#include "families/r573/internalSignals.h"
#include "qxmiorlp/frontEndCaps.h"

namespace nOSTRA100 {
// What the module's reference is worth, by a sine of 1 kHz and so many volts RMS on the first input
f64 measureR573Reference(tR573InternalSignals& signals, f64 rms, Status& status);

class tR573InputCalibration {
 public:
  tR573InputCalibration(tR573InternalSignals& signals, const nOSTRALP100::tFrontEndCaps& frontEnd,
                        tPXIe_R573CalibrationLoader& loader)
      : signals(signals), frontEnd(frontEnd), loader(loader) {}

  // They measure through the constants of the external area.
  void measure(f64 reference, Status& status);
  void write(u32 area, Status& status);

  // What turns a level that an input measures in its range of 10 V into the right one
  f64 correct(u32 channel, f64 volts) const { return volts * inputs[channel].factor + inputs[channel].offset; }
  f64 getFactor(u32 channel) const { return inputs[channel].factor; }

 private:
  struct tRangeResult {
    f64 gain = 1;
    u32 gainConstant = 0;
    std::array<i32, 2> offsetConstants = {};  // by coupling
  };
  struct tInput {
    f64 factor = 1, offset = 0;
    std::vector<tRangeResult> ranges;
  };
  void measureFactors(f64 reference, Status& status);
  void measureGains(Status& status);
  void measureOffsets(Status& status);
  f64 getLimit(u32 range) const;

  tR573InternalSignals& signals;
  const nOSTRALP100::tFrontEndCaps& frontEnd;
  tPXIe_R573CalibrationLoader& loader;
  tR573InternalSignals::tOfEach<tInput> inputs;
};
}  // namespace nOSTRA100
