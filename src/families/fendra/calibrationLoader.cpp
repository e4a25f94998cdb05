#include "families/fendra/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tLoader = tFendraCalibrationLoader;

namespace {
constexpr u8 kChannels = 4;
constexpr std::array<Axis, 1> kChannel{{{40, 256}}};  // what follows the last channel is outside the image

constexpr Field<f64, 1> kExcitationGain{.base = 28, .axes = kChannel, .nominal = same<1.0>};
constexpr Field<f64, 1> kExcitationOffset{.base = 36, .axes = kChannel, .nominal = same<0.0>};
constexpr Field<u32, 1> kSecondaryGain{.base = 52, .axes = kChannel, .nominal = same<0x800000u>};
constexpr Field<f64, 1> kInputOffset{.base = 60, .axes = kChannel, .nominal = same<0.0>};
}  // namespace

template <class T>
T tLoader::get(const Field<T, 1>& constant, u8 channel, Status& status) {
  if (isSimulated) return constant.getNominal({channel});
  return withOwnStatus(status, [&](Status& own) {
    return constant.get(getCalAreaBuffer(value::selfCalibrationArea, own), {channel}, own);
  });
}
template <class T>
void tLoader::set(const Field<T, 1>& constant, u8 channel, T value, Status& status) {
  constant.set(getCalAreaBuffer(value::selfCalibrationArea, status), {channel}, value, status);
}

f64 tLoader::getExcitationGainConstant(u8 channel, Status& status) { return get(kExcitationGain, channel, status); }
f64 tLoader::getExcitationOffsetConstant(u8 channel, Status& status) { return get(kExcitationOffset, channel, status); }
u32 tLoader::getSecondaryAIGainConstant(u8 channel, Status& status) { return get(kSecondaryGain, channel, status); }
f64 tLoader::getAIOffsetConstant(u8 channel, Status& status) { return get(kInputOffset, channel, status); }

void tLoader::setExcitationGainConstant(f64 value, u8 channel, Status& status) {
  set(kExcitationGain, channel, value, status);
}
void tLoader::setExcitationOffsetConstant(f64 value, u8 channel, Status& status) {
  set(kExcitationOffset, channel, value, status);
}
void tLoader::setSecondaryAIGainConstant(u32 value, u8 channel, Status& status) {
  set(kSecondaryGain, channel, value, status);
}
void tLoader::setAIOffsetConstant(f64 value, u8 channel, Status& status) { set(kInputOffset, channel, value, status); }

void tLoader::resetConstants(u8 channel, u32 mask, Status& status) {
  const auto reset = [&](const auto& constant) { set(constant, channel, constant.getNominal({channel}), status); };
  if (mask & secondaryGain) reset(kSecondaryGain);
  if (mask & (secondaryGain | inputOffset)) reset(kInputOffset);
  if (!(mask & excitation)) return;
  reset(kExcitationOffset);
  reset(kExcitationGain);
}
void tLoader::fillDefaultConstants(Status& status) {
  for (u8 channel = 0; channel < kChannels; ++channel) {
    resetConstants(channel, secondaryGain | inputOffset | excitation, status);
  }
}

static const auto registration = registered<tFendraCalibrationLoader>("nOSTRA100::tFendraCalibrationLoader");
}  // namespace nOSTRA100
