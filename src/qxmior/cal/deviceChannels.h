#pragma once
// Finds the channels that a calibrating tool names, "Dev1/ai0", among those of one device.
#include "platform/qxmdbgu/status.h"

namespace nOSTRALP100 {
struct tChannelCaps;
struct tConnectorCaps;
}  // namespace nOSTRALP100

namespace nOSTRA100 {
struct tDeviceChannels {
  Guid device;
  Wide deviceName;
  const nOSTRALP100::tConnectorCaps* connector = nullptr;

  void checkChannelDevice(const Wide& channel, Status& status) const;
  // Null after an error. They look at the channel part alone.
  const nOSTRALP100::tChannelCaps* findAIChannelRecord(const Wide& channel, Status& status) const;
  const nOSTRALP100::tChannelCaps* findOutputChannelRecord(const Wide& channel, Status& status) const;
  const nOSTRALP100::tChannelCaps* findChannelRecordByIndex(u32 denseIndex, Status& status) const;  // inputs
  // Dense indices for "Dev1/ai0:3"
  std::vector<u32> parseInputIndices(const Wide& channels, Status& status) const;
  // Hardware numbers for "Dev1/ao0:3"; after an error those in front of the channel that failed, of both
  std::vector<u32> parseOutputChannelNumbers(const Wide& channels, Status& status) const;

 private:
  std::vector<u32> parse(const Wide& channels, Status& status, const std::function<u32(const Wide&)>& find) const;
};

// The names of all inputs of a device, and their list: "Dev1/ai0:7"
Wide listInputs(const Wide& device, std::vector<Wide>& names, Status& status);

// A channel, or the whole device when it is empty, was left between two calibration points.
void setCalibrationStepStatus(u32 pointsTaken, u32 pointsNeeded, const Wide& channel, Status& status);
}  // namespace nOSTRA100
