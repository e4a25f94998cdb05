/*
 * Measures channels at seven known voltages, fits a line through the mean readings and turns it
 * into gain and offset. prepareRange checks the range, commits a task and begins the points in the
 * grid; takeCalibrationPoint then collects them in whatever order they arrive. When a channel has
 * its last point of a range, writeConstants checks the line and passes the constants to the
 * loader. The channel list, the dense indices and the range index are kept between these calls.
 */
#include "families/lumik/calibrator.h"

#include <algorithm>
#include <cmath>

#include "foundation/numbers.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/deviceChannels.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using enum tPointGrid::eState;

// The columns are the range limit, the lowest and highest slope and the largest intercept in
// volts. On the 10 V range a slope of 0.97 passes and an intercept of 0.02 V does not. The
// position in the table is also the range number given to the loader, so the order matters.
const tLumikCalibrator::tRange tLumikCalibrator::kRanges[2]{{0.1, 0.9625, 1.0375, 0.000278},
                                                            {10, 0.9635, 1.0365, 0.0103}};
const tLumikCalibrator::tRange tLumikCalibrator::kHighVoltageRanges[1]{{42, 0.9153, 1.0847, 0.065}};
constexpr f64 kTolerance = 1e-7;

// The grid takes its size from the ranges, which must therefore stay declared before it: 32
// channels by 1 range above 10 V, by 2 otherwise, with 7 points each.
tLumikCalibrator::tLumikCalibrator(nQXMRL120::tDriverProxy& driver, tLumikCalibrationLoader& loader,
                                   const nOSTRALP100::tDeviceCaps& caps)
    : driver(driver),
      loader(loader),
      caps(caps),
      ranges(caps.input->frontEnd.maximum > 10 ? std::span<const tRange>(kHighVoltageRanges) : kRanges),
      grid(kChannels, static_cast<u32>(ranges.size()), kPoints) {}

// Uses the kept channel list, so that must be set first. 5000 samples at a rate of 5000 cover one
// second.
void tLumikCalibrator::createTask(f64 high, bool isCalibrated, Status& status) {
  constexpr u64 samples = 5000;
  task.create(driver, {.channels = list, .rate = 5000, .samples = samples}, status);
  task.setChannel(attribute::inputRangeHigh, high, status);
  task.setChannel(attribute::inputRangeLow, -high, status);
  task.setChannel(attribute::bypassCalibration, u32{!isCalibrated}, status);
}

// Compares what was asked with what the driver made of it. Asking for 9 V where the driver settles
// on 10 V differs by 1 and raises an error that lists the allowed limits, negated when the sign is
// -1.
void tLumikCalibrator::checkRange(i32 attribute, f64 wanted, f64 coerced, i32 sign, Status& status) const {
  if (std::abs(wanted - coerced) < kTolerance || status.isFatal()) return;
  std::vector<f64> allowed;
  for (const tRange& one : ranges) allowed.push_back(sign * one.high);
  raise(status, {code::valueOutOfRange}, discreteRangeItems(attribute, wanted, allowed));
}

void tLumikCalibrator::prepareRange(const Wide& names, std::vector<u32> indices, f64 maximum, f64 minimum,
                                    Status& status) {
  if (status.isFatal()) return;
  list = names;
  channels = std::move(indices);
  createTask(maximum, true, status);
  // Replaces the negated maximum that createTask has set, so a minimum that does not mirror the
  // maximum is caught by the check below.
  task.setChannel(attribute::inputRangeLow, minimum, status);
  if (status.isNotFatal()) task->verify(status);
  const f64 high = task.getChannel<f64>(attribute::inputRangeHigh, status);
  const f64 low = task.getChannel<f64>(attribute::inputRangeLow, status);
  checkRange(attribute::inputRangeHigh, maximum, high, 1, status);
  checkRange(attribute::inputRangeLow, minimum, low, -1, status);
  if (status.isNotFatal()) task->commit(status);  // the inputs are in their range while the source is connected
  // Searches with the coerced limit and a tolerance, since the value may differ from the table in
  // its last digits.
  const auto found =
      std::ranges::find_if(ranges, [=](const tRange& one) { return std::abs(one.high - high) < kTolerance; });
  if (found == ranges.end()) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return;
  range = static_cast<u32>(found - ranges.begin());
  for (const u32 channel : channels) {
    if (grid.count(channel, range, prepared) > 0) raise(status, {code::calibrationFailed});  // is being measured
    grid.begin(channel, range, status);
  }
}

void tLumikCalibrator::checkPrepared(Status& status) const {
  if (!grid.isBegun(channels, range)) raise(status, {code::stepNotPrepared});
}

