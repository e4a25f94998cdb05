// Whole tasks with the outputs of a PXIe-R838.
#include "families/sarnix/calibrationLoader.h"
#include "fixture.h"
#include "qxmior/settings/output.h"
#include "qxmiorlp/deviceCaps.h"

namespace {
// About 0.000513 V. The register test below shows 4905 codes for 2.5 V, which is about 0.000510 V
// a code, so a level rounded to a neighboring code still passes.
constexpr f64 kStep = 32.0 / 65536 * 1.05;  // a little more than a code

// Goes through the recorded traffic from the oldest entry on and reads each match into the same
// record, so the latest one wins. Without a match the record comes back as it was constructed, so
// a test has to commit or write first.
template <class T>
T lastRecord(const modules::tModule& module, std::string_view supervisor) {  // that a supervisor of the module got
  T record;
  for (const modules::tTraffic& entry : module.traffic) {
    if (entry.receiver != supervisor || entry.number != 0) continue;
    nQXORB100::tArrayObjectReader reader(entry.input);
    i32 code = 0;
    record.readExternal(reader, code);
  }
  return record;
}
}  // namespace

TEST_F(tOutputs, VoltageOnDemandReachesTheRegisterOfItsConverter) {
  create(u"Dev1/ao0, Dev1/ao5");
  // One level for each channel, channel after channel; the result counts samples per channel and
  // is therefore 1 and not 2.
  EXPECT_EQ(write({2.5, -1}, 2), 1u);
  EXPECT_EQ(takeCode(), 0);
  auto& window = *nQXTOLK3R100::getChipWindow(module->getGUID(), nQXTOLK3R100::kOutputWindow, status);
  EXPECT_EQ(window.read32(0, status), 4905u);
  // Registers are 4 bytes apart, so ao5 is at 5 * 4 = 20. A negative code fills all 32 bits in
  // two's complement, hence the cast.
  EXPECT_EQ(window.read32(20, status), static_cast<u32>(-1962));
  EXPECT_NEAR(module->bench.level(u"ao0"), 2.5, kStep);
  EXPECT_NEAR(module->bench.level(u"ao5"), -1, kStep);
  // 10.1 is above the limit of 10 from create(). The valid 0 for the other channel does not help:
  // nothing is written.
  EXPECT_EQ(write({10.1, 0}, 2), 0u);
  EXPECT_EQ(takeCode(), code::valueOutOfRange);
}

TEST_F(tOutputs, CurrentGoesThroughTheOtherReference) {
  create(u"Dev1/ao2", value::current, 0.02);
  write({0.01});
  EXPECT_EQ(takeCode(), 0);
  // In amperes, so kStep would be far too coarse: 0.0005 is 5 percent of the level.
  EXPECT_NEAR(module->bench.level(u"ao2"), 0.01, 1e-6);
  const auto record = lastRecord<nOSTRA100::tAORefactorDACSettings>(*module.module, "nOSTRA100::tSarnixDACSupervisor");
  ASSERT_EQ(record.channels.size(), 1u);
  EXPECT_EQ(record.channels[0].channel, 2u);
  EXPECT_EQ(record.channels[0].reference, 0);
}

TEST_F(tOutputs, FiniteWaveformEndsOnItsLastLevel) {
  for (const bool isStreamed : {false, true}) {  // from the memory on board, or from a buffer in the host's memory
    SCOPED_TRACE(isStreamed);
    create();
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setTiming(attribute::sampleClockRate, 2000.0);
    setTiming(attribute::samplesPerChannel, u64{4});
    // The buffer size alone makes the difference between the two rounds; without it the samples go
    // to the memory on board.
    if (isStreamed) setDevice(attribute::outputBufferSize, u64{4});
    // The last levels differ so that the second round cannot pass on the 5 V which the first one
    // left at the output.
    EXPECT_EQ(write({1, 2, 3, isStreamed ? 4.0 : 5.0}), 4u);
    MAPIWaitUntilDone(*task, 1, status);
    EXPECT_EQ(takeCode(), 0);
    const auto timing = lastRecord<nOSTRA100::tOutputTimingControllerSettings>(
        *module.module, "nOSTRA100::tOutputTimingControllerSupervisor");
    // Divisor times rate is 100000000: 50000 * 2000 here, and 2500 * 40000 in the test of a new
    // rate.
    EXPECT_EQ(timing.controller.divisor, 50000u);
    EXPECT_EQ(timing.controller.fifoFed, !isStreamed);
    EXPECT_EQ(timing.controller.lastSegment, isStreamed ? 4 : 0xFFFFFFFE);  // the memory runs dry by itself
    EXPECT_EQ(timing.controller.segments, isStreamed ? 1 : 0xFFFFFFFE);
    // The task goes before the level is measured, so the output has to hold its last level even
    // without a task.
    MAPIDestroyTask(std::exchange(task, nullptr), nullptr, status);
    EXPECT_NEAR(module->bench.level(u"ao0"), isStreamed ? 4 : 5, kStep);
  }
}

