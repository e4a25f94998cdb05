/*
 * Turns averaged input codes into linearity, gain and offset constants and hands them to the
 * storage. Each step sets the source to a duty cycle, waits for it to settle, measures signal
 * pairs through the task manager and calculates from the means. The steps build on each other
 * through members: linearity corrects the codes of all later steps, the gain of the largest range
 * turns the source's span into volts, and that span scales the other ranges. So the order is
 * calibratePwmLinearity, measureAtDutyCycle, measureDutyCycleSpan, then measureDutyCyclePair for
 * each further range.
 */
#include "qxmior/cal/hcal/calibrationLibrary.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "analysis/fits.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxpalu/time.h"
#include "qxmior/cal/calibrationLimits.h"
#include "qxmior/cal/channelStatistics.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kSettling = 50'000;          // microseconds
constexpr tDutyCycle kMiddle{30'000, 50};  // 0 V: no load while the inputs measure ground

constexpr tSignalPair kSource{node::calSrcHi, node::aignd}, kGround{node::aignd, node::aignd};
// These pairs share the source as their negative side. Subtracting two such readings cancels the
// source voltage and leaves the difference of the positive sides.
constexpr tSignalPair kReferenceToSource{node::calref, node::calSrcHi}, kGroundToSource{node::aignd, node::calSrcHi};
constexpr tSignalPair kPositiveToSource{node::aipos, node::calSrcHi}, kNegativeToSource{node::aineg, node::calSrcHi};
}  // namespace

// The per-channel vectors take their size from channels, so channels must stay declared before
// them in the class. The references and caps.input must be valid for as long as the library is
// used.
tHCalSWCalibrationLib::tHCalSWCalibrationLib(tMIOEEPROMRuntimeManager& storage, tAICalibrationTaskManager& tasks,
                                             tCalSourceRuntimeManager& source, const nOSTRALP100::tDeviceCaps& caps,
                                             const tSettings& settings)
    : storage(storage),
      tasks(tasks),
      source(source),
      caps(caps),
      settings(settings),
      channels(caps.input->converterCount),
      linearity(channels.size()),
      largestRange(channels.size()),
      spans(channels.size()) {
  // Channel numbers equal their positions, so results for all channels can be indexed by channel.
  std::iota(channels.begin(), channels.end(), 0);
}

// Keeps the source's ripple from falling on the same phase in every sample. Both periods are
// compared as whole numbers in a common unit. With a 100 MHz timebase, a divisor of 100 and a 50
// MHz modulator, samplePeriod is 5000. At 1 kHz the period starts at 50000 ticks; 50000 * 100 is a
// multiple of 5000, so it drops to 49999, which leaves a remainder of 4900.
u32 tHCalSWCalibrationLib::computePwmPeriod(f64 frequency) const {
  constexpr u64 megahertz = 1'000'000, timebase = static_cast<u64>(nOSTRALP100::kMasterTimebase) / megahertz;
  const u64 samplePeriod = settings.clockDivisor * (settings.pwmTimebase / megahertz);
  // The negated comparison also refuses NaN. A frequency of at least 1 keeps the quotient within
  // 32 bits.
  if (samplePeriod == 0 || !(frequency >= 1)) return 0;
  u32 period = static_cast<u32>(settings.pwmTimebase / frequency);
  while (period > 0 && period * timebase % samplePeriod == 0) --period;
  return period;
}

void tHCalSWCalibrationLib::check(f64 frequency, u32 samples, Status& status) const {
  // Methods call this first and go on: the errored status turns the source settings and
  // measurements that follow into no-ops.
  if (samples == 0 || computePwmPeriod(frequency) == 0) raise(status, {code::internalInconsistency});
}

f64 tHCalSWCalibrationLib::setSource(const tDutyCycle& duty, f64 settling, Status& status) {
  if (status.isFatal()) return 0;
  const u32 period = computePwmPeriod(duty.frequency), high = static_cast<u32>(duty.percent / 100 * period);
  // The upper half of the word holds the high ticks, the lower half the low ticks. A period of
  // 1666 ticks at 50 percent gives 833 and 833.
  source.writeOutputValue(high << 16 | (period - high), status);
  if (status.isNotFatal()) tTimerTimeWasterSleep::sleep(static_cast<u64>(settling));
  // Whole ticks rarely match the requested percentage exactly, so callers calculate with this
  // returned duty and not with their own number.
  return lastDuty = static_cast<f64>(high) / period;
}
void tHCalSWCalibrationLib::switchSourceOff(Status& status) {
  source.writeOutputValue(0, status);
  if (status.isNotFatal()) tTimerTimeWasterSleep::sleep(static_cast<u64>(kSettling));
}

