/*
 * Maps an area, channel and range to the place of a gain or offset constant and reads or writes it
 * there. Each call first fetches the buffer of the area, and the two field descriptions do the
 * rest.
 */
#include "families/mezzik/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kChannels = 4, kRanges = 6;
// Steps in bytes and counts: 48 from channel to channel, 8 from range to range. Channel 2, range 3
// has its gain at 34 + 96 + 24 = 154 and its offset at 158. The last offset ends at 226, the size
// given to the base constructor.
constexpr std::array<Axis, 2> kChannelAndRange{{{8 * kRanges, kChannels}, {8, kRanges}}};

constexpr Field<u32, 2> kGain{.base = 34, .axes = kChannelAndRange, .nominal = same<0x800000u>};
constexpr Field<i32, 2> kOffset{.base = 38, .axes = kChannelAndRange};
}  // namespace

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

static const auto registration = registered<tMezzikCalibrationLoader>("nOSTRA100::tMezzikCalibrationLoader");
}  // namespace nOSTRA100
