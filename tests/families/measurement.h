/*
 * Runs a task through the host's own calls against a module object held in memory, so a test can
 * set the signals on one side and check the samples on the other. Channels come first, then their
 * attributes and the timing, then a read or commit. The module also logs what it is sent, from
 * which records and action numbers are taken back. Calls that are expected to work share one
 * status, while verify(), commit() and getFlagged() use their own, so an expected error does not
 * spoil the rest of the test.
 */
#pragma once
// A measurement on a module of its own, driven as the host does it:
//   tMeasurement task("PXIe-R826", true);  // HCal modules that are not simulated need constants in the host's store
//   task.add(u"ai0:3");
//   task.set(attribute::inputMaximum, 2.0);  // and inputMinimum: they choose the range
//   task.module->bench.terminals[u"ai2"].dc = 1.5;
//   task.setClock(1000, 10);  // without it each read takes a sample at once
//   EXPECT_NEAR(task.read(10)[2][0], 1.5, 1e-4);
#include <gtest/gtest.h>

#include "foundation/taskAttributes.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxvdxfu/task.h"
#include "tests/report.h"

class tMeasurement {
 public:
  explicit tMeasurement(std::string_view model, bool isSimulated = false)
      : module(std::make_shared<modules::tModule>(model, nextName())) {
    // Set before the module is plugged in, and the task is created only once the module is there.
    module->isSimulated = isSimulated;
    modules::plugIn(module);
    nQXMSAI100::MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
  }
  // A second task on a module that another measurement owns. Declare it after the owner: it is
  // then destroyed first, and its task is gone before the owner unplugs the module.
  explicit tMeasurement(const std::shared_ptr<modules::tModule>& shared) : module(shared), isGuest(true) {
    nQXMSAI100::MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
  }
  ~tMeasurement() {
    Status own;
    // The task goes before its modules are unplugged. A fresh status lets this check see the
    // destruction alone, not an earlier error.
    nQXMSAI100::MAPIDestroyTask(task, nullptr, own);
    EXPECT_EQ(describe(own), "0");
    if (!isGuest) modules::unplug(module->getGUID());
    for (const auto& other : others) modules::unplug(other->getGUID());
  }

  void add(const Wide& channels, i32 measurementType = value::voltage, const Wide& name = {}) {  // "ai0:3"
    addOf(*module, channels, measurementType, name);
  }
  // The reference stays valid when more modules are added, since the list holds pointers. The new
  // channels follow those already in the task, also in what read() returns.
  modules::tModule& addModule(std::string_view model, const Wide& channels, i32 measurementType = value::voltage) {
    others.push_back(std::make_shared<modules::tModule>(model, nextName()));
    others.back()->isSimulated = module->isSimulated;
    modules::plugIn(others.back());
    addOf(*others.back(), channels, measurementType, {});
    return *others.back();
  }
  // Place 0 is the task's own module, and 1 is the first one added. A place beyond the last one
  // throws.
  modules::tModule& getModule(u32 place) const { return place ? *others.at(place - 1) : *module; }
  template <class T>
  void set(i32 id, const T& value, const std::vector<Name>& channels = {}) {  // none: all of them
    setChannelAttribute(*task, id, value, status, channels);
    EXPECT_EQ(describe(status), "0") << id;
  }
  // Returns the value after coercion, which may differ from what was set. T has to be the
  // attribute's exact type, or the cast throws; the channel is a place in the task, not an input
  // number.
  template <class T>
  T get(i32 id, u32 channel = 0) {
    nQXMSAI100::AttributeList found;
    getChannelAttributeList(*task, id, {}, found, status);
    return dynamic_cast<nQXMEL200::tAttribute<T>&>(*found.at(channel)).coerced;
  }
  template <class T>
  void setTiming(i32 id, const T& value) {
    setTimingAttribute(*task, id, value, status);
    EXPECT_EQ(describe(status), "0") << id;
  }
  void setTriggerChannel(i32 id, const Wide& channel) {
    nQXMSAI100::AttributeList found;
    getTimingAttributePtrList(*task, {}, id, found, status);
    // The attribute of a channel name has a serialization strategy of its own in its type, so the
    // cast has to name it. The module's name is put in front, as in "Module1/ai0".
    dynamic_cast<nQXMEL200::tAttribute<Name, nQXMEL200::tChannelNameAttributeSerializationStrategy>&>(*found.at(0))
        .setValueAndCommit(nQXMEL200::kUser, module->getName() + u"/" + channel, status);
  }
  template <class T>
  T getTiming(i32 id) {
    nQXMSAI100::AttributeList found;
    getTimingAttributePtrList(*task, {}, id, found, status);
    return dynamic_cast<nQXMEL200::tAttribute<T>&>(*found.at(0)).coerced;
  }
  void setClock(f64 rate, u64 samples, i32 mode = value::finite) {
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setTiming(attribute::sampleClockRate, rate);
    setTiming(attribute::sampleMode, mode);
    setTiming(attribute::samplesPerChannel, samples);
  }

