#include "families/fendra/calibrationLoader.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
using tLoader = tFendraCalibrationLoader;

namespace {
constexpr u8 kChannels = 4;
constexpr std::array<Axis, 1> kChannel{{{40, 256}}};  // what follows the last channel is outside the image
}  // namespace

template <class T>
struct tLoader::tConstant {
  Field<T, 1> field;
  T ideal = 0;
};
struct tLoader::tConstants {
  static constexpr tConstant<f64> excitationGain{{.base = 28, .axes = kChannel}, 1};
  static constexpr tConstant<f64> excitationOffset{{.base = 36, .axes = kChannel}};
  static constexpr tConstant<u32> secondaryGain{{.base = 52, .axes = kChannel}, 0x800000};
  static constexpr tConstant<f64> inputOffset{{.base = 60, .axes = kChannel}};
};

template <class T>
T tLoader::get(const tConstant<T>& constant, u8 channel, Status& status) {
  if (isSimulated) return constant.ideal;
  return withOwnStatus(status, [&](Status& own) {
    return constant.field.get(getCalAreaBuffer(value::selfCalibrationArea, own), {channel}, own);
  });
}
template <class T>
void tLoader::set(const tConstant<T>& constant, u8 channel, T value, Status& status) {
  constant.field.set(getCalAreaBuffer(value::selfCalibrationArea, status), {channel}, value, status);
}

f64 tLoader::getExcitationGainConstant(u8 channel, Status& status) {
  return get(tConstants::excitationGain, channel, status);
}
f64 tLoader::getExcitationOffsetConstant(u8 channel, Status& status) {
  return get(tConstants::excitationOffset, channel, status);
}
u32 tLoader::getSecondaryAIGainConstant(u8 channel, Status& status) {
  return get(tConstants::secondaryGain, channel, status);
}
f64 tLoader::getAIOffsetConstant(u8 channel, Status& status) { return get(tConstants::inputOffset, channel, status); }

void tLoader::setExcitationGainConstant(f64 value, u8 channel, Status& status) {
  set(tConstants::excitationGain, channel, value, status);
}
void tLoader::setExcitationOffsetConstant(f64 value, u8 channel, Status& status) {
  set(tConstants::excitationOffset, channel, value, status);
}
void tLoader::setSecondaryAIGainConstant(u32 value, u8 channel, Status& status) {
  set(tConstants::secondaryGain, channel, value, status);
}
void tLoader::setAIOffsetConstant(f64 value, u8 channel, Status& status) {
  set(tConstants::inputOffset, channel, value, status);
}

void tLoader::resetConstants(u8 channel, u32 mask, Status& status) {
  const auto reset = [&](const auto& constant) { set(constant, channel, constant.ideal, status); };
  if (mask & secondaryGain) reset(tConstants::secondaryGain);
  if (mask & (secondaryGain | inputOffset)) reset(tConstants::inputOffset);
  if (!(mask & excitation)) return;
  reset(tConstants::excitationOffset);
  reset(tConstants::excitationGain);
}
void tLoader::fillDefaultConstants(Status& status) {
  for (u8 channel = 0; channel < kChannels; ++channel) {
    resetConstants(channel, secondaryGain | inputOffset | excitation, status);
  }
}

static const auto registration = registered<tFendraCalibrationLoader>("nOSTRA100::tFendraCalibrationLoader");
}  // namespace nOSTRA100
