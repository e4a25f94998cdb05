#pragma once
// What the host asks of a device's calibration. The families add the calibrating itself: steps, self-calibration and
// what happens to new constants at the end of a session.
#include "qxmior/cal/calibrationFacts.h"
#include "qxmior/cal/deviceChannels.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
class tPXIe_QVBaseCalibrationManager : public virtual nQXCAL110::iCalibrationManager,
                                       public virtual nQXCAL110::iCalibrationDataCollector {
 public:
  ~tPXIe_QVBaseCalibrationManager() override;
  void initialize(nQXMRL120::tDriverProxy& device, Status& status) override { initializeCollector(device, status); }
  void initializeCollector(nQXMRL120::tDriverProxy& device, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;

  void openExternalCalSession(const Wide& password, u32& handle, Status& status) override;
  void closeExternalCalSession(i32 action, u32& handle, Status& status) override;  // on an errored status, too
  tPALTime getCalibrationDate(u32 selector, Status& status) override;
  f64 getCalibrationTemperature(u32 selector, Status& status) override;
  void changeExternalCalPassword(const Wide& oldPassword, const Wide& newPassword, Status& status) override;
  Wide getCalibrationInfoString(Status& status) override;
  void setCalibrationInfoString(const Wide& text, Status& status) override;
  u32 getCalibrationInfoStringMaxLength(Status& status) override;
  bool isSelfCalibrationSupported(Status& status) override;
  void selfCalibrate(Status& status) override;
  u32 getExternalCalibrationInterval(Status& status) override;
  void resetSelfCalibration(Status& status) override;

  void setupCalibrationStep(nQXCAL110::tCalibrationContext& context, Status& status) override;
  void getCalibrationStepInfo(nQXCAL110::tCalibrationContext& context, Status& status) override;
  void adjustCalibrationStep(nQXCAL110::tCalibrationContext& context, Status& status) override;
  void dataCollectorOperation4(Status& status) override;
  void dataCollectorOperation5(Status& status) override;
  void dataCollectorOperation6(Status& status) override;

 protected:
  // A session ends: the action is one of namespace closeAction.
  virtual void finishExternalCalibration(i32 action, u32 area, Status& status);

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  std::unique_ptr<nQXMRL120::tDriverProxy> driver;
  tMIOEEPROMRuntimeManager storage;
  tDeviceChannels channels;
  bool isAdjusted = false;  // set by the families

 private:
  void requireExternalCalibration(Status& status) const;
  u32 findArea(u32 selector, Status& status) const;  // 0: the device does not have it

  tCalibrationFacts facts{storage};
  u32 session = 0;  // 0: none
};
}  // namespace nOSTRA100
