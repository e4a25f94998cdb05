#pragma once
// Calibrates inputs for sound and vibration with signals from outside. Each range takes two points: 0 V for its offset
// and a sine of 1 kHz, 1 dB below full scale, for its gain.
#include "qxmior/cal/couplingSettling.h"
#include "qxmior/cal/pointGrid.h"
#include "qxmiorlp/frontEndCaps.h"

namespace nOSTRA100 {
class tToneInputCalibrator {
 public:
  explicit tToneInputCalibrator(nQXMRL120::tDriverProxy& device) : device(device) {}

 protected:
  static constexpr u32 kSamples = 131072;        // of a record
  enum ePoint : u32 { zero, tone, pointCount };  // of a tPointGrid
  struct tCorrection {
    f64 gain = 1, offset = 0;  // right = measured * gain + offset, in volts
    bool isWithin(f64 gainLimit, f64 offsetLimit) const;
  };

  void createTask(const Wide& channels, i32 measurement, f64 rate, Status& status);
  void connectOutside(i32 coupling, Status& status);
  std::vector<f64> readRecord(const tSettlingTimes& times, Status& status);  // channel after channel

  // The RMS of the sine that belongs to the range which the task is set to
  f64 getExpectedRms(Status& status) { return task.getChannel<f64>(attribute::inputMaximum, status) * kToneRms; }
  static void checkReference(f64 rms, f64 expected, Status& status);
  void checkTones(std::span<const f64> record, Status& status);
  static tCorrection correct(std::span<const tPointGrid::tPoint> points);

  tInternalTask task;

 private:
  static constexpr f64 kToneRms = 0.7071067811865476 * 0.891251;  // of a range's high end

  nQXMRL120::tDriverProxy& device;
  tCouplingSettling settling;
};

// Outside tools name ranges by their gain in decibels.
f64 getGainOf(const tInterval& range, const tInterval& reference);
// Null after an error
const nOSTRALP100::tRange* findRangeByGain(std::span<const nOSTRALP100::tRange> ranges, const tInterval& reference,
                                           f64 decibels, Status& status);
}  // namespace nOSTRA100
