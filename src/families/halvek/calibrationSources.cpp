/*
 * Drives 18 sources from one list: instances 0 to 7 are the voltages of the converters, 8 to 16
 * the trim capacitors, 17 the wave. After a failed open the list is empty, and the other methods
 * index it guarded only by their status. Callers therefore have to pass on the status that open
 * had.
 */
#include "families/halvek/calibrationSources.h"

#include <numbers>

#include "foundation/numbers.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kTrims = tHalvekCalibrationSources::kConverters, kWave = 17;  // instances of the sources
constexpr u32 kWaveCodes = 2000;                                            // of one period

// The span of 24 V is spread over the 32-bit codes, so one code is about 5.6 nV.
u32 toCode(f64 volts, Status& status) {
  constexpr f64 span = 24, codes = 4294967295;
  return convertDoubleToU32(volts / (span / codes), status);
}
}  // namespace

void tHalvekCalibrationSources::open(nQXMRL120::tDriverProxy& driver, Status& status) {
  const Guid device = driver.getDeviceGUID(status);
  const std::string host = driver.getHostname(status);
  for (u32 instance = 0; instance <= kWave && status.isNotFatal(); ++instance) {
    sources.emplace_back(device, host).openRuntime(instance, status);
  }
  if (status.isFatal()) sources.clear();
}

void tHalvekCalibrationSources::setTrims(const tTrims& trims, Status& status) {
  for (u32 i = 0; i < trims.size() && status.isNotFatal(); ++i) sources[kTrims + i].writeOutputValue(trims[i], status);
}

void tHalvekCalibrationSources::setLevel(u32 converter, f64 volts, Status& status) {
  // Converted first, so a voltage without a code leaves the source as it was.
  const u32 code = toCode(volts, status);
  if (status.isFatal()) return;
  sources[converter].setOutputEnabled(true, status);
  sources[converter].writeOutputValue(code, status);
}

void tHalvekCalibrationSources::startWave(f64 amplitude, Status& status) {
  // The output goes on only after a whole period is written: value 0 is the positive peak, value
  // 1000 the negative one.
  for (u32 i = 0; i < kWaveCodes && status.isNotFatal(); ++i) {
    const u32 code = toCode(amplitude * std::cos(2 * std::numbers::pi * i / kWaveCodes), status);
    sources[kWave].writeOutputValue(code, status);
  }
  if (status.isNotFatal()) sources[kWave].setOutputEnabled(true, status);
}
void tHalvekCalibrationSources::stopWave(Status& status) {
  if (status.isNotFatal()) sources[kWave].setOutputEnabled(false, status);
}
void tHalvekCalibrationSources::switchOff(Status& status) {
  for (u32 i = 0; i < kConverters && status.isNotFatal(); ++i) sources[i].setOutputEnabled(false, status);
  stopWave(status);
}
}  // namespace nOSTRA100
