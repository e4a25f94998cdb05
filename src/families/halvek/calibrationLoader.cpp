/*
 * Reads and writes calibration constants as typed fields at fixed offsets in the image of a
 * calibration area. An accessor has find pick the image for the area, then lets a Field turn the
 * indexes into an offset. One status passes through both, so an error about the area also reaches
 * the access to the field.
 */
#include "families/halvek/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tHalvekCalibrationLoader";
constexpr u32 kRanges = 4, kTerms = 4;
// Each axis is a stride in bytes and a count. Channel 2 in range 3 lies 2 * 16 + 3 * 4 = 44 bytes
// into a field: at 69 for the offset, at 197 for the gain.
constexpr std::array<Axis, 2> kChannelAndRange{{{16, 8}, {4, kRanges}}};
constexpr f32 kNominalOffsets[kRanges] = {-0.0005f, -0.005f, -0.08f, -0.05f};  // volts, amid what a calibration accepts

// The fields adjoin without padding, so a wider one moves all that follow: 12 + 4 = 16, 16 + 9 =
// 25, 25 + 8 * 16 = 153, 153 + 128 = 281, and 281 + 8 * 64 = 793, the number the constructor hands
// to the base class.
constexpr Field<f32, 1> kReferenceVoltage{12, {{{4, 1}}}, 77, 103, kSource};
constexpr Field<u8, 1> kTrimCapacitor{16, {{{1, 9}}}, 129, 155, kSource};
constexpr Field<f32, 2> kOffset{25, kChannelAndRange, 183, 212, kSource, kNominalOffsets};
constexpr Field<f32, 2> kGain{153, kChannelAndRange, 241, 270, kSource, same<1.025f>};
constexpr Field<f32, 3> kPolynomial{281, {{{64, 8}, {16, kRanges}, {4, kTerms}}}, 364, 403, kSource, same<0.0f>};
}  // namespace

// The line comes from the accessor's field, so an error points at the accessor and not at this
// helper. A wrong area only marks the status, since a reference has to be returned all the same.
AreaImage& tHalvekCalibrationLoader::find(u32 area, u32 line, Status& status) {
  if (area != value::externalCalibrationArea && area != value::selfCalibrationArea) {
    raise(status, {code::selectorOutOfRange, kSource, line});
  }
  return getCalAreaBuffer(area, status);
}

f32 tHalvekCalibrationLoader::getCalReferenceVoltage(u32 area, u32 index, Status& status) {
  return kReferenceVoltage.get(find(area, kReferenceVoltage.getLine, status), {index}, status);
}
void tHalvekCalibrationLoader::setCalReferenceVoltage(u32 area, u32 index, f32 volts, Status& status) {
  kReferenceVoltage.set(find(area, kReferenceVoltage.setLine, status), {index}, volts, status);
}
u8 tHalvekCalibrationLoader::getTrimCapValue(u32 area, u32 index, Status& status) {
  return kTrimCapacitor.get(find(area, kTrimCapacitor.getLine, status), {index}, status);
}
void tHalvekCalibrationLoader::setTrimCapValue(u32 area, u32 index, u8 value, Status& status) {
  kTrimCapacitor.set(find(area, kTrimCapacitor.setLine, status), {index}, value, status);
}
f32 tHalvekCalibrationLoader::getAIOffsetCalConstant(u32 area, u32 channel, u32 range, Status& status) {
  return kOffset.get(find(area, kOffset.getLine, status), {channel, range}, status);
}
void tHalvekCalibrationLoader::setAIOffsetCalConstant(u32 area, u32 channel, u32 range, f32 value, Status& status) {
  kOffset.set(find(area, kOffset.setLine, status), {channel, range}, value, status);
}
f32 tHalvekCalibrationLoader::getAIGainCalConstant(u32 area, u32 channel, u32 range, Status& status) {
  return kGain.get(find(area, kGain.getLine, status), {channel, range}, status);
}
void tHalvekCalibrationLoader::setAIGainCalConstant(u32 area, u32 channel, u32 range, f32 value, Status& status) {
  kGain.set(find(area, kGain.setLine, status), {channel, range}, value, status);
}

void tHalvekCalibrationLoader::getAILinearityPolynomial(u32 area, u32 channel, u32 range, std::vector<f32>& terms,
                                                        Status& status) {
  const AreaImage& image = find(area, kPolynomial.getLine, status);
  // Checks channel and range before the caller's list is touched: after an error terms keeps its
  // old content.
  kPolynomial.find({channel, range, 0}, kPolynomial.getLine, status);
  if (status.isFatal()) return;
  terms.clear();
  for (u32 term = 0; term < kTerms; ++term) terms.push_back(kPolynomial.get(image, {channel, range, term}, status));
}
void tHalvekCalibrationLoader::setAILinearityPolynomial(u32 area, u32 channel, u32 range, const std::vector<f32>& terms,
                                                        Status& status) {
  AreaImage& image = find(area, kPolynomial.setLine, status);
  kPolynomial.find({channel, range, 0}, kPolynomial.setLine, status);
  // Checked before the first term is written, so a list that is too short or too long changes
  // nothing.
  if (terms.size() != kTerms) {
    const bool isExternal = area == value::externalCalibrationArea;
    return raise(status, isExternal ? tError{code::externalLinearityListWrong, kSource, 411}
                                    : tError{code::selfLinearityListWrong, kSource, 416});
  }
  for (u32 term = 0; term < kTerms; ++term) kPolynomial.set(image, {channel, range, term}, terms[term], status);
}

static const auto registration = registered<tHalvekCalibrationLoader>("nOSTRA100::tHalvekCalibrationLoader");
}  // namespace nOSTRA100
