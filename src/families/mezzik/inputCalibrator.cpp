/*
 * Works out a gain and an offset for the channels and ranges of the module. selfCalibrate does it
 * in one run from the internal ground and 5 V reference, and writes the self area. adjustRange is
 * called once for each outside signal and stores its readings in the grid; when a range has its
 * points, writeConstants fills both areas. Both routes first create a task over the inputs, and
 * isReadyToCommit finally asks the grid whether the outside points suffice.
 */
#include "families/mezzik/inputCalibrator.h"

#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/deviceChannels.h"
#include "qxmior/cal/rounding.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using nOSTRALP100::tRange;

namespace {
constexpr tSettlingTimes kSettling{.toAC = 3500};
constexpr f64 kUnity = 0x1p23;
constexpr u32 kReferenceRange = 2;  // 10 V: 0 dB
constexpr f64 kGainLimit = 0.075;
// Indexed by range code, not by place in the list of ranges, so the codes must stay within 0 to 5.
constexpr f64 kOffsetLimits[] = {0.153, 0.05, 0.0153, 0.005, 0.002, 0.0015};  // volts, by range
constexpr u32 kExternal = value::externalCalibrationArea, kSelf = value::selfCalibrationArea;
}  // namespace

// The grid is sized from frontEnd, so frontEnd must be declared before it in the class: members
// are initialized in order of declaration.
tMezzikAICalibrator::tMezzikAICalibrator(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps,
                                         tMezzikCalibrationLoader& loader)
    : tToneInputCalibrator(driver),
      caps(caps),
      frontEnd(caps.input->frontEnd),
      loader(loader),
      grid(caps.input->converterCount, static_cast<u32>(frontEnd.ranges.size()), pointCount) {}

void tMezzikAICalibrator::createTask(const Wide& deviceName, Status& status) {
  // adjustRange comes here again for each point, so the names of the last task are dropped first.
  names.clear();
  const Wide inputs = listInputs(deviceName, names, status);
  tToneInputCalibrator::createTask(inputs, value::voltage, caps.dsa->maximumRate, status);
}
std::vector<f64> tMezzikAICalibrator::measureLevels(const Name& signal, Status& status) {
  task.setChannel(attribute::coupling, value::dc, status);
  task.setChannel(attribute::inputSource, signal, status);
  return computeChannelMeans(readRecord(kSettling, status), task.getChannelCount(), status);
}

void tMezzikAICalibrator::selfCalibrate(const Wide& deviceName, Status& status) {
  createTask(deviceName, status);
  if (status.isFatal()) return;
  // Measures with the external constants applied, so the readings are volts that are nearly right
  // and the factors come out close to 1.
  task.setChannel(attribute::bypassCalibration, u32{0}, status);
  task.setChannel(attribute::calibrationArea, value::externalCalibrationArea, status);
  std::vector<std::vector<f64>> grounds;  // volts, of each range and channel
  std::vector<tScaling> scalings;
  u32 reference = 0;
  for (const tRange& range : frontEnd.ranges) {
    // grounds is filled in list order, while the constant is a range code. This remembers the
    // place that belongs to the code.
    if (range.code == kReferenceRange) reference = static_cast<u32>(grounds.size());
    task.setChannel(attribute::inputRangeHigh, range.interval.high.toDouble(), status);
    task.setChannel(attribute::inputRangeLow, range.interval.low.toDouble(), status);
    scalings.push_back(task.getScaling(attribute::inputScalingCoefficients, names[0], status));
    grounds.push_back(measureLevels(u"_aignd_vs_aignd", status));
  }
  // A gain of 0 dB selects the 10 V range, the same one whose ground is subtracted below.
  task.setChannel(attribute::inputGain, 0.0, status);
  std::vector<f64> factors = measureLevels(u"_5Vref_vs_aignd", status);
  const f64 volts = loader.getReferenceVoltage(kExternal, status);
  // Stops before the division, because after an error the lists may be too short to index.
  if (status.isFatal()) return;
  for (u32 channel = 0; channel < factors.size(); ++channel) {
    // With 5 V stored, a reading of 4.99 V and a ground of 0.01 V, the factor is 5 / 4.98 = 1.004.
    // Found in the reference range, it is then used for the other ranges too, with their own
    // grounds.
    factors[channel] = volts / (factors[channel] - grounds[reference][channel]);
  }
  for (u32 i = 0; i < frontEnd.ranges.size(); ++i) {
    calibrateRange(frontEnd.ranges[i].code, factors, grounds[i], scalings[i], status);
  }
}

