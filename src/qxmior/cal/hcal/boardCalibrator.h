#pragma once
// The order in which the inputs of a board are measured and corrected. The capability record names the class.
#include <optional>

#include "qxmior/cal/hcal/calibrationLibrary.h"

namespace nOSTRA100 {
struct iHCalBoardCalibrator : virtual Object {
  virtual void selfCalibrate(Status& status) = 0;
  virtual void adjust(f64 volts, Status& status) = 0;    // by a known voltage at the terminals of every channel
  virtual f32 readBoardTemperature(Status& status) = 0;  // degrees Celsius
  // Volts of the reference on board, as each channel saw it in the last adjustment
  virtual const std::vector<f64>& getReferenceValues() const = 0;
};

class tHCalBoardCalibrator : public virtual iHCalBoardCalibrator {
 public:
  // All of them are the manager's and outlive the calibrator.
  void initialize(tMIOEEPROMRuntimeManager& storage, tAICalibrationTaskManager& tasks, tCalSourceRuntimeManager& source,
                  const nOSTRALP100::tDeviceCaps& record, nQXMRL120::tDriverProxy& driver, Status& status);

  void selfCalibrate(Status&) override {}
  void adjust(f64, Status&) override {}
  f32 readBoardTemperature(Status& status) override {
    return isInitialized(status) ? library->readBoardTemperature(status) : 0;
  }
  const std::vector<f64>& getReferenceValues() const override { return references; }

 protected:
  bool isInitialized(Status& status) const;  // not: an error
  virtual tHCalSWCalibrationLib::tSettings getSettings() const { return {}; }

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  nQXMRL120::tDriverProxy* device = nullptr;
  std::optional<tHCalSWCalibrationLib> library;
  std::vector<f64> references;
};
}  // namespace nOSTRA100
