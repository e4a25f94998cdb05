#pragma once
// What calibrations of a delta-sigma module's timebase share: a task that runs with a code of the oscillator's DAC, and
// the count that compares the clock with the module's reference crystal.
#include "qxmior/cal/internalTask.h"
#include "qxmior/cal/vcxoSearch.h"
#include "qxmior/supervisors/tcxoRuntimeManager.h"

namespace nOSTRA100 {
class tResamplingDSA_VCXOCalibrator {
 public:
  tResamplingDSA_VCXOCalibrator(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps, Status& status);

 protected:
  void createFrequencyTask(const Wide& channel, f64 rate, Status& status);  // "Dev1/ai0"
  void setVCXODacCode(u16 code, Status& status) { task.setTiming<u32>(attribute::vcxoDacCode, code, status); }
  // The code with which the task's clock has its frequency, by the crystal; both in Hz
  u16 findCodeForClock(f64 frequency, f64 tolerance, f64 crystal, Status& status);
  // The crystal by the clock. A counter that stands still must not leave a frequency behind.
  f64 computeCrystalFrequency(f64 clock, Status& status);
  // The code with which a tone from outside, about 90 kHz on the first input, is measured as what it is.
  tVCXOResult findCodeForTone(const Wide& deviceName, f64 frequency, Status& status);

  nQXMRL120::tDriverProxy& device;
  const nOSTRALP100::tDeviceCaps& caps;
  tInternalTask task;
  tResamplingDSA_TCXORuntimeManager counter;

 private:
  f64 readClockFrequency(f64 crystal, Status& status);  // the counter's runtime is open
  f64 measureTone(f64 rate, Status& status);            // Hz
};
}  // namespace nOSTRA100
