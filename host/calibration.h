#pragma once
// A module with an error of its own measures wrongly until it has calibrated itself.
#include "platform/qxmdbgu/status.h"

std::string addInaccurateModule(Status& status);
std::string calibrateItself(Status& status);
std::string calibrateVibrationModule(Status& status);  // both at once
