#include "families/zaphel/outputCalibrator.h"

#include <cmath>

#include "families/zaphel/outputDelay.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/rounding.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using nOSTRALP100::tRange;

namespace {
constexpr u32 kExternal = value::externalCalibrationArea, kSelf = value::selfCalibrationArea;
constexpr u32 kBothAreas[] = {kExternal, kSelf};
constexpr f64 kUnity = 0x1p22, kGainLimit = 0.1;
constexpr u32 kChannels = 2, kSlots = 6;
enum eLevel : u32 { negative, zero, positive, levelCount };
constexpr u32 kReferenceChannel = 0, kReferenceSlot = 0;  // the range of 10 V between both terminals
}  // namespace

const tRange* findOutputRange(const nOSTRALP100::tDeviceCaps& caps, f64 decibels, Status& status) {
  constexpr f64 tolerance = 0.1;
  for (const tRange& range : caps.output->ranges) {
    const f64 gain = 20 * std::log10(range.interval.high.toDouble() / caps.output->voltageMaximum);
    if (std::abs(gain - decibels) <= tolerance) return status.isFatal() ? nullptr : &range;
  }
  raise(status, {code::noSuchRange});
  return nullptr;
}
std::vector<f64> getCalibrationLevels(const tRange& range) {
  const f64 level = getCalibrationLevel(range.code);
  return {-level, 0, level};
}

tZaphelAOCalibrator::tZaphelAOCalibrator(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                                         tZaphelCalibrationLoader& loader, const Wide& deviceName)
    : device(device), caps(caps), loader(loader), deviceName(deviceName), grid(kChannels, kSlots, levelCount) {}

i32 tZaphelAOCalibrator::computeOffsetCode(f64 volts, const tRange& range) const {
  const f64 span = (range.interval.high.toDouble() - range.interval.low.toDouble()) * caps.output->fullScale;
  return roundTo<i32>(volts / std::ldexp(span, -static_cast<int>(caps.output->resolution)));
}

void tZaphelAOCalibrator::selfCalibrate(Status& status) {
  calibrateLevels(status);
  calibrateZaphelOutputDelays(device, caps, loader, deviceName, {{kSelf}}, status);
}

void tZaphelAOCalibrator::calibrateLevels(Status& status) {
  AtExit rest(status, [&](Status& own) { driveOutputsToZero(device, deviceName, own); });
  tInternalTask converter, output;
  AtExit endConverter(status, [&](Status& own) { converter.destroy(own); });
  AtExit endOutput(status, [&](Status& own) { output.destroy(own); });
  createConverter(converter, device, deviceName, status);
  const f64 ground = readBack(converter, u"_aognd_vs_aognd", status);
  const f64 span = readBack(converter, u"_5Vref_vs_aognd", status) - readBack(converter, u"_aognd_vs_5Vref", status);
  const f64 factor = 2 * loader.getReferenceVoltage(kExternal, status) / span;
  if (!(std::abs(1 - factor) <= 0.05 && std::abs(factor * ground) <= 0.15)) {
    raise(status, {code::selfCalibrationOutside});
  }
  forEachOutputRange(caps, status, [&](u32 channel, i32 terminals, const tRange& range) {
    createOutputs(output, device, deviceName + u"/" + Wide(caps.connector.outputs[channel].name), terminals, range,
                  status);
    f64 ideal = 0, measured = 0, offset = 0;
    for (const f64 level : getCalibrationLevels(range)) {
      driveLevel(output, level, status);
      const tReadBack volts = readBackOutput(converter, channel, status);
      const f64 difference = (volts.positive - volts.negative) * factor;  // without the converter's own offset
      if (level == 0) offset = difference / 2;
      if (level != 0) measured += std::abs(difference);
      ideal += 2 * std::abs(level);
    }
    const f64 gain = ideal / measured;
    if (!(std::abs(gain - 1) <= kGainLimit)) raise(status, {code::selfCalibrationOutside});
    loader.setAOGainConstant(kSelf, channel, terminals, range.code, roundTo<u32>(gain * kUnity), status);
    loader.setAOOffsetConstant(kSelf, channel, terminals, range.code, computeOffsetCode(-offset, range), status);
  });
}

