#pragma once
// What a user does with each model.
#include "host/calibratingTool.h"

struct tModelUse {
  std::string_view model;
  struct {
    std::span<const i32> types = {};  // measurement types of an input
    f64 level = 0;                    // what it reads: volts, ohms or a ratio
    f64 excitation = 0;               // volts, for the sensors that need them
    bool takesRatios = false;         // the simulated terminals carry volts a volt of excitation
  } inputs = {};
  std::span<const i32> outputs = {};  // their types
  f64 range = 0;                      // that is wrong until it is calibrated
  const char* unit = "V";
  modules::tBench::tError error = {.gain = 0.004};
  void (*calibrate)(tCalibratingTool& tool) = nullptr;  // the steps; null: it calibrates itself
  u16 accessory = 0;                                    // 0: the model takes none
};
extern const std::span<const tModelUse> kModelUses;
