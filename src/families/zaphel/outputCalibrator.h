#pragma once
// Finds gain and offset of the outputs: by the module's own reference of 5 V, or level by level with an instrument from
// outside. The latter also tells what that reference is worth.
#include "families/zaphel/calibrationLoader.h"
#include "families/zaphel/readBack.h"
#include "qxmior/cal/pointGrid.h"
#include "qxmiorlp/frontEndCaps.h"

namespace nOSTRA100 {
class tZaphelAOCalibrator {
 public:
  tZaphelAOCalibrator(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                      tZaphelCalibrationLoader& loader, const Wide& deviceName);

  void selfCalibrate(Status& status);

  // Drives a level of the range with that gain, on the named channels.
  void setupOutputPoint(const Wide& names, std::span<const u32> channels, f64 level, i32 terminals, f64 decibels,
                        Status& status);
  // What the instrument measured there, in volts. The third level of a range writes its constants.
  void adjustOutputPoint(u32 channel, f64 measured, Status& status);
  bool isReadyToCommit(Status& status) const;
  void completeConstants(Status& status);  // of both areas, before they are stored

 private:
  struct tPoint {  // that the last set-up drives
    const nOSTRALP100::tRange* range = nullptr;
    i32 terminals = 0;
    u32 slot = 0, level = 0;
  };
  void calibrateLevels(Status& status);
  i32 computeOffsetCode(f64 volts, const nOSTRALP100::tRange& range) const;
  void measureReference(Status& status);
  void writeConstants(u32 channel, Status& status);

  nQXMRL120::tDriverProxy& device;
  const nOSTRALP100::tDeviceCaps& caps;
  tZaphelCalibrationLoader& loader;
  const Wide deviceName;
  tPointGrid grid;
  tPoint current;
  std::array<tReadBack, 3> ownReadings;  // of the levels that tell the reference
  f32 reference = 0;                     // volts; 0: not known yet
};

// The range with that gain against 10 V; null after an error. Its levels in volts
const nOSTRALP100::tRange* findOutputRange(const nOSTRALP100::tDeviceCaps& caps, f64 decibels, Status& status);
std::vector<f64> getCalibrationLevels(const nOSTRALP100::tRange& range);
}  // namespace nOSTRA100
