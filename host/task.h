#pragma once
// A measurement task as the host's users know it.
#include "platform/names.h"
#include "platform/qxvdxfu/scaling.h"
#include "platform/qxvdxfu/task.h"

class tHostTask {
 public:
  tHostTask(const Wide& channels, i32 channelType, Status& status, i32 measured = value::voltage) {
    nQXMSAI100::MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
    std::vector<Wide> created;
    if (task) nQXMSAI100::MAPICreateChannel(*task, u"", channels, measured, channelType, 0, u"", created, status);
  }
  tHostTask(const tHostTask&) = delete;
  ~tHostTask() {
    Status dropped;
    nQXMSAI100::MAPIDestroyTask(task, nullptr, dropped);
  }
  nQXMSAI100::tTask* operator->() const { return task; }

  template <class T>
  void setChannel(i32 id, const T& wanted, Status& status) {
    nQXMSAI100::AttributeList found;
    if (!status.isFatal()) nQXMSAI100::getChannelAttributeList(*task, id, {}, found, status);
    set(found, wanted, status);
  }
  template <class T>
  void setTiming(i32 id, const T& wanted, Status& status) {
    nQXMSAI100::AttributeList found;
    if (!status.isFatal()) nQXMSAI100::getTimingAttributePtrList(*task, {}, id, found, status);
    set(found, wanted, status);
  }
  void setSampleClock(i32 mode, f64 rate, u64 samples, Status& status) {
    setTiming(attribute::sampleTimingType, value::sampleClock, status);
    setTiming(attribute::sampleMode, mode, status);
    setTiming(attribute::sampleClockRate, rate, status);
    setTiming(attribute::samplesPerChannel, samples, status);
  }
  std::vector<f64> read(u32 samples, Status& status, u32 channels = 1) {  // one channel after the other
    std::vector<f64> volts(samples * channels);
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), samples);
    u64 count = 0;
    if (!status.isFatal()) task->getReader()->read(1, samples, strategy, count, 0, status);
    volts.resize(count * channels);
    return volts;
  }
  void write(const std::vector<f64>& volts, Status& status) {  // to one channel
    std::vector<f64> samples = volts;
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(samples.data(), samples.size());
    u64 count = 0;
    if (!status.isFatal()) task->getWriter()->write(1, static_cast<u32>(samples.size()), strategy, count, status);
  }
  void waitUntilDone(Status& status) {
    if (status.isNotFatal()) nQXMSAI100::MAPIWaitUntilDone(*task, 1, status);
  }

 private:
  template <class T>
  void set(const nQXMSAI100::AttributeList& found, const T& wanted, Status& status) {
    for (nQXMEL200::iAttribute* one : found) {
      auto* typed = dynamic_cast<nQXMEL200::tAttribute<T>*>(one);
      if (!typed) return (void)status.mergeCode(code::wrongClass);
      if (typed->setValueAndCommit(nQXMEL200::kUser, wanted, status)) setAttributeStateNotVerified(*task, status);
    }
  }
  nQXMSAI100::tTask* task = nullptr;
};
