#pragma once
// What the models of one family have in common.
#include "platform/module/models.h"

namespace modules {
enum class eValue : u8 { u8_, u16_, u32_, u64_, f32_, f64_ };

struct tFill {  // writes `count` values, `stride` bytes apart; the values repeat in turn
  u16 at = 0, stride = 0, count = 0;
  eValue type = {};
  std::span<const double> values;
};

struct tFamily {
  eFamily family = {};
  u16 externalSize = 0, selfSize = 0;               // calibration areas, bytes; 0: no such area
  double sensorStep = 0;                            // degrees Celsius a count; 0: no sensor
  double nominalClock = 106.25e6;                   // Hz
  std::span<const tFill> external = {}, self = {};  // fresh constants behind date and temperature

  double codes = 0;           // codes over the span of a range; 0: two to the power of the resolution
  double weightFactor = 1;    // of one code, against the range that the module states
  double reference = 5.0;     // internal reference, volts
  bool hostCorrects = false;  // the module always delivers uncorrected codes
  double dacRate = 0;         // samples a second of an output that bypasses its resampler
  u32 firstOutputEngine = 0;  // timing engines of the outputs count from here
  bool hasPowerUpStates = false;
};
const tFamily& familyOf(eFamily family);
}  // namespace modules
