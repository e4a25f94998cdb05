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
  explicit tVCXOCodes(u16 first = kHighest / 2) : probe(first) {}
  u16 getProbe() const { return static_cast<u16>(probe); }
  bool isEmpty() const { return low > high; }
  bool isNarrow() const { return low >= high; }  // nothing between the bounds
  void continueAbove() {
    low = probe - low <= 1 ? probe + 1 : (low + probe) / 2;
    probe = (low + high) / 2;
  }
  void continueBelow() {
    high = high - probe <= 1 ? probe - 1 : (probe + high) / 2;
    probe = (low + high) / 2;
  }

 private:
  static constexpr i32 kHighest = 0xFFF;
  i32 low = 0, high = kHighest, probe;
};
}  // namespace nOSTRA100
