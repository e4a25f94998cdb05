#pragma once
// Finds gain and offset of the four inputs: by the module's own reference of 5 V, or range by range with signals from
// outside. The latter also tell what that reference is worth.
#include "families/mezzik/calibrationLoader.h"
#include "qxmior/cal/toneInputCalibrator.h"

namespace nOSTRA100 {
class tMezzikAICalibrator : public tToneInputCalibrator {
 public:
  tMezzikAICalibrator(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps,
                      tMezzikCalibrationLoader& loader);

  void selfCalibrate(const Wide& deviceName, Status& status);
  // One point of the range with that gain, on all inputs. DC coupling: they see 0 V. AC coupling: they see a sine of so
  // many volts RMS. The second point of a range writes its constants.
  void adjustRange(const Wide& deviceName, f64 reference, f64 decibels, i32 coupling, Status& status);
  bool isReadyToCommit(Status& status) const;

 private:
  void createTask(const Wide& deviceName, Status& status);
  std::vector<f64> measureLevels(const Name& signal, Status& status);
  void calibrateRange(u32 range, std::span<const f64> factors, std::span<const f64> grounds, const tScaling& scaling,
                      Status& status);
  void measureZero(u32 range, f64 reference, Status& status);
  void measureTone(u32 range, f64 reference, Status& status);
  void writeConstants(u32 range, const tScaling& scaling, Status& status);
  void writeReference(Status& status);

  const nOSTRALP100::tDeviceCaps& caps;
  const nOSTRALP100::tFrontEndCaps& frontEnd;
  tMezzikCalibrationLoader& loader;
  std::vector<Wide> names;
  tPointGrid grid;
};
}  // namespace nOSTRA100
