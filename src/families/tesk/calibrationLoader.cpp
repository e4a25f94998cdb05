/*
 * Reads and writes the gain and offset of each input in the external constants. Two table fields
 * hold position and nominal value, and the accessors only pass channel and status on to them.
 */
#include "families/tesk/calibrationLoader.h"

namespace nOSTRA100 {
namespace {
// Pairs lie 8 bytes apart: input 1 has its gain at 24 and its offset at 28. Twenty pairs from 16
// end at 176, the number given to the base constructor.
constexpr std::array<Axis, 1> kChannel{{{8, 20, code::outsideTable}}};

constexpr Field<u32, 1> kGain{.base = 16, .axes = kChannel, .nominal = same<tTeskCalibrationLoader::kNominalGain>};
constexpr Field<u32, 1> kOffset{.base = 20, .axes = kChannel, .nominal = same<tTeskCalibrationLoader::kNominalOffset>};
}  // namespace

u32 tTeskCalibrationLoader::getGain(u32 channel, Status& status) const {
  return kGain.get(external, {channel}, status);
}
void tTeskCalibrationLoader::setGain(u32 channel, u32 value, Status& status) {
  kGain.set(external, {channel}, value, status);
}
u32 tTeskCalibrationLoader::getOffset(u32 channel, Status& status) const {
  return kOffset.get(external, {channel}, status);
}
void tTeskCalibrationLoader::setOffset(u32 channel, u32 value, Status& status) {
  kOffset.set(external, {channel}, value, status);
}
void tTeskCalibrationLoader::fillDefaultConstants(Status& status) {
  kGain.reset(external, status);
  kOffset.reset(external, status);
}
}  // namespace nOSTRA100
