/*
 * Reads and writes the constants of the bridge module in its external calibration area: excitation
 * codes, actual voltages, and pairs of gain and offset. A Field describes where a constant lies,
 * by a base and a stride and limit for each index, and getter and setter use the same layout so
 * that they meet at the same place. For the pairs, find chooses the table and at supplies the
 * indexes in the order of its axes. When simulated, these reads give 0 and writes do nothing.
 */
#include "families/grolt/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/bridgeExcitations.h"

namespace nOSTRA100 {
namespace {
using tLoader = tGroltCalibrationLoader;
using tBase = tR57xBaseCalibrationLoader;
using tTable = tGroltEEPROMCalArea;

constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tGroltCalibrationLoader";
constexpr u32 kChannels = 8, kRanges = 4;

constexpr u32 kNominalCodes[] = {16, 26, 39, 52, 64, 71, 85, 129, 193, 255};  // of each excitation
// Settings index both tables directly, so their lengths must agree with kExcitations.
static_assert(std::size(kNominalCodes) == tLoader::kExcitations && kBridgeVoltages.size() == tLoader::kExcitations);

constexpr Axis channelAxis(u32 stride) { return {stride, kChannels, code::outsideTable}; }
constexpr Axis excitationAxis(u32 stride, u32 line) {
  return {stride, tLoader::kExcitations, code::outsideTable, line};
}
constexpr Axis rangeAxis(u32 stride, u32 line) { return {stride, kRanges, code::selectorOutOfRange, line}; }

// Channels are 40 bytes apart, ten settings of 4 bytes each: channel 2, setting 3 lies at 26 + 80
// + 12 = 118. Eight channels end at 346, where the first of kTables begins, so growth here would
// run into it.
constexpr Field<u32, 2> kCode{26, {{channelAxis(40), excitationAxis(4, 409)}}, 186, 204, kSource, kNominalCodes};
constexpr Field<f32, 2> kActual{3418, {{channelAxis(40), excitationAxis(4, 559)}}, 222, 240, kSource};

// A bridge has constants of its own for each five of the excitations. The second axis only refuses other numbers.
constexpr u32 kSlots = 5;
struct tPairs {
  u32 base;
  std::array<Axis, 5> axes;
};
// A stride of 0 adds nothing to the offset, and the huge limit lets the index pass. Tables that do
// not depend on an index can thus still take all five.
constexpr Axis kAny{0, 0xFFFFFFFF};
// Indexed by the numeric value of tTable, so the order is fixed. A pair takes 8 bytes, and the
// tables lie end to end: 346 + 8 * 32 = 602, 602 + 8 * 320 = 3162, and 3162 + 256 = 3418, the base
// of kActual.
constexpr tPairs kTables[] = {
    {346, {{channelAxis(32), kAny, rangeAxis(8, 441), kAny, kAny}}},
    {602, {{channelAxis(320), excitationAxis(0, 464), rangeAxis(40, 485), {160, 2}, {8, kSlots}}}},
    {3162, {{channelAxis(32), kAny, rangeAxis(8, 535), kAny, kAny}}}};

struct tLines {  // of the errors for a channel and for a table
  u32 channel, table;
};
// The offset selects within a pair, 0 for the gain and 4 for the offset constant. A table number
// out of range gives an empty Field and a fatal status, which the callers pass on to get or set.
template <class T>
Field<T, 5> find(tTable table, u32 offset, tLines lines, Status& status, std::span<const T> nominal = {}) {
  const u32 index = static_cast<u32>(table);
  if (index >= std::size(kTables)) raise(status, {code::selectorOutOfRange, kSource, lines.table});
  if (status.isFatal()) return {};
  return {kTables[index].base + offset, kTables[index].axes, lines.channel, lines.channel, kSource, nominal};
}
// The order must match the axes in kTables. The full setting goes along besides its remainder,
// because 12 % 5 = 2 would look valid on its own. In the second table, channel 1, range 2, mode 1
// and setting 7 give 602 + 320 + 80 + 160 + 16 = 1178.
std::array<u32, 5> at(u32 channel, u16 range, u16 mode, u32 setting) {
  return {channel, setting, range, mode == 1, setting % kSlots};
}
}  // namespace

u8 tLoader::getExcitationDACCode(u32 channel, u32 setting, Status& status) {
  return isSimulated ? 0 : static_cast<u8>(kCode.get(external, {channel, setting}, status));
}
void tLoader::setExcitationDACCode(u8 code, u32 channel, u32 setting, Status& status) {
  if (!isSimulated) kCode.set(external, {channel, setting}, code, status);
}
f32 tLoader::getActualExcitation(u32 channel, u32 setting, Status& status) {
  return isSimulated ? 0 : kActual.get(external, {channel, setting}, status);
}
void tLoader::setActualExcitation(f32 volts, u32 channel, u32 setting, Status& status) {
  if (!isSimulated) kActual.set(external, {channel, setting}, volts, status);
}

u32 tLoader::getAIGainConstant(tTable table, u32 channel, u16 range, u16 mode, u32 setting, Status& status) {
  if (isSimulated) return 0;
  return find<u32>(table, 0, {258, 276}, status, same<0x800000u>)
      .get(external, at(channel, range, mode, setting), status);
}
void tLoader::setAIGainConstant(u32 value, tTable table, u32 channel, u16 range, u16 mode, u32 setting,
                                Status& status) {
  if (isSimulated) return;
  find<u32>(table, 0, {293, 311}, status).set(external, at(channel, range, mode, setting), value, status);
}
i32 tLoader::getAIOffsetConstant(tTable table, u32 channel, u16 range, u16 mode, u32 setting, Status& status) {
  if (isSimulated) return 0;
  return find<i32>(table, 4, {329, 347}, status).get(external, at(channel, range, mode, setting), status);
}
void tLoader::setAIOffsetConstant(i32 value, tTable table, u32 channel, u16 range, u16 mode, u32 setting,
                                  Status& status) {
  if (isSimulated) return;
  find<i32>(table, 4, {364, 382}, status).set(external, at(channel, range, mode, setting), value, status);
}

// There is no status to report through, so the caller must pass a setting below kExcitations.
f64 tLoader::getNominalExcitation(u32 setting) { return kBridgeVoltages[setting]->value.toDouble(); }
u32 tLoader::findExcitationSetting(f64 volts, Status& status) {
  return findBridgeVoltage(volts, {code::selectorOutOfRange, kSource, 143}, status);
}
u8 tLoader::getNominalExcitationDACCode(u32 setting, Status& status) {
  // The check comes first because the fatal status it raises is what prevents the array access
  // below.
  if (setting >= kExcitations) raise(status, {code::selectorOutOfRange, kSource, 173});
  return status.isFatal() ? 0 : static_cast<u8>(kNominalCodes[setting]);
}

// The area that the caller passes is ignored here and for the temperature: both go to the external
// one.
void tLoader::setCalibrationDate(u64 seconds, u32, Status& status) {
  tBase::setCalibrationDate(seconds, value::externalCalibrationArea, status);
}
void tLoader::setCalibrationTemperature(f32 degrees, u32, Status& status) {
  tBase::setCalibrationTemperature(degrees, value::externalCalibrationArea, status);
}
// Nothing is read from the device: the result is the fixed nominal code, or 0 after an earlier
// error.
u16 tLoader::getVCXOCalDacValue(u32, Status& status) { return status.isFatal() ? 0 : kNominalVCXOCode; }

static const auto registration = registered<tGroltCalibrationLoader>("nOSTRA100::tGroltCalibrationLoader");
}  // namespace nOSTRA100
