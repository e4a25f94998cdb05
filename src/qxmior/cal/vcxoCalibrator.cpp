/*
 * Finds the DAC code for a module's clock in two ways: by counting the clock against the crystal,
 * or by measuring a tone of known frequency through the first input. Both hand searchVCXODacCode a
 * function that sets a code and returns the frequency it leads to. They share the task, which
 * findCodeForClock expects to exist, while findCodeForTone creates it. The counter's runtime is
 * opened for the counting and finalized when the method ends.
 */
#include "qxmior/cal/vcxoCalibrator.h"

#include <cmath>

#include "analysis/levels.h"
#include "analysis/powerSpectrum.h"
#include "analysis/windows.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kToneSamples = 32768;
}

tResamplingDSA_VCXOCalibrator::tResamplingDSA_VCXOCalibrator(nQXMRL120::tDriverProxy& device,
                                                             const nOSTRALP100::tDeviceCaps& caps, Status& status)
    : device(device), caps(caps) {
  if (status.isNotFatal()) counter.initialize(device, status);
}

void tResamplingDSA_VCXOCalibrator::createFrequencyTask(const Wide& channel, f64 rate, Status& status) {
  task.create(device, {.channels = channel, .rate = rate, .samples = kToneSamples}, status);
  task.setTiming<Name>(attribute::referenceClockSource, u"OnboardClock", status);
  const tInterval& range = caps.input->frontEnd.reference;
  task.setChannel(attribute::inputMaximum, range.high.toDouble(), status);
  task.setChannel(attribute::inputMinimum, range.low.toDouble(), status);
}

f64 tResamplingDSA_VCXOCalibrator::readClockFrequency(f64 crystal, Status& status) {
  if (!task.exists()) raise(status, {code::notFound});
  if (status.isFatal()) return 0;
  // Set up before the commit, so that a commit that fails is undone as well. Each code is
  // committed for its own count and released again before the next one is set.
  AtExit uncommit(status, [&](Status& own) { task->uncommit(own); });
  task->commit(status);
  // The count is the clock as a multiple of the crystal: 10.24 with a crystal of 10 MHz means
  // 102.4 MHz.
  return counter.readScaledCount(status) * crystal;
}

u16 tResamplingDSA_VCXOCalibrator::findCodeForClock(f64 frequency, f64 tolerance, f64 crystal, Status& status) {
  AtExit end(status, [&](Status& own) { counter.finalize(own); });
  counter.createRuntime(status);
  const auto measure = [&](u16 code, Status& own) {
    setVCXODacCode(code, own);
    return readClockFrequency(crystal, own);
  };
  const tVCXOSearch search{.target = frequency,
                           .tolerance = tolerance,
                           .risesWithCode = true,
                           .tooFar = code::selfCalibrationOutside,
                           .notReached = code::selfTimebaseNotAdjusted};
  return status.isFatal() ? 0 : searchVCXODacCode(search, measure, status).code;
}

f64 tResamplingDSA_VCXOCalibrator::computeCrystalFrequency(f64 clock, Status& status) {
  counter.createRuntime(status);
  AtExit end(status, [&](Status& own) { counter.finalize(own); });
  const f64 count = counter.readScaledCount(status);
  // This form also refuses a count that is no number, and it keeps zero out of the division.
  if (!(count > 0)) raise(status, {code::calibrationFailed});
  return status.isFatal() ? 0 : clock / count;
}

tVCXOResult tResamplingDSA_VCXOCalibrator::findCodeForTone(const Wide& deviceName, f64 frequency, Status& status) {
  constexpr f64 nominal = 90000, tolerance = 135, rate = 204800;  // Hz, Hz, samples a second
  // The limits themselves, 89865 and 90135 Hz, are refused, and so is a value that is no number.
  if (!(std::abs(frequency - nominal) < tolerance)) {
    raise(status, {code::referenceFrequencyOutOfRange}, item(report::frequency, frequency),
          item(report::windowLow, nominal - tolerance), item(report::windowHigh, nominal + tolerance));
  }
  createFrequencyTask(deviceName + u"/ai0", rate, status);
  if (status.isFatal()) return {};
  const auto measure = [&](u16 code, Status& own) {
    setVCXODacCode(code, own);
    return measureTone(rate, own);
  };
  // The defaults of the search apply: a tolerance of 1e-6 allows 0.09 Hz at 90 kHz, and a reading
  // that is too low leads to lower codes.
  return searchVCXODacCode({.target = frequency}, measure, status);
}

f64 tResamplingDSA_VCXOCalibrator::measureTone(f64 rate, Status& status) {
  constexpr f64 timeout = 2, weakest = 3.680342927127985, strongest = 5.195345988977342;  // seconds; volts RMS
  const std::vector<f64> tone = task.read(kToneSamples, timeout, status);
  if (status.isFatal()) return 0;
  // A copy, since the window works in place and the search for the tone below takes the record as
  // it was read.
  std::vector<f64> windowed = tone;
  checkAnalysis(analysis::applyWindowByType(windowed.data(), kToneSamples, analysis::WindowType::hanning, false),
                status);
  const f64 rms = analysis::computeRms(windowed);
  // The limits apply to the windowed record, so they can't be compared with the RMS of the tone
  // itself.
  if (!(weakest <= rms && rms <= strongest)) raise(status, {code::referenceAmplitudeWrong});
  f64 frequency = 0;
  if (status.isNotFatal()) checkAnalysis(analysis::findStrongestTone(tone, rate, frequency), status);
  return frequency;
}
}  // namespace nOSTRA100
