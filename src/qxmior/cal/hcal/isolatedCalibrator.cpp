#include "qxmior/cal/hcal/isolatedCalibrator.h"

#include <cmath>

#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/temperatureSources.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kLinearityFrequency = 8500, kReferenceFrequency = 11200;  // Hz

// Percent. The order keeps the steps between neighbours from all pointing one way.
constexpr f64 kDutyCycles[tHCalSWCalibrationLib::kLinearityPoints] = {
    3.45, 50,    96.55, 53.91, 6.19,  46.09, 93.81, 57.73, 9.02,  42.27, 90.98, 61.46, 11.94, 38.54, 88.06,
    65.1, 14.95, 34.9,  85.05, 68.65, 18.05, 31.35, 81.95, 72.11, 21.24, 27.89, 78.76, 75.48, 24.52};

bool isPrime(u32 number) {
  for (u32 divisor = 2; divisor * divisor <= number; ++divisor)
    if (number % divisor == 0) return false;
  return true;
}
}  // namespace

u32 tIsolatedInputCalibrator::findClockDivisor(u32 shortestPeriod) {
  u32 divisor = shortestPeriod;
  while (shortestPeriod >= 4 && !isPrime(divisor)) ++divisor;
  return divisor;
}

u32 tIsolatedInputCalibrator::computeSampleCount(u32 pwmPeriod, u32 pwmTimebase, f64 timebase, u32 clockDivisor,
                                                 Status& status) {
  constexpr f64 tolerance = 1e-7, megahertz = 1e6, fewest = 3000;
  constexpr u32 largestFactor = 10'000;
  const f64 ratio = pwmTimebase / megahertz * clockDivisor / (timebase / megahertz);
  u32 factor = 1;  // that makes the ratio whole
  const auto fraction = [&] { return factor * ratio - std::floor(factor * ratio); };
  while (fraction() > tolerance && factor < largestFactor) ++factor;
  f64 count = pwmPeriod * timebase / pwmTimebase * (factor * ratio) / clockDivisor;
  if (factor == largestFactor || !(count > 0)) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return 0;
  while (count < fewest) count *= 2;
  return static_cast<u32>(count);
}

tHCalSWCalibrationLib::tSettings tIsolatedInputCalibrator::getSettings() const {
  return {.clockDivisor = findClockDivisor(caps->input->minimumPeriod)};
}
u32 tIsolatedInputCalibrator::getSampleCount(f64 frequency, Status& status) const {
  const auto settings = getSettings();
  return computeSampleCount(library->computePwmPeriod(frequency), settings.pwmTimebase, nOSTRALP100::kMasterTimebase,
                            settings.clockDivisor, status);
}

void tIsolatedInputCalibrator::calibrateLinearity(Status& status) {
  library->calibratePwmLinearity(kDutyCycles, kLinearityFrequency, getSampleCount(kLinearityFrequency, status), status);
}

void tIsolatedInputCalibrator::selfCalibrate(Status& status) {
  if (!isInitialized(status)) return;
  calibrateLinearity(status);
  calibrateRanges(library->readReferences(status), status);
}

void tIsolatedInputCalibrator::adjust(f64 volts, Status& status) {
  constexpr u32 repetitions = 4;
  if (!isInitialized(status)) return;
  calibrateLinearity(status);
  const u32 samples = getSampleCount(kReferenceFrequency, status);
  references.clear();
  for (u32 channel = 0; channel < caps->input->converterCount; ++channel) {
    f64 sum = 0;
    for (u32 i = 0; i < repetitions; ++i) {
      sum += library->measurePwmReferenceRatio(volts, channel, kReferenceFrequency, samples, status);
    }
    references.push_back(static_cast<f32>(sum / repetitions));  // as the module will store it
  }
  calibrateRanges(references, status);
}

void tIsolatedInputCalibrator::calibrateRanges(std::span<const f64> volts, Status& status) {
  library->measureAtDutyCycle(volts, {kReferenceFrequency, 50}, getSampleCount(kReferenceFrequency, status), status);
  library->measureDutyCycleSpan({kLinearityFrequency, 90}, {kLinearityFrequency, 10},
                                getSampleCount(kLinearityFrequency, status), status);
  for (const nOSTRALP100::tCalRange& range : caps->calibration.ranges) {
    const auto& [frequency, high, low] = range.source;
    if (frequency == 0) continue;
    library->measureDutyCyclePair(range.interval, {frequency, high}, {frequency, low},
                                  getSampleCount(frequency, status), status);
  }
  library->switchSourceOff(status);
}

f32 tIsolatedInputCalibrator::readBoardTemperature(Status& status) {
  if (!isInitialized(status)) return 0;
  tTMP101CalibrationTemperature sensor({device->getHostname(status), device->getDeviceGUID(status), caps});
  return static_cast<f32>(sensor.readTemperature(status));
}

static const auto registration = registered<tIsolatedInputCalibrator>("nOSTRA100::tVondraCalibrator");
}  // namespace nOSTRA100
