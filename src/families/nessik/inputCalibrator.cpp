/*
 * Calibrates the inputs point by point. The caller selects inputs and a quantity, then calls
 * takePoint for each reference applied; the reading goes into a grid, and once a range has its
 * points the constants are computed and given to the loader. Voltages come before charge, because
 * a charge reading is corrected with the voltage gain already found. isReadyToCommit finally tells
 * whether the grids are complete enough to be kept.
 */
#include "families/nessik/inputCalibrator.h"

#include <cmath>

#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/channelLists.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/rounding.h"

namespace nOSTRA100 {
using nOSTRALP100::tRange;
using eState = tPointGrid::eState;

// Starts with every input selected for voltage, so points can be taken without calling select. The
// grids take their size from names, which therefore has to stay declared before them.
tNessikAICalibrator::tNessikAICalibrator(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tFrontEndCaps& frontEnd,
                                         tNessikCalibrationLoader& loader, std::vector<Wide> given)
    : tToneInputCalibrator(driver),
      frontEnd(frontEnd),
      loader(loader),
      names(std::move(given)),
      voltages(static_cast<u32>(names.size()), kRanges, pointCount),
      charges(static_cast<u32>(names.size()), 1, 1) {
  Status dropped;
  nQXMSAI100::cpVectorToStringWc(names, list, dropped);
  for (u32 channel = 0; channel < names.size(); ++channel) channels.push_back(channel);
}

// The parameter names is the text list of the chosen inputs and hides the member of that name.
// Nothing is changed until the checks have passed, so a refused call leaves the former selection
// in force.
void tNessikAICalibrator::select(const Wide& names, std::vector<u32> indices, i32 wanted, Status& status) {
  const bool isKnown = wanted == value::voltage || (wanted == value::charge && frontEnd.charge);
  if (!isKnown) raise(status, {code::selectorOutOfRange});
  if (wanted == value::charge && isKnown) checkVoltages(status);
  if (status.isFatal()) return;
  list = names;
  channels = std::move(indices);
  measurement = wanted;
}

// Gathers the missing points over all ranges and inputs before raising, so that one error tells
// the user everything still to be measured. A missing zero point is reported as DC coupling, a
// missing tone as AC.
void tNessikAICalibrator::checkVoltages(Status& status) const {
  struct tMissing {
    u32 channel;
    i32 coupling;
    f64 decibels;
  };
  std::vector<tMissing> missing;
  for (u32 range = 0; range < kRanges; ++range) {
    const f64 decibels = getGainOf(frontEnd.ranges[range].interval, frontEnd.reference);
    for (u32 channel = 0; channel < names.size(); ++channel) {
      const auto points = voltages.getPoints(channel, range, status);
      if (status.isFatal()) return;
      if (points[zero].state != eState::taken) missing.push_back({channel, value::dc, decibels});
      if (points[tone].state != eState::taken) missing.push_back({channel, value::ac, decibels});
    }
  }
  if (missing.empty()) return;
  raise(status, {code::voltagePointsMissing}, [&](Description& description, Status& own) {
    for (const tMissing& one : missing) {
      item(report::channelList, names[one.channel])(description, own);
      property(report::relatedAttribute, attribute::coupling)(description, own);
      property(report::value, attribute::coupling, one.coupling)(description, own);
      property(report::relatedAttribute, attribute::inputGain)(description, own);
      item(report::value, one.decibels)(description, own);
      newline(description, own);
    }
  });
}

void tNessikAICalibrator::takePoint(f64 reference, f64 decibels, i32 coupling, Status& status) {
  const tInterval& widest = isCharge() ? frontEnd.ranges.back().interval : frontEnd.reference;
  const tRange* found = findRangeByGain(frontEnd.ranges, widest, decibels, status);
  if (coupling != value::dc && coupling != value::ac) raise(status, {code::calibrationFailed});
  // Code 0 merely keeps the grid lookups below within bounds if no range was found; the fatal
  // status ends the call before anything is measured.
  const u32 range = found ? found->code : 0;
  // With charge selected, a DC point is looked up among the voltages. select has already required
  // the zero points there, so such a call ends in stepAlreadyDone.
  const bool isOfCharge = isCharge() && coupling == value::ac;
  // All chosen inputs are tested before the task is created, so a repeated point for one of them
  // stops the step before the others are measured.
  for (const u32 channel : channels) {
    const auto& point = isOfCharge ? charges.at(channel, 0, 0, status)
                                   : voltages.at(channel, range, coupling == value::dc ? zero : tone, status);
    if (point.state == eState::taken) raise(status, {code::stepAlreadyDone});
  }
  if (status.isFatal()) return;

  createTask(list, measurement, 102400, status);
  task.setChannel(attribute::inputTerminalConfiguration, value::pseudoDifferential, status);
  // The readings have to come uncorrected, since the new constants are derived from them;
  // measureTone applies the voltage gain to charge itself.
  task.setChannel(attribute::bypassCalibration, u32{1}, status);
  task.setChannel(attribute::inputMaximum, found->interval.high.toDouble(), status);
  task.setChannel(attribute::inputMinimum, found->interval.low.toDouble(), status);
  connectOutside(coupling, status);
  // The scaling of the first chosen input serves for all of them.
  const tScaling scaling = task.getScaling(attribute::inputScalingCoefficients, names[channels[0]], status);
  coupling == value::dc ? measureZero(range, reference, status) : measureTone(range, reference, status);
  // Zero and tone may come in either order: the one that completes the range triggers the writing.
  // A failing input ends the loop, and those behind it are not written.
  for (const u32 channel : channels) {
    if (status.isFatal()) return;
    if (isOfCharge) {
      writeCharge(channel, status);
    } else if (voltages.isComplete(channel, range)) {
      writeRange(channel, range, scaling, status);
    }
  }
}

// Takes the mean of the samples as the zero reading. The reference has to be exactly 0, as there
// is no tolerance here.
void tNessikAICalibrator::measureZero(u32 range, f64 reference, Status& status) {
  if (reference != 0) {
    raise(status, {code::referenceOutOfRange}, item(report::givenRms, reference), item(report::expectedRms, 0.0));
  }
  if (status.isFatal()) return;
  const auto levels = computeChannelMeans(readRecord({.toAC = 3500}, status), task.getChannelCount(), status);
  // Reading i belongs to channels[i], so the list and the indices given to select have to be in
  // the same order.
  for (size_t i = 0; i < levels.size(); ++i) voltages.take(channels[i], range, zero, reference, levels[i], status);
}

// Takes the AC RMS of a sine as the reading, after checking both the stated reference and the
// recorded tones.
void tNessikAICalibrator::measureTone(u32 range, f64 reference, Status& status) {
  constexpr tSettlingTimes ofVoltage{.toAC = 3500}, ofCharge{3500, 3500, 3500};
  checkReference(reference, getExpectedRms(status), status);
  if (status.isFatal()) return;
  const auto record = readRecord(isCharge() ? ofCharge : ofVoltage, status);
  checkTones(record, status);
  const auto levels = computeChannelAcRms(record, task.getChannelCount(), status);
  for (size_t i = 0; i < levels.size(); ++i) {
    if (isCharge()) {  // behind the amplifier it is a voltage, whose gain this session has found
      const f64 gain = loader.getAIGainConstant(value::externalCalibrationArea, channels[i], range, status);
      // A gain constant 1 % above its nominal value raises the level by 1 %, so what is left over
      // is the error of the charge amplifier alone.
      const f64 level = levels[i] * gain / loader.getNominalAIGainConstant(range, status);
      // Charge has a single cell for each input, whichever range was used, so a second charge
      // range for the same input counts as a repetition.
      charges.take(channels[i], 0, 0, reference, level, status);
    } else {
      voltages.take(channels[i], range, tone, reference, levels[i], status);
    }
  }
}

// Turns the two points of a range into gain and offset and writes them if both are within limits.
// The verdict is stored in the grid before the early return, so a bad range is on record too.
void tNessikAICalibrator::writeRange(u32 channel, u32 range, const tScaling& scaling, Status& status) {
  constexpr f64 gainLimit = 0.025, offsetLimits[kRanges] = {0.00121, 0.00166, 0.00646, 0.01556};  // volts, by range
  constexpr i32 codesPerStep = 128;                                                               // of the constant
  const auto [gain, offset] = correct(voltages.getPoints(channel, range, status));
  const bool isGood = tCorrection{gain, offset}.isWithin(gainLimit, offsetLimits[range]);
  voltages.setWritten(channel, range, isGood, status);
  if (!isGood) return raise(status, {code::calibrationFailed});
  // Converts the offset from volts to converter codes by undoing the task's scaling.
  const i32 code = roundTo<i32>((offset - scaling.offset) / scaling.weight);
  loader.setAIGainConstant(channel, range, roundTo<u32>(loader.getNominalAIGainConstant(range, status) * gain), status);
  // The integer division cuts towards zero: code 300 gives 2 and -300 gives -2.
  loader.setAIOffsetConstant(channel, range, code / codesPerStep, status);
}

void tNessikAICalibrator::writeCharge(u32 channel, Status& status) {
  constexpr f64 limit = 0.0125;
  const auto& point = charges.at(channel, 0, 0, status);
  const f64 scaler = point.reference / point.reading;
  // A reference of 10 with a reading of 10.1 gives 0.9901 and passes; a reading of 10.2 gives
  // 0.9804 and fails. A reading of zero gives infinity or NaN, and neither passes the comparison.
  const bool isGood = std::abs(scaler - 1) <= limit;
  charges.setWritten(channel, 0, isGood, status);
  if (!isGood) return raise(status, {code::calibrationFailed});
  loader.setAIChargeGainScalerConstant(channel, scaler, status);
}

bool tNessikAICalibrator::isReadyToCommit(Status& status) const {
  u32 ofVoltage = 0, ofCharge = 0;
  for (u32 channel = 0; channel < names.size(); ++channel) {
    for (u32 range = 0; range < kRanges; ++range) ofVoltage += voltages.count(channel, range, eState::taken);
    ofCharge += charges.count(channel, 0, eState::taken);
  }
  const size_t all = names.size();
  // Each quantity is either untouched or finished. With six inputs that means 24 times pointCount
  // points of voltage and 6 of charge; a session without points counts as complete.
  const bool isComplete =
      (ofVoltage == 0 || ofVoltage == pointCount * kRanges * all) && (ofCharge == 0 || ofCharge == all);
  // The findings of the grids are collected apart, so the caller sees the single code
  // calibrationIncomplete in their place.
  Status results;
  voltages.isReadyToCommit(results, code::calibrationFailed);
  charges.isReadyToCommit(results, code::calibrationFailed);
  if (!isComplete || results.isFatal()) raise(status, {code::calibrationIncomplete});
  return status.isNotFatal();
}
}  // namespace nOSTRA100
