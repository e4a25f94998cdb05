#pragma once
// Finds gain and offset of the six inputs, range by range, and then how much their charge amplifiers are off.
#include "families/nessik/calibrationLoader.h"
#include "qxmior/cal/toneInputCalibrator.h"

namespace nOSTRA100 {
class tNessikAICalibrator : public tToneInputCalibrator {
 public:
  // The names are those of all inputs, "Dev1/ai0" first.
  tNessikAICalibrator(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tFrontEndCaps& frontEnd,
                      tNessikCalibrationLoader& loader, std::vector<Wide> names);

  // The inputs of the next points, as a list and by their dense indices. Charge needs all points of the voltages.
  void select(const Wide& list, std::vector<u32> indices, i32 measurement, Status& status);
  // One point of the range with that gain. DC coupling: the inputs see 0 V. AC coupling: they see a sine of so many
  // volts or coulombs RMS. The second point of a range writes its constants, for charge the only one.
  void takePoint(f64 reference, f64 decibels, i32 coupling, Status& status);
  bool isReadyToCommit(Status& status) const;  // no range of any input is left out, or nothing was measured

 private:
  static constexpr u32 kRanges = 4;

  bool isCharge() const { return measurement == value::charge; }
  void checkVoltages(Status& status) const;
  void measureZero(u32 range, f64 reference, Status& status);
  void measureTone(u32 range, f64 reference, Status& status);
  void writeRange(u32 channel, u32 range, const tScaling& scaling, Status& status);
  void writeCharge(u32 channel, Status& status);

  const nOSTRALP100::tFrontEndCaps& frontEnd;
  tNessikCalibrationLoader& loader;
  const std::vector<Wide> names;
  Wide list;
  std::vector<u32> channels;  // of the list
  i32 measurement = value::voltage;
  tPointGrid voltages, charges;
};
}  // namespace nOSTRA100
