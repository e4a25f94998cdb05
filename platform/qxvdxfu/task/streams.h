#pragma once
// The streams between a task and its devices: what runs on them, and the way of the samples.
#include "platform/names.h"
#include "platform/qxvdxfu/task/context.h"
#include "platform/qxvdxfu/task/scalers.h"

namespace nQXMSAI100 {
struct tTiming {  // of a device, as its experts have settled it
  nQXMEL200::iTimingExpert* expert = nullptr;
  i32 type = 0, mode = 0;
  f64 rate = 0;
  u64 samplesPerChannel = 0;
  bool isRetriggered = false;  // each trigger brings as many samples
  bool repeats = false;        // an output plays its samples until it gets others
};
struct tSample {  // of one channel in a scan
  const tChannel* channel;
  const nQXMSEL200::tDataSpecification* place;
};
struct tStream {
  u32 id, bytesPerScan;
  Guid device;
  tTiming timing;
  bool isOutput = false;
  std::vector<tSample> samples = {};           // of hidden channels, too
  nQXMSRL100::iInputStream* source = nullptr;  // from commit to uncommit
  nQXMSRL100::iOutputStream* sink = nullptr;
  std::vector<std::byte> scans = {};
  u64 waiting = 0;  // scans in front of the buffer that the other streams could not match yet
};

class tStreams {
 public:
  void collect(const tContext&, Status&);  // once the experts have committed
  void connect(nQXMRL110::iRuntime&, Status&);
  void disconnect(Status& status);
  void stopOutputs();
  void restart();  // forgets what was read before
  // Fewer scans than wanted: the time is up, or the streams have ended.
  u64 read(u64 scans, f64 seconds, nQXMSRL100::tScalingStrategy&, Status&);
  u64 write(u64 scans, nQXMSRL100::tScalingStrategy&, Status&);  // all of them, or none when a sample is refused

  bool isOnDemand() const { return !all.empty() && all[0].timing.type == value::onDemand; }
  bool isDone() const;                  // of a running task: all samples are read or played
  u32 getCodeWidth(bool output) const;  // bytes of a plain code in a caller's buffer

 private:
  void addTerminals(const tDevice&, Status&);
  void addChannel(const tChannel&, Status&);
  void addSample(const tChannel&, const nQXMSEL200::tDataSpecification&, bool isOutput, Status&);
  nQXMSEL200::tRawScan makeRoom(u64 scans, bool isOutput);  // -> the first scan of each stream
  class tDeadline;
  u64 fill(u64 scans, const tDeadline&, Status&);  // -> scans that all streams have ready

  std::vector<tStream> all;
  std::vector<tInputScaler> inputs;  // of the user's channels, in task order
  std::vector<tOutputScaler> outputs;
  u64 scansRead = 0;  // since the start
};
}  // namespace nQXMSAI100
