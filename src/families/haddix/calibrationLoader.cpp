/*
 * Keeps gain and offset of two outputs as scaled integers in the external calibration area and
 * turns them back into floating point when asked. The scaling coefficients come from the same
 * stored gain, inverted.
 */
#include "families/haddix/calibrationLoader.h"

#include "qxmior/cal/rounding.h"

namespace nOSTRA100 {
namespace {
constexpr std::string_view kSource = "qxmior/pxie_qv/cal/tHaddixCalibrationLoader";
constexpr u32 kAreaSize = 32;
constexpr f64 kGainSteps = 1e6, kOffsetSteps = 1e9;  // to 1 and to a volt
constexpr u32 kNominalGain = 10 * static_cast<u32>(kGainSteps);
// Channels lie 8 bytes apart: channel 0 has its offset at 16 and its gain at 20, channel 1 at 24
// and 28, which ends exactly at kAreaSize.
constexpr std::array<Axis, 1> kChannel{{{8, 2, code::outsideTable}}};
constexpr Field<i32, 1> kOffset{16, kChannel, 65, 65, kSource};
constexpr Field<u32, 1> kGain{20, kChannel, 42, 42, kSource, same<kNominalGain>},
    kScaling{20, kChannel, 88, 88, kSource, same<kNominalGain>};
}  // namespace

tHaddixCalibrationLoader::tHaddixCalibrationLoader() : tPXIe_QVBaseCalibrationLoader(kAreaSize) {}

f64 tHaddixCalibrationLoader::getGainConstant(u32 channel, Status& status) {
  return kGain.get(external, {channel}, status) / kGainSteps;
}
f64 tHaddixCalibrationLoader::getOffsetConstant(u32 channel, Status& status) {
  return kOffset.get(external, {channel}, status) / kOffsetSteps;
}
void tHaddixCalibrationLoader::setConstants(u32 channel, f64 gain, f64 offset, Status& status) {
  kGain.set(external, {channel}, roundTo<u32>(gain * kGainSteps), status);
  // An offset of 0.5 V becomes 500000000; the i32 holds about 2.1 V either way.
  kOffset.set(external, {channel}, roundTo<i32>(offset * kOffsetSteps), status);
}
void tHaddixCalibrationLoader::getScalingCoefficients(u32 channel, std::vector<f64>& coefficients, Status& status) {
  const f64 gain = kScaling.get(external, {channel}, status) / kGainSteps;
  // A gain of 10 gives {0, 0.1}.
  if (status.isNotFatal()) coefficients = {0, 1 / gain};
}
}  // namespace nOSTRA100
