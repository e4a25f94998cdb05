// Calibrations of the module with two generator outputs.
#include <cmath>

#include "families/zaphel/flashAccessor.h"
#include "platform/module/streams.h"
#include "tests/families/twoAreas.h"

namespace nOSTRA100 {
namespace {
// The decibels follow from the ratio to the widest range: 20 * log10(1.41422 / 10) is -16.99. Each
// level is about 89 % of its range, and driveLevel takes just these levels, their negatives and 0.
constexpr struct {
  f64 high, level, decibels;  // volts, volts, the name that tools have for it
} kRanges[] = {{10, 8.9125, 0}, {1.41422, 1.26, -16.99}, {0.141422, 0.126, -36.99}};
constexpr i32 kTerminals[] = {value::differential, value::pseudoDifferential};
const Wide kOutputs[] = {u"ao0", u"ao1"};
constexpr i32 kExternal = value::externalCalibrationArea, kSelf = value::selfCalibrationArea;
// About 381 microvolts, the tolerance for outputs after a self-calibration.
constexpr f64 kConverterCode = 24.95 / 0x1p16;  // volts

// A calibration session on a simulated module. Each point takes two steps: setUp drives a level or
// plays a tone, then adjust is told what an instrument read. device->bench plays both the faulty
// hardware and the instrument.
struct tZaphelSession : tSelfCalibrating {
  tZaphelSession() : tSelfCalibrating("PXIe-R571") {}

  // Gives the outputs different errors, so that constants mixed up between them would show. With a
  // gain of 0.03, ao0 is 3 % off and ao1 1.5 %; in the range of 10 V their offsets are 2 and 4 mV.
  // The converter that measures them has errors of its own.
  void setErrors(f64 gain) {
    device->bench.errors[{u"_calADC", 10}] = {0.008, 0.01};
    for (u32 i = 0; i < std::size(kOutputs); ++i)
      for (const auto& range : kRanges)
        device->bench.errors[{kOutputs[i], range.high}] = {gain * (1 - 0.5 * i), 2e-4 * range.high * (i + 1)};
  }
  f64 drive(const Wide& output, f64 volts, f64 high, i32 terminals) {  // as any user's task does
    tInternalTask task;
    task.create(device.channel,
                {.channels = u"Dev1/" + output,
                 .channelType = value::analogOutput,
                 .terminals = terminals,
                 .rate = 10000,
                 .samples = 2},
                status);
    task.setOutputRange(high, 0, status);
    task.write(std::vector<f64>(2, volts), status);
    EXPECT_EQ(status.code, 0);
    // The level is read before the task is destroyed on return.
    return device->bench.level(output);
  }
  // With isRight false each combination must be wrong, not just one of them. After setErrors(0.03)
  // the smallest error is that of ao1 in the lowest range: 1.5 % of 0.113 V and its offset make
  // about 1.75 mV, still well above one converter code.
  void expectRight(f64 tolerance, bool isRight = true) {  // volts
    for (const Wide& output : kOutputs)
      for (const i32 terminals : kTerminals)
        for (const auto& range : kRanges) {
          const f64 volts = 0.8 * range.high, error = drive(output, volts, range.high, terminals) - volts;
          EXPECT_EQ(std::abs(error) < tolerance, isRight) << output[2] - u'0' << " " << range.high << " " << error;
        }
  }

