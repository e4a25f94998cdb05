// Tasks side by side, cut short and left by their module.
#include <atomic>
#include <thread>

#include "host/models.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "tests/qxmior/cal/clock.h"
#include "tests/system/fixture.h"

namespace {
// Runs tasks of several kinds on simulated modules and checks samples, output levels and the
// streams that remain. Most of the early tests go through a table of kinds with tUser, which sets
// a task up for its kind and moves constant levels in either direction. Later tests use plain host
// tasks where the signal, the settings or the timing matter. Modules and tasks are made anew for
// most cases, and the order in which tasks start, stop and end is often what is being tested.
struct tKind {
  const char* name;
  std::string_view model;
  i32 mode;  // 0: on demand
  bool isOutput = false;
};
constexpr tKind kKinds[] = {
    {"input on demand", "PXIe-R812", 0},
    {"finite input", "PXIe-R812", value::finite},
    {"continuous input", "PXIe-R826", value::continuous},
    {"single points in", "PXIe-R826", value::hardwareTimedSinglePoint},
    {"output on demand", "PXIe-R838", 0, true},
    {"finite output", "PXIe-R838", value::finite, true},
    {"repeating output", "PXIe-R838", value::continuous, true},
};

// Makes one digit of the channel, so it is good for 0 to 9.
Wide nameOf(const tKind& kind, u32 channel) {
  return Wide(kind.isOutput ? u"ao" : u"ai") + static_cast<char16_t>(u'0' + channel);
}
// Keeps the order it is given: {6, 0} becomes "Dev1/ai6, Dev1/ai0" for inputs.
Wide listOf(const tKind& kind, const std::vector<u32>& channels) {
  Wide list;
  for (const u32 channel : channels) list += (list.empty() ? u"Dev1/" : u", Dev1/") + nameOf(kind, channel);
  return list;
}

// Sets limits of -10 and 10 for either direction. On demand and single points move one sample a
// channel at a time, the other kinds four.
class tUser : public tHostTask {  // of some channels of a module
 public:
  tUser(const tKind& kind, const std::vector<u32>& channels, Status& status)
      : tHostTask(listOf(kind, channels), kind.isOutput ? value::analogOutput : value::analogInput, status),
        kind(kind),
        samples(kind.mode == 0 || kind.mode == value::hardwareTimedSinglePoint ? 1 : 4) {
    set(kind.isOutput ? attribute::outputMinimum : attribute::inputMinimum, -10.0, status);
    set(kind.isOutput ? attribute::outputMaximum : attribute::inputMaximum, 10.0, status);
    // Without this call the task stays on demand, which is what mode 0 asks for.
    if (kind.mode) setSampleClock(kind.mode, 1000, samples, status);
  }
  // Repeats each level for all samples of its channel, channel after channel: {6, 0} with four
  // samples becomes 6, 6, 6, 6, 0, 0, 0, 0. Outputs write this; inputs read and compare with it.
  void transfer(const std::vector<f64>& levels, Status& status) {  // one a channel
    std::vector<f64> volts;
    for (const f64 level : levels) volts.insert(volts.end(), samples, level);
    if (kind.isOutput) return write(volts, status);
    const std::vector<f64> found = read(samples, status);
    // Stops at a fatal status, since a failed read may have brought fewer samples and at() would
    // throw.
    for (std::size_t i = 0; i < volts.size() && status.isNotFatal(); ++i) EXPECT_NEAR(found.at(i), volts[i], kStep);
  }

