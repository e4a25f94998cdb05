#include "families/zaphel/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tZaphelCalibrationLoader";
constexpr u32 kChannels = 2, kRanges = 3;
constexpr std::array<Axis, 2> kChannelAndSlot{{{48, kChannels}, {8, 2 * kRanges}}};

constexpr Field<u32> kInterval{.base = 12, .file = kSource};
constexpr Field<u64> kDueTime{.base = 16, .file = kSource};
constexpr Field<f64, 2> kPhase{.base = 38, .axes = kChannelAndSlot, .file = kSource, .nominal = same<2e-4>};
constexpr Field<u32, 2> kGain{.base = 134, .axes = kChannelAndSlot, .file = kSource, .nominal = same<1u << 22>};
constexpr Field<i32, 2> kOffset{.base = 138, .axes = kChannelAndSlot, .file = kSource};
}  // namespace

using tLoader = tZaphelCalibrationLoader;

u32 tLoader::getRangeSlot(u32 range, i32 terminals, Status& status) {
  if (range < 1 || range > kRanges) raise(status, {code::selectorOutOfRange, kSource, 281});
  if (status.isFatal()) return 0;
  return range - 1 + (terminals == value::differential ? 0 : kRanges);
}

u32 tLoader::getAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  const u32 slot = getRangeSlot(range, terminals, status);
  return kGain.get(getCalAreaBuffer(area, status), {channel, slot}, status);
}
void tLoader::setAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, u32 gain, Status& status) {
  const u32 slot = getRangeSlot(range, terminals, status);
  kGain.set(getCalAreaBuffer(area, status), {channel, slot}, gain, status);
}
i32 tLoader::getAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  const u32 slot = getRangeSlot(range, terminals, status);
  return kOffset.get(getCalAreaBuffer(area, status), {channel, slot}, status);
}
void tLoader::setAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, i32 offset, Status& status) {
  const u32 slot = getRangeSlot(range, terminals, status);
  kOffset.set(getCalAreaBuffer(area, status), {channel, slot}, offset, status);
}
f64 tLoader::getPhaseOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  const u32 slot = getRangeSlot(range, terminals, status);
  return kPhase.get(getCalAreaBuffer(area, status), {channel, slot}, status);
}
void tLoader::setPhaseOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, f64 phase, Status& status) {
  const u32 slot = getRangeSlot(range, terminals, status);
  kPhase.set(getCalAreaBuffer(area, status), {channel, slot}, phase, status);
}

u32 tLoader::getExternalCalibrationInterval(Status& status) { return kInterval.get(external, {}, status); }
void tLoader::setDueTime(u64 seconds, Status& status) {
  if (external.isErased()) return;  // it would look calibrated
  kDueTime.set(external, {}, seconds, status);
}

static const auto registration = registered<tZaphelCalibrationLoader>("nOSTRA100::tZaphelCalibrationLoader");
}  // namespace nOSTRA100