  tContextValues point(i32 step, const Wide& outputs, f64 volts, f64 decibels = 0, i32 terminals = kTerminals[0]) {
    return {{calibrationKey::procedure, calibrationProcedure::adjust},
            {calibrationKey::step, step},
            {attribute::physicalChannelName, outputs},
            {calibrationKey::referenceValue, volts},
            {attribute::outputGain, decibels},
            {attribute::outputTerminalConfiguration, terminals}};
  }
  i32 driveLevel(const Wide& outputs, f64 volts, f64 decibels = 0, i32 terminals = kTerminals[0]) {
    return setUp(point(calibrationStep::setUpZaphelOutput, outputs, volts, decibels, terminals));
  }
  // Leaves gain and terminals at their defaults even when takePoint has driven another range. Such
  // readings are accepted, so the range comes from the level driven before.
  i32 tell(const Wide& output, f64 volts) { return adjust(point(calibrationStep::adjustZaphelOutput, output, volts)); }
  // Drives both outputs in one step but tells their readings one by one, since a reading for two
  // channels is refused. The first error ends the point and is returned.
  i32 takePoint(f64 volts, f64 decibels, i32 terminals) {  // of both outputs, with a good instrument
    if (const i32 code = driveLevel(u"Dev1/ao0:1", volts, decibels, terminals)) return code;
    i32 code = 0;
    for (const Wide& output : kOutputs) {
      if (!code) code = tell(u"Dev1/" + output, device->bench.level(output));
    }
    return code;
  }
  // 2 terminal configurations, 3 ranges and 3 levels make 18 points, the full set that close wants
  // once an output has been started.
  void takeOutputs() {
    for (const i32 terminals : kTerminals)
      for (const auto& range : kRanges)
        for (const f64 volts : {0.0, range.level, -range.level})
          EXPECT_EQ(takePoint(volts, range.decibels, terminals), 0) << range.high << " " << volts << " " << terminals;
  }

  i32 playTone() {
    return setUp({{calibrationKey::procedure, calibrationProcedure::adjust},
                  {calibrationKey::step, calibrationStep::setUpZaphelTimebase}});
  }
  i32 tellFrequency(f64 hertz) {
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustZaphelTimebase},
                   {calibrationKey::referenceValue, hertz}});
  }
  // What an instrument reads while the module, whose oscillators are off by so much, plays the tone
  f64 getFrequency(f64 error) const { return 22000 * modules::clockOf(*device.module) / 100e6 * (1 + error); }
  // Expects a tone to be playing already. Each pass tells one reading and plays the next tone
  // unless the search is over. The cap of 50 ends a search that does not converge, and the check
  // after the loop then fails.
  void tuneClock(f64 error) {
    u32 steps = 0;
    while (!isTimebaseDone() && ++steps < 50) {
      EXPECT_EQ(tellFrequency(getFrequency(error)), 0);
      if (!isTimebaseDone()) {
        EXPECT_EQ(playTone(), 0);
      }
    }
    EXPECT_LT(steps, 40u);
  }
  // A value that is absent or not a u32 counts as not done.
  bool isTimebaseDone() {
    nQXCAL110::tCalibrationContext context;
    interfaceOf<tCollector>(*manager, status)->getCalibrationStepInfo(context, status);
    EXPECT_EQ(context.getF64(calibrationKey::toneFrequency, status), 22000);
    const auto* done = dynamic_cast<const nQXAVL100::tValue<u32>*>(context.find(calibrationKey::timebaseDone, status));
    return done && done->get();
  }
};

TEST_F(tZaphelSession, SelfCalibrationTakesErrorsAway) {
  setErrors(0.03);
  const u32 clockCode = device->memory.area(kSelf).address + 28;
  // Wipes the stored clock code, so the 2264 expected below must be the work of the
  // self-calibration.
  device->memory.bytes[clockCode] = device->memory.bytes[clockCode + 1] = std::byte{0};
  device->temperature = 31;
  const auto external = getArea(kExternal);
  // A copy of the bytes, to show later that self-calibration left the external area alone.
  const std::vector before(external.begin(), external.end());
  // Proves that the outputs were wrong before, without which the check after the calibration would
  // mean little.
  expectRight(kConverterCode, false);
  EXPECT_EQ(selfCalibrate(), 0);
  expectRight(kConverterCode);
  EXPECT_NEAR(stored<u16>(kSelf, 28), 2264, 1);
  // One delay for each of 2 outputs, 2 terminal configurations and 3 ranges. They fill the bytes
  // from 38 to 133; gains and offsets begin at 134.
  for (u32 i = 0; i < 12; ++i) EXPECT_NEAR(stored<f64>(kSelf, 38 + 8 * i), 204.8e-6, 1e-7) << i;
  EXPECT_TRUE(std::ranges::equal(getArea(kExternal), before));
  expectStamps(kSelf, true);
  EXPECT_EQ(getAreas(), storedBlob(device));
  for (const Wide& output : kOutputs) EXPECT_NEAR(device->bench.level(output), 0, 1) << testing::PrintToString(output);
}

