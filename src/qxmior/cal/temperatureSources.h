#pragma once
// The temperature of a module's board, read by a supervisor that runs for the length of one reading.
#include "platform/qxmxdfu/calibration.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
struct tSensorBoard {
  std::string host;
  Guid device;
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  bool isSimulated = false;  // such a device reads 0 degrees

  // As many raw values of one sensor as fit. Returns how many came.
  u32 readValues(std::span<u32> values, u32 sensor, Status& status) const;
};

class tResamplingDSATempRetriever : public virtual nQXCAL100::iCalibrationTemperature {  // sensors 0 to 3
 public:
  QXORB_EXPORTS
  explicit tResamplingDSATempRetriever(tSensorBoard board = {}) : board(std::move(board)) {}
  f64 readTemperature(Status& status) override { return readTemperature(0, nullptr, nullptr, status); }
  // Raw value and overflow are for those who ask for them.
  f64 readTemperature(u32 sensor, i32* raw, u32* overflow, Status& status) const;

 private:
  tSensorBoard board;
};

class tTMP101CalibrationTemperature : public virtual nQXCAL100::iCalibrationTemperature {
 public:
  explicit tTMP101CalibrationTemperature(tSensorBoard board = {}) : board(std::move(board)) {}
  f64 readTemperature(Status& status) override;

 private:
  tSensorBoard board;
};

// The source for the kind of sensor that the model has; none is an error.
std::unique_ptr<nQXCAL100::iCalibrationTemperature> createTemperatureSource(const tSensorBoard& board, Status& status);
}  // namespace nOSTRA100
