#pragma once
// Averages of the codes that a module's inputs read from a pair of internal signals.
#include "qxmior/cal/internalTask.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
struct tSignalPair {
  u32 positive = 0, negative = 0;  // of namespace node
};

class tAICalibrationTaskManager {
 public:
  tAICalibrationTaskManager(nQXMRL120::tDriverProxy& device, const Wide& deviceName,
                            const nOSTRALP100::tDeviceCaps& caps)
      : device(device), deviceName(deviceName), caps(caps) {}

  // One measurement is set up at a time. A pair that the model does not have leaves the inputs at their terminals.
  void configureChannels(const tSignalPair& signals, const tInterval& range, u32 clockDivisor, u32 samples,
                         std::span<const u32> channels, Status& status);
  std::vector<f64> readChannelMeans(Status& status);  // one a channel
  void destroyTask(Status& status) { task.destroy(status); }

 private:
  template <class Code>
  std::vector<f64> readMeans(Status& status);

  nQXMRL120::tDriverProxy& device;
  const Wide deviceName;
  const nOSTRALP100::tDeviceCaps& caps;
  u32 samples = 0;
  tInternalTask task;
};
}  // namespace nOSTRA100
