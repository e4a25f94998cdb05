/*
 * Drives an output task on a module made for the test through the same calls that users make, and
 * compares what arrives at its terminals with what was asked for. A test creates the task with its
 * outputs, sets range and clock, writes levels, and then looks at the module: its bench for
 * levels, its playing signals for waveforms, its traffic for the records that were sent. The
 * task's calls leave their errors in one shared status, which stays as it is until takeCode() or
 * verify() hands the code over and clears it. The larger checks at the end combine these steps for
 * tests of different models.
 */
#pragma once
// Tasks on the outputs of a simulated module, as users make them.
#include <gtest/gtest.h>

#include "foundation/taskAttributes.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/task/context.h"

// The destructor's body runs before the members go, so the task is destroyed while its module
// still exists.
struct tOutputTask {
  const modules::tPlugged module;
  Status status;
  nQXMSAI100::tTask* task = nullptr;

  explicit tOutputTask(std::string_view model, bool isSimulated = true)
      : module(model, [=](modules::tModule& one) { one.isSimulated = isSimulated; }) {}
  ~tOutputTask() { destroy(); }
  // Reports into a status of its own, so an error that a test still wants to look at stays in the
  // shared one. The pointer is null afterwards, and a call with null must succeed too: the first
  // create() makes one, as does the destructor after an explicit destroy().
  void destroy() {
    Status end;
    nQXMSAI100::MAPIDestroyTask(std::exchange(task, nullptr), nullptr, end);
    EXPECT_EQ(end.code, 0);
  }

