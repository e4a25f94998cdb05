// One task over several modules, each of which starts late by a time of its own.
#include <cmath>
#include <numbers>

#include "tests/families/measurement.h"

namespace {
// Big enough to be seen: at 10000 samples per second the sine has 100 Hz, so 1.3 ms are 0.13 of a
// turn. Near a zero crossing that shifts the value by about 0.036, far more than the 5e-4 that
// expectAligned() allows.
constexpr f64 kLag = 1.3e-3;  // seconds from one module to the next

// A task with one channel, ai0, on each of several modules, all of which see the same sine but
// start late by different times. Cases change settings for the whole task, for one module, for the
// clock master or for the master of the trigger, and then verify or read and compare the samples.
struct tShared : tMeasurement {
  explicit tShared(const std::vector<std::string_view>& models, f64 rate = 10000)
      : tMeasurement(models[0], true), sine{.dc = 0.01, .amplitude = 0.05, .frequency = rate / 100} {
    // The base class has made the first module already, so only its channel is added here; join()
    // does both for the others.
    add(u"ai0", getType(models[0]));
    connect(*module, 0);
    // The first module has no lag, the second 1.3 ms, the third 2.6 ms. The lag found in the
    // samples therefore tells which module the others were aligned to.
    for (u32 i = 1; i < models.size(); ++i) join(models[i], i * kLag);
    setClock(rate, 200);
  }
  // Without a lag of its own a module gets kLag, no matter how many are there already. The clock
  // is not set again here; a case that wants this calls setClock() afterwards.
  void join(std::string_view model, f64 lag = kLag) { connect(addModule(model, u"ai0", getType(model)), lag); }
  // Gives the module its lag and its signal. A bridge channel also needs its configuration, which
  // is set for the channel of this module alone.
  void connect(modules::tModule& one, f64 lag) {
    one.startLag = lag;
    one.bench.terminals[u"ai0"] = sine;
    if (getType(one.model.name) != value::bridge) return;
    set(attribute::bridgeConfiguration, value::fullBridge, {Name(one.getName() + u"/ai0")});
  }
  // The type follows from the model: R845 and R846 match the prefix and are bridges, R857 is an
  // LVDT, and the rest, R853 among them, measure voltage.
  static i32 getType(std::string_view model) {
    if (model == "PXIe-R857") return value::lvdt;
    return model.starts_with("PXIe-R84") ? value::bridge : value::voltage;
  }
  // Reads the coerced value of one module, counted in the order in which the modules were added. A
  // wrong index or a T other than the stored type throws. Call verify() or commit() before, if the
  // value is to be what the modules agreed on.
  template <class T>
  T getTiming(u32 device, i32 id) {
    std::vector<nQXMEL200::iTimingExpert*> timings;
    task->getTimingExperts(timings, status);
    return dynamic_cast<nQXMEL200::tAttribute<T>&>(*timings.at(device)->getAttribute(id, status)).coerced;
  }
  // Sets a value on one module alone, as its user. The value goes to the attribute directly, so
  // the task must then be told that it is no longer verified, or the next verification could take
  // the old state for valid. The setters below do the same for this reason.
  template <class T>
  void setOf(u32 device, i32 id, const T& value) {
    nQXMSAI100::AttributeList found;
    getTimingAttributePtrList(*task, {}, id, found, status);
    dynamic_cast<nQXMEL200::tAttribute<T>&>(*found.at(device)).setValueAndCommit(nQXMEL200::kUser, value, status);
    setAttributeStateNotVerified(*task, status);
  }
  // Sets a value on the clock master alone. There must be exactly one, and the status is checked
  // at once, so that a bad id is reported here and not by a later step.
  template <class T>
  void setOfMaster(i32 id, const T& value) {
    nQXMSAI100::AttributeList found;
    getClockMasterTimingAttributePtrList(*task, {}, id, found, status);
    ASSERT_EQ(found.size(), 1u);
    dynamic_cast<nQXMEL200::tAttribute<T>&>(*found[0]).setValueAndCommit(nQXMEL200::kUser, value, status);
    setAttributeStateNotVerified(*task, status);
    ASSERT_EQ(describe(status), "0") << id;
  }
  // Sets a value on the module that has the trigger at the moment of the call. This can be another
  // one after the next setTriggerChannel() or verify(), so the order of calls matters.
  template <class T>
  void setOfTriggerMaster(i32 id, const T& value) {
    nQXMSAI100::AttributeList found;
    getTriggerMasterTimingAttributePtrList(*task, {}, id, found, status);
    dynamic_cast<nQXMEL200::tAttribute<T>&>(*found.at(0)).setValueAndCommit(nQXMEL200::kUser, value, status);
    setAttributeStateNotVerified(*task, status);
  }
  // Takes back the user's value, which is not the same as setting the default: a reset leaves no
  // wish that could be handed on.
  template <class T>
  void resetOfTriggerMaster(i32 id) {
    nQXMSAI100::AttributeList found;
    getTriggerMasterTimingAttributePtrList(*task, {}, id, found, status);
    dynamic_cast<nQXMEL200::tAttribute<T>&>(*found.at(0)).resetToDefault(status);
    setAttributeStateNotVerified(*task, status);
  }
  // Names ai0 of the module at place owner as the source of the analog reference trigger. The name
  // is written either to the attributes of all modules or to that of the current trigger master,
  // which then has to pass the trigger on.
  void setTriggerChannel(u32 owner, bool isForAll = true) {  // or for the master of the trigger
    using tChannelName = nQXMEL200::tAttribute<Name, nQXMEL200::tChannelNameAttributeSerializationStrategy>;
    nQXMSAI100::AttributeList found;
    // Both functions have the same signature, so one pointer can stand for either.
    const auto find =
        isForAll ? nQXMSAI100::getTimingAttributePtrList : nQXMSAI100::getTriggerMasterTimingAttributePtrList;
    find(*task, {}, attribute::referenceTriggerAnalogSource, found, status);
    for (auto* source : found) {
      // A channel name has a serialization strategy of its own in its type. A cast to the plain
      // attribute of Name would throw.
      dynamic_cast<tChannelName&>(*source).setValueAndCommit(1, getModule(owner).getName() + u"/ai0", status);
    }
    setAttributeStateNotVerified(*task, status);
  }
  // Reads 200 samples of each channel and compares them with the sine as the module with this lag
  // sees it. All channels must match the same curve, so modules that are not aligned fail even if
  // each one measures correctly.
  void expectAligned(f64 lag) {  // of the module that starts all
    const auto volts = read(200);
    for (u32 channel = 0; channel < volts.size(); ++channel) {
      for (u32 i = 0; i < 200; ++i) {
        // In turns: 100 samples make one, and the lag adds its share. With 100 Hz and a lag of 2.6
        // ms the first sample is expected at 0.26 of a turn.
        const f64 turn = 2 * std::numbers::pi * (i / 100.0 + sine.frequency * lag);
        // A failure leaves this function alone, at the first bad sample. The caller goes on unless
        // it asks HasFatalFailure().
        ASSERT_NEAR(volts[channel][i], sine.dc + sine.amplitude * std::sin(turn), 5e-4) << channel << " at " << i;
      }
    }
  }

  // Its frequency is a hundredth of the rate given to the constructor and stays so. After a change
  // to another rate, expectAligned() would compare with the wrong curve.
  const modules::tSignal sine;
};
}  // namespace