std::vector<f64> tHCalSWCalibrationLib::measure(const tSignalPair& signals, const tInterval& range, u32 samples,
                                                std::span<const u32> measured, Status& status) {
  if (status.isFatal()) return {};
  tasks.configureChannels(signals, range, settings.clockDivisor, samples, measured, status);
  return tasks.readChannelMeans(status);
}
std::vector<f64> tHCalSWCalibrationLib::measureCorrected(const tSignalPair& signals, const tInterval& range,
                                                         u32 samples, std::span<const u32> measured, Status& status) {
  std::vector<f64> codes = measure(signals, range, samples, measured, status);
  // The codes come back in the order of measured, so position i belongs to channel measured[i],
  // which matters when only one channel is read. The curve was taken in the largest range but is
  // applied to the codes of every range. Before a linearity calibration all its points are 0, and
  // a code passes unchanged.
  for (std::size_t i = 0; i < codes.size(); ++i) codes[i] = linearity[measured[i]].correct(codes[i], status);
  return codes;
}
std::vector<f64> tHCalSWCalibrationLib::measureGround(const tInterval& range, u32 samples, Status& status) {
  // This moves the source to the middle, so a caller has to finish its readings at another duty
  // cycle first.
  setSource(kMiddle, kSettling, status);
  return measureCorrected(kGround, range, samples, channels, status);
}

// Between two points of the measured curve the ideal line is followed; outside, the distance of the last point holds.
f64 tHCalSWCalibrationLib::tLinearity::correct(f64 code, Status& status) const {
  std::array<u32, kLinearityPoints> order;
  std::iota(order.begin(), order.end(), 0);
  // Sorting by ideal code lets the duty cycles be given in any order.
  std::ranges::sort(order, {}, [&](u32 i) { return ideal[i]; });
  const auto shift = [&](u32 i) { return ideal[i] - measured[i] + code; };
  if (code < measured[order.front()]) return shift(order.front());
  for (u32 i = 0; i + 1 < order.size(); ++i) {
    const u32 a = order[i], b = order[i + 1];
    const f64 low = measured[a], high = measured[b];
    // If measured 100 and 200 belong to ideal 110 and 205, code 150 becomes (50 * 205 + 50 * 110)
    // / 100 = 157.5. A code of 90 below the first point keeps that point's distance and becomes
    // 100. Two equal measured codes never match here, so the division cannot be by zero.
    if (low <= code && code < high) return ((code - low) * ideal[b] + (high - code) * ideal[a]) / (high - low);
  }
  // Reached by a code that no segment took. Unless it lies at or above the last point, it is NaN
  // or the measured curve does not rise steadily, and no correction can be given.
  if (!(code >= measured[order.back()])) raise(status, {code::calibrationFailed});
  return shift(order.back());
}

