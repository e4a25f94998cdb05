#include "qxmior/cal/vcxoCalibrator.h"

#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
tResamplingDSA_VCXOCalibrator::tResamplingDSA_VCXOCalibrator(nQXMRL120::tDriverProxy& device,
                                                             const nOSTRALP100::tDeviceCaps& caps, Status& status)
    : device(device), caps(caps) {
  if (status.isNotFatal()) counter.initialize(device, status);
}

void tResamplingDSA_VCXOCalibrator::createFrequencyTask(const Wide& channel, f64 rate, Status& status) {
  task.create(device, {.channels = channel, .rate = rate, .samples = kToneSamples}, status);
  task.setTiming<Name>(attribute::referenceClockSource, u"OnboardClock", status);
  const tInterval& range = caps.input->frontEnd.reference;
  task.setChannel(attribute::inputMaximum, range.high.toDouble(), status);
  task.setChannel(attribute::inputMinimum, range.low.toDouble(), status);
}

f64 tResamplingDSA_VCXOCalibrator::readClockFrequency(f64 crystal, Status& status) {
  if (!task.exists()) raise(status, {code::notFound});
  if (status.isFatal()) return 0;
  AtExit uncommit(status, [&](Status& own) { task->uncommit(own); });
  task->commit(status);
  return counter.readScaledCount(status) * crystal;
}

f64 tResamplingDSA_VCXOCalibrator::computeCrystalFrequency(f64 clock, Status& status) {
  counter.createRuntime(status);
  AtExit end(status, [&](Status& own) { counter.finalize(own); });
  const f64 count = counter.readScaledCount(status);
  if (!(count > 0)) raise(status, {code::calibrationFailed});
  return status.isFatal() ? 0 : clock / count;
}
}  // namespace nOSTRA100
