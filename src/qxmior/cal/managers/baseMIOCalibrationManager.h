#pragma once
// What the calibration managers have in common that know one kind of step: an adjustment by one reference value.
#include "platform/names.h"
#include "platform/qxmxdfu/calibration.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
class tBaseMIOCalibrationManager : public virtual nQXCAL110::iCalibrationManager,
                                   public virtual nQXCAL110::iCalibrationDataCollector,
                                   public virtual nQXCAL110::iCalibrationDataPointStrategy {
 public:
  void initialize(nQXMRL120::tDriverProxy& device, Status& status) override;
  Object* getInterface(const Class& wanted, Status& status) override;
  bool isSelfCalibrationSupported(Status& status) override;
  void selfCalibrate(Status& status) override;  // only the check; the calibrating is the derived class's

  void adjustCalibrationStep(nQXCAL110::tCalibrationContext& context, Status& status) override;
  void initializeCollector(nQXMRL120::tDriverProxy&, Status& status) override { refuse(status); }
  void setupCalibrationStep(nQXCAL110::tCalibrationContext&, Status& status) override { refuse(status); }
  void getCalibrationStepInfo(nQXCAL110::tCalibrationContext&, Status& status) override { refuse(status); }
  void dataCollectorOperation4(Status& status) override { refuse(status); }
  void dataCollectorOperation5(Status& status) override { refuse(status); }
  void dataCollectorOperation6(Status& status) override { refuse(status); }
  void getCalibrationDataPoints(nQXCAL110::tCalibrationContext&, std::unique_ptr<nQXAVL100::iValue>&,
                                Status& status) override {
    refuse(status);
  }

 protected:
  virtual void attachDevice(nQXMRL120::tDriverProxy& device, Status& status) = 0;  // the model may be unknown
  virtual void adjustWithReference(f64 reference, Status& status) = 0;
  static void refuse(Status& status);

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
};
}  // namespace nOSTRA100
