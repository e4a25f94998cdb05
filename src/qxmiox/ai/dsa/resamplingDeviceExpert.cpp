/*
 * Lets a resampling device act as master of a channel expansion, but only under two
 * synchronization strategies, and sets its oscillator code from calibration data. The static table
 * registers both abstract classes by name, and strategies are likewise looked up by name.
 */
#include "qxmiox/ai/dsa/resamplingDeviceExpert.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
QXORB_EXPORTS_OF(iDeviceCanMasterChannelExpansion)
static const nQXORB100::tClassImplementation registrations[] = {
    registeredAbstract<iDeviceCanMasterChannelExpansion>("nOSTRAX100::iDeviceCanMasterChannelExpansion"),
    registeredAbstract<tResamplingDSABaseDeviceExpert>("nOSTRAX100::tResamplingDSABaseDeviceExpert")};

Object* tResamplingDSABaseDeviceExpert::getInterface(const Class& type, Status& status) {
  if (type == nQXORB100::classOf<iDeviceCanMasterChannelExpansion>()) return this;
  return tPXIe_QVBaseDeviceExpert::getInterface(type, status);
}

void tResamplingDSABaseDeviceExpert::addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag,
                                                  Status& status) {
  tPXIe_QVBaseDeviceExpert::addTerminals(list, flag, status);
  // Comes after the base class's call, which receives the same flag and could overwrite it.
  if (isCommitted && isSimulated()) flag = 1;
}

bool tResamplingDSABaseDeviceExpert::canMasterChannelExpansion(const Class& strategy) {
  const auto is = [&](std::string_view name) {
    i32 unknown = 0;
    return strategy == Class::forName(name, unknown);
  };
  // The empty class is ruled out first, so that it cannot equal the result of a lookup that finds
  // nothing.
  return !strategy.isEmpty() &&
         (is("nOSTRAX100::tResamplingDSASyncStrategy") || is("nOSTRAX100::tResamplingMasterSlaveDSASyncStrategy"));
}

void tResamplingDSABaseDeviceExpert::tuneClock(nOSTRA100::iVCXOCalibrationDataRetriever& constants, Status& status) {
  auto* code = castAttribute<tAttribute<u32>>(timing->getAttributeByID(attribute::vcxoDacCode, status), status);
  // The status is tested before the pointer is used, as a failed lookup or cast leaves no
  // attribute. A user's code takes precedence, and a simulated device keeps its value without
  // reading constants.
  if (status.isFatal() || isUserSet(*code) || binding.isSimulated) return;
  const u32 calibrated = constants.getCodeInForce(status);
  if (status.isNotFatal()) code->setValue(calibrated, status);
}
}  // namespace nOSTRAX100
