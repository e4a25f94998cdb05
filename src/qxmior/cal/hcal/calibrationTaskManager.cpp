/*
 * Sets up a finite measurement of one internal signal pair on several channels and reduces the
 * codes to one mean a channel. configureChannels creates the task and remembers the sample count;
 * readChannelMeans then reads that task and divides by the same count, so it must follow a
 * configuration.
 */
#include "qxmior/cal/hcal/calibrationTaskManager.h"

#include <algorithm>

namespace nOSTRA100 {
void tAICalibrationTaskManager::configureChannels(const tSignalPair& signals, const tInterval& range, u32 clockDivisor,
                                                  u32 samplesPerChannel, std::span<const u32> channels,
                                                  Status& status) {
  samples = samplesPerChannel;
  Wide names;
  for (const u32 channel : channels) {
    // Device Dev1 with inputs ai0 and ai1 gives the list Dev1/ai0,Dev1/ai1.
    if (!names.empty()) names += u',';
    names.append(deviceName).append(u"/").append(caps.connector.inputs[channel].name);
  }
  task.create(device, {.channels = names, .samples = samples}, status);
  task.setChannel(attribute::inputRangeHigh, range.high.toDouble(), status);
  task.setChannel(attribute::inputRangeLow, range.low.toDouble(), status);
  task.setChannel(attribute::coupling, value::dc, status);
  const auto& terminals = caps.input->frontEnd.terminals;
  // The model's terminal table translates the node pair into a source name; both nodes must match.
  const auto signal = std::ranges::find_if(terminals, [&](const nOSTRALP100::tTerminal& terminal) {
    return terminal.positive == signals.positive && terminal.negative == signals.negative;
  });
  if (signal != terminals.end()) task.setChannel(attribute::inputSource, Name(Wide(signal->name)), status);
  task.setTiming(attribute::timebaseRate, nOSTRALP100::kMasterTimebase, status);
  task.setTiming(attribute::sampleClockDivisor, clockDivisor, status);
}

template <class Code>
std::vector<f64> tAICalibrationTaskManager::readMeans(Status& status) {
  constexpr f64 timeout = 10;  // seconds
  const std::vector<Code> codes = task.read<Code>(samples, timeout, status);
  if (codes.empty()) return {};
  std::vector<f64> means(task.getChannelCount());
  // The codes are interleaved by channel. For two channels and two samples, 10, 20, 12, 22 gives
  // the means 11 and 21.
  for (std::size_t i = 0; i < codes.size(); ++i) means[i % means.size()] += codes[i];
  for (f64& mean : means) mean /= samples;
  return means;
}
std::vector<f64> tAICalibrationTaskManager::readChannelMeans(Status& status) {
  // Codes of more than 16 bits do not fit into i16, so the resolution picks the type that is read.
  return caps.input->resolution > 16 ? readMeans<i32>(status) : readMeans<i16>(status);
}
}  // namespace nOSTRA100
