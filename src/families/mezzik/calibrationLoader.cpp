#include "families/mezzik/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kChannels = 4, kRanges = 6;
constexpr std::array<Axis, 2> kChannelAndRange{{{8 * kRanges, kChannels}, {8, kRanges}}};

constexpr Field<f32> kReferenceVoltage{.base = 12};
constexpr Field<u32, 2> kGain{.base = 34, .axes = kChannelAndRange};
constexpr Field<i32, 2> kOffset{.base = 38, .axes = kChannelAndRange};
}  // namespace

f32 tMezzikCalibrationLoader::getReferenceVoltage(u32 area, Status& status) {
  return kReferenceVoltage.get(getCalAreaBuffer(area, status), {}, status);
}
void tMezzikCalibrationLoader::setReferenceVoltage(u32 area, f32 volts, Status& status) {
  kReferenceVoltage.set(getCalAreaBuffer(area, status), {}, volts, status);
}
u32 tMezzikCalibrationLoader::getAIGainConstant(u32 area, u32 channel, u32 range, Status& status) {
  return kGain.get(getCalAreaBuffer(area, status), {channel, range}, status);
}
void tMezzikCalibrationLoader::setAIGainConstant(u32 area, u32 channel, u32 range, u32 value, Status& status) {
  kGain.set(getCalAreaBuffer(area, status), {channel, range}, value, status);
}
i32 tMezzikCalibrationLoader::getAIOffsetConstant(u32 area, u32 channel, u32 range, Status& status) {
  return kOffset.get(getCalAreaBuffer(area, status), {channel, range}, status);
}
void tMezzikCalibrationLoader::setAIOffsetConstant(u32 area, u32 channel, u32 range, i32 value, Status& status) {
  kOffset.set(getCalAreaBuffer(area, status), {channel, range}, value, status);
}

u32 tMezzikCalibrationLoader::getCalRangeIndex(u16 rangeCode, Status& status) {
  if (rangeCode >= kRanges) raise(status, {code::selectorOutOfRange});
  return status.isFatal() ? 0 : rangeCode;
}

static const auto registration = registered<tMezzikCalibrationLoader>("nOSTRA100::tMezzikCalibrationLoader");
}  // namespace nOSTRA100
