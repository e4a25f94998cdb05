/*
 * Routes each attribute request by its id to one of two sources, after the context has been
 * resolved to an output channel. Attributes 12386 and 12388 go as messages through a runtime
 * session, and the scaling, gain and offset constants come from an accessor that the client
 * supplies. The single session is shared by the channels and is moved to whichever one is asked
 * for. initialize has to run first, as it sets the caps, client, device and host that the other
 * methods use.
 */
#include "qxmior/device/powerAmpAttributeReflector.h"

#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/settings/device.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRA100 {
using nQXAVL100::tValue;
constexpr u32 kAttribute12386 = 12386, kAttribute12388 = 12388;
constexpr std::string_view kSource = "qxmior/pxie_qv/ao/tPowerAmpAttributeReflector";

void tPowerAmpAttributeReflector::initialize(const nOSTRALP100::tDeviceCaps& newCaps, bool isSimulatedDevice,
                                             nQXMRL120::tDriverProxy& driver, nQXMRL120::iDriverClient& newClient,
                                             Status& status) {
  // Only the addresses of the caps and the client are kept, so both must outlive this object.
  caps = &newCaps;
  isSimulated = isSimulatedDevice;
  client = &newClient;
  device = driver.getDeviceGUID(status);
  host = driver.getHostname(status);
}

void tPowerAmpAttributeReflector::refuse(u32 id, Status& status) const {
  raise(status, {code::attributeNotSupported, kSource}, item(report::device, device),
        property(report::attribute, static_cast<i32>(id)));
}
const nOSTRALP100::tChannelCaps* tPowerAmpAttributeReflector::findChannel(std::u16string_view name,
                                                                          Status& status) const {
  // Before initialize there are no caps, and the request ends here with an error. That keeps
  // getAttribute from reaching the client pointer while it is still null.
  const auto* channel = caps ? caps->connector.findOutputPhysicalChannel(name) : nullptr;
  if (!channel) raise(status, {code::attributeNotSupported, kSource});
  return status.isFatal() ? nullptr : channel;
}
iPowerAmpCalConstantAccessor* tPowerAmpAttributeReflector::findConstants(Status& status) const {
  return dynamic_cast<iPowerAmpCalConstantAccessor*>(
      client->getInterface(nQXORB100::classOf<iPXIe_QVFlashAccessor>(), status));
}

void tPowerAmpAttributeReflector::useSupervisor(u32 channel, Status& status) {
  // Both tests are needed: sessionChannel starts at 0, so the number alone would make a first
  // request for channel 0 look as if its session were open. With the session on channel 0, a
  // request for channel 1 updates it, and a second one for channel 1 goes straight to program.
  if (!session.isOpen() || sessionChannel != channel) {
    tPowerAmpSettings settings;
    settings.identifier = {device, componentID::powerAmplifier, channel};
    const nQXMRL100::tEnvironmentID environment(eEnvironment::deviceSide);
    session.isOpen() ? session.update(settings, environment, status)
                     : session.open(host, settings, "nOSTRA100::tPowerAmpSupervisor", environment, status);
    sessionChannel = channel;
  }
  session.program(status);
}
u32 tPowerAmpAttributeReflector::readWord(u32 message, u32 channel, Status& status) {
  // A simulated device reads as 0 and no session is opened for it.
  if (isSimulated) return 0;
  useSupervisor(channel, status);
  return std::get<0>(session.call<u32>(message, status));
}

void tPowerAmpAttributeReflector::getAttribute(const u32& id, std::u16string_view context, nQXAVL100::iValue& value,
                                               Status& status) {
  const auto* channel = findChannel(context, status);
  if (!channel) return;
  const u32 number = channel->hardware;
  if (id == kAttribute12386 || id == kAttribute12388) {
    const u32 message = id == kAttribute12386 ? kRuntimeMsgReadAttribute12386 : kRuntimeMsgReadAttribute12388;
    return value.assign(tValue(readWord(message, number, status)), status);
  }
  const bool isConstant = id == attribute::powerAmplifierScaling || id == attribute::powerAmplifierGain ||
                          id == attribute::powerAmplifierOffset;
  iPowerAmpCalConstantAccessor* constants = isConstant ? findConstants(status) : nullptr;
  // Null covers two cases: an id that is none of the three constants, and a client whose interface
  // does not offer them.
  if (!constants) return refuse(id, status);
  if (id == attribute::powerAmplifierGain)
    return value.assign(tValue(constants->getGainConstant(number, status)), status);
  if (id == attribute::powerAmplifierOffset) {
    return value.assign(tValue(constants->getOffsetConstant(number, status)), status);
  }
  // Only the scaling id gets this far. Its value is a list, while gain and offset are returned
  // directly.
  std::vector<f64> coefficients;
  constants->getScalingCoefficients(number, coefficients, status);
  value.assign(tValue(coefficients), status);
}

void tPowerAmpAttributeReflector::writeWord(u32 id, std::u16string_view context, u32 word, Status& status) {
  const auto* channel = findChannel(context, status);
  if (!channel) return;
  // 12388 can be read but not written. The test comes before the one for simulation, so a
  // simulated device refuses the same ids as a real one.
  if (id != kAttribute12386) return refuse(id, status);
  if (isSimulated) return;
  useSupervisor(channel->hardware, status);
  session.call<>(kRuntimeMsgWriteAttribute12386, status, word);
}
void tPowerAmpAttributeReflector::setAttribute(const u32& id, std::u16string_view context,
                                               const nQXAVL100::iValue& value, Status& status) {
  // The value is converted only for the id that can be written. For another id the 0 is a filler
  // that writeWord refuses, and the caller gets that refusal rather than a conversion error.
  const u32 word = id == kAttribute12386 ? tValue<u32>(value, status).get() : 0;
  writeWord(id, context, word, status);
}
void tPowerAmpAttributeReflector::resetAttribute(const u32& id, std::u16string_view context, Status& status) {
  writeWord(id, context, 0, status);
}

static const auto registration = registered<tPowerAmpAttributeReflector>("nOSTRA100::tPowerAmpAttributeReflector");
}  // namespace nOSTRA100
