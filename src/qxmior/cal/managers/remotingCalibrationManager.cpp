#include "qxmior/cal/managers/remotingCalibrationManager.h"

#include "foundation/atExit.h"
#include "foundation/hostName.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
void tRemotingCalibrationManager::refuse(Status& status) { raise(status, {code::notSupported}); }

void tRemotingCalibrationManager::initialize(nQXMRL120::tDriverProxy& device, Status& status) {
  std::tie(settings.productID) = send<u32>(device, kDriverCmdGetProductID, status);
  settings.device = device.getDeviceGUID(status);
  host = device.getHostname(status);
}

void tRemotingCalibrationManager::attach(Status& status) {
  if (isLoopbackHost(host, status)) raise(status, {code::internalInconsistency});
  nQXMRL100::tEnvironmentID environment(eEnvironment::hostProcess);
  environment.setHostname(host);
  session.open(host, settings, "nOSTRA100::tRemotingCalibrationManagerSupervisor", environment, status);
  session.program(status);
}

template <class... Out, class... In>
std::tuple<Out...> tRemotingCalibrationManager::ask(u32 message, Status& status, const In&... in) {
  attach(status);
  const AtExit detach(status, [&](Status& own) { session.close(own); });
  return session.call<Out...>(message, status, in...);
}

tPALTime tRemotingCalibrationManager::getCalibrationDate(u32 selector, Status& status) {
  const auto [secondsHigh, secondsLow, fractionHigh, fractionLow] =
      ask<u32, u32, u32, u32>(kRuntimeMsgGetCalibrationDate, status, selector);
  if (status.isFatal()) return {};
  return {.fraction = u64{fractionHigh} << 32 | fractionLow,
          .seconds = static_cast<i64>(u64{secondsHigh} << 32 | secondsLow)};
}
f64 tRemotingCalibrationManager::getCalibrationTemperature(u32 selector, Status& status) {
  const auto [degrees] = ask<f64>(kRuntimeMsgGetCalibrationTemperature, status, selector);
  return status.isFatal() ? -1 : degrees;
}

Wide tRemotingCalibrationManager::getCalibrationInfoString(Status& status) {
  constexpr u32 longest = 0xFFFF;  // units
  attach(status);
  const AtExit detach(status, [&](Status& own) { session.close(own); });
  const auto [length] = session.call<u32>(kRuntimeMsgGetCalibrationInfoStringMaxLength, status);
  if (length > longest) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return {};
  nQXMRL100::tFixedSizeControlParameterBlock reply(2 * length + 8);
  session.control(kRuntimeMsgGetCalibrationInfoString, nullptr, &reply, status);
  Wide text;
  read(reply, text, status.code);
  return text;
}
void tRemotingCalibrationManager::setCalibrationInfoString(const Wide& text, Status& status) {
  attach(status);
  const AtExit detach(status, [&](Status& own) { session.close(own); });
  nQXMRL100::tGrowableControlParameterBlock input;
  write(input, text, status.code);
  session.control(kRuntimeMsgSetCalibrationInfoString, &input, nullptr, status);
}
u32 tRemotingCalibrationManager::getCalibrationInfoStringMaxLength(Status& status) {
  const auto [length] = ask<u32>(kRuntimeMsgGetCalibrationInfoStringMaxLength, status);
  return status.isFatal() ? 0xFFFFFFFF : length;
}

bool tRemotingCalibrationManager::isSelfCalibrationSupported(Status& status) {
  const auto [isSupported] = ask<u32>(kRuntimeMsgIsSelfCalibrationSupported, status);
  return status.isNotFatal() && isSupported != 0;
}
void tRemotingCalibrationManager::selfCalibrate(Status& status) {
  if (status.isFatal()) return;
  ask<>(kRuntimeMsgSelfCalibrate, status);
  if (status.code != code::calibrationFailed) return;
  status.clear();
  raise(status, {code::selfCalibrationFailed});
}
u32 tRemotingCalibrationManager::getExternalCalibrationInterval(Status& status) {
  const auto [months] = ask<u32>(kRuntimeMsgGetExternalCalibrationInterval, status);
  return status.isFatal() ? 0xFFFFFFFF : months;
}

static const auto registration = registered<tRemotingCalibrationManager>("nOSTRA100::tRemotingCalibrationManager");
}  // namespace nOSTRA100