TEST_F(tZaphelSession, InstrumentCalibratesOutputs) {
  setErrors(-0.04);
  device->temperature = 28;
  EXPECT_EQ(open(), 0);
  takeOutputs();
  EXPECT_EQ(close(), 0);
  expectRight(1e-5);
  // Closing an external session stamps the self-calibration area too.
  expectStamps(kSelf, true);
  expectStamps(kExternal, true);
  EXPECT_EQ(getAreas(), storedBlob(device));
}

TEST_F(tZaphelSession, AFailureLeavesNoVoltageOnTheOutputs) {
  const auto expectNone = [&] {
    for (const Wide& output : kOutputs) EXPECT_NEAR(device->bench.level(output), 0, 0.01);
  };
  // ao0 is 20 % low and ao1 10 %, which is more than calibration will correct.
  setErrors(-0.2);  // a load
  EXPECT_EQ(selfCalibrate(), code::selfCalibrationOutside);
  expectNone();
  setErrors(-0.04);
  EXPECT_EQ(open(), 0);
  takeOutputs();
  device->failAfter(200, -123);  // while delays are measured
  EXPECT_EQ(close(), -123);
  expectNone();
}

TEST_F(tZaphelSession, WhatCouldNotBeginIsNotMissing) {
  setErrors(-0.04);
  EXPECT_EQ(open(), 0);
  // The fault strikes the next operation and then is spent. The outputs were never begun, so close
  // asks for the clock alone; the second half swaps the two.
  device->failAfter(0, -123);
  EXPECT_EQ(driveLevel(u"Dev1/ao0", 0), -123);
  EXPECT_EQ(playTone(), 0);
  tuneClock(0);
  EXPECT_EQ(close(), 0);
  EXPECT_EQ(open(), 0);
  device->failAfter(0, -123);
  EXPECT_EQ(playTone(), -123);
  takeOutputs();
  EXPECT_EQ(close(), 0);
  expectRight(1e-5);
}

TEST_F(tZaphelSession, ASessionOutlivesAFailedSelfCalibration) {
  setErrors(-0.04);
  EXPECT_EQ(open(), 0);
  takeOutputs();
  const auto before = getStored();
  // Spoils the module's own converter in the middle of a session. The failed self-calibration must
  // neither store anything nor cost the session its points, so close succeeds once the converter
  // is mended.
  device->bench.errors[{u"_calADC", 10}] = {0.2, 0};
  EXPECT_EQ(selfCalibrate(), code::selfCalibrationOutside);
  EXPECT_EQ(getStored(), before);
  device->bench.errors[{u"_calADC", 10}] = {0.008, 0.01};
  EXPECT_EQ(close(), 0);
  expectRight(1e-5);
}

TEST_F(tZaphelSession, SelfCalibrationSurvivesACutOffAnywhere) {
  setErrors(0.03);
  surviveCuts(700);
  expectRight(kConverterCode);
}

TEST_F(tZaphelSession, CancelledAndRefusedSessionsChangeNothing) {
  setErrors(-0.04);
  const auto before = getStored();
  EXPECT_EQ(open(), 0);
  takeOutputs();
  EXPECT_EQ(playTone(), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);

  EXPECT_EQ(open(), 0);
  // One point of 18, and below a tone without a reading: either way something was begun and not
  // finished, so close refuses and stores nothing.
  EXPECT_EQ(takePoint(0, 0, kTerminals[0]), 0);
  EXPECT_EQ(close(), code::calibrationIncomplete);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(playTone(), 0);
  EXPECT_EQ(close(), code::calibrationIncomplete);
  EXPECT_EQ(getStored(), before);

  EXPECT_EQ(open(), 0);
  takeOutputs();
  EXPECT_EQ(close(), 0);
  expectRight(1e-5);
  const auto external = getArea(kExternal);
  const std::vector stored(external.begin(), external.end());
  EXPECT_EQ(selfCalibrate(), 0);  // has nothing to do with the session any more
  EXPECT_TRUE(std::ranges::equal(getArea(kExternal), stored));
}

