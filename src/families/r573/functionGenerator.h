#pragma once
// What a function-generator output needs to know of its tone: the steps of its oscillator, the window that suppresses
// the tone where its harmonics are measured, and codes that make up for the filters behind it.
#include "families/r573/settings.h"

namespace nOSTRA100 {
struct tGeneratedTone {
  f64 frequency = 1000;                        // Hz, 10 to 22000
  f64 amplitude = 0, offset = 0;               // volts; the sign of the amplitude does not count
  f64 phase = 0;                               // degrees
  std::array<std::vector<f64>, 3> parameters;  // of the harmonics from the second on; missing ones have defaults
  u32 channel = 0;
  f64 fullScale = 0;            // volts
  std::array<f64, 2> delays{};  // of both outputs as calibrated, seconds
};
void fillGeneratorEntry(tPXIe_R573AOGeneratorEntry& entry, const tGeneratedTone& tone, Status& status);
}  // namespace nOSTRA100
