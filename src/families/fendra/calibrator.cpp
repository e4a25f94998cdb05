#include "families/fendra/calibrator.h"

#include <algorithm>
#include <cmath>

#include "families/fendra/excitationCodes.h"
#include "foundation/atExit.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/deviceChannels.h"
#include "qxmior/cal/rounding.h"

namespace nOSTRA100 {
namespace {
constexpr u8 kSensors = 4;
constexpr u32 kConverters = 2 * kSensors;                         // the primary and the secondary side of each
constexpr u32 kConverterSamples = 19531, kSensorSamples = 2560;   // a channel; a tenth of a second of both
constexpr f64 kTimeout = 2;                                       // seconds
constexpr f64 kHighest = 7, kLowest = 1;                          // excitation, volts
constexpr f64 kUsualFrequency = 1000, kHighestFrequency = 10000;  // Hz
constexpr char16_t kExcitation[] = u"_exc", kGround[] = u"_aignd_vs_aignd";

void requireWithin(f64 value, f64 limit, Status& status, u32 line = std::source_location::current().line()) {
  if (!(std::abs(value) <= limit)) raise(status, {code::excitationConstantOutside, "tFendraCalibrator", line});
}
}  // namespace

void tFendraCalibrator::excite(tInternalTask& sensors, f64 frequency, u32 withoutConstants, Status& status) {
  std::vector<Wide> names;
  const Wide inputs = listInputs(device, names, status);
  sensors.create(driver, {.channels = inputs, .measurement = value::lvdt, .rate = 25600, .samples = kSensorSamples},
                 status);
  sensors.setChannel(12549, 1u, status);
  sensors.setChannel(attribute::bypassCalibration, 1u, status);
  sensors.setChannel(attribute::constantResetMask, withoutConstants, status);
  sensors.setChannel(attribute::excitationValue, kHighest, status);
  sensors.setChannel(attribute::excitationFrequency, frequency, status);
  sensors.setChannel(attribute::lvdtSensitivity, 1.0, status);
  if (status.isNotFatal()) sensors->commit(status);
}

void tFendraCalibrator::connect(tInternalTask& converters, const Name& primary, const Name& secondary, Status& status) {
  std::vector<Name> sides[2];
  Wide all;
  for (u8 i = 0; i < kSensors; ++i) {
    const Wide sensor = device + u"/_ai" + static_cast<char16_t>(u'0' + i);
    sides[0].push_back(sensor + u"pri");
    sides[1].push_back(sensor + u"sec");
    all += (i ? u"," : u"") + sides[0].back() + u"," + sides[1].back();
  }
  converters.create(driver, {.channels = all, .timing = 0, .samples = kConverterSamples}, status);
  converters.setTiming(attribute::sampleMode, value::finite, status);
  converters.setChannel(attribute::inputSource, primary, status, sides[0]);
  converters.setChannel(attribute::inputSource, secondary, status, sides[1]);
  if (status.isNotFatal()) converters->commit(status);
}

std::vector<f64> tFendraCalibrator::readConverters(const Name& source, Status& status) {
  tInternalTask converters;
  AtExit end(status, [&](Status& own) { converters.destroy(own); });
  connect(converters, source, source, status);
  return converters.takeSamples(kConverterSamples, kTimeout, status);
}

std::vector<f64> tFendraCalibrator::readSensors(tInternalTask& sensors, Status& status) {
  return sensors.takeSamples(kSensorSamples, kTimeout, status);
}

void tFendraCalibrator::calibrateExcitation(Status& status) {
  constexpr f64 groundLimit = 0.01865, offsetLimit = 0.562, gainLimit = 9.897;  // volts, volts, percent
  tInternalTask sensors;
  AtExit end(status, [&](Status& own) { sensors.destroy(own); });
  excite(sensors, kUsualFrequency, tFendraCalibrationLoader::secondaryGain | tFendraCalibrationLoader::excitation,
         status);
  const auto ground = computeChannelMeans(readConverters(kGround, status), kConverters, status);
  const auto excited = readConverters(kExcitation, status);
  const auto means = computeChannelMeans(excited, kConverters, status);
  const auto amplitudes = computeChannelAcRms(excited, kConverters, status);
  for (u8 i = 0; i < kSensors && status.isNotFatal(); ++i) {
    const u32 primary = 2 * i, secondary = primary + 1;
    const f64 offset = ((means[primary] - ground[primary]) + (means[secondary] - ground[secondary])) / 2;
    const f64 gain = (amplitudes[primary] + amplitudes[secondary]) / 2 / kHighest;
    requireWithin(ground[primary], groundLimit, status);
    requireWithin(offset, offsetLimit, status);
    requireWithin((gain - 1) * 100, gainLimit, status);
    for (const f64 amplitude : {kHighest, kLowest}) {
      nFendraCalToPrim::computeExcitationCodesChecked(amplitude, gain, offset, status);
    }
    loader.setExcitationOffsetConstant(offset, i, status);
    loader.setExcitationGainConstant(gain, i, status);
  }
}

void tFendraCalibrator::calibrateSecondaryGain(Status& status) {
  constexpr f64 limit = 6680;  // parts per million
  tInternalTask sensors, converters;
  AtExit end(status, [&](Status& own) { sensors.destroy(own); });
  AtExit disconnect(status, [&](Status& own) { converters.destroy(own); });
  excite(sensors, kUsualFrequency, tFendraCalibrationLoader::secondaryGain, status);
  connect(converters, kExcitation, kExcitation, status);
  const auto ratios = computeChannelMeans(readSensors(sensors, status), kSensors, status);
  for (u8 i = 0; i < kSensors && status.isNotFatal(); ++i) {
    requireWithin((ratios[i] - 1) * 1e6, limit, status);
    loader.setSecondaryAIGainConstant(roundTo<u32>(0x1p23 / ratios[i]), i, status);
  }
}

void tFendraCalibrator::calibrateInputOffset(Status& status) {
  constexpr f64 limit = 0.00015;  // of the excitation
  tInternalTask sensors, converters;
  AtExit end(status, [&](Status& own) { sensors.destroy(own); });
  AtExit disconnect(status, [&](Status& own) { converters.destroy(own); });
  excite(sensors, kHighestFrequency, tFendraCalibrationLoader::inputOffset, status);
  connect(converters, kExcitation, kGround, status);
  const auto offsets = computeChannelMeans(readSensors(sensors, status), kSensors, status);
  for (u8 i = 0; i < kSensors && status.isNotFatal(); ++i) {
    requireWithin(offsets[i], limit, status);
    loader.setAIOffsetConstant(std::max(offsets[i], 0.0), i, status);  // the module can't take away a negative one
  }
}
}  // namespace nOSTRA100