  void create(const Wide& channels, f64 limit, i32 type = value::voltage) {  // no limit: 0
    destroy();
    nQXMSAI100::MAPICreateTask(task, {}, {}, {}, nullptr, {}, status);
    add(channels, limit, type);
  }
  // A limit of 0 leaves the range attributes untouched, which tone outputs need when their range
  // shall follow from the tone.
  void add(const Wide& channels, f64 limit, i32 type = value::voltage) {
    std::vector<Wide> created;
    nQXMSAI100::MAPICreateChannel(*task, {}, channels, type, value::analogOutput, 0, {}, created, status);
    if (status.isFatal() || limit == 0) return;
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
  // Gives the value after coercion. T must be the attribute's exact type, otherwise the cast to a
  // reference throws.
  template <class T>
  T getTiming(i32 id) {
    nQXMSAI100::AttributeList found;
    getTimingAttributePtrList(*task, {}, id, found, status);
    return dynamic_cast<nQXMEL200::tAttribute<T>&>(*found.at(0)).coerced;
  }
  void setClock(i32 mode, f64 rate, u64 samples) {
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setTiming(attribute::sampleMode, mode);
    setTiming(attribute::sampleClockRate, rate);
    setTiming(attribute::samplesPerChannel, samples);
  }
  // Looks at the first device only. The result is null if the device lacks the attribute or holds
  // it with another type than T.
  template <class T>
  nQXMEL200::tAttribute<T>* findInDevice(i32 id) {
    std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
    task->getDeviceExperts(devices, status);
    return dynamic_cast<nQXMEL200::tAttribute<T>*>(devices.at(0)->getAttribute(id, status));
  }
  template <class T>
  T readFromDevice(i32 id) {  // asks the module
    auto* found = findInDevice<T>(id);
    if (!found) return status.mergeCode(code::notFound), T{};
    // The value is fetched first; without this, coerced would be read without asking the module.
    found->_invokeRetrievalStrategy(status);
    return found->coerced;
  }
  void write(std::vector<f64> levels, u32 channels = 1) {  // channel after channel
    // Four levels for two channels are two samples each: the first two for the first channel, the
    // others for the second.
    const u64 samples = levels.size() / channels;
    nQXMSRL100::tNoninterleavedInputScalingStrategy strategy(levels.data(), samples);
    u64 written = 0;
    task->getWriter()->write(1, static_cast<u32>(samples), strategy, written, status);
    // A write that fails must not claim any samples.
    EXPECT_EQ(written, status.isFatal() ? 0 : samples);
  }
  std::vector<f64> getPlaying(const Wide& output) const {  // the waveform on a terminal
    const auto found = module->signals.playing.find(output);
    if (found == module->signals.playing.end()) return {};
    const auto& [waveform, position] = found->second;
    std::vector<f64> levels;
    // The waveform holds the channels interleaved, and position is the index of this terminal's
    // first sample. With two channels and position 1, it takes 1, 3, 5 and so on.
    for (std::size_t i = position; i < waveform->levels.size(); i += waveform->channels) {
      levels.push_back(waveform->levels[i]);
    }
    return levels;
  }
  i32 takeCode() { return std::exchange(status, {}).code; }
  i32 verify() {
    task->verify(status);
    return takeCode();
  }

  // Levels on demand and waveforms, on both outputs, must arrive to the resolution of a 24-bit converter.
  void expectLevels(f64 limit) {
    SCOPED_TRACE(limit);
    // One and a half steps of a 24-bit converter that spans -limit to limit: 1.8 uV for 10 V.
    const f64 resolution = 3 * limit / 0x1p24;
    create(u"Dev1/ao0, Dev1/ao1", limit);
    write({0.75 * limit, -0.25 * limit}, 2);
    EXPECT_EQ(takeCode(), 0);
    EXPECT_NEAR(module->bench.level(u"ao0"), 0.75 * limit, resolution);
    EXPECT_NEAR(module->bench.level(u"ao1"), -0.25 * limit, resolution);

    for (const i32 mode : {value::finite, value::continuous}) {
      SCOPED_TRACE(mode);
      // The outputs are named in reverse, so a mix-up of task order and terminal order shows: the
      // first half of the data belongs to ao1.
      create(u"Dev1/ao1, Dev1/ao0", limit);
      std::vector<f64> levels;  // a rising and a falling ramp
      for (int i = 0; i < 50; ++i) levels.push_back(limit * i / 50);
      for (int i = 0; i < 50; ++i) levels.push_back(-levels[i]);
      setClock(mode, 10000, 50);
      write(levels, 2);
      EXPECT_EQ(takeCode(), 0);
      const std::vector<f64> rising = getPlaying(u"ao1"), falling = getPlaying(u"ao0");
      ASSERT_EQ(rising.size(), 50u);
      for (int i = 0; i < 50; ++i) {
        EXPECT_NEAR(rising[i], levels[i], resolution);
        EXPECT_NEAR(falling[i], levels[i + 50], resolution);
      }
      // Only a finite task ends by itself.
      if (mode == value::finite) nQXMSAI100::MAPIWaitUntilDone(*task, 1, status);
      destroy();
      EXPECT_EQ(takeCode(), 0);
      // The last sample of the rising ramp is 0.98 of the limit, and the output holds it after the
      // task is gone.
      EXPECT_NEAR(module->bench.level(u"ao1"), levels[49], resolution);  // stays
    }
  }

  // A task that changes between two runs plays what was written, until something else is.
  void expectWaveformSurvivesChanges() {
    const f64 resolution = 3 / 0x1p24;
    create(u"Dev1/ao0", 1);
    setClock(value::continuous, 10000, 3);
    write({0.1, 0.2, 0.3});
    task->stop(status);
    // Changed while stopped and started without another write, the task has to play the old three
    // samples at the new rate.
    setTiming(attribute::sampleClockRate, 5000.0);
    task->start(status);
    EXPECT_EQ(takeCode(), 0);
    ASSERT_EQ(getPlaying(u"ao0").size(), 3u);
    EXPECT_NEAR(getPlaying(u"ao0")[1], 0.2, resolution);
    task->stop(status);
    write({0.4, 0.5});
    ASSERT_EQ(getPlaying(u"ao0").size(), 2u);
    EXPECT_NEAR(getPlaying(u"ao0")[1], 0.5, resolution);
    task->stop(status);
    // A further output changes the layout of the waveform: of the four levels, ao1 gets 0.6 and
    // 0.7.
    add(u"Dev1/ao1", 1);
    write({0.4, 0.5, 0.6, 0.7}, 2);
    EXPECT_EQ(takeCode(), 0);
    ASSERT_EQ(getPlaying(u"ao1").size(), 2u);
    EXPECT_NEAR(getPlaying(u"ao1")[1], 0.7, resolution);
  }

  // The engine must be able to delay the samples as far as the outputs' calibrated delays ask.
  void expectAllRates(f64 highest) {
    create(u"Dev1/ao0, Dev1/ao1", 1);
    // Goes up in steps of 3 %. The last step is cut to hit the highest rate exactly, and doubling
    // it then ends the loop.
    for (f64 rate = 100; rate <= highest; rate = rate == highest ? 2 * highest : std::min(highest, rate * 1.03)) {
      setClock(value::finite, rate, 100);
      EXPECT_EQ(verify(), 0) << rate;
      if (::testing::Test::HasFailure()) return;
    }
    // The rate is still the highest one here.
    setChannel(attribute::bypassResampler, 1u);
    EXPECT_EQ(verify(), 0);
  }

  template <class T>
  T getLastRecord(std::string_view supervisor) const {  // that a supervisor of the module got
    T record;
    bool isFound = false;
    // Goes through the whole traffic, so a later record replaces an earlier one. If there is none,
    // the test fails and gets a default record.
    for (const modules::tTraffic& entry : module->traffic) {
      if (entry.receiver != supervisor || entry.number != 0) continue;
      nQXORB100::tArrayObjectReader reader(entry.input);
      i32 code = 0;
      record.readExternal(reader, code);
      isFound = true;
    }
    EXPECT_TRUE(isFound) << supervisor;
    return record;
  }
};