// percents must hold at least kLinearityPoints entries. Raw codes are measured here, since the
// correction is what is being found. Each channel gets a straight line of code over duty, whose
// values at the measured duties become the ideal codes.
void tHCalSWCalibrationLib::calibratePwmLinearity(std::span<const f64> percents, f64 frequency, u32 samples,
                                                  Status& status) {
  check(frequency, samples, status);
  std::vector<tLinearity> found(channels.size());
  std::array<f64, kLinearityPoints> duties{};
  for (u32 point = 0; point < kLinearityPoints && status.isNotFatal(); ++point) {
    constexpr f64 shortest = 15'000;  // microseconds
    const u32 period = computePwmPeriod(frequency);
    // Calculates the duty that setSource is about to produce, because the wait depends on the size
    // of the change. With the default settings a change of 0.8 waits 24,000 microseconds; a change
    // of 0.1 would give 3,000 and is raised to 15,000.
    const f64 next = std::trunc(percents[point] / 100 * period) / period;
    const f64 settling =
        isFirstPoint ? settings.firstSettling : std::max(shortest, std::abs(lastDuty - next) * settings.firstSettling);
    isFirstPoint = false;
    duties[point] = setSource({frequency, percents[point]}, settling, status);
    const std::vector<f64> codes = measure(kSource, kLargestRange, samples, channels, status);
    for (std::size_t i = 0; i < codes.size(); ++i) found[i].measured[point] = codes[i];
  }
  for (u32 i = 0; i < found.size() && status.isNotFatal(); ++i) {
    constexpr f64 largestError = 0.5;  // codes, squared
    const analysis::Line line = analysis::fitLine(duties, found[i].measured);
    // Written as a negation so that a NaN error fails, too.
    if (!(line.meanSquaredError <= largestError)) {
      return raise(status, {code::linearityFitFailed}, item(report::channel, i),
                   item(report::conflictingValue, Wide(u"pwm linearity")));
    }
    for (u32 point = 0; point < kLinearityPoints; ++point) {
      found[i].ideal[point] = line.slope * duties[point] + line.intercept;
    }
    std::array<f64, 4> terms{};
    // The storage gets a third-order polynomial from measured to ideal code, while this library
    // goes on correcting with the points themselves.
    checkAnalysis(analysis::fitPolynomial(found[i].measured, found[i].ideal, terms), status);
    constexpr u32 mode = 1;
    constexpr u8 order = terms.size() - 1;
    storage.writeCalConstant(storage::linearityOrder, i, kLargestRange, mode, order, status);
    for (u32 term = 0; term < terms.size(); ++term) {
      // The identifiers count downwards: term 0 goes to linearityC0OrOffset, term 1 to the one
      // before it. Gain and offset use the same identifiers, and the mode keeps them apart: 1
      // here, 0 there.
      storage.writeCalConstant(storage::linearityC0OrOffset - term, i, kLargestRange, mode,
                               static_cast<f32>(terms[term]), status);
    }
  }
  // Replaced only after all channels succeeded, so a failed run leaves the earlier correction in
  // force.
  if (status.isNotFatal()) linearity = std::move(found);
}

f64 tHCalSWCalibrationLib::measurePwmReferenceRatio(f64 volts, u32 channel, f64 frequency, u32 samples,
                                                    Status& status) {
  check(frequency, samples, status);
  if (status.isFatal()) return 0;
  constexpr f64 longest = 0.1;  // seconds; an outside source may carry hum
  const f64 wanted = nOSTRALP100::kMasterTimebase / settings.clockDivisor * longest;
  // Rounds up to a whole multiple of samples that lasts at least 0.1 s. At 1 MS/s, 100,000 are
  // wanted; with samples at 30,000 that makes 4 blocks, or 120,000.
  const u32 outside = samples * std::max(1u, static_cast<u32>(std::ceil(wanted / samples)));
  const auto read = [&](const tSignalPair& signals, u32 count) {
    const std::vector<f64> code = measureCorrected(signals, kLargestRange, count, {&channel, 1}, status);
    return code.empty() ? 0 : code[0];
  };
  setSource({frequency, 50}, kSettling, status);
  const f64 reference = read(kReferenceToSource, samples), ground = read(kGroundToSource, samples);
  const f64 positive = read(kPositiveToSource, outside), negative = read(kNegativeToSource, outside);
  if (positive == negative) raise(status, {code::calibrationFailed});
  // The known voltage gives the volts per code, and the source cancels in both differences. With
  // 7.5 V reading 30,000 codes and the reference 20,000, the result is 5 V.
  return status.isFatal() ? 0 : volts / (positive - negative) * (reference - ground);
}

void tHCalSWCalibrationLib::measureAtDutyCycle(std::span<const f64> references, const tDutyCycle& duty, u32 samples,
                                               Status& status) {
  check(duty.frequency, samples, status);
  setSource(duty, kSettling, status);
  const auto reference = measureCorrected(kReferenceToSource, kLargestRange, samples, channels, status);
  const auto ground = measureCorrected(kGroundToSource, kLargestRange, samples, channels, status);
  const auto zero = measureGround(kLargestRange, samples, status);
  for (u32 i = 0; i < channels.size() && status.isNotFatal(); ++i) {
    // A reference of 5 V over 20,000 codes gives 0.00025 V a code. If ground reads 4, the offset
    // is -0.001 V, so that ground comes out as 0 V. references needs one entry for each channel.
    const f64 gain = references[i] / (reference[i] - ground[i]);
    largestRange[i] = {gain, -zero[i] * gain};
    storeGainAndOffset(largestRange[i], i, kLargestRange, status);
  }
}