// The measurement went through the constants of the external area. The new ones correct what they leave.
void tMezzikAICalibrator::calibrateRange(u32 range, std::span<const f64> factors, std::span<const f64> grounds,
                                         const tScaling& scaling, Status& status) {
  for (u32 channel = 0; channel < factors.size(); ++channel) {
    const f64 factor = factors[channel];
    const u32 gain = roundTo<u32>(loader.getAIGainConstant(kExternal, channel, range, status) * factor);
    // For a factor of 1.004, a ground of 0.001 V, a weight of 0.000001 V and no scaling offset,
    // this is -1004 codes. An old offset of 100 then becomes 100.4 - 1004, rounded to -904.
    const i32 correction = roundTo<i32>((-grounds[channel] * factor - scaling.offset) / scaling.weight);
    const i32 offset =
        roundTo<i32>(loader.getAIOffsetConstant(kExternal, channel, range, status) * factor + correction);
    // Checks the rounded constants, turned back into a ratio and volts, so the limits apply to
    // what is stored.
    const tCorrection result{gain / kUnity, offset * scaling.weight + scaling.offset};
    if (!result.isWithin(kGainLimit, kOffsetLimits[range])) {
      // No return is needed: after an error the loader writes nothing, neither for this channel
      // nor for later ones.
      raise(status, {code::calibrationFailed});
    }
    loader.setAIGainConstant(kSelf, channel, range, gain, status);
    loader.setAIOffsetConstant(kSelf, channel, range, offset, status);
  }
}

void tMezzikAICalibrator::adjustRange(const Wide& deviceName, f64 reference, f64 decibels, i32 coupling,
                                      Status& status) {
  const tRange* range = findRangeByGain(frontEnd.ranges, frontEnd.reference, decibels, status);
  // Code 0 merely keeps the grid lookup below within bounds when no range was found.
  const u32 index = range ? range->code : 0;
  if (coupling != value::dc && coupling != value::ac) raise(status, {code::calibrationFailed});
  const ePoint point = coupling == value::dc ? zero : tone;
  // Channel 0 stands for the rest, because one call measures the channels together. A point
  // already taken is refused, not overwritten.
  if (grid.at(0, index, point, status).state == tPointGrid::eState::taken) raise(status, {code::stepAlreadyDone});
  createTask(deviceName, status);
  if (status.isFatal()) return;
  // Stored constants are bypassed here, since writeConstants computes complete new ones and not
  // corrections to the old.
  task.setChannel(attribute::bypassCalibration, u32{1}, status);
  task.setChannel(attribute::inputGain, decibels, status);
  connectOutside(coupling, status);
  const tScaling scaling = task.getScaling(attribute::inputScalingCoefficients, names[0], status);
  coupling == value::dc ? measureZero(index, reference, status) : measureTone(index, reference, status);
  if (status.isFatal()) return;
  if (grid.isComplete(0, index)) writeConstants(index, scaling, status);
  // Measuring errors have returned above, so this concerns writeConstants. A failed calibration
  // keeps its points; another error clears this one for the channels.
  const bool isCutOff = status.isFatal() && status.code != code::calibrationFailed;
  // A fresh status, because the caller's already holds the error that must be reported.
  Status dropped;
  for (u32 channel = 0; isCutOff && channel < names.size(); ++channel) {
    grid.at(channel, index, point, dropped) = {};  // the tool can try again
  }
}

