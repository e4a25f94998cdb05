/*
 * Computes gains and offsets from readings at two known references. Each public entry checks its
 * reference and turns it into volts; takePoint then measures the channels with every converter
 * setting and stores the mean codes by path. The second reference of a path starts adjust, which
 * writes the constants to the storage. Marks for taken points and finished paths carry the
 * progress from call to call, and isCalibrationComplete judges by them.
 */
#include "families/corvik/calibrator.h"

#include <cmath>

#include "foundation/atExit.h"
#include "foundation/numbers.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/deviceChannels.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
constexpr struct {
  u32 thermocouple, coldJunction;
} kSamples[] = {{20, 10}, {20, 10}, {25, 20}, {35, 35}, {40, 50}, {80, 80}, {150, 150}};  // with each setting

struct tConstants {
  f64 voltsPerCode = 0;  // of an ideal converter
  f64 nominalGain = 0, lowestGain = 0, highestGain = 0;
};
// The gain limits lie one percent to each side of the nominal gain: 5368709 * 0.99 is about
// 5315021.
constexpr tConstants kThermocouple{9537e-12, 5368709, 5315021, 5422396},
    kColdJunction{122070e-12, 0x1p22, 4152360, 4236247};
constexpr f64 kLargestOffset = 16384;

constexpr tInterval kRange{{-80, -3, 1}, {80, -3, 1}};  // names the constants, those of the cold junctions, too
}  // namespace

void tCorvikCalibrator::takeInputPoint(f64 volts, std::span<const tChannel* const> channels, Status& status) {
  constexpr f64 lowest = 0.06, highest = 0.08;
  const f64 size = std::abs(volts);
  // The negated form refuses NaN as well.
  if (!(lowest < size && size < highest)) {
    raise(status, {code::referenceOutOfRange}, item(report::windowLow, lowest), item(report::windowHigh, highest),
          item(report::windowLow, -highest), item(report::windowHigh, -lowest));
  }
  takePoint(volts > 0 ? high : low, volts, channels, status);
}

void tCorvikCalibrator::takeTemperatureSensorPoint(f64 ohms, const tChannel& channel, Status& status) {
  constexpr f64 lowest = 27400, highest = 37400, series = 40000, supply = 2.048;  // ohms and volts
  const bool isShort = std::abs(ohms) < 1e-7;
  if (!isShort && !(lowest < ohms && ohms < highest)) {
    raise(status, {code::referenceResistanceOutOfRange}, item(report::windowLow, 0.0), item(report::windowHigh, 0.0),
          item(report::windowLow, lowest), item(report::windowHigh, highest));
  }
  // The resistor forms a divider with the series resistance: 32000 ohms give 32000 / 72000 * 2.048
  // = 0.910 V. A short gives 0 V and is the low point.
  takePoint(isShort ? low : high, isShort ? 0 : ohms / (ohms + series) * supply, std::array{&channel}, status);
}

void tCorvikCalibrator::takePoint(ePoint point, f64 volts, std::span<const tChannel* const> channels, Status& status) {
  const auto pathOf = [&](const tChannel* channel) -> tPath& {
    return paths[channel->name.starts_with(u"ai") ? channel->hardware % kThermocouplePaths : kColdJunctionPath];
  };
  std::vector<std::u16string_view> names;
  for (const tChannel* channel : channels) {
    if (pathOf(channel).isTaken[point]) raise(status, {code::calibrationFailed});
    names.push_back(channel->name);
  }
  const bool isColdJunction = &pathOf(channels.front()) == &paths[kColdJunctionPath];
  for (u32 setting = 0; setting < kSettings; ++setting) {
    const std::vector<i32> codes = measure(setting, names, isColdJunction, status);
    // No point is marked until all settings are measured, so one that failed halfway can be
    // repeated.
    if (status.isFatal()) return;
    for (size_t i = 0; i < channels.size(); ++i) pathOf(channels[i]).readings[setting][point] = {volts, codes[i]};
  }
  for (const tChannel* channel : channels) {
    tPath& path = pathOf(channel);
    path.channel = channel;
    path.isTaken[point] = true;
    if (path.isTaken[low] && path.isTaken[high]) adjust(static_cast<u32>(&path - paths.data()), status);
    const bool isRefused = status.code == code::calibrationFailed || status.code == code::internalInconsistency;
    // A refused path keeps both marks without being adjusted, which later makes
    // isCalibrationComplete fail.
    path.isTaken[point] = status.isNotFatal() || isRefused;  // after any other error the tool can try again
  }
}

