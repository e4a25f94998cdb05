#include "families/r573/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tPXIe_R573CalibrationLoader";
constexpr u32 kChannels = 2, kInputRanges = 6, kOutputRanges = 4, kUnityGain = 0x800000;

constexpr i32 kCouplings[] = {value::dc, value::ac};
constexpr i32 kOutputTerminals[] = {value::differential, value::pseudoDifferential};
u32 indexOf(std::span<const i32> values, i32 wanted) {  // behind the list for any other value, which the fields refuse
  return static_cast<u32>(std::ranges::find(values, wanted) - values.begin());
}

constexpr Axis kInput{144, kChannels}, kInputTerminals{72, 2}, kInputRange{12, kInputRanges};
constexpr Axis kOutput{112, kChannels}, kTerminals{48, std::size(kOutputTerminals)}, kOutputRange{12, kOutputRanges};

constexpr Field<u32> kInterval{.base = 12, .file = kSource};
constexpr Field<u32, 3> kInputGain{
    .base = 38, .axes = {{kInput, kInputTerminals, kInputRange}}, .file = kSource, .nominal = same<kUnityGain>};
constexpr Field<i32, 4> kInputOffset{
    .base = 42, .axes = {{kInput, kInputTerminals, kInputRange, {4, std::size(kCouplings)}}}, .file = kSource};
constexpr Field<u32, 3> kOutputGain{
    .base = 326, .axes = {{kOutput, kTerminals, kOutputRange}}, .file = kSource, .nominal = same<kUnityGain>};
constexpr Field<i32, 3> kOutputOffset{.base = 330, .axes = kOutputGain.axes, .file = kSource};
// The nominal ones lie amid what a calibration accepts.
constexpr Field<f32, 1> kCommonModeWeight{
    .base = 422, .axes = {{kOutput}}, .file = kSource, .nominal = same<8.9836e-5f>};
constexpr Field<f32, 1> kCommonModeOffset{.base = 426, .axes = {{kOutput}}, .file = kSource, .nominal = same<-0.435f>};
constexpr Field<f64, 1> kPhaseOffset{.base = 430, .axes = {{kOutput}}, .file = kSource, .nominal = same<1.6e-4>};
}  // namespace

using tLoader = tPXIe_R573CalibrationLoader;

u32 tLoader::getExternalCalibrationInterval(Status& status) { return kInterval.get(external, {}, status); }

u32 tLoader::getAIGainConstant(u32 area, u32 channel, u32 range, u32 terminals, Status& status) {
  return kInputGain.get(getCalAreaBuffer(area, status), {channel, terminals, range}, status);
}
void tLoader::setAIGainConstant(u32 area, u32 channel, u32 range, u32 terminals, u32 value, Status& status) {
  kInputGain.set(getCalAreaBuffer(area, status), {channel, terminals, range}, value, status);
}
i32 tLoader::getAIOffsetConstant(u32 area, u32 channel, u32 range, u32 terminals, i32 coupling, Status& status) {
  return kInputOffset.get(getCalAreaBuffer(area, status), {channel, terminals, range, indexOf(kCouplings, coupling)},
                          status);
}
void tLoader::setAIOffsetConstant(u32 area, u32 channel, u32 range, u32 terminals, i32 coupling, i32 value,
                                  Status& status) {
  kInputOffset.set(getCalAreaBuffer(area, status), {channel, terminals, range, indexOf(kCouplings, coupling)}, value,
                   status);
}

u32 tLoader::getAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  return kOutputGain.get(getCalAreaBuffer(area, status), {channel, indexOf(kOutputTerminals, terminals), range},
                         status);
}
void tLoader::setAOGainConstant(u32 area, u32 channel, i32 terminals, u32 range, u32 value, Status& status) {
  kOutputGain.set(getCalAreaBuffer(area, status), {channel, indexOf(kOutputTerminals, terminals), range}, value,
                  status);
}
i32 tLoader::getAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, Status& status) {
  return kOutputOffset.get(getCalAreaBuffer(area, status), {channel, indexOf(kOutputTerminals, terminals), range},
                           status);
}
void tLoader::setAOOffsetConstant(u32 area, u32 channel, i32 terminals, u32 range, i32 value, Status& status) {
  kOutputOffset.set(getCalAreaBuffer(area, status), {channel, indexOf(kOutputTerminals, terminals), range}, value,
                    status);
}
f32 tLoader::getAOCommonModeLSBWeight(u32 area, u32 channel, Status& status) {
  return kCommonModeWeight.get(getCalAreaBuffer(area, status), {channel}, status);
}
void tLoader::setAOCommonModeLSBWeight(u32 area, u32 channel, f32 weight, Status& status) {
  kCommonModeWeight.set(getCalAreaBuffer(area, status), {channel}, weight, status);
}
f32 tLoader::getAOCommonModeOffset(u32 area, u32 channel, Status& status) {
  return kCommonModeOffset.get(getCalAreaBuffer(area, status), {channel}, status);
}
void tLoader::setAOCommonModeOffset(u32 area, u32 channel, f32 offset, Status& status) {
  kCommonModeOffset.set(getCalAreaBuffer(area, status), {channel}, offset, status);
}
f64 tLoader::getPhaseOffsetConstant(u32 area, u32 channel, Status& status) {
  return kPhaseOffset.get(getCalAreaBuffer(area, status), {channel}, status);
}
void tLoader::setPhaseOffsetConstant(u32 area, u32 channel, f64 phase, Status& status) {
  kPhaseOffset.set(getCalAreaBuffer(area, status), {channel}, phase, status);
}

static const auto registration = registered<tPXIe_R573CalibrationLoader>("nOSTRA100::tPXIe_R573CalibrationLoader");
}  // namespace nOSTRA100