  std::vector<std::vector<f64>> read(u32 samples) {  // of each channel, in its unit
    // Holds the channels one after another: with 10 samples, the second channel has places 10 to
    // 19. This needs count to match the channels of the task.
    std::vector<f64> all(samples * count);
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(all.data(), samples);
    u64 arrived = 0;
    task->getReader()->read(1, samples, strategy, arrived, 0, status);
    EXPECT_EQ(describe(status), "0");
    EXPECT_EQ(arrived, samples);
    std::vector<std::vector<f64>> channels;
    for (u64 i = 0; i < count; ++i) channels.emplace_back(&all[i * samples], &all[i * samples] + samples);
    return channels;
  }
  std::string verify() {  // "0", or the error
    Status own;
    task->verify(own);
    return describe(own);
  }
  i32 commit() {  // -> the error, or 0
    Status own;
    task->commit(own);
    return own.code;
  }
  template <class Record>
  Record getRecord(std::string_view supervisor) {  // as the module got it last; the name may be a part of the full one
    const auto& all = module->traffic;
    // Searches from the end for the latest record, which has the number 0. takeActions() empties
    // this log, so ask for a record before it or after a new commit.
    const auto last = std::find_if(all.rbegin(), all.rend(), [=](const modules::tTraffic& one) {
      return one.number == 0 && one.receiver.find(supervisor) != one.receiver.npos;
    });
    Record record;
    // Stays -1 if no record was found, so the check below fails and an empty record is returned.
    i32 code = -1;
    if (last != all.rend()) {
      nQXORB100::tArrayObjectReader reader(last->input);
      record.readExternal(reader, code = 0);
    }
    EXPECT_EQ(code, 0) << supervisor;
    return record;
  }
  std::vector<u32> takeActions(std::string_view supervisor) {  // what it was told since the last call, 0 for a record
    std::vector<u32> numbers;
    // Takes the whole log, also what other supervisors were told, so a following call for another
    // name sees only newer entries.
    for (const modules::tTraffic& one : std::exchange(module->traffic, {})) {
      if (one.receiver.find(supervisor) != one.receiver.npos) numbers.push_back(one.number);
    }
    return numbers;
  }
  nQXMEL200::iDeviceExpertAccessor& getDeviceExpert() {
    std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
    task->getDeviceExperts(devices, status);
    return *devices.at(0);
  }
  std::string getFlagged(i32 flag, i32 list) {  // "ai0 ai2": the channels with a condition, or what was reported
    Status own;
    // The second argument only gives the type: 0u makes it u32. The value has to be retrieved from
    // the device before "coerced" is read.
    const auto get = [&]<class T>(i32 id, T) {
      auto& attribute = dynamic_cast<nQXMEL200::tAttribute<T>&>(*getDeviceExpert().getAttribute(id, own));
      attribute._invokeRetrievalStrategy(own);
      return attribute.coerced;
    };
    const u32 isAny = flag ? get(flag, 0u) : 1;
    // The flag is read before the list, because the list is refused without it. After an error the
    // list is not asked for.
    const auto names = own.isFatal() ? std::vector<Name>() : get(list, std::vector<Name>());
    if (own.isFatal()) return std::to_string(own.code);
    // The flag must be set exactly when the list has names. Without a flag both sides are true,
    // and nothing is compared.
    EXPECT_EQ(isAny || !flag, !names.empty() || !flag);
    std::string text;
    for (const Name& name : names) {
      if (!text.empty()) text += ' ';
      // Drops the module's name: "Module1/ai3" becomes "ai3". A name without a slash stays whole,
      // as npos + 1 is 0.
      for (const char16_t unit : name.substr(name.find(u'/') + 1)) text += static_cast<char>(unit);
    }
    return text;
  }

  std::shared_ptr<modules::tModule> module;
  nQXMSAI100::tTask* task = nullptr;
  Status status;

 private:
  void addOf(const modules::tModule& owner, const Wide& channels, i32 measurementType, const Wide& name) {
    std::vector<Wide> created;
    nQXMSAI100::MAPICreateChannel(*task, name, owner.getName() + u"/" + channels, measurementType, value::analogInput,
                                  0, u"", created, status);
    ASSERT_EQ(describe(status), "0");
    // Counts the channels that were created, not the calls: "ai0:3" adds 4. read() sizes its
    // buffer by this.
    count += created.size();
  }
  static Wide nextName() {  // not "Dev1", which a test may have plugged in by itself
    // One counter for the whole program, so modules that are plugged in together have different
    // names.
    static u32 number = 0;
    const std::string name = "Module" + std::to_string(++number);
    return Wide(name.begin(), name.end());
  }
  // In the order of adding, which getModule() relies on. They are unplugged with this task, even
  // if it is a guest.
  std::vector<std::shared_ptr<modules::tModule>> others;
  u64 count = 0;
  bool isGuest = false;  // on the module of another measurement
};