// The samples of all modules must fit the start of one of them, the master, whichever place it has
// in the task.
TEST(Synchronization, AlignsTheSamplesOfSeveralModules) {
  const struct {
    std::vector<std::string_view> models;
    // Its lag is what all samples must show. With R853 at place 2 this is 2 * 1.3 ms = 2.6 ms,
    // though R812 at place 0 has no lag at all.
    u32 master = 0;  // its place among them
    f64 rate = 10000;
  } kCombinations[] = {
      {{"PXIe-R572", "PXIe-R572"}},
      {{"PXIe-R594", "PXIe-R573", "PXIe-R572"}},
      {{"PXIe-R572", "PXIe-R812"}},
      {{"PXIe-R812", "PXIe-R826", "PXIe-R853"}, 2},
      {{"PXIe-R869", "PXIe-R815"}, 1, 50},
      {{"PXIe-R845", "PXIe-R846"}},
      {{"PXIe-R846", "PXIe-R845", "PXIe-R846"}},
      {{"PXIe-R845", "PXIe-R594"}, 1},
  };
  for (const auto& [models, master, rate] : kCombinations) {
    std::string name;
    for (const auto model : models) name += std::string(model) + " ";
    SCOPED_TRACE(name);
    tShared shared(models, rate);
    shared.expectAligned(master * kLag);
    shared.setTiming(attribute::samplesPerChannel, u64{200});  // verifies again
    shared.expectAligned(master * kLag);
    // A fatal failure in expectAligned() returns only from there. Without this line the remaining
    // combinations would run on and report, too.
    if (HasFatalFailure()) return;
  }
}

// The second module comes after the task was verified, or even after it ran, so what was settled
// for one module must be settled anew.
TEST(Synchronization, TakesAModuleThatJoinsLater) {
  for (const std::string_view second : {"PXIe-R573", "PXIe-R812"}) {
    for (const bool hasRun : {false, true}) {
      SCOPED_TRACE(std::string(second) + (hasRun ? " after a run" : ""));
      tShared all({"PXIe-R572"});
      ASSERT_EQ(all.verify(), "0");
      if (hasRun) all.expectAligned(0);
      all.join(second);
      // Gives the clock to the module that has just joined as well.
      all.setClock(10000, 200);
      // The first module remains the one that all are aligned to, although the other one has a lag
      // of kLag.
      all.expectAligned(0);
    }
  }
}

// The third module joins after the rate has changed from 1000 to 2000, with or without a
// verification in between, and must get the later value.
TEST(Synchronization, GivesTheLastWishToAModuleThatJoins) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R572", "PXIe-R594"},
                             {"PXIe-R845", "PXIe-R846"},
                             {"PXIe-R812", "PXIe-R572"}}) {  // the first one has no engine
    for (const bool isVerified : {false, true}) {
      SCOPED_TRACE(testing::PrintToString(models) + (isVerified ? " verified" : ""));
      tShared all(models, 1000);
      // A wish for the clock master alone is there as well, so that not all modules hold the same
      // settings when the third one comes.
      all.setOfMaster(attribute::additionalEngineDelay, 0.001);
      if (isVerified) {
        ASSERT_EQ(all.verify(), "0");
      }
      // Replaces the 1000 of the constructor. The module that joins next has never been told
      // either value.
      all.setTiming(attribute::sampleClockRate, 2000.0);
      all.join(models[1]);
      ASSERT_EQ(all.verify(), "0");
      // The third index is the module that joined; the other two must not have fallen back to 1000
      // either.
      for (const u32 i : {0, 1, 2}) EXPECT_NEAR(all.getTiming<f64>(i, attribute::sampleClockRate), 2000, 0.001) << i;
    }
  }
}

// Two isolated modules can't share a task until a third one gives them its clock.
TEST(Synchronization, TakesTheClockMasterLast) {
  tShared all({"PXIe-R812"}, 1000);
  all.join("PXIe-R826");
  // Neither of the two gives a clock. The result is the bare code, without any report items.
  EXPECT_EQ(all.verify(), std::to_string(code::notSupported));
  all.join("PXIe-R853");
  ASSERT_EQ(all.verify(), "0");
  for (const u32 i : {0, 1, 2}) EXPECT_NEAR(all.getTiming<f64>(i, attribute::sampleClockRate), 1000, 0.001) << i;
}

// Two modules have different sources for the pulse. When a third one joins, neither source may be
// replaced by the other.
TEST(Synchronization, LeavesEachModuleItsOwnSettingWhenAnotherJoins) {
  tShared all({"PXIe-R572", "PXIe-R594"});
  const Name sources[] = {u"/Elsewhere/PFI1", u"/Elsewhere/PFI2"};
  all.setOfMaster(attribute::syncPulseMode, value::syncPulseReceiver);
  // A receiver of the sync pulse is refused without a start trigger, so the trigger is needed for
  // the verification to pass.
  all.setTiming(attribute::startTriggerType, value::digitalEdge);
  for (const u32 i : {0, 1}) all.setOf(i, attribute::syncPulseSource, sources[i]);
  all.join("PXIe-R573");
  ASSERT_EQ(all.verify(), "0");
  // The third module is left out, since nobody named a source for it.
  for (const u32 i : {0, 1}) EXPECT_EQ(all.getTiming<Name>(i, attribute::syncPulseSource), sources[i]) << i;
}

// A clock of its own cannot make every rate.
TEST(Synchronization, ForgetsTheRateOfAModuleAlone) {
  constexpr f64 rate = 145000;
  for (const std::string_view first : {"PXIe-R826", "PXIe-R812"}) {
    SCOPED_TRACE(first);
    tShared all({first}, rate);
    ASSERT_EQ(all.commit(), 0);
    // Makes sure that there is something to forget: if the rate were exact already, the rest would
    // prove nothing.
    ASSERT_GT(all.getTiming<f64>(0, attribute::sampleClockRate), rate + 100);
    all.join("PXIe-R594");
    // The rate is wished again for both modules, now that the clock can come from the second.
    all.setClock(rate, 200);
    ASSERT_EQ(all.commit(), 0);
    for (const u32 i : {0, 1}) EXPECT_NEAR(all.getTiming<f64>(i, attribute::sampleClockRate), rate, 0.001) << i;
  }
}

TEST(Synchronization, ForgetsForHowLongAModuleAloneWaited) {
  tShared all({"PXIe-R845"}, 600);
  // Enough for R845 by itself, as the verification shows. It must not cause a refusal once R853 is
  // in the task.
  all.setTiming(attribute::commonEngineDelay, 0.07);
  ASSERT_EQ(all.verify(), "0");
  all.join("PXIe-R853");  // needs longer
  all.setClock(600, 200);
  EXPECT_EQ(all.verify(), "0");
}

// Modules are aligned within a task, not between tasks: the first starts at 0, the second 1.3 ms
// later, and each task sees its own lag.
TEST(Synchronization, IsMissedByTasksOfTheirOwn) {
  tShared first({"PXIe-R572"}), second({"PXIe-R812"});
  // Set by hand, because the first module of a tShared always gets the lag 0.
  second.module->startLag = kLag;
  first.expectAligned(0);
  second.expectAligned(kLag);
}

// Each combination must be refused with the code in its row. The tasks are built from tMeasurement
// directly, because the refusals are collected in a separate Status and the measurement type comes
// from the table.
TEST(Synchronization, RefusesModulesThatDoNotFitTogether) {
  const struct {
    std::vector<std::string_view> models;
    i32 told = code::notSupported;
    i32 measurementType = value::voltage;  // of the last one
    // Rows that keep this rate are refused for another reason than speed. R869 and R815, which
    // align at 50 elsewhere in these cases, are refused at 1000.
    f64 rate = 100;
  } kCombinations[] = {
      {{"PXIe-R812", "PXIe-R826"}},  // nobody gives a clock
      {{"PXIe-R572", "PXIe-R872"}, code::notSupported, value::resistance},
      {{"PXIe-R572", "PXIe-R869"}},  // thermocouples go with isolated inputs alone
      {{"PXIe-R815", "PXIe-R812", "PXIe-R869"}},
      // Too fast for the second
      {{"PXIe-R815", "PXIe-R869"}, code::rateNotAccepted, value::voltage, 1000},
      {{"PXIe-R594", "PXIe-R826"}, code::rateNotAccepted, value::voltage, 1e6},
      {{"PXIe-R594", "PXIe-R812"}, code::rateTooHighForTimebase, value::voltage, 1e6},
  };
  for (const auto& [models, told, measurementType, rate] : kCombinations) {
    tMeasurement all(models[0], true);
    all.add(u"ai0");
    for (const auto model : std::span(models).subspan(1)) {
      // The type from the table goes to the last model, found by its name. A row that needs
      // another type must therefore not name its last model twice.
      all.addModule(model, u"ai0", model == models.back() ? measurementType : value::voltage);
    }
    // Kept apart from the status of the measurement, which should see no expected error.
    Status refused;
    setTimingAttribute(*all.task, attribute::sampleTimingType, value::sampleClock, refused);
    setTimingAttribute(*all.task, attribute::sampleClockRate, rate, refused);
    all.task->verify(refused);
    EXPECT_EQ(refused.code, told) << models[0] << " and " << models.back();
  }
}