void tHCalSWCalibrationLib::measureDutyCycleSpan(const tDutyCycle& first, const tDutyCycle& second, u32 samples,
                                                 Status& status) {
  check(first.frequency, samples, status);
  check(second.frequency, samples, status);
  const f64 firstDuty = setSource(first, kSettling, status);
  measure(kSource, kLargestRange, samples, channels, status);  // the source is still on its way
  const auto high = measureCorrected(kSource, kLargestRange, samples, channels, status);
  const f64 secondDuty = setSource(second, kSettling, status);
  const auto low = measureCorrected(kSource, kLargestRange, samples, channels, status);
  for (u32 i = 0; i < channels.size() && status.isNotFatal(); ++i) {
    // The gain of the largest range must be known by now, and the two duties must differ. A change
    // from 0.9 to 0.1 that reads 64,000 codes at 0.00025 V a code is 16 V, so the full span is 20
    // V.
    spans[i] = (high[i] - low[i]) / (firstDuty - secondDuty) * largestRange[i].gain;
  }
}

void tHCalSWCalibrationLib::measureDutyCyclePair(const tInterval& range, const tDutyCycle& first,
                                                 const tDutyCycle& second, u32 samples, Status& status) {
  check(first.frequency, samples, status);
  check(second.frequency, samples, status);
  const f64 firstDuty = setSource(first, kSettling, status);
  const auto high = measureCorrected(kSource, range, samples, channels, status);
  const f64 secondDuty = setSource(second, kSettling, status);
  const auto low = measureCorrected(kSource, range, samples, channels, status);
  const auto zero = measureGround(range, samples, status);
  for (u32 i = 0; i < channels.size() && status.isNotFatal(); ++i) {
    // The known span replaces the reference, which need not fit into a smaller range. With a span
    // of 20 V, duties of 0.55 and 0.45 are 2 V apart; over 40,000 codes that gives 0.00005 V a
    // code.
    const f64 gain = (firstDuty - secondDuty) * spans[i] / (high[i] - low[i]);
    storeGainAndOffset({gain, -zero[i] * gain}, i, range, status);
  }
}

void tHCalSWCalibrationLib::storeGainAndOffset(const tConstants& constants, u32 channel, const tInterval& range,
                                               Status& status) {
  const f32 gain = static_cast<f32>(constants.gain), offset = static_cast<f32>(constants.offset);
  const auto check = [&](f64 value, eConstant constant, std::string_view name) {
    if (isWithinCalLimits(value, range, constant, caps, status)) return;
    const std::string text = formatRangeName(range).append(name);
    raise(status, {code::constantOutsideLimits}, item(report::channel, channel),
          item(report::conflictingValue, Wide(text.begin(), text.end())));
  };
  // Both values are tested before either is written, and in full precision, before the narrowing
  // to f32.
  check(constants.offset, eConstant::offset, "_offset");
  check(constants.gain, eConstant::gain, "_gain");
  constexpr u32 mode = 0;
  storage.writeCalConstant(storage::linearityC1OrGain, channel, range, mode, gain, status);
  storage.writeCalConstant(storage::linearityC0OrOffset, channel, range, mode, offset, status);
}

std::vector<f64> tHCalSWCalibrationLib::readReferences(Status& status) {
  std::vector<f32> references(channels.size());
  // The storage holds one f32 for each channel, in channel order, so the buffer must have exactly
  // that type and length.
  storage.readProperty(std::as_writable_bytes(std::span(references)), storage::channelReferences, status);
  return {references.begin(), references.end()};
}

f32 tHCalSWCalibrationLib::readBoardTemperature(Status& status) {
  constexpr u32 samples = 1000;
  constexpr f64 voltsAtZero = 0.5, voltsPerDegree = 0.01;
  const auto code =
      measure({node::temperatureSensor, node::aignd}, kLargestRange, samples, std::span(channels).first(1), status);
  if (code.empty()) return 0;
  // Needs the constants that measureAtDutyCycle left for the first channel. A result of 0.75 V
  // means (0.75 - 0.5) / 0.01 = 25 degrees.
  const f64 volts = code[0] * largestRange[0].gain + largestRange[0].offset;
  return static_cast<f32>((volts - voltsAtZero) / voltsPerDegree);
}
}  // namespace nOSTRA100
