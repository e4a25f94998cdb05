#pragma once
// What a calibration takes from a record of several channels, which holds one channel after the other. A record that
// does not divide among the channels is an error. The results are one a channel, and none after an error.
#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
std::vector<f64> computeChannelMeans(std::span<const f64> record, u32 channels, Status& status);
std::vector<f64> computeChannelAcRms(std::span<const f64> record, u32 channels, Status& status);
// Hz, of the strongest tone; each channel has a power of two of at least 4 samples
std::vector<f64> computeChannelToneFrequencies(std::span<const f64> record, u32 channels, f64 sampleRate,
                                               Status& status);

// A result of the analysis functions, 0 or negative, as an error of a calibration
void checkAnalysis(i32 result, Status& status, std::source_location place = std::source_location::current());
}  // namespace nOSTRA100