// Each setter makes one task invalid, and the whole report must match, not the code alone. Several
// rows change a single module or channel, so the refusal has to come from comparing the modules.
TEST(Synchronization, RefusesSettingsThatCannotBeShared) {
  using tSet = void (*)(tShared&);
  const struct {
    std::vector<std::string_view> models;
    // A plain function pointer, so a setter can capture nothing. What it needs, such as the name
    // of a module, it takes from the tShared it is given.
    tSet set;
    std::string told;
  } kCases[] = {
      {{"PXIe-R572", "PXIe-R572"},
       [](tShared& all) { all.setTiming(attribute::sampleTimingType, value::onDemand); },
       reported(code::onDemandInMultiDevice)},
      {{"PXIe-R572", "PXIe-R572"},
       [](tShared& all) { all.setTiming(attribute::syncPulseMode, value::syncPulseReceiver); },
       reported(code::syncPulseNeedsStartTrigger, {{report::relatedAttribute, attribute::startTriggerType}})},
      {{"PXIe-R572", "PXIe-R572"},
       [](tShared& all) {
         // The row before has no start trigger and is refused for that. With the trigger set, the
         // check gets further and misses the source of the pulse.
         all.setTiming(attribute::syncPulseMode, value::syncPulseReceiver);
         all.setTiming(attribute::startTriggerType, value::digitalEdge);
       },
       reported(code::noSyncPulseSource)},
      {{"PXIe-R572", "PXIe-R572"},
       [](tShared& all) { all.setTiming(attribute::referenceTriggerType, value::digitalEdge); },
       reported(code::pfiSourceNotResolvable)},
      {{"PXIe-R572", "PXIe-R857"},  // whose defaults differ
       [](tShared& all) { all.setTiming(attribute::referenceTriggerType, value::digitalEdge); },
       reported(code::pfiSourceNotResolvable)},
      {{"PXIe-R572", "PXIe-R812"},
       [](tShared& all) {
         // R812 cannot take part in a reference trigger here, even with a valid source. The type
         // itself is what gets reported, with none as the needed one.
         all.setTiming(attribute::referenceTriggerType, value::digitalEdge);
         all.setTiming(attribute::referenceTriggerSource, Name(u"/" + all.module->getName() + u"/PFI0"));
       },
       reported(code::valueOutOfRange, {{report::relatedAttribute, attribute::referenceTriggerType},
                                        {report::requestedValue, value::digitalEdge},
                                        {report::neededTriggerType, value::none}})},
      {{"PXIe-R572", "PXIe-R812"},
       [](tShared& all) {
         // The same refusal must come when only the clock master is told of the trigger, because
         // the other module would have to follow it.
         all.setOfMaster(attribute::referenceTriggerType, value::digitalEdge);
         all.setOfMaster(attribute::referenceTriggerSource, Name(u"/" + all.module->getName() + u"/PFI0"));
       },
       reported(code::valueOutOfRange, {{report::relatedAttribute, attribute::referenceTriggerType},
                                        {report::requestedValue, value::digitalEdge},
                                        {report::neededTriggerType, value::none}})},
      {{"PXIe-R572", "PXIe-R845"},
       [](tShared& all) { all.setOfMaster(attribute::engineClockDivisor, 3u); },
       reported(code::valueOutOfRange, {{report::relatedAttribute, attribute::engineClockDivisor},
                                        {report::requestedValue, 3},
                                        {report::neededValue, 1}})},
      {{"PXIe-R845", "PXIe-R846"},
       [](tShared& all) {
         // Set for the second channel alone, so the two channels differ in their compression.
         all.set(attribute::rawDataCompressionType, 12555, {Name(all.getModule(1).getName() + u"/ai0")});
       },
       reported(code::compressionDiffers)},
  };
  for (const auto& [models, set, told] : kCases) {
    SCOPED_TRACE(testing::PrintToString(models) + " " + told);
    tShared all(models);
    set(all);
    EXPECT_EQ(all.verify(), told);
  }
}

// A user names any channel of the task as the trigger's source. Its module then gives the trigger to the others, which
// see it some samples later.
TEST(Synchronization, SharesTheTriggerOfAnyModule) {
  // Three equal modules, so that the differences in the counts below come from their roles and not
  // from their models.
  tShared all({"PXIe-R572", "PXIe-R572", "PXIe-R572"});
  all.setTiming(attribute::referenceTriggerType, value::analogEdge);
  all.setTiming(attribute::pretriggerSamples, 20u);
  const struct {
    u32 owner;
    // The owner keeps the 20 that the user asked for. A follower sees the trigger 69 samples later
    // and needs 20 + 69 = 89, and the first module, when it follows, one more: 90.
    std::vector<u32> pretrigger;  // the driver of the sync pulse, the first one, is a sample ahead
  } kCases[] = {{1, {90, 20, 89}}, {0, {20, 89, 89}}, {2, {90, 89, 20}}};
  for (const auto& [owner, pretrigger] : kCases) {
    SCOPED_TRACE(owner);
    // The owner offers its trigger on this terminal, and the followers take it from there as a
    // digital edge.
    const Name terminal = u"/" + all.getModule(owner).getName() + u"/te1/ReferenceTrigger";
    all.setTriggerChannel(owner);
    // The second round starts from what the first one wrote. A count that was derived from the
    // last result would grow from 89 to 158.
    for (u32 round = 0; round < 2; ++round) {
      ASSERT_EQ(all.verify(), "0");
      // Without this the second verify() could find the task verified and compute nothing.
      setAttributeStateNotVerified(*all.task, all.status);
      for (u32 i = 0; i < 3; ++i) {
        SCOPED_TRACE(i);
        const i32 type = i == owner ? value::analogEdge : value::digitalEdge;
        EXPECT_EQ(all.getTiming<i32>(i, attribute::referenceTriggerType), type);
        EXPECT_EQ(all.getTiming<u32>(i, attribute::pretriggerSamples), pretrigger[i]);
        // The owner triggers on its own analog channel, so it has no digital source to compare.
        if (i == owner) continue;
        EXPECT_EQ(all.getTiming<Name>(i, attribute::referenceTriggerSource), terminal);
      }
    }
  }
  // Without a trigger nobody goes on waiting for one.
  all.setOfTriggerMaster(attribute::referenceTriggerType, value::none);
  ASSERT_EQ(all.verify(), "0");
  for (u32 i = 0; i < 3; ++i) EXPECT_EQ(all.getTiming<i32>(i, attribute::referenceTriggerType), value::none) << i;
  // With no trigger there is no terminal to name either, so the one from the last case must be
  // gone.
  EXPECT_EQ(getTimingAttribute<Name>(*all.task, attribute::referenceTriggerTerminal, all.status), u"");
}

// One who sets the source on the owner of the trigger alone gets it, too: a default has no say.
TEST(Synchronization, TakesANewSourceOfTheTrigger) {
  for (const bool isFirst : {false, true}) {
    SCOPED_TRACE(isFirst);
    tShared all({"PXIe-R572", "PXIe-R594"});
    all.setTiming(attribute::referenceTriggerType, value::digitalEdge);
    if (!isFirst) {
      // Gives both modules the old source, and the verification settles it.
      all.setTiming(attribute::referenceTriggerSource, Name(u"/" + all.module->getName() + u"/PFI0"));
      ASSERT_EQ(all.verify(), "0");
    }
    all.setOfMaster(attribute::referenceTriggerSource, Name(u"/" + all.module->getName() + u"/PFI1"));
    EXPECT_EQ(all.verify(), "0");
    // The second module follows the trigger output of the first. It takes neither PFI1 nor the old
    // PFI0 directly.
    EXPECT_EQ(all.getTiming<Name>(1, attribute::referenceTriggerSource),
              u"/" + all.module->getName() + u"/te1/ReferenceTrigger");
  }
}