f64 tLumikCalibrator::getPoint(u32 point) const {  // from -90 % of the range to 90 %
  // On the 10 V range point 0 is -9 V, point 3 is 0 V and point 6 is 9 V, in steps of 3 V.
  return 0.9 * ranges[range].high * (point / 3.0 - 1);
}

std::vector<f64> tLumikCalibrator::getDataPoints(Status& status) const {
  checkPrepared(status);
  std::vector<f64> points;
  for (u32 point = 0; point < kPoints; ++point) points.push_back(getPoint(point));
  return points;
}

void tLumikCalibrator::takeCalibrationPoint(f64 volts, Status& status) {
  checkPrepared(status);
  if (status.isFatal()) return;
  // Points lie 0.3 of the range limit apart and the tolerance is about 0.129 of it, less than
  // half, so a voltage matches one point at most. On the 10 V range 4 V counts as the 3 V point,
  // while 4.5 V is 1.5 V from both neighbours and matches none.
  const f64 tolerance = 0.9 * ranges[range].high / 7;
  u32 point = 0;
  while (point < kPoints && !(std::abs(getPoint(point) - volts) < tolerance)) ++point;
  // There is no return here: the loop that stores the means tests the status, so an index past the
  // last point does not reach the grid.
  if (point == kPoints) raise(status, {code::selectorOutOfRange});
  constexpr u32 samples = 5000;
  // Reads with calibration bypassed, because the new constants must describe the raw input and not
  // correct the old ones.
  createTask(ranges[range].high, false, status);
  const std::vector<f64> readings = task.read(samples, 2, status);
  // On the 10 V range this is about 2.4 microvolts below 10 V. A single reading beyond it fails
  // the point for all channels of the list.
  const f64 end = ranges[range].high * (1 - 0x1p-22);  // volts; whatever lies beyond reads the same
  if (std::ranges::any_of(readings, [=](f64 reading) { return std::abs(reading) > end; }))
    raise(status, {code::calibrationFailed});
  const auto means = computeChannelMeans(readings, static_cast<u32>(channels.size()), status);
  // The means are matched by position, so the dense indices must be in the order of the channel
  // list. The applied voltage is stored, not the nominal one, so the fit uses the true value.
  for (size_t i = 0; i < channels.size() && status.isNotFatal(); ++i) {
    grid.take(channels[i], range, point, volts, means[i], status);
  }
  for (const u32 channel : channels) {  // a bad one does not hold up the others
    if (!grid.isComplete(channel, range)) continue;
    withOwnStatus(status, [&](Status& own) { writeConstants(channel, own); });
  }
}

// The line gives the reading as slope times volts plus intercept, and the constants undo it. A
// slope of 0.98 yields a gain of 2^23 / 0.98, about 8559804.
void tLumikCalibrator::writeConstants(u32 channel, Status& status) {
  const auto [slope, intercept, error] = grid.fitReadings(channel, range);
  const tRange& limits = ranges[range];
  const bool isGood =
      limits.lowestSlope <= slope && slope <= limits.highestSlope && std::abs(intercept) <= limits.largestIntercept;
  // The verdict is recorded before the return, so the grid learns of bad channels too.
  grid.setWritten(channel, range, isGood, status);
  if (!isGood) return raise(status, {code::calibrationFailed});
  // With a resolution of 24 on the 10 V range a code is 20 V / 2^24, about 1.19 microvolts. An
  // intercept of 0.001 V then gives an offset of -838, as the cast drops the fraction.
  const f64 voltsPerCode = std::ldexp(2 * limits.high, -static_cast<i32>(caps.input->resolution));
  loader.setAIGainConstant(convertDoubleToU32(0x1p23 / slope, status), channel, static_cast<u16>(range), status);
  loader.setAIOffsetConstant(static_cast<i32>(-intercept / voltsPerCode), channel, static_cast<u16>(range), status);
}

bool tLumikCalibrator::isReadyToCommit(Status& status) const {
  u32 takenPoints = 0, neededPoints = 0;
  for (u32 channel = 0; channel < kChannels; ++channel) {
    u32 ofChannel = 0, idlePoints = 0;
    for (u32 one = 0; one < ranges.size(); ++one) {
      ofChannel += grid.count(channel, one, taken);
      idlePoints += grid.count(channel, one, idle);
    }
    takenPoints += ofChannel;
    const u32 all = kPoints * static_cast<u32>(ranges.size());
    // A channel with at least one point that is not idle owes the points of all ranges. With two
    // ranges that is 14, so a channel with one range taken reports 7 of 14, while untouched
    // channels add nothing.
    if (idlePoints != all) neededPoints += all;
  }
  if (takenPoints != 0 && takenPoints != neededPoints) setCalibrationStepStatus(takenPoints, neededPoints, {}, status);
  return grid.isReadyToCommit(status, code::calibrationFailed);
}
}  // namespace nOSTRA100
