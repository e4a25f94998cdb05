#pragma once
// Finds gain and offset of outputs that an outside instrument measures: a point after the other, each as a raw code,
// until all points of a channel's voltage or current are measured.
#include "families/sarnix/calibrationLoader.h"
#include "qxmior/cal/pointGrid.h"

namespace nOSTRA100 {
class tSarnixCalibrator {
 public:
  tSarnixCalibrator(nQXMRL120::tDriverProxy& driver, tSarnixCalibrationLoader& loader, Status& status);

  // Volts for voltage, amperes for any other output type; the last one is near 0. They are the levels that the codes
  // give, not round ones.
  std::vector<f64> getLevels(i32 outputType) const;
  // Drives one of those levels on channels that are given both as a list and as hardware numbers. The next level of a
  // channel has to wait until this one is measured.
  void outputLevel(const Wide& list, std::span<const u32> channels, i32 outputType, f64 level, Status& status);
  // The last level of a voltage or current writes its constants.
  void adjust(u32 channel, f64 measured, Status& status);

  bool isReadyToCommit(Status& status) const { return grid.isReadyToCommit(status, code::calibrationFailed); }

 private:
  struct tLevel {
    f64 value = 0;
    i16 code = 0;
  };
  u32 findLevel(f64 level, i32 outputType, Status& status) const;
  void drive(const Wide& list, std::size_t channelCount, i32 outputType, i16 code, Status& status);
  void writeConstants(u32 channel, u32 output, Status& status);

  nQXMRL120::tDriverProxy& driver;
  tSarnixCalibrationLoader& loader;
  std::array<std::vector<tLevel>, 2> levels;
  tPointGrid grid;
};
}  // namespace nOSTRA100