void tZaphelAOCalibrator::setupOutputPoint(const Wide& names, std::span<const u32> channels, f64 level, i32 terminals,
                                           f64 decibels, Status& status) {
  const tRange* range = findOutputRange(caps, decibels, status);
  nOSTRALP100::tConnectorCaps::getTerminalConfigurationIndex(terminals, status);
  for (const u32 channel : channels) {
    if (grid.isAnyPrepared(channel)) raise(status, {code::calibrationFailed});
  }
  if (status.isFatal()) return;
  const auto levels = getCalibrationLevels(*range);
  const f64 tolerance = 0.001 * range->interval.high.toDouble();
  const auto found = std::ranges::find_if(levels, [=](f64 one) { return std::abs(one - level) <= tolerance; });
  if (found == levels.end()) return raise(status, {code::levelNotInTable});

  tInternalTask outputs;
  createOutputs(outputs, device, names, terminals, *range, status);
  driveLevel(outputs, *found, status);
  outputs.destroy(status);  // whatever fails until here can be repeated
  current = {range, terminals, loader.getRangeSlot(range->code, terminals, status),
             static_cast<u32>(found - levels.begin())};
  for (const u32 channel : channels) {
    tPointGrid::tPoint& point = grid.at(channel, current.slot, current.level, status);
    if (status.isNotFatal()) point = {tPointGrid::eState::prepared, *found};
    grid.setWritten(channel, current.slot, false, status);
  }
}

void tZaphelAOCalibrator::adjustOutputPoint(u32 channel, f64 measured, Status& status) {
  tPointGrid::tPoint& point = grid.at(channel, current.slot, current.level, status);
  if (point.state != tPointGrid::eState::prepared) raise(status, {code::stepNotPrepared});
  grid.take(channel, current.slot, current.level, point.reference, measured, status);
  if (status.isFatal()) return;
  if (channel == kReferenceChannel && current.slot == kReferenceSlot && current.level != zero) {
    withOwnStatus(status, [&](Status& own) { measureReference(own); });
    const bool isCutOff = status.isFatal() && status.code != code::readBackInaccurate;
    if (isCutOff) point.state = tPointGrid::eState::prepared;  // the tool can tell its reading again
  }
  if (status.isNotFatal() && grid.isComplete(channel, current.slot)) writeConstants(channel, status);
}

// The instrument knows what the output drives. So it tells what the converter makes of it, and of the reference.
void tZaphelAOCalibrator::measureReference(Status& status) {
  reference = 0;
  tInternalTask converter;
  AtExit end(status, [&](Status& own) { converter.destroy(own); });
  createConverter(converter, device, deviceName, status);
  ownReadings[current.level] = readBackOutput(converter, kReferenceChannel, status);
  const auto points = grid.getPoints(kReferenceChannel, kReferenceSlot, status);
  if (status.isFatal()) return;
  for (const eLevel level : {negative, positive}) {
    if (points[level].state != tPointGrid::eState::taken) return;
  }
  f64 sum = 0;
  for (const tReadBack& volts : ownReadings) sum += std::abs(volts.positive) + std::abs(volts.negative);
  const f64 factor = 2 * (points[positive].reading - points[negative].reading) / sum;
  const f64 ground = readBack(converter, u"_aognd_vs_aognd", status) * factor;
  const f64 span = readBack(converter, u"_5Vref_vs_aognd", status) - readBack(converter, u"_aognd_vs_5Vref", status);
  const f64 volts = span * factor / 2;
  const bool isGood = std::abs(factor - 1) <= 0.013 && std::abs(ground) <= 0.05 && std::abs(volts - 5) < 0.01;
  if (!isGood) raise(status, {code::readBackInaccurate});
  if (status.isNotFatal()) reference = static_cast<f32>(volts);
}

void tZaphelAOCalibrator::writeConstants(u32 channel, Status& status) {
  constexpr i32 offsetLimits[] = {10000, 28000, 210000};  // by range code
  const auto& [range, terminals, slot, level] = current;
  const auto points = grid.getPoints(channel, slot, status);
  const f64 gain =
      (points[positive].reference - points[negative].reference) / (points[positive].reading - points[negative].reading);
  const i32 offset = computeOffsetCode(-points[zero].reading, *range);
  if (!(std::abs(gain - 1) <= kGainLimit)) raise(status, {code::gainBeyondLimit});
  if (!(std::abs(f64(offset)) <= offsetLimits[range->code - 1])) raise(status, {code::offsetBeyondLimit});
  for (const u32 area : kBothAreas) {
    loader.setAOGainConstant(area, channel, terminals, range->code, roundTo<u32>(gain * kUnity), status);
    loader.setAOOffsetConstant(area, channel, terminals, range->code, offset, status);
  }
  grid.setWritten(channel, slot, true, status);
}

bool tZaphelAOCalibrator::isReadyToCommit(Status& status) const {
  if (!grid.isAllWritten() || reference == 0) raise(status, {code::calibrationIncomplete});
  return status.isNotFatal();
}
void tZaphelAOCalibrator::completeConstants(Status& status) {
  calibrateZaphelOutputDelays(device, caps, loader, deviceName, kBothAreas, status);
  for (const u32 area : kBothAreas) loader.setReferenceVoltage(area, reference, status);
}
}  // namespace nOSTRA100
