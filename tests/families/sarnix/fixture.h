/*
 * Gives the tests one simulated module and at most one task at a time, built and torn down through
 * the same calls that a program would make. Settings and samples go to that task, and their errors
 * collect in one shared status. That status stays set until a test takes its code, so an error
 * left behind shows up in the next check. A task must be created before anything is set or
 * written, because the helpers use the task pointer unchecked.
 */
#pragma once
// Tasks on a simulated module with eight outputs, and what they leave in the runtime.
#include <gtest/gtest.h>

#include "foundation/taskAttributes.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxtolk3ru/mappedIO.h"
#include "platform/qxvdxfu/task/context.h"

using namespace nQXMSAI100;

// Gives the ids in the order of the report, and of each entry just the first value. Entries of
// another kind are skipped, and a status without such a description gives an empty list.
inline std::vector<i32> getNamedAttributes(Status& status) {  // by the report of an error
  std::vector<i32> ids;
  const auto* description = dynamic_cast<const Description*>(status.getDescription());
  if (!description) return ids;
  for (const auto& entry : description->getEntries()) {
    const auto* named = dynamic_cast<const nQXMDBG100::tPropertyIDReportable*>(entry.value.get());
    if (named) ids.push_back(named->getValues().at(0).id);
  }
  return ids;
}

struct tPluggedModule : modules::tPlugged {
  explicit tPluggedModule(bool isSimulated = true)
      : tPlugged("PXIe-R838", [=](modules::tModule& module) { module.isSimulated = isSimulated; }) {}
};

struct tOutputs : testing::Test {
  tPluggedModule module;
  Status status;
  tTask* task = nullptr;

  ~tOutputs() override {
    // A status of its own, so that an error which a test left in the shared one cannot be mistaken
    // for a failed teardown.
    Status end;
    MAPIDestroyTask(task, nullptr, end);
    EXPECT_EQ(end.code, 0);
  }
  void create(const Wide& channels = u"Dev1/ao0", i32 type = value::voltage, f64 limit = 10) {
    Status end;
    // Lets a test call this again in a loop: the pointer is cleared as the old task goes, so the
    // destructor cannot destroy it twice.
    MAPIDestroyTask(std::exchange(task, nullptr), nullptr, end);
    std::vector<Wide> created;
    MAPICreateTask(task, {}, {}, {}, nullptr, {}, status);
    MAPICreateChannel(*task, {}, channels, type, value::analogOutput, 0, {}, created, status);
    // The limits are symmetrical: 0.02 gives -0.02 to 0.02, in the unit of the chosen type.
    setChannel(attribute::outputMinimum, -limit);
    setChannel(attribute::outputMaximum, limit);
  }
  template <class T>
  void setChannel(i32 id, const T& wanted, const std::vector<Name>& channels = {}) {
    setChannelAttribute(*task, id, wanted, status, channels);
  }
  template <class T>
  void setTiming(i32 id, const T& wanted) {
    setTimingAttribute(*task, id, wanted, status);
  }
  template <class T>
  void setDevice(i32 id, const T& wanted) {
    find<T>(id)->setValueAndCommit(nQXMEL200::kUser, wanted, status);
  }
  template <class T>
  nQXMEL200::tAttribute<T>* find(i32 id) {  // of the device
    std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
    task->getDeviceExperts(devices, status);
    return dynamic_cast<nQXMEL200::tAttribute<T>*>(devices.at(0)->getAttribute(id, status));
  }
  // Channel after channel
  u64 write(std::vector<f64> levels, u32 channels = 1) {
    // Levels are shared out evenly: {2.5, -1} for two channels is one sample each, and four levels
    // for one channel are four samples.
    const u64 samples = levels.size() / channels;
    nQXMSRL100::tNoninterleavedInputScalingStrategy strategy(levels.data(), samples);
    u64 written = 0;
    task->getWriter()->write(1, static_cast<u32>(samples), strategy, written, status);
    return written;
  }
  // Also clears the status, so the next check starts from zero.
  i32 takeCode() { return std::exchange(status, {}).code; }
};
