#pragma once
// Forwards calibration requests to the host that a device sits on. A supervisor there runs the device's own manager.
#include "foundation/runtimeSession.h"
#include "platform/qxmxdfu/calibration.h"
#include "qxmior/settings/device.h"

namespace nOSTRA100 {
class tRemotingCalibrationManager : public virtual nQXCAL110::iCalibrationManager {
 public:
  void setManagerClass(std::string_view name) { settings.calibrationManager = name; }  // of the device's own manager
  void initialize(nQXMRL120::tDriverProxy& device, Status& status) override;
  Object* getInterface(const Class&, Status&) override { return nullptr; }

  tPALTime getCalibrationDate(u32 selector, Status& status) override;
  f64 getCalibrationTemperature(u32 selector, Status& status) override;
  Wide getCalibrationInfoString(Status& status) override;
  void setCalibrationInfoString(const Wide& text, Status& status) override;
  u32 getCalibrationInfoStringMaxLength(Status& status) override;
  bool isSelfCalibrationSupported(Status& status) override;
  void selfCalibrate(Status& status) override;
  u32 getExternalCalibrationInterval(Status& status) override;

  // Not offered to other hosts
  void openExternalCalSession(const Wide&, u32&, Status& status) override { refuse(status); }
  void closeExternalCalSession(i32, u32&, Status& status) override { refuse(status); }
  void changeExternalCalPassword(const Wide&, const Wide&, Status& status) override { refuse(status); }
  void resetSelfCalibration(Status& status) override { refuse(status); }

 private:
  static void refuse(Status& status);
  void attach(Status& status);
  template <class... Out, class... In>
  std::tuple<Out...> ask(u32 message, Status& status, const In&... in);

  tRemotingCalibrationManagerSettings settings;
  std::string host;
  RuntimeSession session;  // open for one request
};
}  // namespace nOSTRA100
