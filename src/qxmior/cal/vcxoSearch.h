#pragma once
// Trims the crystal oscillator behind a delta-sigma module's clock: finds the DAC code that brings a frequency to its
// target.
#include "platform/names.h"
#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
struct tVCXOSearch {
  f64 target = 0, tolerance = 1e-6;  // Hz; relative
  // A count on board rises with the code. An outside tone seems lower the faster the module's own clock runs.
  bool risesWithCode = false;
  i32 tooFar = code::timebaseFarOff, notReached = code::timebaseNotAdjusted;
};
struct tVCXOResult {
  u16 code = 0;
  f64 ratio = 0;  // measured frequency / target
};

// Measures the frequency with the code in force. 5 % off ends the search at once.
using tVCXOMeasurement = std::function<f64(u16 code, Status& status)>;
tVCXOResult searchVCXODacCode(const tVCXOSearch& search, const tVCXOMeasurement& measure, Status& status);

// The codes that a search has still to look at. A bound moves only halfway to the probe, since two measurements of one
// code differ a little.
class tVCXOCodes {
 public:
  bool isEmpty() const { return low > high; }
  u16 getMiddle() const { return static_cast<u16>((low + high) / 2); }
  void continueAbove() { low = getMiddle() - low <= 1 ? getMiddle() + 1 : (low + getMiddle()) / 2; }
  void continueBelow() { high = high - getMiddle() <= 1 ? getMiddle() - 1 : (getMiddle() + high) / 2; }

 private:
  i32 low = 0, high = 0xFFF;
};
}  // namespace nOSTRA100
