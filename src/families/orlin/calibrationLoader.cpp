#include "families/orlin/calibrationLoader.h"

#include "qxmior/cal/bridgeExcitations.h"

namespace nOSTRA100 {
namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tOrlinCalibrationLoader";

constexpr u8 kNominalCodes[] = {14, 23, 35, 46, 57, 63, 76, 115, 172, 229};  // of each excitation
constexpr f64 kRatePoints[] = {25700, 51200, 102400};

constexpr u32 kChannels = 8, kVoltages = kBridgeVoltages.size(), kRates = std::size(kRatePoints);
constexpr i32 kOutside = code::outsideTable;
constexpr std::array<Axis, 3> kPoint{
    {{8 * kRates * kVoltages, kChannels, kOutside}, {8 * kRates, kVoltages, kOutside}, {8, kRates, kOutside}}};

constexpr Field<f32, 3> kGain{16, kPoint, 125, 148, kSource, same<1.0f>};
constexpr Field<i32, 3> kOffset{20, kPoint, 172, 195, kSource};
constexpr Field<u8, 2> kCode{
    1936, {{{kVoltages, kChannels, kOutside}, {1, kVoltages, kOutside}}}, 217, 236, kSource, kNominalCodes, false};
constexpr std::array<Axis, 2> kCompletion{{{12, kChannels, kOutside}, {4, 3, kOutside}}};
constexpr Field<f32, 2> kQuarterBridge{2016, kCompletion, 276, 276, kSource, same<1.0f>};
constexpr Field<f32, 2> kShunt{2112, {{{8, kChannels, kOutside}, {4, 2, kOutside}}}, 297, 317, kSource, same<1.0f>};
}  // namespace

f32 tOrlinCalibrationLoader::getAIGainConstant(u32 channel, u32 voltage, u32 ratePoint, Status& status) const {
  return kGain.get(external, {channel, voltage, ratePoint}, status);
}
void tOrlinCalibrationLoader::setAIGainConstant(f32 gain, u32 channel, u32 voltage, u32 ratePoint, Status& status) {
  kGain.set(external, {channel, voltage, ratePoint}, gain, status);
}
i32 tOrlinCalibrationLoader::getAIOffsetConstant(u32 channel, u32 voltage, u32 ratePoint, Status& status) const {
  return kOffset.get(external, {channel, voltage, ratePoint}, status);
}
void tOrlinCalibrationLoader::setAIOffsetConstant(i32 offset, u32 channel, u32 voltage, u32 ratePoint, Status& status) {
  kOffset.set(external, {channel, voltage, ratePoint}, offset, status);
}
tOrlinCorrection tOrlinCalibrationLoader::interpolate(u32 channel, u32 voltage, f64 rate, Status& status) const {
  constexpr f64 tolerance = 1e-4, lowest = 25600;
  if (!(rate - lowest > tolerance && rate - kRatePoints[2] <= tolerance)) raise(status, {code::rateWithoutCalibration});
  const u32 from = rate - kRatePoints[1] <= tolerance ? 0 : 1, to = from + 1;
  const f64 part = (rate - kRatePoints[from]) / (kRatePoints[to] - kRatePoints[from]);
  const auto between = [part](f64 first, f64 second) { return std::lerp(first, second, part); };
  return {
      between(getAIGainConstant(channel, voltage, from, status), getAIGainConstant(channel, voltage, to, status)),
      between(getAIOffsetConstant(channel, voltage, from, status), getAIOffsetConstant(channel, voltage, to, status))};
}

u32 tOrlinCalibrationLoader::getExcitationIndex(f64 volts, Status& status) {
  return findBridgeVoltage(volts, {code::selectorOutOfRange, kSource, 111}, status);
}
u8 tOrlinCalibrationLoader::getExcitationConstant(u32 channel, f64 volts, Status& status) const {
  const u32 voltage = getExcitationIndex(volts, status);
  const u8 code = kCode.get(external, {channel, voltage}, status);
  if (voltage != kVoltages - 1 || status.isFatal()) return code;
  // 10 V can need the highest code, which erased ones read as, too. But those are never alone in a channel.
  const auto stored = external.read<std::array<u8, kVoltages>>(kCode.find({channel, 0}, kCode.getLine, status), status);
  return std::ranges::count(stored, 0xFF) > 1 ? code : stored.back();
}
void tOrlinCalibrationLoader::setExcitationConstant(u32 channel, u32 voltage, u8 code, Status& status) {
  kCode.set(external, {channel, voltage}, code, status);
}

void tOrlinCalibrationLoader::setQuarterBridgeConstant(u32 channel, u32 index, f32 value, Status& status) {
  kQuarterBridge.set(external, {channel, index}, value, status);
}
f32 tOrlinCalibrationLoader::getShuntCalAConstant(u32 channel, u32 index, Status& status) const {
  return kShunt.get(external, {channel, index}, status);
}
void tOrlinCalibrationLoader::setShuntCalAConstant(u32 channel, u32 index, f32 value, Status& status) {
  kShunt.set(external, {channel, index}, value, status);
}

void tOrlinCalibrationLoader::fillDefaultConstants(Status& status) {
  kGain.reset(external, status);
  kOffset.reset(external, status);
  kCode.reset(external, status);
  kQuarterBridge.reset(external, status);
  kShunt.reset(external, status);
}
}  // namespace nOSTRA100