TEST_F(tZaphelSession, ReadingsMustFitTheLevels) {
  const Wide output = u"Dev1/ao0";
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tell(output, 0), code::stepNotPrepared);
  // The table has 8.9125 V, and a level close to it is not taken.
  EXPECT_EQ(driveLevel(output, 8.9), code::levelNotInTable);
  EXPECT_EQ(driveLevel(output, 0, -5), code::noSuchRange);
  EXPECT_EQ(driveLevel(output, 0), 0);
  // The refused step does not disturb the level that is waiting: its reading is still accepted two
  // lines on, and then used up.
  EXPECT_EQ(driveLevel(output, 0), code::calibrationFailed);  // the reading is missing
  EXPECT_EQ(tell(u"Dev1/ao0:1", 0), code::oneChannelOnly);
  EXPECT_EQ(tell(output, 0.015), 0);
  EXPECT_EQ(tell(output, 0.015), code::stepNotPrepared);
  for (const f64 volts : {-8.9125, 8.9125}) {
    SCOPED_TRACE(volts);
    EXPECT_EQ(driveLevel(output, volts), 0);
    // The 15 mV told at 0 V are judged only when the third level completes the range, so the
    // negative level passes and the positive one is refused although both readings are exact.
    EXPECT_EQ(tell(output, volts), volts > 0 ? code::offsetBeyondLimit : 0);
  }
  // After a refusal it is enough to drive the last level again.
  EXPECT_EQ(driveLevel(output, 8.9125), 0);
  EXPECT_EQ(tell(output, 9.2), code::readBackInaccurate);  // the module knows better

  constexpr f64 gain = -16.99;
  for (const f64 volts : {0.0, -1.26}) {
    SCOPED_TRACE(volts);
    EXPECT_EQ(driveLevel(output, volts, gain), 0);
    EXPECT_EQ(tell(output, volts), 0);
  }
  EXPECT_EQ(driveLevel(output, 1.26, gain), 0);
  EXPECT_EQ(tell(output, f64{NAN}), code::calibrationFailed);  // can be told again
  // With -1.26 V told before, the readings span 2.86 V where 2.52 V were driven, about 13 % too
  // much.
  EXPECT_EQ(tell(output, 1.6), code::gainBeyondLimit);
  EXPECT_EQ(close(), code::calibrationIncomplete);
}

TEST_F(tZaphelSession, APointThatWasCutOffCanBeTakenAgain) {
  // Lets the step fail at one place after another, stride operations apart, until it gets through
  // before the fault strikes. Each failed try is followed by a new one on the same session, so a
  // step that left something half done would return another code. The result is the code of the
  // last try.
  const auto repeat = [&](u32 stride, const std::function<i32()>& step) {
    i32 code = -123;
    for (u32 place = 0; code == -123; place += stride) {
      device->failAfter(place, -123);
      code = step();
      // Takes back a fault that the step did not reach.
      device->failAfter(0, 0);
    }
    return code;
  };
  setErrors(-0.04);
  EXPECT_EQ(open(), 0);
  for (const f64 volts : {-8.9125, 8.9125}) {  // the module reads these back
    EXPECT_EQ(repeat(1, [&] { return driveLevel(u"Dev1/ao0", volts); }), 0) << volts;
    EXPECT_EQ(repeat(20, [&] { return tell(u"Dev1/ao0", device->bench.level(u"ao0")); }), 0) << volts;
  }
}