// The first write meets the failing start, the second has to succeed on the same task without any
// repair in between.
TEST_F(tOutputs, WaveformWhoseStartFailedIsWrittenAnew) {
  create();
  setTiming(attribute::sampleTimingType, value::sampleClock);
  module->fail(action::timingStart, code::notFound);
  for (const i32 expected : {code::notFound, 0}) {
    write({1, 2, 3});
    EXPECT_EQ(takeCode(), expected);
  }
  // Three levels and not six: the samples of the failed attempt must not be played in front of the
  // new ones.
  EXPECT_EQ(module->signals.playing.at(u"ao0").waveform->levels.size(), 3u);
}

// A segment counts at most 4294967295 samples, the largest 32-bit number, so a longer waveform is
// split. All segments but the last have the full length, and the last takes the rest: one sample
// more than two full segments gives 3 segments with 1 in the last. With a single segment the
// common length is 0 and the last one carries everything.
TEST_F(tOutputs, LongWaveformIsCountedInSegments) {
  constexpr u64 longest = 0xFFFFFFFF;
  const struct {
    u64 samples;
    u32 segments, segment, last;
  } cases[] = {{longest, 1, 0, longest}, {2 * longest, 2, longest, longest}, {2 * longest + 1, 3, longest, 1}};
  for (const auto& [samples, segments, segment, last] : cases) {
    SCOPED_TRACE(samples);
    create();
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setTiming(attribute::samplesPerChannel, samples);
    // The buffer may be far shorter than the waveform. Nothing is written here, because the commit
    // alone sends the record that is checked.
    setDevice(attribute::outputBufferSize, u64{100});
    task->commit(status);
    EXPECT_EQ(takeCode(), 0);
    const auto timing = lastRecord<nOSTRA100::tOutputTimingControllerSettings>(
        *module.module, "nOSTRA100::tOutputTimingControllerSupervisor");
    EXPECT_EQ(timing.controller.segments, segments);
    EXPECT_EQ(timing.controller.segment, segment);
    EXPECT_EQ(timing.controller.lastSegment, last);
  }
}

TEST_F(tOutputs, ModuleKnowsHowOutputsStartAndEnd) {
  // The defaults are what the module is told about a clocked task with a buffer and no other
  // settings. Each case below names just the field in which it differs, and the comparison covers
  // all four, so a side effect on another field fails too.
  struct tTold {
    i32 startsOnce = 1, stopsOnUnderflow = 1;
    u32 hasExternalClock = 0;
    i32 idle = 2;
    bool operator==(const tTold&) const = default;
  };
  constexpr i32 keepsOnUnderflow = 14616;
  const struct {
    const char* name;
    std::function<void()> set;
    tTold told;
  } cases[] = {
      {"as it is", [] {}, {}},
      {"retriggered",
       [&] {
         // A retrigger needs a start trigger; without one the commit is refused with
         // retriggerConflict, as the table of refusals shows.
         setTiming(attribute::startTriggerType, value::digitalEdge);
         setTiming(attribute::retrigger, 1u);
       },
       {.startsOnce = 0}},
      {"underflow", [&] { setTiming(attribute::underflowBehavior, keepsOnUnderflow); }, {.stopsOnUnderflow = 0}},
      {"clock", [&] { setTiming(attribute::referenceClockSource, Name(u"PXI_Clk10")); }, {.hasExternalClock = 1}},
      {"idle", [&] { setChannel(attribute::idleOutputBehavior, value::off); }, {.idle = 1}},
  };
  for (const auto& [name, set, told] : cases) {
    SCOPED_TRACE(name);
    create();
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setDevice(attribute::outputBufferSize, u64{100});
    set();
    // Nothing is written or started: what the module has to know about start and end must already
    // reach it with the commit.
    task->commit(status);
    EXPECT_EQ(takeCode(), 0);
    const auto timing = lastRecord<nOSTRA100::tOutputTimingControllerSettings>(
                            *module.module, "nOSTRA100::tOutputTimingControllerSupervisor")
                            .controller;
    const auto converters =
        lastRecord<nOSTRA100::tAORefactorDACSettings>(*module.module, "nOSTRA100::tSarnixDACSupervisor").channels;
    EXPECT_EQ(
        (tTold{timing.startOnce, timing.stopOnUnderflow, timing.externalReferenceClock, converters.at(0).idleBehavior}),
        told);
  }
}