// The trigger begins as an analog one on the second module and is then changed into a digital one.
// From there on the clock master has it, with all that was set on the former owner.
TEST(Synchronization, PassesTheTriggerOnToTheClockMaster) {
  tShared all({"PXIe-R572", "PXIe-R572"});
  all.setTiming(attribute::referenceTriggerType, value::analogEdge);
  all.setTriggerChannel(1);
  ASSERT_EQ(all.verify(), "0");
  const Name source = u"/" + all.module->getName() + u"/PFI0";
  // The master of the trigger is told, which had its source on module 1 until now. The source and
  // the edge must nevertheless be found on module 0.
  all.setOfTriggerMaster(attribute::referenceTriggerType, value::digitalEdge);
  all.setOfTriggerMaster(attribute::referenceTriggerSource, source);
  all.setOfTriggerMaster(attribute::referenceTriggerEdge, value::falling);
  // The second round shows that the move is stable and the trigger does not wander back.
  for (u32 round = 0; round < 2; ++round) {
    ASSERT_EQ(all.verify(), "0");
    setAttributeStateNotVerified(*all.task, all.status);
    EXPECT_EQ(all.getTiming<Name>(0, attribute::referenceTriggerSource), source);
    EXPECT_EQ(all.getTiming<i32>(0, attribute::referenceTriggerEdge), value::falling);
    // The former owner is now a follower and listens to the first module.
    EXPECT_EQ(all.getTiming<Name>(1, attribute::referenceTriggerSource),
              u"/" + all.module->getName() + u"/te1/ReferenceTrigger");
  }
}

// Whom the user has told of the trigger, he has told all: the module that has it next, and those that follow.
TEST(Synchronization, TakesATriggerThatOneModuleKnows) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R572", "PXIe-R594"}, {"PXIe-R845", "PXIe-R846"}}) {
    SCOPED_TRACE(models[0]);
    tShared all(models);
    // Verifies first, then compares one type for each module. The list may grow with the task, as
    // it does after a join.
    const auto expectType = [&](const std::vector<i32>& types) {
      ASSERT_EQ(all.verify(), "0");
      for (u32 i = 0; i < types.size(); ++i) {
        EXPECT_EQ(all.getTiming<i32>(i, attribute::referenceTriggerType), types[i]) << i;
      }
    };
    for (const u32 told : {1, 0}) {
      // The type and the source are set on one module alone, first on the second and then on the
      // first, and both modules must have a digital trigger each time.
      all.setOf(told, attribute::referenceTriggerType, value::digitalEdge);
      all.setOf(told, attribute::referenceTriggerSource, Name(told ? u"PXI_Trig3" : u"PFI0"));
      expectType({value::digitalEdge, value::digitalEdge});
    }

    all.setOfTriggerMaster(attribute::referenceTriggerType, value::analogEdge);
    all.setOfTriggerMaster(attribute::referenceTriggerSlope, value::falling);
    f64 level = 0;
    // Moves the trigger to another module and checks that its settings have moved with it.
    const auto expectOwner = [&](u32 owner, const std::vector<i32>& types) {
      SCOPED_TRACE(owner);
      // The level is set on the present master, before the channel names the next owner, so the
      // new one can only have it by handover. It grows by 0.01 with each call, so a value left
      // from an earlier turn is noticed.
      all.setOfTriggerMaster(attribute::referenceTriggerLevel, level += 0.01);
      all.setTriggerChannel(owner, false);
      expectType(types);
      // The slope was set once, before the first move, and has to survive each of them.
      EXPECT_EQ(all.getTiming<i32>(owner, attribute::referenceTriggerSlope), value::falling);
      EXPECT_NEAR(all.getTiming<f64>(owner, attribute::referenceTriggerLevel), level, 1e-5);
    };
    expectOwner(1, {value::digitalEdge, value::analogEdge});
    expectOwner(0, {value::analogEdge, value::digitalEdge});
    // Going back to a former owner matters: it still knows the level of its earlier turn, 0.01,
    // and must now have 0.03.
    expectOwner(1, {value::digitalEdge, value::analogEdge});
    all.setTiming(attribute::referenceTriggerType, value::digitalEdge);
    // All were told digital, then the present master alone analog. The later wish holds for module
    // 1, and the others keep following it by a digital edge.
    all.setOfTriggerMaster(attribute::referenceTriggerType, value::analogEdge);
    all.setOfTriggerMaster(attribute::referenceTriggerLevel, 0.05);
    // The new module was never told of a trigger. It must come in as a follower and not disturb
    // the owner.
    all.join(models[1]);
    expectType({value::digitalEdge, value::analogEdge, value::digitalEdge});
    EXPECT_NEAR(all.getTiming<f64>(1, attribute::referenceTriggerLevel), 0.05, 1e-5);
    // The module that joined last can own the trigger as well, and gets the level 0.04 and the
    // falling slope from module 1.
    expectOwner(2, {value::digitalEdge, value::digitalEdge, value::analogEdge});

    // Told to all, the digital type also ends the analog trigger of the owner.
    all.setTiming(attribute::referenceTriggerType, value::digitalEdge);
    expectType({value::digitalEdge, value::digitalEdge, value::digitalEdge});
    // Only the master of the trigger is told, yet none of the followers may go on waiting.
    all.setOfTriggerMaster(attribute::referenceTriggerType, value::none);
    expectType({value::none, value::none, value::none});
  }
}

// What the master of the trigger forgets doesn't come back from the others, which knew it, too.
TEST(Synchronization, ForgetsWhatIsResetAtTheMasterOfTheTrigger) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R572", "PXIe-R594"}, {"PXIe-R845", "PXIe-R846"}}) {
    SCOPED_TRACE(models[0]);
    tShared all(models);
    // Counts the modules in the task. expectAll() refers to it, so modules that join are checked
    // without further change.
    u32 count = 2;
    const auto expectAll = [&](i32 id, i32 expected) {
      ASSERT_EQ(all.verify(), "0");
      for (u32 i = 0; i < count; ++i) EXPECT_EQ(all.getTiming<i32>(i, id), expected) << id << " of " << i;
    };
    all.setOfTriggerMaster(attribute::referenceTriggerType, value::analogEdge);
    all.setOfTriggerMaster(attribute::referenceTriggerSlope, value::falling);
    all.setTriggerChannel(1, false);
    expectAll(attribute::referenceTriggerSlope, value::falling);
    // At this point module 0 has the falling slope as well, having received it as a follower. If
    // that copy counted as a wish, the slope would return at the next verification.
    all.resetOfTriggerMaster<i32>(attribute::referenceTriggerSlope);
    expectAll(attribute::referenceTriggerSlope, value::rising);

    all.setOf(0, attribute::referenceTriggerSlope, value::falling);  // another one may be told again
    expectAll(attribute::referenceTriggerSlope, value::falling);
    // The reset comes once before a module joins and once after it, with no verification between
    // the two steps. In neither order may the newcomer keep or bring back the falling slope.
    for (const bool isResetFirst : {false, true}) {
      all.setOfTriggerMaster(attribute::referenceTriggerSlope, value::falling);
      expectAll(attribute::referenceTriggerSlope, value::falling);
      if (isResetFirst) all.resetOfTriggerMaster<i32>(attribute::referenceTriggerSlope);
      all.join(models[1]);
      // The task grows from two modules to three in the first turn and to four in the second.
      ++count;
      if (!isResetFirst) all.resetOfTriggerMaster<i32>(attribute::referenceTriggerSlope);
      expectAll(attribute::referenceTriggerSlope, value::rising);
    }
    // Resetting the type takes the trigger away from all modules, not from its master alone.
    all.resetOfTriggerMaster<i32>(attribute::referenceTriggerType);
    expectAll(attribute::referenceTriggerType, value::none);

    all.setOfTriggerMaster(attribute::referenceTriggerType, value::analogEdge);
    ASSERT_EQ(all.verify(), "0");
    all.resetOfTriggerMaster<i32>(attribute::referenceTriggerType);
    // A value set directly on a former follower is a real wish again, even though the same value,
    // as a copy, was just forgotten. It must reach the other module, too.
    all.setOf(0, attribute::referenceTriggerType, value::analogEdge);  // until now it followed
    ASSERT_EQ(all.verify(), "0");
    EXPECT_EQ(all.getTiming<i32>(1, attribute::referenceTriggerType), value::analogEdge);
  }
}