 private:
  // A reference, so the kind has to live longer than the task; the entries of kKinds do.
  const tKind& kind;
  const u32 samples;
};

std::size_t countStreams(modules::tModule& module) {
  // Other threads may open or close streams, so they are counted under the module's lock.
  std::lock_guard lock(module.lock);
  return module.signals.streams.size();
}

TEST(Tasks, KeepTheirChannelsApart) {
  for (const tKind& kind : kKinds) {
    SCOPED_TRACE(kind.name);
    const tPlugged module(kind.model);
    // Each terminal carries its own number as level, so a reading from the wrong channel shows.
    for (u32 channel = 0; channel < 8; ++channel) module->bench.terminals[nameOf(kind, channel)].dc = channel;
    Status status;
    // The channels are neither sorted nor adjacent, so sorting them or filling the gaps on the way
    // would give wrong levels.
    tUser task(kind, {6, 0, 7, 3}, status);
    task.transfer({6, 0, 7, 3}, status);
    EXPECT_EQ(status.code, 0) << describe(status);
    if (!kind.isOutput) continue;
    for (const u32 channel : {6, 0, 7, 3}) EXPECT_NEAR(module->bench.level(nameOf(kind, channel)), channel, kStep);
  }
}

TEST(Tasks, ShareAModuleFromTwoThreads) {
  for (const tKind& kind : kKinds) {
    SCOPED_TRACE(kind.name);
    const tPlugged module(kind.model);
    module->bench.terminals = {{u"ai0", {.dc = 1}}, {u"ai1", {.dc = 2}}};
    // Makes five tasks one after another on its channel and uses each three times, so setting up
    // and clearing away in one thread meets transfers in the other. Channel 0 carries 1 and
    // channel 1 carries 2.
    const auto use = [&](u32 channel) {
      for (int round = 0; round < 5; ++round) {
        Status status;
        tUser task(kind, {channel}, status);
        for (int i = 0; i < 3; ++i) task.transfer({channel + 1.0}, status);
        EXPECT_EQ(status.code, 0) << describe(status);
      }
    };
    std::thread other(use, 1);
    use(0);
    // Has to come before the streams are counted, and before the kind and module that the thread
    // refers to go away.
    other.join();
    EXPECT_EQ(countStreams(*module.module), 0u);
    if (!kind.isOutput) continue;
    // The tasks are gone by now, but the outputs keep the last level written.
    EXPECT_NEAR(module->bench.level(u"ao0"), 1, kStep);
    EXPECT_NEAR(module->bench.level(u"ao1"), 2, kStep);
  }
}

TEST(Tasks, LeaveNothingInTheModuleWhereverTheyEnd) {
  using tStep = void (*)(tUser&, Status&);
  // Order matters, as a round runs all steps up to its last one. The round "running", for example,
  // has created, verified, committed and used the task before starting it.
  const std::vector<std::pair<const char*, tStep>> steps = {
      {"created", [](tUser&, Status&) {}},
      {"verified", [](tUser& task, Status& status) { task->verify(status); }},
      {"committed", [](tUser& task, Status& status) { task->commit(status); }},
      {"used", [](tUser& task, Status& status) { task.transfer({3}, status); }},
      {"running", [](tUser& task, Status& status) { task->start(status); }},
      {"stopped", [](tUser& task, Status& status) { task->stop(status); }},
      {"released", [](tUser& task, Status& status) { task->uncommit(status); }},
  };
  for (const tKind& kind : kKinds) {
    const tPlugged module(kind.model);
    module->bench.terminals[u"ai0"].dc = 3;
    for (std::size_t last = 0; last < steps.size(); ++last) {
      SCOPED_TRACE(std::string(kind.name) + ", " + steps[last].first);
      {
        Status status;
        // Lives in an inner block so that it is destroyed before the streams are counted. The
        // module stays for all rounds, so a stream left by one would also show in the next.
        tUser task(kind, {0}, status);
        for (std::size_t i = 0; i <= last; ++i) steps[i].second(task, status);
        EXPECT_EQ(status.code, 0) << describe(status);
      }
      EXPECT_EQ(countStreams(*module.module), 0u);
    }
  }
}

TEST(Tasks, OutliveTheirModule) {
  for (const tKind& kind : kKinds) {
    SCOPED_TRACE(kind.name);
    const tPlugged module(kind.model);
    module->bench.terminals[u"ai0"].dc = 3;
    Status status;
    tUser task(kind, {0}, status);
    ASSERT_EQ(status.code, 0);
    // Counts across threads, so that the module is unplugged in the middle of use and not before
    // the first transfers are through.
    std::atomic<int> transfers = 0;
    std::thread user([&] {
      while (status.isNotFatal()) task.transfer({3}, status), ++transfers;
    });
    while (transfers < 3) std::this_thread::yield();
    modules::unplug(module->getGUID());
    // The status belongs to the other thread until here; it may be read only after the join.
    user.join();
    EXPECT_EQ(status.code, code::notFound) << describe(status);

    modules::plugIn(module.module);
    // The loop ended on a fatal status, so it is cleared before the same task is tried again.
    status = {};
    // Ends the run that the unplugging cut short, so the transfer can start anew on the module
    // that is back.
    task->stop(status);
    task.transfer({3}, status);
    EXPECT_EQ(status.code, 0) << describe(status);
  }
}

// Whatever another one has told the module about the same input in the meantime.
TEST(Tasks, ReadWhatTheyReadBefore) {
  for (const tModelUse& use : kModelUses) {
    if (use.inputs.types.empty()) continue;
    SCOPED_TRACE(use.model);
    const f64 rate = use.model == "PXIe-R869" ? 20 : 100;
    const tPlugged module(use.model);
    // A period lasts four samples, at a rate of 100 with 25 Hz for example. Each read of four
    // samples that follows on the last one thus meets the same phases and can be compared with it.
    module->bench.terminals = {{u"ai0", {.dc = 0.03, .amplitude = 0.02, .frequency = rate / 4}},
                               {u"ai1", {.dc = 0.01}}};
    Status status;
    tHostTask first(u"Dev1/ai0", value::analogInput, status, use.inputs.types[0]);
    // Shares ai0 with the first task but lists it second and gets other settings below, so the two
    // want different things from the same input.
    tHostTask second(u"Dev1/ai1, Dev1/ai0", value::analogInput, status, use.inputs.types[0]);
    for (const auto& [id, wanted] : {std::pair<i32, tSetting>(attribute::inputMinimum, 0),
                                     {attribute::inputMaximum, 0.07},
                                     {attribute::coupling, value::ac},
                                     {attribute::delayCompensation, 0}}) {
      // Thrown away after each setting, so a refusal does not spoil the status of the reads.
      Status refused;  // not every model has all of them
      second.set(id, wanted, refused);
    }
    std::map<tHostTask*, std::vector<f64>> before;
    for (tHostTask* task : {&first, &second}) {
      task->setSampleClock(value::continuous, rate, 4, status);
      before[task] = task->read(4, status);
    }
    // First both read on as they run; then each is stopped before its read and has to start again
    // after the other one has used the input.
    for (const bool isRestarted : {false, true}) {
      for (tHostTask* task : {&first, &second}) {
        if (isRestarted) (*task)->stop(status);
        const std::vector<f64> volts = task->read(4, status);
        ASSERT_EQ(describe(status), "0");
        for (std::size_t i = 0; i < volts.size(); ++i) EXPECT_NEAR(volts[i], before[task][i], 1e-6) << isRestarted;
      }
    }
  }
}

TEST(Tasks, ReadOnAfterASelfCalibration) {
  for (const tModelUse& use : kModelUses) {
    if (use.inputs.types.empty() || use.calibrate) continue;
    SCOPED_TRACE(use.model);
    const tFastClock clock;
    const tPlugged module(use.model, u"Dev1", false);
    Status status;
    const nQXMRL120::tDeviceHost host(module->getGUID(), status);
    module->bench.terminals[u"ai0"].dc = use.inputs.level;
    // Puts an error on this input and range, so a reading is off until the calibration has found
    // it.
    module->bench.errors[{u"ai0", use.range}] = use.error;
    tHostTask task(u"Dev1/ai0", value::analogInput, status, use.inputs.types[0]);
    const f64 before = task.read(1, status).at(0);
    tCalibratingTool(*module, host.getClient(), status).calibrate();
    // Exactly the same value, not just a near one: the calibration in between must not touch a
    // task that already has its constants.
    EXPECT_EQ(task.read(1, status).at(0), before);  // with the old constants
    // Made after the calibration, so it takes the new constants and comes within a ten-thousandth
    // of the true level.
    tHostTask next(u"Dev1/ai0", value::analogInput, status, use.inputs.types[0]);
    if (use.inputs.excitation > 0) next.set(attribute::excitationValue, use.inputs.excitation, status);
    EXPECT_NEAR(next.read(1, status).at(0), use.inputs.level, 1e-4 * use.inputs.level);
    EXPECT_EQ(describe(status), "0");
  }
}

TEST(Tasks, AwaitTheNextTriggerAfterARead) {
  const tPlugged module("PXIe-R812");
  // At a rate of 1000 a period has eight samples. Sample 2 is at a quarter of it, at 5, and sample
  // 6 at three quarters, at -5.
  module->bench.terminals[u"ai0"] = {.amplitude = 5, .frequency = 125};
  for (const bool isRetriggered : {false, true}) {
    SCOPED_TRACE(isRetriggered);
    Status status;
    tHostTask task(u"Dev1/ai0", value::analogInput, status);
    task.setSampleClock(value::finite, 1000, 4, status);
    task.set(attribute::startTriggerType, value::digitalEdge, status);
    task.set(attribute::startTriggerSource, u"/Dev1/PFI0", status);
    task.set(attribute::retrigger, isRetriggered, status);
    EXPECT_NEAR(task.read(4, status).at(2), 5, kStep);
    // A retriggered task goes on with samples 4 to 7, whose third is at -5. The other one starts
    // over and finds 5 again.
    EXPECT_NEAR(task.read(4, status).at(2), isRetriggered ? -5 : 5, kStep);  // else it has begun anew
    EXPECT_EQ(status.code, 0);
    task.waitUntilDone(status);
    // With retriggering there is always another trigger to wait for, so the task does not get done
    // and the wait runs out.
    EXPECT_EQ(status.code, isRetriggered ? code::readTimedOutByTask : 0);
  }
}

TEST(Tasks, PlayOldSamplesAgainOnlyWhereTheyMay) {
  // The second number is the lowest level expected late in the reading: 1 if the samples repeat, 3
  // if the output stays at the last one.
  for (const auto& [mode, second] : {std::pair{value::allowRegeneration, 1.0}, {value::forbidRegeneration, 3.0}}) {
    const tPlugged module("PXIe-R573");
    Status status;
    tHostTask output(u"Dev1/ao0", value::analogOutput, status), input(u"Dev1/ai0", value::analogInput, status);
    output.set(attribute::outputMaximum, 10, status);
    output.set(attribute::regenerationMode, mode, status);
    output.setSampleClock(value::continuous, 1000, 4, status);
    output.write({1, 1, 3, 3}, status);
    // Listens to the output inside the module, so nothing has to be set on the bench.
    input.set(attribute::inputSource, u"_diff_ao0_vs_ao0neg", status);
    input.setSampleClock(value::continuous, 1000, 8, status);
    const std::vector<f64> heard = input.read(400, status);
    ASSERT_EQ(describe(status), "0");
    // Leaves out the first 200 samples, in which the levels of 1 are played in either mode.
    EXPECT_NEAR(*std::ranges::min_element(heard.begin() + 200, heard.end()), second, 0.01) << mode;
  }
}

TEST(Tasks, PutOutVoltageAndCurrentInTurn) {
  const tPlugged module("PXIe-R838");
  Status status;
  tHostTask volts(u"Dev1/ao0", value::analogOutput, status),
      amperes(u"Dev1/ao0", value::analogOutput, status, value::current);
  volts.set(attribute::outputMaximum, 10, status);
  amperes.set(attribute::outputMaximum, 0.02, status);
  // In the first round each write starts from a task at rest. From the second on both tasks are
  // running, and each write has to switch the output over to its own kind.
  for (int round = 0; round < 3; ++round) {
    volts.write({5}, status);
    EXPECT_NEAR(module->bench.level(u"ao0"), 5, kStep);
    amperes.write({0.01}, status);
    EXPECT_NEAR(module->bench.level(u"ao0"), 0.01, 1e-6);
    volts->start(status);  // from now on both run
    amperes->start(status);
  }
  EXPECT_EQ(describe(status), "0");
}

TEST(Tasks, TakeUpChangedSettings) {
  const tPlugged module("PXIe-R812");
  module->bench.terminals[u"ai0"].dc = 3;
  Status status;
  tUser task(kKinds[0], {0}, status);
  task.transfer({3}, status);
  EXPECT_EQ(status.code, 0);
  // Comes after a read that worked, so the task has to take the change up instead of going on with
  // its old limits. The module allows 10 at most, and 11 is refused.
  task.set(attribute::inputMaximum, 11.0, status);
  task.transfer({3}, status);
  EXPECT_EQ(status.code, code::valueOutOfRange);
}

TEST(Tasks, KeepARateThatChangedWhileTheyRan) {
  const struct {
    std::string_view model;
    i32 type;
  } cases[] = {{"PXIe-R812", value::analogInput},
               {"PXIe-R826", value::analogInput},
               {"PXIe-R838", value::analogOutput},
               {"PXIe-R869", value::analogInput},
               {"PXIe-R872", value::analogInput}};
  for (const auto& [model, type] : cases) {
    SCOPED_TRACE(model);
    const tPlugged module(model);
    Status status;
    const bool isOutput = type == value::analogOutput, isResistance = model == "PXIe-R872";
    const Wide channel = isOutput ? u"Dev1/ao0" : u"Dev1/ai0";
    const i32 measured = isResistance ? value::resistance : value::voltage;
    // Both use the same channel and run at once, so a change to one that reached the other would
    // show.
    tHostTask task(channel, type, status, measured), neighbour(channel, type, status, measured);
    for (tHostTask* one : {&task, &neighbour}) {
      if (isOutput) one->set(attribute::outputMaximum, 5.0, status);
      one->setSampleClock(value::continuous, 20, 4, status);
      if (isOutput) one->write({1, 2, 3, 4}, status);
      (*one)->start(status);
    }
    // Taken by reference, so later changes are seen. The first entry is read as the stream of task
    // and the last one as that of its neighbour.
    const auto& streams = module->signals.streams;
    // Looks the first entry up at each call, as uncommit and start may put another one in its
    // place.
    const auto getRate = [&] { return streams.begin()->second.description.rate; };
    EXPECT_EQ(getRate(), 20);
    // Set while the task runs: its stream has to follow at once, from 20 to 10, while the
    // neighbour stays at 20.
    task.set(attribute::sampleClockRate, 10.0, status);
    EXPECT_EQ(getRate(), 10);
    EXPECT_EQ(streams.rbegin()->second.description.rate, 20);
    // Giving the task up and starting it again must not bring back the 20 it began with. The
    // second run shows that the new rate lasts.
    for (int run = 0; run < 2; ++run) {
      task->uncommit(status);
      task->start(status);
      ASSERT_EQ(describe(status), "0");
      EXPECT_EQ(getRate(), 10);
    }
  }
}
}  // namespace