// The rate changes after the write has started the waveform, and the module has to take it without
// a new start.
TEST_F(tOutputs, RunningWaveformTakesANewRate) {
  create();
  setTiming(attribute::sampleTimingType, value::sampleClock);
  setTiming(attribute::sampleMode, value::continuous);
  setDevice(attribute::outputBufferSize, u64{2});
  write({1, 2});
  setTiming(attribute::sampleClockRate, 40000.0);
  EXPECT_EQ(takeCode(), 0);
  AttributeList divisors;
  getTimingAttributePtrList(*task, {}, attribute::sampleClockDivisor, divisors, status);
  EXPECT_EQ(dynamic_cast<nQXMEL200::tAttribute<u32>&>(*divisors.at(0)).coerced, 2500u);
  const modules::tTraffic& last = module->traffic.back();
  // The change travels as one short message with the 4 bytes of the divisor, not as a whole timing
  // record.
  EXPECT_EQ(last.number, kRuntimeMsgChangeOutputDivisor);
  EXPECT_EQ(last.input.size(), sizeof(u32));
  // The rate may change while the task runs, the kind of timing may not.
  setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_EQ(takeCode(), code::attributeLocked);
}

TEST_F(tOutputs, SinglePointTakesOneScanAClock) {
  create(u"Dev1/ao0, Dev1/ao1");
  setTiming(attribute::sampleTimingType, value::sampleClock);
  setTiming(attribute::sampleMode, value::hardwareTimedSinglePoint);
  // The second round writes to a task that is already running, so both the first point and a later
  // one are covered.
  for (const f64 level : {1.0, 3.0}) {
    SCOPED_TRACE(level);
    EXPECT_EQ(write({level, -level}, 2), 1u);
    EXPECT_EQ(takeCode(), 0);
    EXPECT_NEAR(module->bench.level(u"ao1"), -level, kStep);
  }
  using nQXMEL200::iWaitForNextSampleClockExpert;
  auto* clock = dynamic_cast<iWaitForNextSampleClockExpert*>(
      task->getInterface(nQXORB100::classOf<iWaitForNextSampleClockExpert>(), status));
  ASSERT_NE(clock, nullptr);
  // Starts with the opposite of the expected answer, so a call that leaves it untouched fails the
  // test.
  u32 isLate = 1;
  clock->waitForNextSampleClock(1, isLate, status);
  EXPECT_EQ(takeCode(), 0);
  EXPECT_EQ(isLate, 0u);
  const auto record = lastRecord<nOSTRA100::tOutputHWTSPControllerSettings>(
      *module.module, "nOSTRA100::tOutputHWTSPControllerSupervisor");
  // Both channels are in one record, in the order of the task, with two bytes a sample, enough for
  // a 16-bit code.
  EXPECT_EQ(record.controller.channels, (std::vector<u32>{0, 1}));
  EXPECT_EQ(record.controller.bytesPerSample, 2u);
}