TEST(Synchronization, ForgetsWhatNotAllModulesCanHave) {
  tShared all({"PXIe-R594", "PXIe-R572", "PXIe-R594"});  // the second one has no such coupling
  all.setOfTriggerMaster(attribute::referenceTriggerType, value::analogEdge);
  all.setTriggerChannel(0, false);
  // The module that has the trigger could take this coupling, but not all of the task can, and the
  // verification fails.
  all.setOfTriggerMaster(attribute::referenceTriggerCoupling, value::ac);
  EXPECT_NE(all.verify(), "0");  // nor has the channel
  // One reset at the master must clear the setting for all, or the next verification would fail
  // for the same reason.
  all.resetOfTriggerMaster<i32>(attribute::referenceTriggerCoupling);
  EXPECT_EQ(all.verify(), "0");
}

// A coupling that the second module can have must not follow the trigger to the first one, where
// it would be refused.
TEST(Synchronization, HandsOverWhatTheNextMasterOfTheTriggerCanHave) {
  tShared all({"PXIe-R572", "PXIe-R594"});  // the first one has no such coupling
  all.setOfTriggerMaster(attribute::referenceTriggerType, value::analogEdge);
  all.setTriggerChannel(1, false);
  ASSERT_EQ(all.verify(), "0");
  all.setOfTriggerMaster(attribute::referenceTriggerCoupling, value::ac);
  // Without a trigger there is no reason left for the second module to own one, and the coupling
  // set a line before may no longer count against the first.
  all.setOfTriggerMaster(attribute::referenceTriggerType, value::none);
  EXPECT_EQ(all.verify(), "0");
}

// The default of a module is not what the user wants of another one.
TEST(Synchronization, GivesNoDefaultToTheNextOwnerOfTheTrigger) {
  // The second list moves the trigger to the R857 and back again, so that each module has been the
  // owner once before the type changes.
  for (const auto& owners : {std::vector<u32>{1}, {1, 0}}) {
    SCOPED_TRACE(testing::PrintToString(owners));
    tShared all({"PXIe-R572", "PXIe-R857"}, 1000);
    all.setTiming(attribute::referenceTriggerType, value::analogEdge);
    for (const u32 owner : owners) {
      all.setTriggerChannel(owner);
      ASSERT_EQ(all.verify(), "0") << owner;
    }
    // A digital trigger needs a source, and the user has named none. If the default of a former
    // owner had been handed on as a wish, this would pass or fail in another way.
    all.setTiming(attribute::referenceTriggerType, value::digitalEdge);
    EXPECT_EQ(all.verify(), reported(code::pfiSourceNotResolvable));  // nobody has said where it comes from
  }
}

// As with the other modules, the owner keeps the count of the user and the follower gets more.
// Here the amount is read from the owner instead of being fixed.
TEST(Synchronization, SharesTheTriggerOfABridge) {
  tShared all({"PXIe-R845", "PXIe-R846"});
  all.setTiming(attribute::referenceTriggerType, value::analogEdge);
  all.setTiming(attribute::pretriggerSamples, 20u);
  for (const u32 owner : {0, 1}) {
    SCOPED_TRACE(owner);
    all.setTriggerChannel(owner);
    ASSERT_EQ(all.verify(), "0");
    const u32 late = all.getTiming<u32>(owner, attribute::pretriggerShift), other = 1 - owner;
    EXPECT_EQ(all.getTiming<u32>(owner, attribute::pretriggerSamples), 20u);
    // The last two terms give the module that is a sample ahead its correction: + 1 when module 0
    // has the trigger and module 1 follows, - 1 the other way round.
    EXPECT_EQ(all.getTiming<u32>(other, attribute::pretriggerSamples), 20 + late + other - owner);
    EXPECT_EQ(all.getTiming<Name>(other, attribute::referenceTriggerSource),
              u"/" + all.getModule(owner).getName() + u"/ai/ReferenceTrigger");
  }
  all.join("PXIe-R594");  // which gives its sync pulse to both, and is a sample ahead
  ASSERT_EQ(all.verify(), "0");
  const u32 late = all.getTiming<u32>(1, attribute::pretriggerShift);
  // The owner is still module 1, from the last turn of the loop. Both bridges now get the pulse
  // from the third module, so the correction between them is gone: module 0 has 20 + late instead
  // of one less.
  const u32 pretrigger[] = {20 + late, 20, 20 + late + 1};
  for (u32 i = 0; i < 3; ++i) EXPECT_EQ(all.getTiming<u32>(i, attribute::pretriggerSamples), pretrigger[i]) << i;
}

// The owner of the trigger checks the counts of this run, not those of the last one.
TEST(Synchronization, TakesOrRefusesThePretriggerSamplesOfThisRun) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R572", "PXIe-R594"},
                             {"PXIe-R845", "PXIe-R846"},
                             {"PXIe-R845", "PXIe-R594"}}) {
    for (const u32 owner : {0, 1}) {
      SCOPED_TRACE(testing::PrintToString(models) + " " + std::to_string(owner));
      tShared all(models);
      all.setTiming(attribute::referenceTriggerType, value::analogEdge);
      all.setTriggerChannel(owner);
      // Sets both counts before it verifies, so a pair is judged as a whole and never half old,
      // half new.
      const auto verify = [&](u64 samples, u32 before) {
        all.setTiming(attribute::samplesPerChannel, samples);
        all.setTiming(attribute::pretriggerSamples, before);
        return all.verify();
      };
      EXPECT_EQ(verify(1000, 500), "0");
      // After 500 of 1000 samples a check against the last run would compare 500 with 100, or 20
      // with 1000. Both counts must come from this run.
      EXPECT_EQ(verify(100, 20), "0");
      EXPECT_NE(verify(100, 200), "0");
      // The same pair as before the refusal, which must have left nothing behind.
      EXPECT_EQ(verify(100, 20), "0");
      // One is below the least count of 2. The report has to name the 1 that the user asked for,
      // and not a count derived for a follower.
      EXPECT_EQ(verify(100, 1), reported(code::valueOutOfRange, {{report::attribute, attribute::pretriggerSamples},
                                                                 {report::requestedValue, 1},
                                                                 {report::upperBound, UINT32_MAX},
                                                                 {report::lowerBound, 2}}));
    }
  }
}

