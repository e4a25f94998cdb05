#pragma once
// The constants of a module with eight analog outputs, each of which drives a voltage or a current, and the levels that
// the outputs take when the module is switched on.
#include "qxmior/cal/outputCalibrationDataRetriever.h"
#include "qxmior/cal/storeBackedLoader.h"

namespace nOSTRA100 {
struct tPowerUpState {
  i32 outputType = value::off;  // or voltage or current
  f64 level = 0;                // volts or amperes
};

class tSarnixCalibrationLoader : public tPXIe_QV_ZCSBackedCalibrationLoader,
                                 public virtual nOSTRAX100::iAOCalibrationDataRetriever {
 public:
  tSarnixCalibrationLoader();

  void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps, bool isSimulated,
                  Status& status) override;
  void loadCalibrationData(Status& status) override { restoreFromStore(status); }
  f64 getCodeOffset(u32, Status&) override { return 0; }
  f64 getCodesPerUnit(u32 reference, Status& status) override;
  void getCalibrationCoefficients(std::vector<f64>& coefficients, u32 reference, u32 channel, Status& status) override;

  using tPXIe_QV_ZCSBackedCalibrationLoader::loadFromEEPROM;
  using tPXIe_QV_ZCSBackedCalibrationLoader::storeToEEPROM;
  // Of the device given to initialize
  void loadFromEEPROM(Status& status) { loadFromEEPROM(storage, false, status); }
  void storeToEEPROM(Status& status) { storeToEEPROM(storage, status); }

  // A calibrated level is level * gain + offset.
  f64 getAOGain(u32 channel, i32 outputType, Status& status);
  f64 getAOOffset(u32 channel, i32 outputType, Status& status);
  void setAOGain(f64 gain, u32 channel, i32 outputType, Status& status);
  void setAOOffset(f64 offset, u32 channel, i32 outputType, Status& status);  // in front of the gain

  tPowerUpState getPowerUpState(u32 channel, Status& status);
  void setPowerUpState(u32 channel, f64 level, i32 outputType, Status& status);
  void reloadPowerUpStates(Status& status);   // without the constants
  void reapplyPowerUpStates(Status& status);  // after the constants have changed

 protected:
  std::vector<AreaImage*> getImages() override { return {&external, &powerUp}; }
  void fillDefaultConstants(Status& status) override;
  void afterLoad(tMIOEEPROMRuntimeManager& storage, Status& status) override;
  void afterStore(tMIOEEPROMRuntimeManager& storage, Status& status) override;
  std::vector<std::byte> buildBlob() const override;
  void parseBlob(std::span<const std::byte> blob, Status& status) override;

 private:
  AreaImage powerUp;
  tMIOEEPROMRuntimeManager storage;
};
}  // namespace nOSTRA100
