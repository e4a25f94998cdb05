#pragma once
// Reading from and writing to a task.
#include "platform/names.h"
#include "platform/qxvdxfu/task.h"

namespace nQXMSAI100 {
class tMeasurementTask;

class tTimeout : public nQXMEL200::tAttribute<f64> {  // seconds
 public:
  explicit tTimeout(i32 id) : tAttribute(id) {
    Status none;
    initializeValues(10.0, none);
  }
};

class tTaskReader : public tReader {
 public:
  explicit tTaskReader(tMeasurementTask& task) : task(task) {}
  nQXMEL200::iAttribute* getAttribute(i32 id, Status&) override { return id == timeout.id ? &timeout : nullptr; }
  void read(u32 autoStart, u32 samplesPerChannel, nQXMSRL100::tScalingStrategy&, u64& samplesRead, u32 zero,
            Status&) override;
  void readRaw(u32 autoStart, u32 samplesPerChannel, void* buffer, u64& samplesRead, Status&) override;

 private:
  tMeasurementTask& task;
  tTimeout timeout{attribute::readTimeout};
};

class tTaskWriter : public tWriter {
 public:
  explicit tTaskWriter(tMeasurementTask& task) : task(task) {}
  nQXMEL200::iAttribute* getAttribute(i32 id, Status&) override { return id == timeout.id ? &timeout : nullptr; }
  void write(u32 autoStart, u32 samplesPerChannel, nQXMSRL100::tScalingStrategy&, u64& samplesWritten,
             Status&) override;
  void writeRaw(u32 autoStart, u32 samplesPerChannel, const void* buffer, u64& samplesWritten, Status&) override;

 private:
  tMeasurementTask& task;
  tTimeout timeout{attribute::writeTimeout};  // kept for its users: the simulated modules take samples at once
};
}  // namespace nQXMSAI100
