#pragma once
// What the two inputs see of the signals inside the module, while the outputs play.
#include "analysis/tone.h"
#include "qxmior/cal/couplingSettling.h"

namespace nOSTRA100 {
struct tView {  // what the inputs are connected to, and how
  std::array<Name, 2> signals;
  f64 limit = 10;  // volts to both sides
  i32 coupling = value::dc;
};
struct tMeasuredTone : analysis::Tone {
  f64 mean = 0;  // volts
};

class tR573InternalSignals {
 public:
  static constexpr u32 kChannels = 2;  // inputs, and as many outputs
  template <class T>
  using tOfEach = std::array<T, kChannels>;

  tR573InternalSignals(nQXMRL120::tDriverProxy& device, const Wide& deviceName, Status& status);

  void createInputs(u32 calibrationArea, Status& status);
  tOfEach<f64> measureLevels(const tView& view, Status& status);  // volts, without hum
  tOfEach<tMeasuredTone> measureTones(const tView& view, Status& status);
  tScaling getInputScaling(u32 channel, Status& status) {
    return input.getScaling(attribute::inputScalingCoefficients, inputs[channel], status);
  }

  // Both outputs play the same until they are stopped, and then keep their last level.
  void playTone(f64 amplitude, f64 range, Status& status);  // 1 kHz
  void holdCommonMode(f64 volts, u32 calibrationArea, Status& status);
  void stopOutputs(Status& status);
  tScaling getOutputScaling(u32 channel, Status& status) {
    return output.getScaling(attribute::outputScalingCoefficients, outputs[channel], status);
  }

 private:
  void createOutputs(f64 range, u32 calibrationArea, u64 samples, Status& status);
  std::vector<f64> read(const tView& view, f64 rate, u32 samples, Status& status);

  nQXMRL120::tDriverProxy& device;
  std::vector<Wide> inputs, outputs;
  std::vector<f64> filter;
  tInternalTask input, output;
  tCouplingSettling settling;
};
}  // namespace nOSTRA100