TEST_F(tOutputs, RefusalsNameTheSettingsInTheWay) {
  using namespace attribute;
  using tSet = std::function<void()>;
  const tSet clock = [&] { setTiming(sampleTimingType, value::sampleClock); };
  // Sets the clock as well, since single point with on-demand timing is refused by itself and
  // would hide the refusal that a case is about.
  const tSet singlePoint = [&] { clock(), setTiming(sampleMode, value::hardwareTimedSinglePoint); };
  const tSet buffer = [&] { setDevice(outputBufferSize, u64{100}); };
  const tSet dma = [&] { setChannel(outputTransferMechanism, value::dma); };
  const tSet programmed = [&] { setChannel(outputTransferMechanism, value::onDemandTransfer); };
  const tSet mapped = [&] { setChannel(outputMemoryMapped, 1u); };
  const tSet onlyOnboard = [&] { setChannel(useOnlyOnboardMemory, 1u); };
  // Settings are applied in the order given, and the named attributes are compared in order too.
  // An empty list of names means that they are not compared, not that the report names none.
  const struct {
    std::vector<tSet> settings;
    i32 code;
    std::vector<i32> named;
  } cases[] = {
      {{buffer}, code::bufferWithOnDemand, {outputBufferSize, sampleTimingType}},
      {{clock, buffer, programmed},
       code::onDemandTransferWithOutputBuffer,
       {outputBufferSize, outputTransferMechanism}},
      {{singlePoint, dma}, code::mechanismNeedsBuffer, {outputBufferSize, outputTransferMechanism}},
      {{singlePoint, dma, buffer}, code::mechanismWithSinglePoint, {outputTransferMechanism}},
      {{singlePoint, buffer}, code::bufferWithSinglePoint, {outputBufferSize, sampleMode}},
      {{singlePoint, mapped}, code::memoryMappedSinglePointNotSupported, {}},
      {{mapped, [&] { setTiming(hardwareTimedOnDemand, 1u); }}, code::memoryMappedWithHardwareTiming, {}},
      {{[&] { setTiming(sampleMode, value::hardwareTimedSinglePoint); }}, code::singlePointWithOnDemand, {}},
      {{[&] { setDevice(outputWaitMode, value::poll); }},
       code::waitModeNeedsBuffer,
       {outputWaitMode, sampleTimingType, sampleMode, outputBufferSize, inputTransferMechanism}},
      {{clock, onlyOnboard, [&] { setDevice(outputBufferSize, u64{5000}); }}, code::bufferExceedsOnboardMemory, {}},
      {{onlyOnboard, [&] { setDevice(regenerationMode, value::forbidRegeneration); }},
       code::onboardMemoryNeedsRegeneration,
       {}},
      {{[&] { setDevice(outputOnboardBufferSize, u64{5000}); }}, code::valueOutOfRange, {outputOnboardBufferSize}},
      {{[&] { setChannel(outputTransferMechanism, value::dma, {u"Dev1/ao1"}); }},
       code::settingsDiffer,
       {outputTransferMechanism}},
      {{[&] { setChannel(outputMaximum, 17.0); }}, code::valueOutOfRange, {outputMaximum}},
      {{[&] { setChannel(outputMinimum, 11.0); }}, code::limitsReversed, {outputMaximum, outputMinimum}},
      {{[&] { setChannel(dacReferenceValue, 10.0); }}, code::valueOutOfRange, {dacReferenceValue}},
      {{[&] { setTiming(startTriggerType, value::digitalEdge); }},
       code::triggerWithOnDemand,
       {startTriggerType, sampleTimingType}},
      {{clock, [&] { setTiming(retrigger, 1u); }}, code::retriggerConflict, {startTriggerType, retrigger}},
      {{clock, buffer, [&] { setTiming(samplesPerChannel, u64{1}); }}, code::valueOutOfRange, {samplesPerChannel}},
  };
  for (const auto& test : cases) {
    // The trace shows the index of the case in the table, counted from zero.
    SCOPED_TRACE(&test - cases);
    const auto& [settings, expected, named] = test;
    // Two channels, because settingsDiffer can only arise when one of them is set apart from the
    // other. The limits of -10 and 10 matter as well: a minimum of 11 is above the maximum and so
    // reversed.
    create(u"Dev1/ao0, Dev1/ao1");
    for (const tSet& set : settings) set();
    // Each setting has to be accepted by itself. The conflict may come up at the commit only, when
    // all of them are known.
    EXPECT_EQ(status.code, 0);
    task->commit(status);
    EXPECT_EQ(status.code, expected);
    if (!named.empty()) {
      EXPECT_EQ(getNamedAttributes(status), named);
    }
    // Clears the expected error, as the next create() passes the same status to its calls.
    takeCode();
  }
}