// A module that starts again with each trigger checks that it has one.
TEST(Synchronization, StartsAgainWithEachTrigger) {
  // The whole text that is expected, since it is needed both before a start trigger is given and
  // after it is taken away.
  const std::string noTrigger =
      reported(code::valueOutOfRange, {tReported::header(report::header304),
                                       {report::relatedAttribute, attribute::startTriggerType},
                                       {report::value, value::none},
                                       tReported::newLine(),
                                       {report::relatedAttribute, attribute::retrigger},
                                       {report::value, 1}});
  // A reference trigger is no start trigger: with it the task must be refused in just the same
  // way.
  for (const bool hasReferenceTrigger : {false, true}) {
    SCOPED_TRACE(hasReferenceTrigger);
    tShared all({"PXIe-R572", "PXIe-R594", "PXIe-R573"});
    all.setTiming(attribute::retrigger, 1u);
    if (hasReferenceTrigger) {
      all.setTiming(attribute::referenceTriggerType, value::analogEdge);
      all.setTriggerChannel(1);
    }
    EXPECT_EQ(all.verify(), noTrigger);
    // One module gets the start trigger and the whole task is accepted, so the others, which are
    // set to start again as well, have one through it.
    all.setOfTriggerMaster(attribute::startTriggerType, value::digitalEdge);
    all.setOfTriggerMaster(attribute::startTriggerSource, Name(u"/" + all.module->getName() + u"/PFI0"));
    EXPECT_EQ(all.verify(), "0");
    // Once the trigger is gone, the followers may not go on with the one they had been given.
    all.setOfTriggerMaster(attribute::startTriggerType, value::none);
    EXPECT_EQ(all.verify(), noTrigger);
  }
}

// The others start with the clock master. A source of their own has no say, nor has an empty one.
TEST(Synchronization, StartsModulesThatHaveNoSource) {
  for (const bool isOutside : {false, true}) {
    SCOPED_TRACE(isOutside);
    tShared all({"PXIe-R572", "PXIe-R594"});
    if (isOutside) {
      all.setOfMaster(attribute::syncPulseMode, value::syncPulseReceiver);
      all.setTiming(attribute::syncPulseSource, Name(u"PXI_Trig1"));
      all.setTiming(attribute::startTriggerType, value::digitalEdge);
    }
    for (u32 round = 0; round < 2; ++round) {
      // Written again in each round, because the verification before may have filled in a source
      // for a follower.
      all.setTiming(attribute::startTriggerSource, Name());
      // With a pulse from outside the master needs a source of its own, and it is set after the
      // line above has emptied it. The second module stays empty.
      if (isOutside) all.setOfMaster(attribute::startTriggerSource, Name(u"/Elsewhere/PFI1"));
      EXPECT_EQ(all.verify(), "0");
    }
    // Now all modules, the master included, have a start trigger whose source is empty.
    all.setTiming(attribute::startTriggerType, value::digitalEdge);
    all.setTiming(attribute::startTriggerSource, Name());
    EXPECT_EQ(all.verify(), reported(code::triggerSourceEmpty, {{report::attribute, attribute::startTriggerSource}}));
  }
}

// Terminals that a user wants to carry a signal of the task belong to one of its modules, or to the bus of all.
TEST(Synchronization, ExportsSignalsThroughTheModuleThatOwnsTheTerminal) {
  using tNames = std::vector<Name>;
  tShared all({"PXIe-R572", "PXIe-R594"});
  const Wide device = u"/" + all.module->getName() + u"/";
  const Name first = device + u"PFI1", second = u"/" + all.getModule(1).getName() + u"/PFI2";
  const struct {
    // What the user asks for, and the share that each module must hold after the verification.
    tNames wanted, ofFirst, ofSecond;
    std::string told = "0";
  } kCases[] = {
      {{first, second, u"PXI_Trig3"}, {first, device + u"PXI_Trig3"}, {second}},
      {{second}, {}, {second}},
      {{u"/Nowhere/PFI1", u"PXI_Trig3"},
       {u""},
       {u""},
       reported(code::terminalOwnerUnknown, {{report::terminal, "/Nowhere/PFI1"}})},  // the second one hides no error
      {{u"TLNK1"}, {device + u"TLNK1"}, {}},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(&test - kCases);
    const auto& [wanted, ofFirst, ofSecond, told] = test;
    // Only the master is told, with the list for the whole task. Each case must replace the
    // terminals of the one before on both modules: the second case leaves the first module none.
    all.setOfMaster(attribute::startTriggerOutputTerminals, wanted);
    ASSERT_EQ(all.verify(), told);
    // A name on the bus is carried by the first module and appears under its name. After the
    // refused list both modules hold a single empty name.
    EXPECT_EQ(all.getTiming<tNames>(0, attribute::startTriggerOutputTerminals), ofFirst);
    EXPECT_EQ(all.getTiming<tNames>(1, attribute::startTriggerOutputTerminals), ofSecond);
  }
}

TEST(Synchronization, TakesSettingsOfTheWholeTask) {
  tShared all({"PXIe-R572", "PXIe-R594"});
  // Chooses the engine that is seen in the name of the terminal below, te0 instead of the te1
  // found in other cases.
  all.setTiming(attribute::timingEngine, 0u);
  all.setTiming(attribute::commonEngineDelay, 0.02);
  // Set on the master alone and yet found on both modules. Beside an R845 the same divisor is
  // refused.
  all.setOfMaster(attribute::engineClockDivisor, 3u);
  all.expectAligned(0);
  EXPECT_EQ(all.getTiming<Name>(1, attribute::syncPulseSource), u"/" + all.module->getName() + u"/te0/SyncPulse");
  for (const u32 i : {0, 1}) {
    SCOPED_TRACE(i);
    EXPECT_EQ(all.getTiming<f64>(i, attribute::commonEngineDelay), 0.02);
    EXPECT_EQ(all.getTiming<u32>(i, attribute::engineClockDivisor), 3u);
  }
}

// One reader takes the samples of all modules.
TEST(Synchronization, PacksTheSamplesOfAllModulesOrOfNone) {
  tShared all({"PXIe-R594", "PXIe-R845", "PXIe-R572"});  // the last one cannot
  const Name first(all.module->getName() + u"/ai0"), second(all.getModule(1).getName() + u"/ai0");
  // Asks for one value over two channels, so both must agree on it. The third channel is left out,
  // since its module cannot pack.
  const auto expectPacked = [&](u32 isPacked) {
    for (u32 round = 0; round < 2; ++round) {
      all.setTiming(attribute::samplesPerChannel, u64{200});  // verifies again
      all.expectAligned(0);
      EXPECT_EQ(getChannelAttribute<u32>(*all.task, attribute::packedSamples, all.status, {first, second}), isPacked);
    }
  };
  // One channel asks for packed samples and the other doesn't, so neither gets them. The next step
  // adds the second wish, and both are packed.
  all.set(attribute::packedSamples, 1u, {first});
  expectPacked(0);
  all.set(attribute::packedSamples, 1u, {second});
  expectPacked(1);
  // The wish for packed samples remains, but this mechanism cannot serve it, and the first channel
  // must then do without, too.
  all.set(attribute::inputTransferMechanism, value::onDemandTransfer, {second});  // which has no packed samples
  expectPacked(0);
  // Nobody asks for packed samples again. The wishes from before must take effect once the
  // mechanism allows it.
  all.set(attribute::inputTransferMechanism, value::dma, {second});
  expectPacked(1);
  all.set(attribute::packedSamples, 0u, {first});
  expectPacked(0);
}

// Whoever the user delays most, the others wait for him.
TEST(Synchronization, StartsAllEnginesAtOnce) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R572", "PXIe-R594", "PXIe-R853"},
                             {"PXIe-R845", "PXIe-R846"},
                             {"PXIe-R845", "PXIe-R594"},
                             {"PXIe-R846", "PXIe-R853", "PXIe-R845"}}) {
    SCOPED_TRACE(std::string(models[0]) + " and " + std::string(models[1]));
    tShared all(models, 560);
    // The common delay must be longer than what the user added, and each engine must in fact be
    // delayed by it, within 40 ns.
    const auto expectTogether = [&](f64 additional) {
      ASSERT_EQ(all.verify(), "0");
      const f64 common = all.getTiming<f64>(0, attribute::commonEngineDelay);
      EXPECT_GT(common, additional);
      for (u32 i = 0; i < models.size(); ++i) {
        EXPECT_EQ(all.getTiming<f64>(i, attribute::commonEngineDelay), common);
        EXPECT_NEAR(all.getTiming<f64>(i, attribute::engineDelay), common, 4e-8) << i << " by " << additional;
      }
    };
    expectTogether(0);
    // The master alone is told, but the others have to wait the 0.2 s with it.
    all.setOfMaster(attribute::additionalEngineDelay, 0.2);
    expectTogether(0.2);
    all.setTiming(attribute::additionalEngineDelay, 0.1);
    expectTogether(0.1);
    // Had the two wishes been added up, the delay would be above 0.2 + 0.1 = 0.3 s.
    EXPECT_LT(all.getTiming<f64>(0, attribute::engineDelay), 0.25);  // the longer delay is forgotten
  }
}

