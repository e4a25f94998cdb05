#include "families/orlin/channelExpert.h"

#include "families/orlin/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/rounding.h"
#include "qxmiox/ai/channel/groundCoupling.h"

namespace nOSTRAX100 {
static const auto registration = registered<tPXIe_QVOrlinChannelExpert>("nOSTRAX100::tPXIe_QVOrlinChannelExpert");

void tPXIe_QVOrlinChannelExpert::registerAttributes(Status& status) {
  registerResampledAttributes(map, status);
  map.registerAttributes(status, autoZeroMode, coupling, lowRateMode, packedSamples, clocksPerSample, attribute6392);
  bridge.initialize(map, *context, *this, *device, status);
  excitation.initialize(map, *this, *caps, status);
  initOrlinChannelAttributeRanges(map, status);
}

void tPXIe_QVOrlinChannelExpert::copySharedAttributes(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  tPXIe_QV_AIBaseChannelExpert::copySharedAttributes(lead, status);
  copyFrom(lead, status, clocksPerSample, packedSamples);
}

void tPXIe_QVOrlinChannelExpert::checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  if (read(scanlistFlag, status)) {
    mustAgree(lead, {code::settingsDiffer}, status, clocksPerSample, packedSamples);
    tPXIe_QV_AIBaseChannelExpert::checkSharedAttribute(lead, status);
  }
}

Object* tPXIe_QVOrlinChannelExpert::getInterface(const Class& type, Status& status) {
  if (status.isNotFatal() && type == nQXORB100::classOf<iAttributeTransaction>()) return this;
  return tPXIe_QV_AIBaseChannelExpert::getInterface(type, status);
}

void tPXIe_QVOrlinChannelExpert::endTransaction(i32 id, Status& status) {
  if (tPXIe_QVOrlinBridgeSubExpert::isOfShunt(id) && context->isRuntimeReady(status)) {
    device->applyPendingShuntState(status);
  }
}

void tPXIe_QVOrlinChannelExpert::fillChannelConfigEntry(const nOSTRA100::tOrlinCalibrationLoader& constants,
                                                        nOSTRA100::tChannelInterfaceEntry& entry,
                                                        nOSTRA100::tOrlinChannelDetail& detail, Status& status) {
  excitation.validateExcitation(*interval, terminal.getUsage(status), status);
  settleGroundCoupling(coupling, terminal.inputSource, status);
  bridge.fillBridgeEntry(constants, detail, status);
  if (status.isNotFatal()) commit(status);
  const nOSTRALP100::tRange* range = getRange(status);
  if (status.isNotFatal()) {
    entry.channel = static_cast<u8>(getChannelNumber(status));
    entry.terminalMode = static_cast<i32>(terminal.getTerminalModeCode(status));
    entry.range = range->interval;
    detail.groundCoupling = read(coupling, status) == value::ground;
    detail.excitationTrim =
        constants.getExcitationConstant(entry.channel, excitation.getChosen()->value.toDouble(), status);
  }
}

void tPXIe_QVOrlinChannelExpert::scaleSample(Status& status) {
  scaleLinearly(interval->getCodeWeight() / read(clocksPerSample, status), interval->getCodeOffset(), status);
  applyResultScale();
}

nOSTRA100::tValueTriple tPXIe_QVOrlinChannelExpert::getRateCalibration(
    const nOSTRA100::tOrlinCalibrationLoader& constants, f64 rate, Status& status) {
  nOSTRA100::tValueTriple words{.channel = getChannelNumber(status), .gain = nOSTRA100::kUnityGain};
  if (!read(bypassCalibration, status)) {
    const u32 voltage = constants.getExcitationIndex(excitation.getChosen()->value.toDouble(), status);
    const auto [gain, offset] = constants.interpolate(words.channel, voltage, rate, status);
    words.gain = convertDoubleToU32(gain * nOSTRA100::kUnityGain, status);
    words.offset = roundTo<i32>(offset);
  }
  return words;
}
}  // namespace nOSTRAX100
