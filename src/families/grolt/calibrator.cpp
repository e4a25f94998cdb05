/*
 * Turns voltages applied from outside into gain and offset constants. A setup checks the wanted
 * range against the driver, keeps it as the current step and opens its places in one of two grids,
 * for voltages or for bridges. Each adjust then measures one point with calibration bypassed, and
 * a channel that has all points of the range gets a fitted line and its constants. Voltages come
 * first, because bridge readings rest on excitations measured through the widest voltage range. A
 * new voltage setup therefore bars bridge setups until the excitations have been calibrated again.
 */
#include "families/grolt/calibrator.h"

#include <algorithm>
#include <cmath>

#include "foundation/numbers.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/channelLists.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/deviceChannels.h"

namespace nOSTRA100 {
using enum tPointGrid::eState;

namespace {
constexpr u32 kWidest = 3;                                             // range of 10 V
constexpr f64 kVoltageHighs[] = {0.1, 0.2, 0.5, 10};                   // volts
// The position in this table is the range number. Each group of four corresponds to the same input
// voltages: 0.04 at 2.5 V and 0.01 at 10 V are both 0.1 V. All eight values differ by more than
// the tolerance of the search in setup, so the value alone identifies the range.
constexpr f64 kBridgeHighs[] = {0.04, 0.08, 0.2,  4,                   // volts per volt, up to 2.5 V of excitation
                                0.01, 0.02, 0.05, 1};                  // and above
constexpr f64 kLargestOffsets[] = {0.000365, 0.0005, 0.00084, 0.012};  // volts
constexpr f64 kHighestOfFirst = 2.5;                                   // volts of excitation
}  // namespace

tGroltCalibrator::tGroltCalibrator(nQXMRL120::tDriverProxy& driver, tGroltCalibrationLoader& loader, u32 resolution,
                                   std::vector<Wide> names)
    : driver(driver), loader(loader), resolution(resolution), names(std::move(names)) {}

// Neighbours are the pairs 0 and 1, 2 and 3 and so on: flipping the lowest bit turns 6 into 7 and
// 7 into 6.
std::vector<Name> tGroltCalibrator::getNames(tGroup channels, bool isNeighbour) const {
  std::vector<Name> found;
  for (const u32 channel : channels) found.push_back(names[isNeighbour ? channel ^ 1 : channel]);
  return found;
}

Wide tGroltCalibrator::getList(tGroup channels, bool isNeighbour, Status& status) const {
  std::vector<Wide> found;
  for (const Name& name : getNames(channels, isNeighbour)) found.emplace_back(name);
  Wide list;
  if (status.isNotFatal()) nQXMSAI100::cpVectorToStringWc(found, list, status);
  return list;
}

// Rate and sample count are equal, which makes the task one second long. Without calibration the
// readings are raw, as needed to derive new constants, and the excitation follows the DAC code set
// on the channel instead of the stored one.
void tGroltCalibrator::createTask(tGroup channels, const tStep& settings, bool isCalibrated, Status& status) {
  task.create(driver,
              {.channels = getList(channels, false, status),
               .measurement = settings.measurement,
               .rate = kSamples,
               .samples = kSamples},
              status);
  task.setChannel(attribute::excitationValue, settings.excitation, status);
  task.setChannel(attribute::excitationSource, value::internal, status);
  task.setChannel(attribute::inputRangeHigh, settings.high, status);
  task.setChannel(attribute::inputRangeLow, settings.low, status);
  if (settings.measurement == value::bridge) {
    task.setChannel(attribute::bridgeConfiguration, value::fullBridge, status);
    task.setChannel(attribute::shuntCalibrationEnable, u32{0}, status);
  }
  task.setChannel(attribute::bypassCalibration, u32{!isCalibrated}, status);
}

// The neighbours must already be in the task. Settings are limited to their names, so the bridges
// in the same task keep their own range and source.
void tGroltCalibrator::connectNeighbours(tGroup channels, Status& status) {
  const std::vector<Name> neighbours = getNames(channels, true);
  task.setChannel(attribute::inputSource, Name(u"_paired_channel_excitation"), status, neighbours);
  task.setChannel(attribute::inputRangeHigh, kVoltageHighs[kWidest], status, neighbours);
  task.setChannel(attribute::inputRangeLow, -kVoltageHighs[kWidest], status, neighbours);
  task.setChannel(attribute::bypassCalibration, u32{1}, status, neighbours);
}

void tGroltCalibrator::setExcitationCode(u32 channel, u8 code, Status& status) {
  task.setChannel(attribute::excitationDacCode, i32{code}, status, {names[channel]});
}

// The means come in the order in which the channels were added to the task; the callers match them
// to channels by position.
std::vector<f64> tGroltCalibrator::measure(Status& status) {
  const std::vector<f64> samples = task.read(kSamples, 2, status);
  return computeChannelMeans(samples, task.getChannelCount(), status);
}

// The driver may coerce a range to one it supports. A difference of 1e-4 or more is an error that
// lists the permitted limits, negated for the lower one. With bridges these are the four of the
// excitation group: at 5 V they start with 0.01.
void tGroltCalibrator::checkRange(Status& status) {
  const auto check = [&](i32 id, f64 wanted, f64 sign) {
    const f64 coerced = task.getChannel<f64>(id, status);
    if (std::abs(coerced - wanted) < 1e-4 || status.isFatal()) return;
    std::span<const f64> ranges = kVoltageHighs;
    if (isBridge()) ranges = std::span(kBridgeHighs).subspan(step.excitation > kHighestOfFirst ? kRanges : 0, kRanges);
    std::vector<f64> allowed;
    for (const f64 high : ranges) allowed.push_back(sign * high);
    raise(status, {code::valueOutOfRange}, discreteRangeItems(id, wanted, allowed));
  };
  check(attribute::inputRangeHigh, step.high, 1);
  check(attribute::inputRangeLow, step.low, -1);
}

// Wrong requests are refused before the current step is touched. A failure after that empties the
// channel list of the new step.
void tGroltCalibrator::setup(tStep wanted, Status& status) {
  if (wanted.measurement != value::voltage && wanted.measurement != value::bridge)
    raise(status, {code::selectorOutOfRange});
  if (wanted.measurement == value::bridge && !areExcitationsDone) raise(status, {code::voltageStepsFirst});
  if (wanted.measurement == value::voltage && wanted.excitation != 0) {
    raise(status, {code::excitationWithVoltageStep},
          discreteRangeItems(attribute::excitationValue, wanted.excitation, std::vector{0.0}));
  }
  if (status.isFatal()) return;
  step = std::move(wanted);
  createTask(step.channels, step, true, status);
  if (status.isNotFatal()) task->verify(status);
  checkRange(status);
  if (isBridge()) {
    // From here on the excitation is the one the driver settled on, since its number selects the
    // codes, the grid place and the constants.
    step.excitation = task.getChannel<f64>(attribute::excitationValue, status);
    setting = loader.findExcitationSetting(step.excitation, status);
  }
  const std::span<const f64> ranges = isBridge() ? std::span<const f64>(kBridgeHighs) : kVoltageHighs;
  const auto found = std::ranges::find_if(ranges, [&](f64 high) { return std::abs(high - step.high) < 1e-4; });
  if (found == ranges.end()) raise(status, {code::selectorOutOfRange});
  if (status.isNotFatal()) task->commit(status);  // the inputs are in their range while the source is connected
  if (status.isFatal()) return step.channels.clear();

  range = static_cast<u32>(found - ranges.begin());
  step.high = *found;
  step.low = -*found;
  // New voltage constants change what the excitations are measured with, so the bridges have to
  // wait for a new excitation calibration.
  if (!isBridge()) areExcitationsDone = false;
  tPointGrid& grid = getGrid();
  for (const u32 channel : step.channels) {
    // A bridge range that still has prepared points keeps its state and can be continued, while a
    // voltage range in that state is refused. The place of a bridge combines range and excitation:
    // range 6 at setting 7 is 6 * 5 + 7 % 5 = 32.
    const bool isBegun = grid.count(channel, getPlace(), prepared) > 0;
    if (isBegun && !isBridge()) return raise(status, {code::calibrationFailed});
    if (!isBegun) grid.begin(channel, getPlace(), status);
  }
}

void tGroltCalibrator::checkSetUp(i32 missing, Status& status) const {
  if (!getGrid().isBegun(step.channels, getPlace())) raise(status, {missing});
}

// Points lie at 90 % of the range, for 10 V at 9, -9 and 0. Bridges get two points, scaled by the
// smallest measured excitation of the channels, because the same voltage is the largest ratio
// there: 2.4 V and a range of 0.04 give 0.0864 V. A channel with more excitation sees a smaller
// ratio.
std::vector<f64> tGroltCalibrator::getDataPoints(Status& status) const {
  constexpr f64 share = 0.9;
  checkSetUp(code::dataPointsNotSetUp, status);
  if (status.isFatal()) return {};
  if (!isBridge()) return {share * step.high, -share * step.high, 0};
  f32 smallest = std::numeric_limits<f32>::max();
  for (const u32 channel : step.channels) smallest = std::min(smallest, actual[setting][channel]);
  return {share * smallest * step.high, -share * smallest * step.high};
}

void tGroltCalibrator::adjust(f64 volts, Status& status) {
  checkSetUp(code::stepNotPrepared, status);
  const f64 unit = isBridge() ? step.excitation : 1;
  // Half of the range separates the points. In the 10 V range more than 5 V is positive, less than
  // -5 V negative, and everything between, limits included, zero. Bridges at 2.5 V in the range of
  // 0.04 switch at 0.05 V. They have no place for a zero point, so it is refused.
  const ePoint point = volts > unit * step.high / 2 ? positive : volts < unit * step.low / 2 ? negative : zero;
  if (point == zero && isBridge()) raise(status, {code::calibrationFailed});
  if (status.isFatal()) return;
  isBridge() ? takeBridges(point, volts, status) : takeVoltages(point, volts, status);
}

void tGroltCalibrator::takeBridges(ePoint point, f64 volts, Status& status) {
  const tPointGrid before = bridges;
  std::vector<u32> groups[2];  // neighbours measure each other's excitation
  // An input cannot measure its own bridge and its neighbour's excitation in one task, so even and
  // odd channels take turns: 0, 1 and 4 become {0, 4} and {1}.
  for (const u32 channel : step.channels) groups[channel % 2].push_back(channel);
  for (const auto& group : groups) measureBridges(group, point, volts, status);
  // A failed calibration keeps the points taken; any other fatal error restores the grid for both
  // groups.
  const bool isBrokenOff = status.isFatal() && status.code != code::calibrationFailed;
  if (isBrokenOff) bridges = before;  // the tool can try again
  writeConstants(status);
}

void tGroltCalibrator::takeVoltages(ePoint point, f64 volts, Status& status) {
  // If all ranges are written but the excitations are not done, the voltage is not measured again
  // and only the excitation calibration is repeated.
  if (areExcitationsDone || !voltages.isAllWritten()) measureVoltages(point, volts, status);
  if (status.isNotFatal() && voltages.isAllWritten()) calibrateExcitations(status);
}

void tGroltCalibrator::measureVoltages(ePoint point, f64 volts, Status& status) {
  createTask(step.channels, step, false, status);
  const std::vector<f64> means = measure(status);
  for (size_t i = 0; i < step.channels.size() && status.isNotFatal(); ++i)
    voltages.take(step.channels[i], range, point, volts, means[i], status);
  writeConstants(status);
}

void tGroltCalibrator::measureBridges(tGroup channels, ePoint point, f64 volts, Status& status) {
  if (channels.empty()) return;
  createTask(channels, step, false, status);
  // The codes found by the excitation calibration have to be set here, because the bypassed task
  // does not take them from the loader.
  for (const u32 channel : channels) setExcitationCode(channel, codes[setting][channel], status);
  task.addChannels(getList(channels, true, status), value::analogInput, value::voltage, status);
  connectNeighbours(channels, status);
  std::vector<f64> readings = measure(status);
  if (status.isFatal()) return;
  // The bridges were added first, so the rest of the readings are the neighbours', in the same
  // order. They are corrected in place before they serve as divisors: 0.09 V at 2.5 V makes a
  // reference of 0.036 V/V.
  const auto excitations = std::span(readings).subspan(channels.size());
  correct(channels, excitations);
  for (size_t i = 0; i < channels.size() && status.isNotFatal(); ++i)
    bridges.take(channels[i], getPlace(), point, volts / excitations[i], readings[i], status);
}

void tGroltCalibrator::writeConstants(Status& status) {
  for (const u32 channel : step.channels) {  // a bad one does not hold up the others
    if (!getGrid().isComplete(channel, getPlace())) continue;
    withOwnStatus(status, [&](Status& own) { writeConstants(channel, own); });
  }
}

void tGroltCalibrator::writeConstants(u32 channel, Status& status) {
  const auto [gain, offset, error] = getGrid().fitReadings(channel, getPlace());
  // Limits are in volts, while bridge offsets are in volts per volt, hence the division: 0.0005 V
  // at 5 V allows 0.0001.
  const f64 largestOffset = kLargestOffsets[range % kRanges] / (step.excitation > 0 ? step.excitation : 1);
  const bool isGood = 0.975 <= gain && gain <= 1.025 && std::abs(offset) <= largestOffset;
  // The verdict is recorded for a bad fit, too, but its constants are never handed to the loader.
  getGrid().setWritten(channel, getPlace(), isGood, status);
  if (!isGood) return raise(status, {code::calibrationFailed});
  if (!isBridge() && range == kWidest) {
    widest[channel] = {gain, offset};
    // The bridges of its neighbour were measured with the line of before.
    for (u32 place = 0; place < kBridgeRanges * kSlots; ++place) bridges.begin(channel ^ 1, place, status);
  }

  // The constants undo the line. A gain of 1.01 is stored as 2^23 / 1.01, about 8305552. The
  // offset is counted in steps of the full span: with a resolution of 24 bits and 10 V a step is
  // 20 / 2^24 V, so 0.001 V becomes -838, cut towards zero.
  const u32 gainConstant = convertDoubleToU32(0x1p23 / gain, status);
  const i32 offsetConstant = static_cast<i32>(-offset / std::ldexp(2 * step.high, -static_cast<i32>(resolution)));
  const bool isOfFirst = isBridge() && setting < kSlots;
  const auto table = isBridge() ? tGroltEEPROMCalArea::bridge : tGroltEEPROMCalArea::voltage;
  // The bridge table counts ranges from 0 in each excitation group: range 6 at setting 7 is code 2
  // with mode 0. Range 1 at setting 6 would wrap around to 65533.
  const u16 code = static_cast<u16>(isBridge() && !isOfFirst ? range - kRanges : range);  // too large: refused
  loader.setAIGainConstant(gainConstant, table, channel, code, isOfFirst, setting, status);
  loader.setAIOffsetConstant(offsetConstant, table, channel, code, isOfFirst, setting, status);
}

bool tGroltCalibrator::isReadyToCommit(Status& status) const {
  // 8 * (4 + 8 * 5) = 352 places. A count between none and all is reported as an unfinished step,
  // and even a full count is not enough without the excitations.
  constexpr u32 all = kChannels * (kRanges + kBridgeRanges * kSlots);
  u32 finished = 0;
  for (u32 channel = 0; channel < kChannels; ++channel) {
    for (u32 one = 0; one < kRanges; ++one) finished += voltages.isComplete(channel, one);
    for (u32 one = 0; one < kBridgeRanges * kSlots; ++one) finished += bridges.isComplete(channel, one);
  }
  if (finished != 0 && finished != all) setCalibrationStepStatus(finished, all, {}, status);
  if (finished != 0 && !areExcitationsDone) raise(status, {code::calibrationIncomplete});
  return voltages.isReadyToCommit(status, code::calibrationFailed) &&
         bridges.isReadyToCommit(status, code::calibrationFailed);
}
}  // namespace nOSTRA100
