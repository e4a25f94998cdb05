#pragma once
// Finds gain and offset of bridge inputs, one excitation after the other. An outside simulator applies three ratios in
// any order; each is measured at every sample rate that has constants of its own.
#include <optional>

#include "families/orlin/calibrationLoader.h"
#include "qxmior/cal/internalTask.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
class tOrlinCalibrator {
 public:
  tOrlinCalibrator(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps,
                   tOrlinCalibrationLoader& loader);

  // The channels are given both as a list and as numbers. Refused while the excitation before is half done.
  void beginExcitation(const Wide& list, const std::vector<u32>& numbers, f64 volts, Status& status);
  // The third one writes the constants.
  void measureSignal(i32 signal, f64 ratio, Status& status);
  bool isReadyToCommit(Status& status) const;

 private:
  struct tSignal {
    f64 ratio = 0;                             // volts a volt, as the simulator says
    std::vector<std::vector<f64>> means = {};  // of each rate and channel, as measured
  };
  void createTask(const Wide& list, f64 volts, Status& status);
  void writeConstants(Status& status);

  nQXMRL120::tDriverProxy& driver;
  tOrlinCalibrationLoader& loader;
  std::vector<f64> rates;  // that the model reaches

  tInternalTask task;
  std::vector<u32> channels;  // being adjusted; none before the first excitation
  u32 excitation = 0;         // index of the loader
  f64 volts = 0, codeWeight = 0;
  std::array<std::optional<tSignal>, 3> signals;
  bool isWritten = false;
};
}  // namespace nOSTRA100
