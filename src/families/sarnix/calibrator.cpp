/*
 * Chooses the levels to measure, drives them as raw codes and derives gain and offset from the
 * readings. The constructor fills a table of eleven levels for each output type. outputLevel looks
 * a level up there, drives its code and marks the point as prepared; adjust finds that point and
 * records the reading. When all points of a channel and output type are there, the constants are
 * checked and handed to the loader. A channel may have just one prepared point at a time, which is
 * how adjust knows what a reading belongs to.
 */
#include "families/sarnix/calibrator.h"

#include "analysis/fits.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/internalTask.h"
#include "qxmior/cal/rounding.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kChannels = 8;
// Zero has to stay last: kZero is its index, 10, and also the number of points in front of it that
// the line is fitted to.
constexpr f64 kShares[] = {-1, -0.8, -0.6, -0.4, -0.2, 0.2, 0.4, 0.6, 0.8, 1, 0};  // of the highest level
constexpr u32 kZero = std::size(kShares) - 1;                                      // it alone gives the offset

struct tOutput {
  i32 type = 0;
  u32 reference = 0;  // of the loader
  f64 highest = 0, largestOffset = 0;
};
// The row number, as given by indexOf, is also the index into levels and the output index of the
// grid.
constexpr tOutput kOutputs[] = {{value::voltage, 1, 16, 0.01}, {value::current, 0, 0.02, 1e-5}};
// Any type but voltage gives row 1, so a caller that must refuse other types has to compare the
// type itself, as outputLevel does.
constexpr u32 indexOf(i32 outputType) { return outputType == value::voltage ? 0 : 1; }
}  // namespace

tSarnixCalibrator::tSarnixCalibrator(nQXMRL120::tDriverProxy& driver, tSarnixCalibrationLoader& loader, Status& status)
    : driver(driver), loader(loader), grid(kChannels, std::size(kOutputs), std::size(kShares)) {
  for (const tOutput& output : kOutputs) {
    const f64 scale = loader.getCodesPerUnit(output.reference, status);
    const f64 shift = loader.getCodeOffset(output.reference, status);
    if (status.isFatal()) return;
    for (const f64 share : kShares) {
      // The level is computed back from the rounded code, so that it is what the code stands for.
      // At 1900.3 codes per volt, 3.2 V gives 6080.96, so code 6081 and a level of about 3.200021
      // V.
      const i16 code = roundTo<i16>(share * output.highest * scale + shift);
      levels[indexOf(output.type)].push_back({(code - shift) / scale, code});
    }
  }
}

std::vector<f64> tSarnixCalibrator::getLevels(i32 outputType) const {
  std::vector<f64> values;
  for (const tLevel& level : levels[indexOf(outputType)]) values.push_back(level.value);
  return values;
}

u32 tSarnixCalibrator::findLevel(f64 level, i32 outputType, Status& status) const {
  // Wide enough for small rounding differences in a value from getLevels, yet far below the
  // distance between neighbouring levels, which is about 0.004 A for current.
  constexpr f64 tolerance = 1e-7;
  const auto& known = levels[indexOf(outputType)];
  const auto found =
      std::ranges::find_if(known, [=](const tLevel& one) { return std::abs(one.value - level) < tolerance; });
  if (found != known.end()) return static_cast<u32>(found - known.begin());
  raise(status, {code::levelNotInTable}, property(report::outputType, attribute::outputType, outputType),
        item(report::requestedValue, level));
  return 0;
}

void tSarnixCalibrator::outputLevel(const Wide& list, std::span<const u32> channels, i32 outputType, f64 level,
                                    Status& status) {
  using enum tPointGrid::eState;
  const u32 output = indexOf(outputType), point = findLevel(level, outputType, status);
  if (kOutputs[output].type != outputType) raise(status, {code::selectorOutOfRange});
  for (const u32 channel : channels) {
    // All channels are checked before anything is driven. A point that is already measured is
    // refused, and so is a channel that still waits for a reading.
    const bool isTaken = grid.at(channel, output, point, status).state == taken;
    if (isTaken || grid.isAnyPrepared(channel)) raise(status, {code::calibrationFailed});
  }
  if (status.isFatal()) return;
  drive(list, channels.size(), outputType, levels[output][point].code, status);
  for (const u32 channel : channels) {
    // Points are marked only after driving has succeeded, so a failed attempt does not leave the
    // channel waiting for a reading.
    if (status.isNotFatal()) grid.at(channel, output, point, status) = {prepared, levels[output][point].value};
  }
}

void tSarnixCalibrator::drive(const Wide& list, std::size_t channelCount, i32 outputType, i16 code, Status& status) {
  tInternalTask task;
  // Set up before create, so that the task is destroyed on every way out, also when creating it
  // fails.
  AtExit end(status, [&](Status& own) { task.destroy(own); });
  task.create(driver,
              {.channels = list,
               .channelType = value::analogOutput,
               .measurement = outputType,
               .timing = value::onDemand,
               .samples = 1},
              status);
  // The constants are written as whole values, not as changes to the present ones, so the
  // measurement has to show the output without its correction.
  task.setChannel(attribute::bypassCalibration, u32{1}, status);
  task.setOutputRange(kOutputs[indexOf(outputType)].highest, 0, status);
  // Every channel gets the same code. The cast keeps the bits, so code -1 is written as 0xFFFF.
  task.writeCodes(std::vector<u16>(channelCount, static_cast<u16>(code)), status);
}

void tSarnixCalibrator::adjust(u32 channel, f64 measured, Status& status) {
  using enum tPointGrid::eState;
  // The caller does not say whether a reading is volts or amperes; the prepared point decides it.
  for (u32 output = 0; output < std::size(kOutputs); ++output) {
    const auto points = grid.getPoints(channel, output, status);
    const auto found = std::ranges::find(points, prepared, &tPointGrid::tPoint::state);
    if (found == points.end()) continue;
    grid.take(channel, output, static_cast<u32>(found - points.begin()), found->reference, measured, status);
    if (grid.isComplete(channel, output)) writeConstants(channel, output, status);
    return;
  }
  raise(status, {code::stepNotPrepared});
}

void tSarnixCalibrator::writeConstants(u32 channel, u32 output, Status& status) {
  const auto& [type, reference, highest, largestOffset] = kOutputs[output];
  std::vector<f64> wanted, measured;
  for (const tPointGrid::tPoint& point : grid.getPoints(channel, output, status)) {
    wanted.push_back(point.reference);
    measured.push_back(point.reading);
  }
  if (status.isFatal()) return;
  // The readings are x and the wanted levels y, so the slope is the factor to apply to a level: an
  // output that gives 10.01 V for 10 V and 0 V for 0 V needs about 0.999.
  const f64 gain = analysis::fitLine(std::span(measured).first(kZero), std::span(wanted).first(kZero)).slope;
  // The fit's own intercept is not used. A reading of 0.002 V at zero gives an offset of -0.002 V,
  // which belongs in front of the gain, as setAOOffset expects.
  const f64 offset = -measured[kZero];
  const bool isGood = 0.99 <= gain && gain <= 1.01 && std::abs(offset) <= largestOffset;  // a fit may be no number
  // The outcome is noted in the grid before the error is raised, and a bad result leaves the
  // loader's constants alone.
  grid.setWritten(channel, output, isGood, status);
  if (!isGood) return raise(status, {code::calibrationFailed});
  loader.setAOGain(gain, channel, type, status);
  loader.setAOOffset(offset, channel, type, status);
}
}  // namespace nOSTRA100
