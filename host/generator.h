#pragma once
// A waveform from a module with a resampling engine.
#include "platform/qxmdbgu/status.h"

std::string playTone(Status& status);
