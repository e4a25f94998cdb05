/*
 * Describes the layout of a calibration area with constexpr fields, through which the accessors
 * read and write. Getters of gain, offset and charge scaler pick the buffer by area, while their
 * setters write to the external one. The defaults go through the same fields, so a change of
 * layout is made in one place.
 */
#include "families/nessik/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tNessikCalibrationLoader";
constexpr u32 kChannels = 6;
// The number of entries sets kRanges and with it the stride between channels, so adding one moves
// the stored constants.
constexpr u32 kNominalGains[] = {10745807, 8539603, 8514437, 10703864};  // of each range
constexpr u32 kRanges = std::size(kNominalGains);

constexpr u16 kHighestClockCode = 0xFFF;
constexpr Field<u16> kClockCode{.base = 28, .file = kSource};
// Each axis is a stride in bytes and a count. A gain and its offset alternate every 4 bytes:
// channel 2, range 1 has its gain at 62 + 2 * 32 + 1 * 8 = 134 and its offset at 138.
constexpr Field<u32, 2> kGain{
    .base = 62, .axes = {{{8 * kRanges, kChannels}, {8, kRanges}}}, .file = kSource, .nominal = kNominalGains};
constexpr Field<i32, 2> kOffset{.base = 66, .axes = kGain.axes, .file = kSource};
// Starts right behind the gains and offsets, 62 + 6 * 32 = 254, and ends at 254 + 6 * 8 = 302, the
// size given to the base class.
constexpr Field<f64, 1> kChargeScaler{.base = 254, .axes = {{{8, kChannels}}}, .file = kSource, .nominal = same<1.0>};
}  // namespace

u32 tNessikCalibrationLoader::getAIGainConstant(u32 area, u32 channel, u32 range, Status& status) {
  return kGain.get(getCalAreaBuffer(area, status), {channel, range}, status);
}
void tNessikCalibrationLoader::setAIGainConstant(u32 channel, u32 range, u32 value, Status& status) {
  kGain.set(external, {channel, range}, value, status);
}
i32 tNessikCalibrationLoader::getAIOffsetConstant(u32 area, u32 channel, u32 range, Status& status) {
  return kOffset.get(getCalAreaBuffer(area, status), {channel, range}, status);
}
void tNessikCalibrationLoader::setAIOffsetConstant(u32 channel, u32 range, i32 value, Status& status) {
  kOffset.set(external, {channel, range}, value, status);
}
f64 tNessikCalibrationLoader::getAIChargeGainScalerConstant(u32 area, u32 channel, Status& status) {
  return kChargeScaler.get(getCalAreaBuffer(area, status), {channel}, status);
}
void tNessikCalibrationLoader::setAIChargeGainScalerConstant(u32 channel, f64 value, Status& status) {
  kChargeScaler.set(external, {channel}, value, status);
}

// The check comes before the array access: a range of 4 or more raises an error, and the error
// makes the result 0.
u32 tNessikCalibrationLoader::getNominalAIGainConstant(u32 range, Status& status) {
  if (range >= kRanges) raise(status, {code::selectorOutOfRange, kSource});
  return status.isFatal() ? 0 : kNominalGains[range];
}

u16 tNessikCalibrationLoader::getVCXOCalDacValue(u32, Status& status) { return kClockCode.get(external, {}, status); }
void tNessikCalibrationLoader::setVCXOCalDacValue(u32 area, u16 code, Status& status) {
  kClockCode.set(getCalAreaBuffer(area, status), {}, code, status);
}

void tNessikCalibrationLoader::fillDefaultConstants(Status& status) {
  kGain.reset(external, status);
  kOffset.reset(external, status);
  kChargeScaler.reset(external, status);
  const u16 code = kClockCode.get(external, {}, status);  // stays, unless the area was never read or is erased
  // 0 and 0xFFFF are replaced by the nominal code, whereas 0x800 is kept.
  if (code == 0 || code > kHighestClockCode) kClockCode.set(external, {}, kNominalVCXOCode, status);
}

static const auto registration = registered<tNessikCalibrationLoader>("nOSTRA100::tNessikCalibrationLoader");
}  // namespace nOSTRA100