TEST_F(tOutputs, ModuleWithoutCalibrationTakesNoTask) {
  module->isSimulated = false;
  // Plugged in again after the flag has changed. Unlike the next test, nothing writes default
  // constants, so the module has none that can be read.
  modules::plugIn(module.module);
  std::vector<Wide> created;
  // The two calls stand here without create(), which would go on to set limits on a channel that
  // could not be created.
  MAPICreateTask(task, {}, {}, {}, nullptr, {}, status);
  MAPICreateChannel(*task, {}, u"Dev1/ao0", value::voltage, value::analogOutput, 0, {}, created, status);
  EXPECT_EQ(takeCode(), code::dataFormatInvalid);
}

TEST_F(tOutputs, ConstantsOfTheModuleCorrectTheLevel) {
  module->isSimulated = false;
  modules::plugIn(module.module);
  nQXMRL120::tDriverProxy driver(module->getGUID(), status);
  nOSTRA100::tSarnixCalibrationLoader loader;
  loader.initialize(driver, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status), false, status);
  loader.writeDefaultConstants(status);
  loader.setAOGain(1.01, 0, value::voltage, status);
  loader.setAOOffset(0.1, 0, value::voltage, status);
  // The constants must be in the module before create(), as the tasks below read them from there.
  loader.storeToEEPROM(status);
  for (const bool isBypassed : {false, true}) {
    SCOPED_TRACE(isBypassed);
    create();
    setChannel(attribute::bypassCalibration, u32{isBypassed});
    write({2.5});
    // The offset is added before the gain: (2.5 + 0.1) * 1.01 is 2.626 V. The other order would
    // give 2.625 V, which is off by 0.001 V and so about twice the tolerance.
    EXPECT_NEAR(module->bench.level(u"ao0"), isBypassed ? 2.5 : (2.5 + 0.1) * 1.01, kStep);
  }
  EXPECT_EQ(takeCode(), 0);
}

TEST_F(tOutputs, ModuleReportsOutputsOfEachKindApart) {
  create(u"Dev1/ao0, Dev1/ao3");
  setChannel(attribute::outputType, value::current, {u"Dev1/ao3"});
  // create() set limits of -10 and 10, which were meant for volts. Zero fits a voltage and a
  // current alike, so the commit accepts both channels.
  setChannel(attribute::outputMinimum, 0.0);
  setChannel(attribute::outputMaximum, 0.0);
  task->commit(status);
  // Bits 0 and 3 stand for ao0 and ao3. Both answers name both outputs, so each list has to drop
  // the output that is of the other kind.
  module->answers[kRuntimeMsgQueryCurrentOutputs] = module->answers[kRuntimeMsgQueryVoltageOutputs] = 0b1001;
  // Fetches the value first, as coerced would otherwise still show the result of an earlier read.
  // The second argument serves only to choose the type.
  const auto read = [&]<class T>(i32 id, const T&) {
    auto* found = find<T>(id);
    found->_invokeRetrievalStrategy(status);
    return found->coerced;
  };
  const std::vector<Name> none, current{u"Dev1/ao3"}, voltage{u"Dev1/ao0"};
  EXPECT_EQ(takeCode(), 0);
  // Asked before its flag, the list is empty and the status says so. Reading the flag 10730 fills
  // the list 10731, and reading 10728 fills 10729.
  EXPECT_EQ(read(10731, none), none);
  EXPECT_EQ(takeCode(), code::flagNotRead);
  EXPECT_EQ(read(10730, 0u), 1u);
  EXPECT_EQ(read(10728, 0u), 1u);
  EXPECT_EQ(read(10731, none), current);
  EXPECT_EQ(read(10729, none), voltage);
  EXPECT_EQ(takeCode(), 0);
  EXPECT_EQ(read(10731, none), none);  // a read empties the list
  EXPECT_EQ(takeCode(), code::flagNotRead);
}