// In this sample mode the delays of two bridges may differ. They must not be evened out by a delay
// that would look as if the user had asked for it.
TEST(Synchronization, DelaysNoBridgeWithoutTheWishOfTheUser) {
  for (const i32 id : {attribute::timeShift, attribute::engineRate}) {
    SCOPED_TRACE(id);
    tShared all({"PXIe-R845", "PXIe-R846"}, 200);
    all.setTiming(attribute::sampleMode, value::hardwareTimedSinglePoint);
    // One of two settings that make the engine of the first module wait longer than the second: a
    // shift in time or a rate of its engine.
    all.setOfMaster(id, id == attribute::timeShift ? -0.001 : 12800.0);
    ASSERT_EQ(all.verify(), "0");
    EXPECT_GT(all.getTiming<f64>(0, attribute::engineDelay), all.getTiming<f64>(1, attribute::engineDelay));
    // The difference seen above comes from the setting itself; the attribute that belongs to the
    // user is still 0.
    for (const u32 i : {0, 1}) EXPECT_EQ(all.getTiming<f64>(i, attribute::additionalEngineDelay), 0) << i;
  }
}

// Calibrated bridge modules have only whole rates, others any.
TEST(Synchronization, RefusesBridgesOfDifferentRates) {
  for (const auto& models :
       {std::vector<std::string_view>{"PXIe-R845", "PXIe-R846"}, {"PXIe-R846", "PXIe-R853", "PXIe-R845"}}) {
    SCOPED_TRACE(testing::PrintToString(models));
    // Neither is a whole number, so a module that rounds and one that does not end up with
    // different rates.
    for (const f64 rate : {1234.5, 99.95}) {
      tShared all(models, rate);
      // In both lists the bridges stand at the two ends. The R853 in the middle measures voltage
      // and has no calibration to bypass here.
      const Name first(all.module->getName() + u"/ai0"), last(all.getModule(models.size() - 1).getName() + u"/ai0");
      EXPECT_EQ(all.verify(), "0") << rate;
      // From here the first bridge may take 1234.5 as it is while the last one still rounds, and
      // the rates no longer agree.
      all.set(attribute::bypassCalibration, 1u, {first});
      EXPECT_EQ(all.commit(), code::rateNotAccepted) << rate;
      // With both bypassed the bridges have the same freedom again. It is the difference that is
      // refused, not the bypass.
      all.set(attribute::bypassCalibration, 1u, {last});
      EXPECT_EQ(all.verify(), "0") << rate;
    }
  }
}

TEST(Synchronization, TakesSinglePointsAtOneRate) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R845", "PXIe-R846"},
                             {"PXIe-R846", "PXIe-R845"},
                             {"PXIe-R845", "PXIe-R853", "PXIe-R846"}}) {
    SCOPED_TRACE(testing::PrintToString(models));
    tShared all(models, 560);
    all.setTriggerChannel(0);
    // Single point comes before and after the finite mode, so the rate of one mode must not be
    // left in the other.
    for (const i32 mode : {value::hardwareTimedSinglePoint, value::finite, value::hardwareTimedSinglePoint}) {
      all.setTiming(attribute::sampleMode, mode);
      // The reference trigger is used in the finite mode alone and taken away again for single
      // points.
      all.setTiming(attribute::referenceTriggerType, mode == value::finite ? value::analogEdge : value::none);
      ASSERT_EQ(all.verify(), "0") << mode;
      // The user asked for 560. For single points the engine rate is divided by a whole number:
      // 25600 / 560 is 45.7, and the divisor 45 gives about 568.9, the next rate that is not below
      // the wish.
      const f64 rate = mode == value::finite ? 600 : 25600 / 45.0;  // a share of the slowest engine
      for (u32 i = 0; i < models.size(); ++i) {
        EXPECT_NEAR(all.getTiming<f64>(i, attribute::sampleClockRate), rate, 1e-6) << models[i] << " in " << mode;
      }
    }
  }
}

// The second round matters most, as it reads finite samples after the task was verified for single
// points.
TEST(Synchronization, ChangesToSinglePointAndBack) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R815", "PXIe-R853"}, {"PXIe-R845", "PXIe-R846"}}) {
    SCOPED_TRACE(models[0]);
    tShared all(models, 500);
    for (u32 round = 0; round < 2; ++round) {
      all.setTiming(attribute::sampleMode, value::finite);
      all.expectAligned(0);
      all.setTiming(attribute::sampleMode, value::hardwareTimedSinglePoint);
      EXPECT_EQ(all.verify(), "0");
    }
  }
}

// Whoever follows a clock or a trigger must be ready before it comes, and must not miss it at the end.
TEST(Synchronization, OrdersTheModulesAroundTheMaster) {
  tShared all({"PXIe-R812", "PXIe-R572", "PXIe-R573"});  // the second one is the master
  // No commit and no stop is called here, yet both must show up in the traffic: starting brings
  // the commit with it, and uncommitting the stop.
  all.task->start(all.status);
  all.task->uncommit(all.status);
  // Gives the last place of an action or the first one. A module can have several entries for one
  // action, so comparing the last of one module with the first of another proves that all of them
  // are in order.
  const auto find = [&](u32 module, u32 action, bool isLast) {  // place in the traffic of all
    u64 place = 0;
    for (const modules::tTraffic& one : all.getModule(module).traffic) {
      // Zero means that nothing was found so far, so the first match is kept unless the last is
      // wanted.
      if (one.number == action && (isLast || !place)) place = one.order;
    }
    EXPECT_NE(place, 0u);
    return place;
  };
  for (const u32 follower : {0, 2}) {
    SCOPED_TRACE(follower);
    // Both followers are checked against the master at place 1, one that stands before it in the
    // task and one after it.
    EXPECT_LT(find(follower, action::commit, true), find(1, action::commit, false));
    EXPECT_LT(find(follower, action::start, true), find(1, action::timingStart, false));
    EXPECT_LT(find(1, action::timingStop, true), find(follower, action::stop, false));
  }
  // Uncommitting goes by the order in the task, 0, 1, 2, and not around the master.
  EXPECT_LT(find(0, action::uncommit, true), find(1, action::uncommit, false));
  EXPECT_LT(find(1, action::uncommit, true), find(2, action::uncommit, false));
}

// One step fails on one module, in all twelve combinations. Whatever had been done by then on any
// module must be undone, and the same task must work afterwards.
TEST(Synchronization, LeavesNoModuleBehindAfterAFailure) {
  for (const u32 failing : {action::commit, action::timingStart, action::start, action::timingArm}) {
    for (const u32 module : {0, 1, 2}) {
      SCOPED_TRACE(std::to_string(failing) + " of module " + std::to_string(module));
      tShared all({"PXIe-R572", "PXIe-R573", "PXIe-R812"});
      all.getModule(module).fail(failing, code::waitTimedOut);
      Status failed;
      all.task->start(failed);
      EXPECT_EQ(failed.code, code::waitTimedOut);
      // A failure while starting leaves the task committed. Only a failed commit takes it further
      // back.
      const bool isCommitted = failing != action::commit;
      u32 state = 0;
      nQXMSAI100::MAPIGetTaskState(*all.task, state, all.status);
      EXPECT_EQ(state, isCommitted ? 3u : 2u);
      // The pair of actions to look at: after a failed start each start needs its stop, after a
      // failed commit each commit its uncommit.
      const u32 forward = isCommitted ? action::start : action::commit;
      const u32 backward = isCommitted ? action::stop : action::uncommit;
      for (const u32 each : {0, 1, 2}) {
        // One module has several receivers, and each must end with the backward action. A receiver
        // that was never reached has neither action and does not appear.
        std::map<std::string, u32> last;  // of each receiver
        for (const modules::tTraffic& one : all.getModule(each).traffic) {
          if (one.number == forward || one.number == backward) last[one.receiver] = one.number;
        }
        for (const auto& [receiver, number] : last) EXPECT_EQ(number, backward) << each << " " << receiver;
      }
      all.expectAligned(0);  // the next try
    }
  }
}

