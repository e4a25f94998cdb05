// The part of the bridge module's calibration that finds the code of each excitation. An input measures the excitation
// of its neighbour, so even and odd ones take turns.
#include <cmath>

#include "families/grolt/calibrator.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kVoltsPerCode = 0.039063;
constexpr f64 kHighestVolts = 9.92;  // the highest excitation has no room above it
constexpr f64 kHighestReading = 9.99;
constexpr f32 kLowestVolts = 0.625f;
constexpr u32 kLowest = 0, kHighest = tGroltCalibrationLoader::kExcitations - 1;  // numbers of excitations
}  // namespace

void tGroltCalibrator::correct(tGroup channels, std::span<f64> readings) const {
  for (size_t i = 0; i < readings.size(); ++i) {
    const tLine& line = widest[channels[i] ^ 1];
    readings[i] = (readings[i] - line.offset) / line.gain;
  }
}

// An input that reads too much comes to its end before the highest excitation of its neighbour.
f64 tGroltCalibrator::getHighestExcitation(u32 channel) const {
  f64 readable[] = {kHighestReading};
  correct({&channel, 1}, readable);
  return std::min(readable[0], kHighestVolts);
}

void tGroltCalibrator::calibrateExcitations(Status& status) {
  constexpr u32 groups[2][kChannels / 2] = {{0, 2, 4, 6}, {1, 3, 5, 7}};
  for (u32 number = 0; number < kExcitations; ++number)
    for (const auto& group : groups) calibrateExcitation(group, number, status);
  areExcitationsDone = status.isNotFatal();
}

std::vector<f64> tGroltCalibrator::measureExcitation(tGroup channels, f64 volts,
                                                     const std::array<u8, kChannels>& wanted, Status& status) {
  createTask(channels, {.high = 10, .low = -10, .excitation = volts}, false, status);
  for (const u32 channel : channels) setExcitationCode(channel, wanted[channel], status);
  if (status.isNotFatal()) task->commit(status);  // the excitations stay when the task goes
  task.create(driver, {.channels = getList(channels, true, status), .rate = kSamples, .samples = kSamples}, status);
  connectNeighbours(channels, status);
  std::vector<f64> readings = measure(status);
  correct(channels, readings);
  return readings;
}

// The code that gives the nominal value, as far as one measurement tells.
void tGroltCalibrator::chooseExcitationCodes(tGroup channels, u32 number, Status& status) {
  const f64 nominal = loader.getNominalExcitation(number);
  for (const u32 channel : channels) codes[number][channel] = loader.getExcitationDACCode(channel, number, status);
  const std::vector<f64> first = measureExcitation(channels, nominal, codes[number], status);
  for (size_t i = 0; i < first.size(); ++i) {
    const u32 channel = channels[i];
    const f64 target = number == kHighest ? getHighestExcitation(channel) : nominal;
    f64 code = (target - first[i]) / kVoltsPerCode + codes[number][channel];
    if (number == kLowest) code = std::ceil(code);
    if (number == kHighest) code = std::floor(code);
    codes[number][channel] = static_cast<u8>(std::clamp(code + 0.5, 0.0, 255.0));
  }
}

void tGroltCalibrator::calibrateExcitation(tGroup channels, u32 number, Status& status) {
  chooseExcitationCodes(channels, number, status);
  const f64 nominal = loader.getNominalExcitation(number);
  std::vector<u32> pending(channels.begin(), channels.end());
  while (!pending.empty() && status.isNotFatal()) {
    const std::vector<f64> readings = measureExcitation(pending, nominal, codes[number], status);
    std::vector<u32> next;
    for (size_t i = 0; i < readings.size(); ++i) {
      const u32 channel = pending[i];
      const f32 volts = static_cast<f32>(readings[i]);
      u8& code = codes[number][channel];
      const int change = number == kLowest && volts < kLowestVolts                     ? 1
                         : number == kHighest && volts > getHighestExcitation(channel) ? -1
                                                                                       : 0;
      if (change == 0) {
        loader.setExcitationDACCode(code, channel, number, status);
        loader.setActualExcitation(volts, channel, number, status);
        actual[number][channel] = volts;
        continue;
      }
      if (code == (change > 0 ? 255 : 0)) raise(status, {code::calibrationFailed});  // it never gets there
      code = static_cast<u8>(code + change);
      next.push_back(channel);
    }
    pending = std::move(next);
  }
}
}  // namespace nOSTRA100
