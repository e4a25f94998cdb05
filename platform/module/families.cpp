#include "platform/module/families.h"

#include <algorithm>

namespace modules {
namespace {
using enum eValue;
template <auto... v>
inline constexpr std::array<double, sizeof...(v)> list{static_cast<double>(v)...};

constexpr double codesOf16Bits = 65534;                 // both ends of the range are codes
constexpr double unity23 = 8388608, unity22 = 4194304;  // 1.0 with 23 and 22 binary places
constexpr double vcxoMiddle = 2264;

template <double range>
inline constexpr auto gainOf = list<2 * range / codesOf16Bits>;
constexpr tFill hcal[] = {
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
constexpr tFill halvek[] = {
    {12, 0, 1, f32_, list<7.0>},
    {16, 1, 9, u8_, list<128>},
    {25, 4, 32, f32_, list<-0.0005, -0.004, -0.08, -0.05>},
    {153, 4, 32, f32_, list<1.025>},
};
constexpr tFill orlin[] = {
    {16, 8, 240, f32_, list<1.0>},
    {1936, 1, 80, u8_, list<14, 23, 35, 46, 57, 63, 76, 115, 172, 229>},
    {2016, 4, 24, f32_, list<1.0>},
    {2112, 4, 16, f32_, list<1.0>},
};
constexpr tFill corvik[] = {{16, 8, 14, u32_, list<5368709>}, {128, 8, 7, u32_, list<unity22>}};
constexpr tFill tesk[] = {{16, 8, 20, u32_, list<5592405>}, {20, 8, 20, u32_, list<unity23>}};
constexpr tFill sarnix[] = {{16, 8, 16, u32_, list<1000000000>}};
constexpr tFill lumik[] = {{254, 8, 64, u32_, list<unity23>}};
constexpr tFill grolt[] = {
    {26, 4, 80, u32_, list<16, 26, 39, 52, 64, 71, 85, 129, 193, 255>},
    {346, 8, 32, u32_, list<unity23>},
    {602, 8, 320, u32_, list<unity23>},
    {3162, 8, 32, u32_, list<unity23>},
    {3418, 4, 80, f32_, list<0.625, 1, 1.5, 2, 2.5, 2.75, 3.3, 5, 7.5, 10>},
};
constexpr tFill fendra[] = {{28, 40, 4, f64_, list<1.0>}, {52, 40, 4, u32_, list<unity23>}};
constexpr tFill zaphel[] = {
    {12, 0, 1, u32_, list<24>},         {16, 0, 1, u64_, list<1767139200>}, {24, 0, 1, f32_, list<5.0>},
    {28, 0, 1, u16_, list<vcxoMiddle>}, {30, 0, 1, f64_, list<1e7>},        {38, 8, 12, f64_, list<0.0002>},
    {134, 8, 12, u32_, list<unity22>},
};
constexpr tFill mezzik[] = {
    {12, 0, 1, f32_, list<5.0>},
    {16, 0, 1, u16_, list<vcxoMiddle>},
    {18, 0, 1, f64_, list<1e7>},
    {34, 8, 24, u32_, list<unity23>},
};
constexpr tFill r573[] = {
    {12, 0, 1, u32_, list<24>},        {24, 0, 1, f32_, list<5.0>},           {28, 0, 1, u16_, list<vcxoMiddle>},
    {30, 0, 1, f64_, list<1e7>},       {38, 12, 24, u32_, list<unity23>},     {326, 12, 8, u32_, list<unity23>},
    {438, 12, 8, u32_, list<unity23>}, {422, 112, 2, f32_, list<8.9836e-05>}, {426, 112, 2, f32_, list<-0.435>},
    {430, 112, 2, f64_, list<1.6e-4>},
};
constexpr tFill nessik[] = {
    {28, 0, 1, u16_, list<vcxoMiddle>},
    {62, 8, 24, u32_, list<10745807, 8539603, 8514437, 10703864>},
    {254, 8, 6, f64_, list<1.0>},
};
constexpr tFill haddix[] = {{20, 8, 2, u32_, list<10000000>}};

constexpr tFamily withHCal(eFamily family) {
  return {.family = family,
          .externalSize = 1360,
          .selfSize = 1360,
          .sensorStep = 0.0625,
          .external = hcal,
          .self = hcal,
          .codes = codesOf16Bits,
          .hostCorrects = true};
}
constexpr tFamily families[] = {
    withHCal(eFamily::Vondra),
    {.family = eFamily::Lumik, .externalSize = 766, .sensorStep = 0.25, .external = lumik},
    {.family = eFamily::Halvek,
     .externalSize = 793,
     .selfSize = 793,
     .sensorStep = 0.25,
     .external = halvek,
     .self = halvek,
     .codes = 4294967295.0,
     .reference = 7.0,
     .hostCorrects = true},
    withHCal(eFamily::Yurek),
    {.family = eFamily::Sarnix,
     .externalSize = 144,
     .sensorStep = 0.0625,
     .external = sarnix,
     .hasPowerUpStates = true},
    {.family = eFamily::Orlin, .externalSize = 2176, .sensorStep = 0.0625, .external = orlin},
    {.family = eFamily::Grolt, .externalSize = 3738, .sensorStep = 0.25, .external = grolt},
    {.family = eFamily::Fendra, .externalSize = 188, .selfSize = 188, .sensorStep = 0.25, .self = fendra},
    {.family = eFamily::Corvik, .externalSize = 184, .sensorStep = 0.0625, .external = corvik},
    {.family = eFamily::Tesk, .externalSize = 176, .sensorStep = 0.0625, .external = tesk},
    {.family = eFamily::Zaphel,
     .externalSize = 230,
     .selfSize = 230,
     .sensorStep = 0.25,
     .nominalClock = 100e6,
     .external = zaphel,
     .self = zaphel,
     .dacRate = 390625.0 / 3},
    {.family = eFamily::Mezzik,
     .externalSize = 226,
     .selfSize = 226,
     .sensorStep = 0.25,
     .external = mezzik,
     .self = mezzik,
     .weightFactor = 1.078},
    {.family = eFamily::R573,
     .externalSize = 550,
     .selfSize = 550,
     .sensorStep = 0.25,
     .external = r573,
     .self = r573,
     .weightFactor = 1.25,
     .dacRate = 10156250.0 / 15,
     .firstOutputEngine = 2},
    {.family = eFamily::Nessik, .externalSize = 302, .sensorStep = 0.25, .external = nessik},
    {.family = eFamily::Haddix, .externalSize = 32, .external = haddix},
};
static_assert(std::ranges::all_of(kModels, [](const tModel& model) {
  const auto place = static_cast<std::size_t>(model.family);  // in the order of eFamily
  return place < std::size(families) && families[place].family == model.family;
}));

constexpr u32 sizeOf(eValue type) {
  constexpr u32 sizes[] = {1, 2, 4, 8, 4, 8};
  return sizes[static_cast<std::size_t>(type)];
}
constexpr bool fits(std::span<const tFill> fills, u32 size) {
  return std::ranges::all_of(
      fills, [&](const tFill& fill) { return fill.at + (fill.count - 1u) * fill.stride + sizeOf(fill.type) <= size; });
}
static_assert(std::ranges::all_of(families, [](const tFamily& family) {
  return fits(family.external, family.externalSize) && fits(family.self, family.selfSize);
}));
}  // namespace

const tFamily& familyOf(eFamily family) { return families[static_cast<std::size_t>(family)]; }
}  // namespace modules