// A sync pulse from outside is the user's business, at every verification until he says otherwise. A module that has
// none follows the sample clock of the master all the same.
TEST(Synchronization, TakesASyncPulseFromOutside) {
  for (const std::string_view second : {"PXIe-R572", "PXIe-R812"}) {
    SCOPED_TRACE(second);
    tShared all({"PXIe-R572", second});
    const bool hasPulse = second == "PXIe-R572";
    // An R572 follows the pulse of the master, an R812 its sample clock. The checks below look at
    // the one that applies.
    const i32 follows = hasPulse ? attribute::syncPulseSource : attribute::sampleClockSource;
    ASSERT_EQ(all.verify(), "0");
    // Noted while the master still drives the pulse, to tell later whether the second module goes
    // on following it.
    const Name ofMaster = all.getTiming<Name>(1, follows);
    all.setTiming(attribute::startTriggerType, value::digitalEdge);
    all.setTiming(attribute::startTriggerSource, Name(u"/Elsewhere/PFI1"));
    all.setOfMaster(attribute::syncPulseMode, value::syncPulseReceiver);
    all.setOfMaster(attribute::syncPulseSource, Name(u"/Elsewhere/SyncPulse"));
    for (u32 round = 0; round < 3; ++round) {
      ASSERT_EQ(all.verify(), "0");
      setAttributeStateNotVerified(*all.task, all.status);
      EXPECT_EQ(all.getTiming<i32>(0, attribute::syncPulseMode), value::syncPulseReceiver);
      EXPECT_EQ(all.getTiming<Name>(0, attribute::syncPulseSource), u"/Elsewhere/SyncPulse");
      // True for equal names must go with having no pulse: the R572 has to leave the master's
      // terminal, while the R812 keeps the master's sample clock.
      EXPECT_EQ(all.getTiming<Name>(1, follows) == ofMaster, !hasPulse);  // which gives no pulse any more
      for (const u32 i : {0, 1})
        EXPECT_EQ(all.getTiming<Name>(i, attribute::startTriggerSource), u"/Elsewhere/PFI1") << i;
    }
    // Giving up the pulse from outside must bring back the old state completely, so that the
    // samples are aligned again.
    all.setOfMaster(attribute::syncPulseMode, value::syncPulseDriver);
    all.setTiming(attribute::startTriggerType, value::none);
    all.expectAligned(0);
    EXPECT_EQ(all.getTiming<i32>(0, attribute::syncPulseMode), value::syncPulseDriver);
  }
}

// A reference trigger elsewhere has no say in it.
TEST(Synchronization, StartsOnTheEdgeThatTheClockMasterHas) {
  for (const auto& models : {std::vector<std::string_view>{"PXIe-R845", "PXIe-R846"}, {"PXIe-R572", "PXIe-R594"}}) {
    SCOPED_TRACE(models[0]);
    tShared all(models);
    all.setOfMaster(attribute::syncPulseMode, value::syncPulseReceiver);
    all.setTiming(attribute::syncPulseSource, Name(u"PXI_Trig1"));
    all.setTiming(attribute::startTriggerType, value::digitalEdge);
    // Set on the clock master alone; the other module has not been told of a falling edge.
    all.setOfMaster(attribute::startTriggerEdge, value::falling);
    all.setTiming(attribute::referenceTriggerType, value::analogEdge);
    // Puts the reference trigger on the second module, so that it is the master of the trigger but
    // not of the clock.
    all.setTriggerChannel(1);
    for (u32 round = 0; round < 2; ++round) {
      ASSERT_EQ(all.verify(), "0");
      setAttributeStateNotVerified(*all.task, all.status);
      for (const u32 i : {0, 1}) EXPECT_EQ(all.getTiming<i32>(i, attribute::startTriggerEdge), value::falling) << i;
    }
  }
}

// Where all modules take the clock that the user names, they run by it. Otherwise the task is refused, as alone.
TEST(Synchronization, TakesASampleClockFromOutsideAsEachModuleDoes) {
  const struct {
    // The first row has a single module, which shows the refusal that the pairs below it have to
    // repeat.
    std::vector<std::string_view> models;
    i32 mode, told;
  } kCases[] = {{{"PXIe-R572"}, value::finite, code::sampleClockNotRoutable},
                {{"PXIe-R572", "PXIe-R572"}, value::finite, code::sampleClockNotRoutable},
                {{"PXIe-R812", "PXIe-R594"}, value::finite, code::sampleClockNotRoutable},
                {{"PXIe-R845", "PXIe-R846"}, value::finite, code::sampleClockNotRoutable},
                {{"PXIe-R845", "PXIe-R846"}, value::hardwareTimedSinglePoint, 0}};
  for (const auto& [models, mode, told] : kCases) {
    SCOPED_TRACE(std::string(models[0]) + " and others: " + std::to_string(models.size()));
    tShared all(models, 500);
    // The task first runs on its own clock, so that the outside clock has to replace settings that
    // were already shared.
    ASSERT_EQ(all.verify(), "0");
    all.setTiming(attribute::sampleMode, mode);
    all.setTiming(attribute::sampleClockSource, Name(u"PXI_Trig3"));
    EXPECT_EQ(all.commit(), told);
    // Skipped for a refused task. Where the clock is taken, each module must have it under its own
    // name and not through another module.
    for (u32 i = 0; i < models.size() && !told; ++i) {
      EXPECT_EQ(all.getTiming<Name>(i, attribute::sampleClockSource),
                u"/" + all.getModule(i).getName() + u"/PXI_Trig3");
    }
    // The accepted case is committed at this point. After that the clock and the mode go back, and
    // the task must run as if there had been no clock from outside.
    all.task->uncommit(all.status);
    all.setTiming(attribute::sampleClockSource, Name(u"OnboardClock"));
    all.setTiming(attribute::sampleMode, value::finite);
    // Of these lists only the one with R812 in front has its master at the second place, with the
    // lag of 1.3 ms.
    all.expectAligned(models[0] == "PXIe-R812" ? kLag : 0);
  }
}

// Each module finds the same line of the bus under its own name.
TEST(Synchronization, TakesPulseAndTriggersFromTheBus) {
  tShared all({"PXIe-R572", "PXIe-R594", "PXIe-R573"});
  all.setOfMaster(attribute::syncPulseMode, value::syncPulseReceiver);
  all.setTiming(attribute::syncPulseSource, Name(u"PXI_Trig1"));
  all.setTiming(attribute::startTriggerType, value::digitalEdge);
  all.setTiming(attribute::startTriggerSource, Name(u"PXI_Trig2"));
  all.setTiming(attribute::referenceTriggerType, value::digitalEdge);
  all.setTiming(attribute::referenceTriggerSource, Name(u"PXI_Trig3"));
  // All modules see the trigger on the bus by themselves, so none has to make up for a delay: each
  // keeps 20, where a follower of another module would get more.
  all.setTiming(attribute::pretriggerSamples, 20u);
  // The second round verifies names that already carry the module in front, and these must stay as
  // they are.
  for (u32 round = 0; round < 2; ++round) {
    ASSERT_EQ(all.verify(), "0");
    setAttributeStateNotVerified(*all.task, all.status);
    for (const u32 i : {0, 1, 2}) {
      SCOPED_TRACE(i);
      EXPECT_EQ(all.getTiming<Name>(i, attribute::referenceTriggerSource),
                u"/" + all.getModule(i).getName() + u"/PXI_Trig3");
      EXPECT_EQ(all.getTiming<u32>(i, attribute::pretriggerSamples), 20u);
    }
  }
}
