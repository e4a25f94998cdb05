#pragma once
// Finds gain and offset of inputs from seven known voltages over a range: the line through what the inputs read.
#include "families/lumik/calibrationLoader.h"
#include "qxmior/cal/internalTask.h"
#include "qxmior/cal/pointGrid.h"

namespace nOSTRA100 {
class tLumikCalibrator {
 public:
  tLumikCalibrator(nQXMRL120::tDriverProxy& driver, tLumikCalibrationLoader& loader,
                   const nOSTRALP100::tDeviceCaps& caps);

  // Chooses the range whose points come next, on channels that are given as a list and as dense indices. A range that
  // was finished starts anew.
  void prepareRange(const Wide& list, std::vector<u32> indices, f64 maximum, f64 minimum, Status& status);
  std::vector<f64> getDataPoints(Status& status) const;  // volts
  void takeCalibrationPoint(f64 volts, Status& status);  // the last one of a range writes its constants

  bool isReadyToCommit(Status& status) const;  // each channel has all points of all ranges, or none

 private:
  struct tRange {
    f64 high = 0;  // volts; the range begins at its negative
    f64 lowestSlope = 0, highestSlope = 0, largestIntercept = 0;
  };
  static const tRange kRanges[2], kHighVoltageRanges[1];
  static constexpr u32 kChannels = 32, kPoints = 7;

  void createTask(f64 high, bool isCalibrated, Status& status);
  void checkRange(i32 attribute, f64 wanted, f64 coerced, i32 sign, Status& status) const;
  void checkPrepared(Status& status) const;
  f64 getPoint(u32 point) const;
  void writeConstants(u32 channel, Status& status);

  nQXMRL120::tDriverProxy& driver;
  tLumikCalibrationLoader& loader;
  const nOSTRALP100::tDeviceCaps& caps;
  const std::span<const tRange> ranges;
  tPointGrid grid;
  tInternalTask task;
  Wide list;
  std::vector<u32> channels;  // of the list
  u32 range = 0;
};
}  // namespace nOSTRA100
