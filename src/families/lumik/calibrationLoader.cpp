/*
 * Reads, writes and resets the gain and offset constants of each channel and range in the external
 * area. The two table descriptions are built from the device capabilities at each call, so their
 * shape follows the module at hand. Getters answer for a simulated device without reading the
 * table, while setters have no such branch.
 */
#include "families/lumik/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tLumikCalibrationLoader";
constexpr u32 kUnityGain = 0x800000;
constexpr Axis kChannel{16, 32, code::outsideTable};
constexpr Axis kRanges{8, 2, code::selectorOutOfRange, 187}, kOnlyRange{8, 1, code::selectorOutOfRange, 180};

// A front end above 10 V has one range, so range 1 is accepted only on the other modules. Without
// capabilities the two-range shape applies.
Field<u32, 2> gains(const nOSTRALP100::tDeviceCaps* caps) {  // null: of no module yet
  const bool isOnlyRange = caps && caps->input->frontEnd.maximum > 10;
  return {254, {{kChannel, isOnlyRange ? kOnlyRange : kRanges}}, 95, 112, kSource, same<kUnityGain>};
}
// Takes its axes from the gains, so a channel and range valid for one table are valid for the
// other.
Field<i32, 2> offsets(const nOSTRALP100::tDeviceCaps* caps) { return {258, gains(caps).axes, 132, 149, kSource}; }
}  // namespace

u32 tLumikCalibrationLoader::getAIGainConstant(u32 channel, u16 range, Status& status) {
  // The status is tested here because ideal gain is not 0, the result promised after an error. The
  // ideal offset is 0 anyway and needs no such test.
  if (isSimulated) return status.isFatal() ? 0 : kUnityGain;
  return gains(caps).get(external, {channel, range}, status);
}
void tLumikCalibrationLoader::setAIGainConstant(u32 value, u32 channel, u16 range, Status& status) {
  gains(caps).set(external, {channel, range}, value, status);
}
i32 tLumikCalibrationLoader::getAIOffsetConstant(u32 channel, u16 range, Status& status) {
  return isSimulated ? 0 : offsets(caps).get(external, {channel, range}, status);
}
void tLumikCalibrationLoader::setAIOffsetConstant(i32 value, u32 channel, u16 range, Status& status) {
  offsets(caps).set(external, {channel, range}, value, status);
}
u16 tLumikCalibrationLoader::getVCXOCalDacValue(u32, Status& status) { return status.isFatal() ? 0 : kNominalVCXOCode; }

void tLumikCalibrationLoader::fillDefaultConstants(Status& status) {
  gains(caps).reset(external, status);
  offsets(caps).reset(external, status);
}

static const auto registration = registered<tLumikCalibrationLoader>("nOSTRA100::tLumikCalibrationLoader");
}  // namespace nOSTRA100
