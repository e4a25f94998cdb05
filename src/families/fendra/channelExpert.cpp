/*
 * Turns the attributes of one sensor input and its calibration constants into the entry that
 * configures the module. Constants to be reset are taken out first, then the channel commits, and
 * only then are the excitation codes computed from what is left. The map of excitations is shared
 * by the channels of a commit, so the order of filling decides whose synthesizer the later ones
 * follow.
 */
#include "families/fendra/channelExpert.h"

#include "families/fendra/excitationCodes.h"
#include "families/fendra/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/rounding.h"

namespace nOSTRAX100 {
namespace {
constexpr f64 kSynthesizerRate = 195312.5;  // Hz
constexpr f64 kLevelsPerVolt = 53.881;

const auto registration = registered<tFendraChannelExpert>("nOSTRAX100::tFendraChannelExpert");
}  // namespace

void tFendraChannelExpert::registerAttributes(Status& status) {
  registerDelayAttributes(map, status);
  map.registerAttributes(status, excitationSource, amplitude, excitationCoupling, excitationKind, frequency, wireMode,
                         sense, attribute12542, faultDetectionEnable, attribute12549, constantResetMask);
  initFendraChannelAttributeRanges(map, status);
}

void tFendraChannelExpert::describeTriggerChannel(tInputRangeRecord& description, Status& status) {
  interval->validate(status);  // triggers are settled before the channels commit
  // Both limits are read after validate, which writes them from the excitation value; read
  // earlier, they would be those of an older amplitude.
  const f64 low = readAttribute<f64>(map.getAttribute(attribute::inputRangeLow, status), status);
  const f64 high = readAttribute<f64>(map.getAttribute(attribute::inputRangeHigh, status), status);
  const u32 number = getChannelNumber(status);
  addChannelNameToStatus(status);
  if (status.isFatal()) return;
  description = {.minimum = low, .maximum = high, .scaler = this, .channel = this, .channelIndex = number};
}

void tFendraChannelExpert::fillChannelConfigEntry(nOSTRA100::tFendraCalibrationLoader constants,
                                                  tSharedExcitations& excitations,
                                                  nOSTRA100::tFendraChannelEntry& entry, Status& status) {
  entry.channel = static_cast<u8>(getChannelNumber(status));
  if (read(bypassCalibration, status) && status.isNotFatal()) {
    const u32 mask = read(constantResetMask, status);
    if (!isSimulated()) constants.resetConstants(entry.channel, mask, status);
    // The flag needs the mask to be the input offset bit alone; that bit together with others
    // leaves it false.
    entry.calibrationReset = mask == nOSTRA100::tFendraCalibrationLoader::inputOffset;
  }
  if (status.isNotFatal()) commit(status);
  if (status.isNotFatal()) fillExcitation(constants, excitations, entry, status);
}

void tFendraChannelExpert::fillExcitation(nOSTRA100::tFendraCalibrationLoader& constants,
                                          tSharedExcitations& excitations, nOSTRA100::tFendraChannelEntry& entry,
                                          Status& status) {
  const f64 volts = read(amplitude, status), hertz = read(frequency, status);
  const f64 gain = constants.getExcitationGainConstant(entry.channel, status);
  const f64 offset = constants.getExcitationOffsetConstant(entry.channel, status);
  i32 offsetCode = 0;
  u32 idealAmplitude = 0;
  nFendraCalToPrim::computeExcitationCodes(volts, gain, offset, entry.amplitude, offsetCode, idealAmplitude);
  entry.excitationOffset = static_cast<u32>(offsetCode);
  // A full turn of the phase is 2^32, and the word is the part of it passed in one sample: 2500 Hz
  // gives 0.0128 * 2^32, rounded 54975581.
  entry.frequency = roundTo<u32>(hertz * 0x1p32 / kSynthesizerRate);
  entry.frequencyClass = nFendraCalToPrim::computeFrequencyClass(hertz, status);
  entry.level = roundTo<u16>(volts * kLevelsPerVolt);

  const u8 own = read(excitationSource, status) == value::internal ? entry.channel : 0;
  // The key holds the uncorrected amplitude, since the corrected one depends on the gain of each
  // channel. The first channel of a pair inserts its own number and later ones get it back: with 1
  // and then 3 at 1 V and 2500 Hz, both entries name 1.
  entry.excitationSource = excitations.try_emplace({idealAmplitude, entry.frequency}, own).first->second;

  entry.secondaryGain = constants.getSecondaryAIGainConstant(entry.channel, status);
  nFendraCalToPrim::computeAmplitudeFrequencyWord(constants.getAIOffsetConstant(entry.channel, status), volts, hertz,
                                                  entry.offsetLow, entry.offsetHigh);
  entry.sense = read(sense, status) == value::senseSet;
  entry.setting = read(attribute12549, status);
}

void tFendraChannelExpert::fillFaultDetection(nOSTRA100::tFendraFaultDetectionSettings& record, Status& status) {
  const u32 channel = getChannelNumber(status), enable = read(faultDetectionEnable, status);
  if (status.isFatal()) return;
  // Adds the bit of this channel to those of the channels before it, so the caller has to clear
  // the flag first.
  record.flag |= static_cast<u8>(1u << channel % 32);
  record.word = enable;
}
}  // namespace nOSTRAX100