std::vector<i32> tCorvikCalibrator::measure(u32 setting, std::span<const std::u16string_view> names,
                                            bool isColdJunction, Status& status) {
  constexpr f64 fastest = 90;  // samples a second
  const u32 number = setting + 1;
  const auto* mode = caps.input->getEntryByNumber(number, status);
  if (status.isFatal()) return {};
  const u32 samples = isColdJunction ? kSamples[setting].coldJunction : kSamples[setting].thermocouple;
  // Each path has a converter of its own, so the rate isn't divided by the number of channels.
  const f64 rate = std::min(fastest, nOSTRALP100::kMasterTimebase / mode->conversionTicks);
  Wide channels;
  for (const std::u16string_view name : names) {
    channels.append(channels.empty() ? u"" : u", ").append(deviceName).append(u"/").append(name);
  }
  tInternalTask task;
  AtExit end(status, [&](Status& own) { task.destroy(own); });
  task.create(driver, {.channels = channels, .rate = rate, .samples = samples}, status);
  task.setTiming(attribute::timebaseRate, nOSTRALP100::kMasterTimebase, status);
  // New constants have to be derived from codes that the present ones haven't corrected.
  task.setChannel(attribute::bypassCalibration, u32{1}, status);
  task.setChannel(attribute::detectionEnable, u32{0}, status);
  task.setChannel(attribute::autoZeroMode, value::none, status);
  task.setChannel(attribute::converterMode, value::custom, status);
  task.setChannel(attribute::converterEntry, number, status);
  const std::vector<i32> codes = task.read<i32>(samples, samples / rate + 1, status);
  std::vector<i64> sums(names.size());
  // The codes are interleaved: with two channels, codes 0, 2 and 4 belong to the first name.
  for (size_t i = 0; i < codes.size(); ++i) sums[i % sums.size()] += codes[i];
  std::vector<i32> means;
  for (const i64 sum : sums) means.push_back(static_cast<i32>(sum / samples));
  return means;
}

// Done once for a calibrator. The order of the names gives index 0 to the even path and 1 to the
// odd one, as adjust expects. A partial result is cleared so that the next call starts afresh.
void tCorvikCalibrator::measureGrounds(Status& status) {  // the offsets of the front ends
  constexpr std::u16string_view names[] = {u"_aignd_vs_aignd0", u"_aignd_vs_aignd1"};
  if (!grounds.empty()) return;
  for (u32 setting = 0; setting < kSettings; ++setting) grounds.push_back(measure(setting, names, false, status));
  if (status.isFatal()) grounds.clear();
}

void tCorvikCalibrator::adjust(u32 number, Status& status) {
  const bool isColdJunction = number == kColdJunctionPath;
  const tConstants& limits = isColdJunction ? kColdJunction : kThermocouple;
  if (!isColdJunction) measureGrounds(status);
  storage.selectArea(value::externalCalibrationArea, status);
  for (u32 setting = 0; setting < kSettings; ++setting) {
    // Tested before grounds is indexed, which is empty after a failed measurement.
    if (status.isFatal()) return;
    const auto& [first, second] = paths[number].readings[setting];
    const i64 difference = i64{second.code} - first.code;
    if (difference == 0) return raise(status, {code::calibrationFailed});
    // This is 1 for an ideal converter. If -0.07 and 0.07 V lie 14700000 codes apart, the slope is
    // 0.14 / 14700000 / 9.537e-9 = 0.9986 and the gain about 5361000, within the limits.
    const f64 slope = (second.volts - first.volts) / static_cast<f64>(difference) / limits.voltsPerCode;
    // The short of a cold junction is its own zero. Both references of an input differ from 0 V,
    // so its zero comes from the ground.
    const f64 zero = isColdJunction ? first.code : grounds[setting][number];
    const u32 gain = convertDoubleToU32(slope * limits.nominalGain, status);
    // For thermocouples the factor is 4194304 / 5368709, about 0.78, so a zero code of 100 at
    // slope 1 is stored as 78. For cold junctions it is 1.
    const f64 offset = zero * slope * 0x1p22 / limits.nominalGain;
    const bool isGood = limits.lowestGain <= gain && gain <= limits.highestGain && std::abs(offset) <= kLargestOffset;
    if (!isGood) return raise(status, {code::calibrationFailed});
    // The constants are filed under 2 to 8, while the converter entries in measure count from 1 to
    // 7.
    const u32 mode = setting + 2;
    storage.writeCalConstant(storage::linearityC1OrGain, number, kRange, mode, gain, status);
    storage.writeCalConstant(storage::linearityC0OrOffset, number, kRange, mode, static_cast<i32>(offset), status);
  }
  paths[number].isAdjusted = status.isNotFatal();
}

bool tCorvikCalibrator::isCalibrationComplete(Status& status) const {
  for (const tPath& path : paths) {
    // A path without points passes, one with a single point is reported as step 1 of 2, and one
    // with both must have been adjusted.
    const u32 taken = path.isTaken[low] + path.isTaken[high];
    if (taken == 1) setCalibrationStepStatus(1, 2, deviceName + u"/" + Wide(path.channel->name), status);
    if (taken == 2 && !path.isAdjusted) raise(status, {code::calibrationFailed});
  }
  return status.isNotFatal();
}
}  // namespace nOSTRA100
