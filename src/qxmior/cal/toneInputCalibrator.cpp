/*
 * Provides the steps from which a calibration with tones is built: create the task, connect the
 * outside signal, read a record, check it and turn a zero and a tone point into a correction. The
 * steps share the task and the settling state, so createTask comes first. Two free functions
 * translate between ranges and gains in decibels.
 */
#include "qxmior/cal/toneInputCalibrator.h"

#include <cmath>

#include "foundation/reportItems.h"
#include "qxmior/cal/channelStatistics.h"

namespace nOSTRA100 {
using nOSTRALP100::tRange;

bool tToneInputCalibrator::tCorrection::isWithin(f64 gainLimit, f64 offsetLimit) const {
  return std::abs(gain - 1) <= gainLimit && std::abs(offset) <= offsetLimit;  // false for what is no number
}

void tToneInputCalibrator::createTask(const Wide& channels, i32 measurement, f64 rate, Status& status) {
  // Without a task nothing has settled yet, so what was remembered of an earlier one must go.
  if (!task.exists()) settling.forget();
  task.create(device, {.channels = channels, .measurement = measurement, .rate = rate, .samples = kSamples}, status);
}

void tToneInputCalibrator::connectOutside(i32 coupling, Status& status) {
  task.setChannel(attribute::coupling, coupling, status);
  task.setChannel<Name>(attribute::inputSource, u"_external_channel", status);
}

std::vector<f64> tToneInputCalibrator::readRecord(const tSettlingTimes& times, Status& status) {
  constexpr f64 timeout = 2;  // seconds
  return task.read(kSamples, timeout, status, [&](Status& own) { settling.wait(task, times, own); });
}

void tToneInputCalibrator::checkReference(f64 rms, f64 expected, Status& status) {
  constexpr f64 tolerance = 0.05;
  // Written as a test for acceptance, so that an RMS that is no number is refused too.
  if ((1 - tolerance) * expected <= rms && rms <= (1 + tolerance) * expected) return;
  raise(status, {code::referenceOutOfRange}, item(report::givenRms, rms), item(report::expectedRms, expected));
}

void tToneInputCalibrator::checkTones(std::span<const f64> record, Status& status) {
  constexpr f64 lowest = 990, highest = 1010;  // Hz
  const f64 rate = task.getTiming<f64>(attribute::sampleClockRate, status);
  for (const f64 frequency : computeChannelToneFrequencies(record, task.getChannelCount(), rate, status)) {
    if (!(lowest <= frequency && frequency <= highest)) raise(status, {code::calibrationFailed});
  }
}

tToneInputCalibrator::tCorrection tToneInputCalibrator::correct(std::span<const tPointGrid::tPoint> points) {
  // A tone of 2 V read as 1.6 V gives a gain of 1.25. A zero reading of 0.01 V then needs an
  // offset of -0.0125 V, as the offset is added after the gain.
  const f64 gain = points[tone].reference / points[tone].reading;
  return {gain, -points[zero].reading * gain};
}

f64 getGainOf(const tInterval& range, const tInterval& reference) {
  // A smaller range has the higher gain: against a reference of 10 V, a range of 1 V gives 20 dB.
  return 20 * std::log10(reference.high.toDouble() / range.high.toDouble());
}

const tRange* findRangeByGain(std::span<const tRange> ranges, const tInterval& reference, f64 decibels,
                              Status& status) {
  constexpr f64 tolerance = 0.1;
  std::vector<f64> offered;
  for (const tRange& range : ranges) {
    if (range.interval.high.unit != reference.high.unit) continue;
    offered.push_back(getGainOf(range.interval, reference));
    // The first range within 0.1 dB wins. If none does, the gains collected here go into the error
    // report.
    if (std::abs(offered.back() - decibels) < tolerance) return status.isFatal() ? nullptr : &range;
  }
  raise(status, {code::noSuchRange}, discreteRangeItems(attribute::inputGain, decibels, offered));
  return nullptr;
}
}  // namespace nOSTRA100
