#include "platform/qxvdxfu/task/transfers.h"

#include "platform/qxvdxfu/task/measurementTask.h"

namespace nQXMSAI100 {
using namespace nQXMSRL100;

namespace {
// Hands the transfer a strategy for plain codes, 2 or 4 bytes wide, as the task's settings say.
void withCodes(tMeasurementTask& task, bool isOutput, void* buffer, Status& status, const auto& transfer) {
  task.verify(status);
  if (status.isFatal()) return;
  const auto run = [&](auto* codes) {
    tInterleavedInputScalingStrategy strategy(codes);
    transfer(strategy);
  };
  task.streams.getCodeWidth(isOutput) == 2 ? run(static_cast<i16*>(buffer)) : run(static_cast<i32*>(buffer));
}
}  // namespace

void tTaskReader::read(u32 autoStart, u32 samples, tScalingStrategy& strategy, u64& samplesRead, u32, Status& status) {
  samplesRead = 0;
  if (autoStart) task.startForTransfer(status);
  if (status.isFatal()) return;
  nQXORB100::guarded(status.code, [&] {
    if (task.isRunning()) samplesRead = task.streams.read(samples, timeout.coerced, strategy, status);
  });
  if (samplesRead < samples) status.mergeCode(code::readTimedOutByTask);
  task.finishTransfer(status);
}

void tTaskReader::readRaw(u32 autoStart, u32 samples, void* buffer, u64& samplesRead, Status& status) {
  samplesRead = 0;
  withCodes(task, false, buffer, status,
            [&](tScalingStrategy& strategy) { read(autoStart, samples, strategy, samplesRead, 0, status); });
}

void tTaskWriter::write(u32 autoStart, u32 samples, tScalingStrategy& strategy, u64& samplesWritten, Status& status) {
  samplesWritten = 0;
  task.commit(status);
  // A buffer is filled before the outputs play it; single samples go out while the task runs.
  const bool isOnDemand = task.streams.isOnDemand();
  if (autoStart && isOnDemand) task.startForTransfer(status);
  if (status.isFatal()) return;
  nQXORB100::guarded(status.code, [&] {
    if (task.isRunning() || !isOnDemand) samplesWritten = task.streams.write(samples, strategy, status);
  });
  if (samplesWritten < samples) status.mergeCode(code::readTimedOutByTask);
  if (isOnDemand) return task.finishTransfer(status);
  if (autoStart) task.startForTransfer(status);
}

void tTaskWriter::writeRaw(u32 autoStart, u32 samples, const void* buffer, u64& samplesWritten, Status& status) {
  samplesWritten = 0;
  void* codes = const_cast<void*>(buffer);  // strategies serve both directions; the scalers of a writer only read
  withCodes(task, true, codes, status,
            [&](tScalingStrategy& strategy) { write(autoStart, samples, strategy, samplesWritten, status); });
}
}  // namespace nQXMSAI100
