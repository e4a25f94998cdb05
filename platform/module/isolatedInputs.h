#pragma once
// What the isolated eight-channel voltage modules share: one front end, one scheme of calibration constants.
#include "platform/module/terminals.h"

namespace modules {
namespace isolated {
inline constexpr double codes = 65534;  // both ends of the range are codes
template <double range>
inline constexpr auto gainOf = list<2 * range / codes>;

using enum eValue;
inline constexpr tFill fresh[] = {
    {16, 4, 8, f32_, list<5.0>},  // reference of each channel
    {48, 1, 8, u8_, list<128>},   // trim potentiometers
    {64, 136, 8, u8_, list<3>},   // order of the linearity polynomial, which is y = x
    {72, 136, 8, f32_, list<1.0>},     {144, 136, 8, f32_, gainOf<0.1>},
    {152, 136, 8, f32_, gainOf<0.2>},  {160, 136, 8, f32_, gainOf<0.5>},
    {168, 136, 8, f32_, gainOf<1.0>},  {176, 136, 8, f32_, gainOf<2.0>},
    {184, 136, 8, f32_, gainOf<5.0>},  {192, 136, 8, f32_, gainOf<10.0>},
    {1152, 52, 4, u8_, list<3>},  // the same for the second subsystem
    {1160, 52, 4, f32_, list<1.0>},    {1172, 52, 4, f32_, gainOf<1.0>},
    {1180, 52, 4, f32_, gainOf<2.0>},  {1188, 52, 4, f32_, gainOf<5.0>},
    {1196, 52, 4, f32_, gainOf<10.0>},
};
u32 placeOf(const tConstant& constant);
}  // namespace isolated

constexpr tFamily isolatedInputs(std::span<const tModel> models, std::span<const tClassRow> supervisors) {
  return {.models = models,
          .supervisors = supervisors,
          .external = {1360, isolated::fresh},
          .self = {1360, isolated::fresh},
          .placeOf = isolated::placeOf,
          .sensorStep = 0.0625,
          .codes = isolated::codes,
          .hostCorrects = true,
          .configured = keepSources};
}
}  // namespace modules