TEST_F(tZaphelSession, AFailedSearchOfTheClockStartsAgain) {
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(tellFrequency(22000), code::stepNotPrepared);
  // A reading that does not follow the clock is accepted for a while, as a single one cannot show
  // that the search is going nowhere.
  for (u32 step = 0; step < 5; ++step) {
    EXPECT_EQ(playTone(), 0);
    EXPECT_EQ(tellFrequency(22001), 0);  // never changes
  }
  EXPECT_EQ(tellFrequency(22101), code::toneFrequencyWrong);
  // A new tone begins the search afresh, and it must still end at the right clock code.
  EXPECT_EQ(playTone(), 0);
  tuneClock(0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(stored<u16>(kExternal, 28), 2264, 1);
}

TEST_F(tZaphelSession, InstrumentTunesTheClock) {
  constexpr f64 error = 3e-5;
  EXPECT_TRUE(isTimebaseDone());
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(playTone(), 0);
  tuneClock(error);
  EXPECT_EQ(close(), 0);
  // The oscillator is 30 millionths fast, so the stored frequency is 10000300 Hz.
  EXPECT_NEAR(stored<f64>(kExternal, 30), 1e7 * (1 + error), 1);
}

TEST_F(tZaphelSession, TheModuleKnowsWhenItsNextCalibrationIsDue) {
  constexpr u32 erased = 0xFFFFFFFF;
  // The interval is stored in months, and 12 of them count as 365 days. A field that reads as
  // erased gives 730 days. The due time is in seconds: 365 * 86400 = 31536000 after the
  // calibration.
  for (const auto& [months, days] : {std::pair(12u, 365u), {erased, 730u}}) {
    store(kExternal, 12, months);
    EXPECT_EQ(open(), 0);
    // A session in which nothing was begun closes without an error and still renews the dates.
    EXPECT_EQ(close(), 0);
    EXPECT_EQ(stored<u64>(kExternal, 16), stored<u64>(kExternal, 0) + days * 86400);
  }
}

TEST(ZaphelFlashAccessor, ReachesTheConstants) {
  tDevice device("PXIe-R571");
  Status status;
  const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R571", status);
  const auto accessor = createAs<tZaphelFlashAccessor>(caps->flashAccessor, status);
  accessor->initialize(device.channel, *caps, false, status);
  accessor->zaphelSetAOGainConstant(kSelf, 1, value::differential, 3, 4200000, status);
  accessor->zaphelSetAOOffsetConstant(kExternal, 0, value::pseudoDifferential, 2, -17, status);
  accessor->zaphelSetPhaseOffsetConstant(kSelf, 1, value::pseudoDifferential, 1, 1.7e-4, status);
  accessor->transferConstants(0, status);
  const u32 self = device->memory.area(kSelf).address, external = device->memory.area(kExternal).address;
  // The index is 6 * output + 3 for pseudodifferential + range - 1. Output 1, differential, range
  // 3 gives 8; output 0, pseudodifferential, range 2 gives 4; output 1, pseudodifferential, range
  // 1 gives 9. Gain and offset alternate in pairs of 8 bytes from 134, and the delays stand in
  // their own table from 38.
  EXPECT_EQ(device->memory.get<u32>(self + 134 + 8 * 8), 4200000u);
  EXPECT_EQ(device->memory.get<i32>(external + 138 + 8 * 4), -17);
  EXPECT_EQ(device->memory.get<f64>(self + 38 + 8 * 9), 1.7e-4);
  accessor->zaphelSetAOGainConstant(kSelf, 1, value::differential, 3, 1, status);
  accessor->transferConstants(1, status);  // the change is dropped
  EXPECT_EQ(accessor->zaphelGetAOGainConstant(kSelf, 1, value::differential, 3, status), 4200000u);
  EXPECT_EQ(accessor->zaphelGetAOOffsetConstant(kExternal, 0, value::pseudoDifferential, 2, status), -17);
  EXPECT_EQ(accessor->zaphelGetPhaseOffsetConstant(kSelf, 1, value::pseudoDifferential, 1, status), 1.7e-4);
  EXPECT_EQ(status.code, 0);
  // This module has no default constants to write, unlike the one with trim potentiometers.
  accessor->writeDefaultConstants(status);
  EXPECT_EQ(status.code, code::calibrationNotSupported);
}
}  // namespace
}  // namespace nOSTRA100
