#pragma once
// A measurement task as the host's users know it.
#include "host/setting.h"
#include "platform/qxvdxfu/scaling.h"
#include "platform/qxvdxfu/task.h"

class tHostTask {
 public:
  tHostTask(const Wide& channels, i32 channelType, Status& status, i32 measured = value::voltage)  // "Dev1/ai0:3"
      : channelType(channelType) {
    nQXMSAI100::MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
    add(channels, measured, status);
  }
  tHostTask(const tHostTask&) = delete;
  ~tHostTask() {
    Status dropped;
    nQXMSAI100::MAPIDestroyTask(task, nullptr, dropped);
  }
  nQXMSAI100::tTask* operator->() const { return task; }

  void add(const Wide& channels, i32 measured, Status& status) {  // a task can measure several things
    std::vector<Wide> created;
    if (task) nQXMSAI100::MAPICreateChannel(*task, u"", channels, measured, channelType, 0, u"", created, status);
    count += created.size();
  }

  void setChannel(i32 id, const auto& wanted, Status& status, const Wide& channels = u"") {  // none: all of the task
    std::vector<Wide> names;
    nQXMSAI100::parseColonSyntaxStringToVectorW(channels, names, status);
    nQXMSAI100::AttributeList found;
    if (!status.isFatal()) nQXMSAI100::getChannelAttributeList(*task, id, {names.begin(), names.end()}, found, status);
    set(found, wanted, status);
  }
  void setTiming(i32 id, const auto& wanted, Status& status) {
    nQXMSAI100::AttributeList found;
    if (!status.isFatal()) nQXMSAI100::getTimingAttributePtrList(*task, {}, id, found, status);
    set(found, wanted, status);
  }
  void setSampleClock(i32 mode, f64 rate, const auto& samples, Status& status) {
    setTiming(attribute::sampleTimingType, value::sampleClock, status);
    setTiming(attribute::sampleMode, mode, status);
    setTiming(attribute::sampleClockRate, rate, status);
    setTiming(attribute::samplesPerChannel, samples, status);
  }

  // The samples of one channel stand behind those of the other.
  std::vector<f64> read(u32 samples, Status& status) {
    std::vector<f64> all(samples * count);
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(all.data(), samples);
    u64 arrived = 0;
    if (status.isNotFatal() && !task->getReader()) raise(status, {code::noReaderOrWriter});
    if (status.isNotFatal()) task->getReader()->read(1, samples, strategy, arrived, 0, status);
    all.resize(arrived * count);
    return all;
  }
  void write(std::vector<f64> all, Status& status) {
    if (status.isNotFatal() && !task->getWriter()) raise(status, {code::noReaderOrWriter});
    if (status.isNotFatal() && all.size() % count != 0) raise(status, {code::sampleCountWrong});
    if (status.isFatal()) return;
    const u32 samples = static_cast<u32>(all.size() / count);
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(all.data(), samples);
    u64 written = 0;
    task->getWriter()->write(1, samples, strategy, written, status);
  }
  void waitUntilDone(Status& status) {
    if (status.isNotFatal()) nQXMSAI100::MAPIWaitUntilDone(*task, 1, status);
  }

 private:
  void set(const nQXMSAI100::AttributeList& found, const auto& wanted, Status& status) {
    for (nQXMEL200::iAttribute* one : found)
      if (setAttribute(one, wanted, status)) setAttributeStateNotVerified(*task, status);
  }

  const i32 channelType;
  nQXMSAI100::tTask* task = nullptr;
  u64 count = 0;  // of its channels
};
