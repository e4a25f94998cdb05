#pragma once
// What a module with eight converters measures while it calibrates itself: a voltage source for each converter, one
// wave that all of them get in addition, and the trim capacitors of the converters.
#include <deque>

#include "qxmior/cal/calSourceRuntimeManager.h"

namespace nOSTRA100 {
class tHalvekCalibrationSources {
 public:
  static constexpr u32 kConverters = 8;
  using tTrims = std::array<u8, kConverters + 1>;  // the last one belongs to none of the converters

  void open(nQXMRL120::tDriverProxy& driver, Status& status);
  void setTrims(const tTrims& trims, Status& status);
  void setLevel(u32 converter, f64 volts, Status& status);
  void startWave(f64 amplitude, Status& status);  // a cosine of 2 Hz, in volts
  void stopWave(Status& status);
  void switchOff(Status& status);  // all but the trim capacitors

 private:
  std::deque<tCalSourceRuntimeManager> sources;  // converters, trim capacitors, wave
};
}  // namespace nOSTRA100
