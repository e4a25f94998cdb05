#pragma once
// The calibration of the isolated input modules.
#include "qxmior/cal/hcal/boardCalibrator.h"

namespace nOSTRA100 {
class tIsolatedInputCalibrator : public tHCalBoardCalibrator {
 public:
  void selfCalibrate(Status& status) override;
  void adjust(f64 volts, Status& status) override;
  f32 readBoardTemperature(Status& status) override;

  // A prime from the shortest sample period on, in ticks: it shares no factor with the period of the source.
  static u32 findClockDivisor(u32 shortestPeriod);
  // So many samples take whole periods of the source.
  static u32 computeSampleCount(u32 pwmPeriod, u32 pwmTimebase, f64 timebase, u32 clockDivisor, Status& status);

 private:
  tHCalSWCalibrationLib::tSettings getSettings() const override;
  u32 getSampleCount(f64 frequency, Status& status) const;
  void calibrateLinearity(Status& status);
  void calibrateRanges(std::span<const f64> volts, Status& status);  // of the reference, as each channel sees it
};
}  // namespace nOSTRA100