void tMezzikAICalibrator::measureZero(u32 range, f64 reference, Status& status) {
  // The outside signal for the DC point has to be exactly 0 V, as its reading serves as the
  // offset.
  if (reference != 0) raise(status, {code::calibrationFailed});
  const auto levels = computeChannelMeans(readRecord(kSettling, status), task.getChannelCount(), status);
  for (u32 channel = 0; channel < levels.size(); ++channel) {
    grid.take(channel, range, zero, reference, levels[channel], status);
  }
}
void tMezzikAICalibrator::measureTone(u32 range, f64 reference, Status& status) {
  constexpr f64 highest = 6.3;  // volts RMS, which outside tools put out
  // An expected 7.07 V RMS is capped to 6.3 V, while an expected 0.7 V stays as it is.
  checkReference(reference, std::min(getExpectedRms(status), highest), status);
  const auto record = readRecord(kSettling, status);
  checkTones(record, status);
  const auto levels = computeChannelAcRms(record, task.getChannelCount(), status);
  for (u32 channel = 0; channel < levels.size(); ++channel) {
    grid.take(channel, range, tone, reference, levels[channel], status);
  }
}

void tMezzikAICalibrator::writeConstants(u32 range, const tScaling& scaling, Status& status) {
  // Results are computed and checked for the channels before anything is written, so one bad
  // channel keeps the whole range from being stored.
  std::vector<tCorrection> results;
  for (u32 channel = 0; channel < names.size() && status.isNotFatal(); ++channel) {
    results.push_back(correct(grid.getPoints(channel, range, status)));
    if (!results.back().isWithin(kGainLimit, kOffsetLimits[range])) raise(status, {code::calibrationFailed});
  }
  bool isLast = true;
  for (u32 other = 0; other < frontEnd.ranges.size(); ++other) isLast &= grid.isComplete(0, other);
  // Done once the points of the ranges are complete, because it needs the correction of the 10 V
  // range. It changes the task's gain and source, which is harmless now that the readings are
  // taken.
  if (isLast) writeReference(status);
  for (u32 channel = 0; channel < results.size(); ++channel) {
    // A gain of 1.01 becomes 1.01 * 8388608, rounded to 8472494. An offset of 0.001 V with a
    // weight of 0.000001 V and no scaling offset becomes 1000 codes.
    const u32 gain = roundTo<u32>(results[channel].gain * kUnity);
    const i32 offset = roundTo<i32>((results[channel].offset - scaling.offset) / scaling.weight);
    // The self area gets the same values, so older self-calibration constants do not outlive the
    // new external ones.
    for (const u32 area : {kExternal, kSelf}) {
      loader.setAIGainConstant(area, channel, range, gain, status);
      loader.setAIOffsetConstant(area, channel, range, offset, status);
    }
  }
  for (u32 channel = 0; channel < results.size(); ++channel) grid.setWritten(channel, range, true, status);
}

void tMezzikAICalibrator::writeReference(Status& status) {
  task.setChannel(attribute::inputGain, 0.0, status);
  const auto levels = measureLevels(u"_5Vref_vs_aignd", status);
  if (status.isFatal()) return;
  // The task still bypasses the stored constants, so the reading is corrected by hand: 4.95 V with
  // gain 1.01 and offset 0.001 V gives 5.0005 V. selfCalibrate later reads this voltage back.
  const tCorrection right = correct(grid.getPoints(0, kReferenceRange, status));
  loader.setReferenceVoltage(kExternal, static_cast<f32>(levels[0] * right.gain + right.offset), status);
}

bool tMezzikAICalibrator::isReadyToCommit(Status& status) const {
  // Takes the grid's own error, so the caller sees calibrationIncomplete from here. The result is
  // also false if the status was fatal on entry.
  Status points;
  if (!grid.isReadyToCommit(points, code::calibrationIncomplete)) raise(status, {code::calibrationIncomplete});
  return status.isNotFatal();
}
}  // namespace nOSTRA100
