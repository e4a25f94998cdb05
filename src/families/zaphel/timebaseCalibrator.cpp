#include "families/zaphel/timebaseCalibrator.h"

#include "analysis/waveforms.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kClock = 100e6;  // Hz
constexpr f64 kTolerance = 5e-7;
constexpr u32 kToneSamples = 3968;  // whole periods, so that the tone can repeat
}  // namespace

using tCalibrator = tZaphelTimebaseCalibrator;

void tCalibrator::createGenerationTask(Status& status) {
  task.create(device,
              {.channels = deviceName + u"/ao0",
               .channelType = value::analogOutput,
               .terminals = value::differential,
               .mode = value::continuous,
               .rate = caps.dsa->maximumRate,
               .samples = kToneSamples},
              status);
  task.setOutputRange(10, value::idleAtZero, status);
}

void tCalibrator::calibrateVCXO(Status& status) {
  AtExit free(status, [&](Status& own) { task.destroy(own); });
  createGenerationTask(status);
  const f64 crystal = loader.getTCXOFrequency(value::externalCalibrationArea, status);
  const u16 code = findCodeForClock(kClock, kTolerance, crystal, status);
  loader.setVCXOCalDacValue(value::selfCalibrationArea, code, status);
}

void tCalibrator::playTone(Status& status) {
  std::vector<f64> tone(kToneSamples);
  f64 phase = 0;
  checkAnalysis(
      analysis::generateSineWave(kToneSamples, 8.91, kToneFrequency / caps.dsa->maximumRate, phase, tone.data()),
      status);
  createGenerationTask(status);
  setVCXODacCode(search.codes.getProbe(), status);
  task.write(tone, status);
}

void tCalibrator::setupTimebaseStep(Status& status) {
  if (status.isFatal() || isWritten) return;
  if (task.exists()) {
    task->stop(status);
    setVCXODacCode(search.codes.getProbe(), status);
    if (status.isNotFatal()) task->start(status);
  } else {
    search = {};
    playTone(status);
  }
  if (status.isFatal()) task.destroy(status);
}

void tCalibrator::adjustTimebaseStep(f64 measured, Status& status) {
  constexpr u32 mostSteps = 40;
  constexpr f64 farOff = 100;  // Hz
  if (status.isFatal() || isWritten) return;
  if (!task.exists()) return raise(status, {code::stepNotPrepared});
  if (search.steps++ >= mostSteps) raise(status, {code::timebaseNotAdjusted});
  if (!(std::abs(measured - kToneFrequency) <= farOff)) raise(status, {code::toneFrequencyWrong});
  const f64 ratio = measured / kToneFrequency;
  const bool isLast = isFound(ratio - 1, status);
  if (isLast) writeConstants(ratio * kClock, status);
  if (isLast || status.isFatal()) task.destroy(status);
}

bool tCalibrator::isFound(f64 error, Status& status) {
  constexpr f64 perfect = 1e-10;
  if (status.isFatal()) return false;
  if (std::abs(error) < search.bestError) {
    search.bestError = std::abs(error);
    search.bestCode = search.codes.getProbe();
  }
  if (std::abs(error) <= perfect) return true;
  error > 0 ? search.codes.continueBelow() : search.codes.continueAbove();
  if (!search.codes.isNarrow()) return false;
  if (search.bestError > kTolerance) raise(status, {code::timebaseNotAdjusted});
  return status.isNotFatal();
}

// The crystal is compared with the clock as it runs now, which need not be the best one.
void tCalibrator::writeConstants(f64 clock, Status& status) {
  const f64 crystal = computeCrystalFrequency(clock, status);
  for (const u32 area : {value::selfCalibrationArea, value::externalCalibrationArea}) {
    loader.setVCXOCalDacValue(area, search.bestCode, status);
  }
  loader.setTCXOFrequency(value::externalCalibrationArea, crystal, status);
  isWritten = status.isNotFatal();
}
}  // namespace nOSTRA100
