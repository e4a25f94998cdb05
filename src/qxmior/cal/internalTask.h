#pragma once
// The measurement that a calibration makes on its own device: a task of the host, built and run from inside.
#include "foundation/taskAttributes.h"
#include "platform/names.h"

namespace nOSTRA100 {
struct tTaskSpec {     // 0: the task's own choice
  Wide channels = {};  // "Dev1/ai0:3"
  i32 channelType = value::analogInput, measurement = value::voltage;
  i32 terminals = 0;  // terminal configuration
  i32 timing = value::sampleClock, mode = value::finite;
  f64 rate = 0;     // samples a second
  u64 samples = 0;  // a channel
};

struct tScaling {  // between raw codes and volts
  f64 offset = 0;  // volts
  f64 weight = 1;  // volts a code of an input, codes a volt of an output
};

// A task that lives for one scope is ended by a guard: AtExit end(status, [&](Status& own) { task.destroy(own); }).
// One that a calibrator keeps between two steps outlives the status that made it; the calibrator ends it itself.
class tInternalTask {
 public:
  using tStep = std::function<void(Status&)>;

  tInternalTask() = default;
  tInternalTask(const tInternalTask&) = delete;
  ~tInternalTask();  // drops the status

  // The task before it ends first. After an error there is none; operations on it give notFound.
  void create(nQXMRL120::tDriverProxy& device, const tTaskSpec& spec, Status& status);
  void addChannels(const Wide& names, i32 channelType, i32 measurement, Status& status);
  void destroy(Status& status);  // in any state, on an errored status, too
  bool exists() const { return task != nullptr; }
  nQXMSAI100::tTask* operator->() const { return task; }
  u32 getChannelCount() const { return channelCount; }

  template <class T>  // f64, i32, u32, u64 or Name; no channels: all of them
  void setChannel(i32 id, const T& value, Status& status, const std::vector<Name>& channels = {}) {
    if (isThere(status)) nQXMSAI100::setChannelAttribute<T>(*task, id, value, status, channels);
  }
  template <class T>
  void setTiming(i32 id, const T& value, Status& status) {
    if (isThere(status)) nQXMSAI100::setTimingAttribute<T>(*task, id, value, status);
  }
  template <class T>  // std::vector<f64>, too
  T getChannel(i32 id, Status& status, const std::vector<Name>& channels = {}) {
    return isThere(status) ? nQXMSAI100::getChannelAttribute<T>(*task, id, status, channels) : T();
  }
  template <class T>
  T getTiming(i32 id, Status& status) {
    return isThere(status) ? nQXMSAI100::getTimingAttribute<T>(*task, id, status) : T();
  }

  // Of one channel; the attribute is inputScalingCoefficients or outputScalingCoefficients.
  tScaling getScaling(i32 coefficients, const Name& channel, Status& status);
  void setOutputRange(f64 maximum, i32 idleBehavior, Status& status);  // and the same below 0; 0: as it is

  // Runs the task once and takes so many samples of each channel: f64 in their unit, channel after channel; i16 or i32
  // codes, scan after scan. Between commit and start there is time for inputs to settle. Empty after an error.
  template <class T = f64>
  std::vector<T> read(u32 samples, f64 timeout, Status& status, const tStep& beforeStart = {});
  // The same of a task that the caller runs
  template <class T = f64>
  std::vector<T> takeSamples(u32 samples, f64 timeout, Status& status);

  // Both wait until everything is played. A continuous task goes on with what it was given, until it is stopped.
  void write(std::span<const f64> samples, Status& status);    // channel after channel; stops the task
  void writeCodes(std::span<const u16> scan, Status& status);  // one for each channel

 private:
  bool isThere(Status& status) const;

  nQXMSAI100::tTask* task = nullptr;
  u32 channelCount = 0;
  bool isFinite = true;
};

// Every output of the device goes to 0 V.
void driveOutputsToZero(nQXMRL120::tDriverProxy& device, const Wide& deviceName, Status& status);
}  // namespace nOSTRA100
