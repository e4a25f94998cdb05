// Tells the host how the outputs of a power amplifier scale. It reads the constants at each question: the amplifier may
// have been calibrated since the last one.
#include "families/haddix/calibrationLoader.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/flashAccessor.h"

namespace nOSTRA100 {
class tHaddixCalAccessor : public tPXIe_QVBaseFlashAccessor, public virtual iPowerAmpCalConstantAccessor {
 public:
  void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps, bool isSimulatedDevice,
                  Status& status) override {
    isSimulated = isSimulatedDevice;
    tPXIe_QVBaseFlashAccessor::initialize(driver, caps, isSimulated, status);
  }
  // A simulated amplifier is ideal.
  f64 getGainConstant(u32 channel, Status& status) override {
    return isSimulated ? kIdealGain : readConstants(status).getGainConstant(channel, status);
  }
  f64 getOffsetConstant(u32 channel, Status& status) override {
    return isSimulated ? 0 : readConstants(status).getOffsetConstant(channel, status);
  }
  void getScalingCoefficients(u32 channel, std::vector<f64>& coefficients, Status& status) override {
    if (!isSimulated) return readConstants(status).getScalingCoefficients(channel, coefficients, status);
    if (status.isNotFatal()) coefficients = {0, 1 / kIdealGain};
  }

 private:
  tHaddixCalibrationLoader readConstants(Status& status) {
    tHaddixCalibrationLoader constants;
    constants.loadFromEEPROM(storage, false, status);
    return constants;
  }

  static constexpr f64 kIdealGain = 10;
  bool isSimulated = false;
};

static const auto registration = registered<tHaddixCalAccessor>("nOSTRA100::tHaddixCalAccessor");
}  // namespace nOSTRA100
