#pragma once
// Timing of modules whose converters scan their channels at one of several speeds. The slowest speed that still reaches
// the sample rate has the least noise; the user may choose another one.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/ai/timing/sampleLevelTimingExpert.h"

namespace nOSTRAX100 {
// How many channels each converter has, from the converter of each channel.
std::vector<u32> countChannels(std::span<const u32> converters, u32 converterCount, Status& status);

class tScanningTimingExpert : public tPXIe_QV_AISampleLevelTimingExpert {
 public:
  void setConverters(std::span<const u32> ofChannels, Status& status);  // before a commit, which chooses the speed
  void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& channels, Status& status) override;

  // As chosen last
  const nOSTRALP100::tADCMode& getSpeed() const { return speed; }
  u32 getSpeedNumber() const { return number; }   // from 1
  u32 getScanDelay() const { return scanDelay; }  // ticks of the 100 MHz timebase, as those of the speed
  f64 getSettlingTime() const { return speed.settlingTicks / nOSTRALP100::kMasterTimebase; }  // of one channel, seconds

 protected:
  f64 getHighestRunningRate() const override { return std::min(maximumRate.coerced, converterRate); }

  f64 highestRate = 0;  // that the task's channels reach at this speed; samples a second

 private:
  void commitClock(Status& status) override;
  void chooseSpeed(Status& status);  // and tells all channels
  const nOSTRALP100::tADCMode* findSpeed(u32 ticks, Status& status);
  void settleScan(Status& status);
  void reportRate(Status& status);

  nOSTRALP100::tADCMode speed;
  u32 number = 0, scanDelay = 0;
  u32 shared = 1;         // channels of the fullest converter
  i32 mode = 0;           // the user's, or what was found in place of the automatic one
  f64 converterRate = 0;  // that all channels of the fullest converter reach at this speed, samples a second
};
}  // namespace nOSTRAX100
