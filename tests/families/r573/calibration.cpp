// Calibrations of the modules with inputs and outputs for sound and vibration.
#include <cmath>

#include "families/r573/flashAccessor.h"
#include "tests/families/twoAreas.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
// Errors are set and accuracy is checked in each of these ranges, so a constant that lands in the
// wrong range's place shows up.
constexpr f64 kInputRanges[] = {0.316, 1, 3.16, 10, 31.6, 100}, kOutputRanges[] = {0.316, 1, 3.16, 10};  // volts
constexpr i32 kExternal = value::externalCalibrationArea, kSelf = value::selfCalibrationArea;

// A module whose analog errors the test knows. setErrors() puts them on the bench, adjustLevels()
// and adjustClock() run the two steps of an external calibration with a signal at the inputs, and
// expectRight() tells from ordinary measurements and outputs whether the constants now in use
// cancel the errors.
struct tR573Session : tSelfCalibrating {
  tR573Session() : tSelfCalibrating("PXIe-R573") {}

  // Each entry is a gain error and an offset in volts. With an input gain of 0.005, ai0 gets 0.005
  // and 3 mV in the range of 10 V, and ai1 gets -0.005 and -3 mV. The opposite signs reveal
  // constants that were stored for the wrong channel.
  void setErrors(f64 input, f64 output) {  // gains of the first channel; the second has the opposite ones
    for (const auto& [channel, sign] : {std::pair(u'0', 1), std::pair(u'1', -1)}) {
      for (const f64 range : kInputRanges)
        device->bench.errors[{u"ai" + Wide(1, channel), range}] = {sign * input, sign * 3e-4 * range};
      for (const f64 range : kOutputRanges)
        device->bench.errors[{u"ao" + Wide(1, channel), range}] = {sign * output, sign * 2e-3 * range};
    }
  }
  f64 play(const Wide& channel, f64 volts, f64 range) {  // as any user's task does
    tInternalTask task;
    task.create(device.channel, {.channels = channel, .channelType = value::analogOutput, .timing = 0}, status);
    task.setOutputRange(range, 0, status);
    task.write(std::array{volts}, status);
    EXPECT_EQ(status.code, 0);
    // The bench knows terminals without the device, so "Dev1/" is cut off. The level is read while
    // the task still exists.
    return device->bench.level(channel.substr(5));
  }
  // With false, each channel must be wrong in each of its ranges, not just one of them. The limit
  // is 2 ppm of the range, or 20 uV in the range of 10 V.
  void expectRight(bool isRight = true) {
    const auto expect = [=](f64 error, f64 range) {
      EXPECT_EQ(std::abs(error) < 2e-6 * range, isRight) << range << " V, error " << error;
    };
    for (const auto* channel : {u"Dev1/ai0", u"Dev1/ai1"})
      for (const f64 range : kInputRanges) {
        // 80 % of the range, but 40 V at most: the range of 31.6 V is checked at 25.28 V, that of
        // 100 V at 40 V.
        const f64 volts = std::min(0.8 * range, 40.0);
        expect(measure(channel, volts, range) - volts, range);
      }
    for (const auto* channel : {u"Dev1/ao0", u"Dev1/ao1"})
      for (const f64 range : kOutputRanges) expect(play(channel, 0.8 * range, range) - 0.8 * range, range);
  }
  // rms is what the user claims about the reference, signal is what both inputs really get. Tests
  // let the two disagree to have a step refused.
  i32 adjustLevels(f64 rms, const modules::tSignal& signal) {
    device->bench.terminals[u"ai0"] = device->bench.terminals[u"ai1"] = signal;
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustR573},
                   {calibrationKey::referenceValue, rms}});
  }
  // Here the claimed frequency is the real one. Only the first input gets the signal.
  i32 adjustClock(f64 frequency) {
    device->bench.terminals[u"ai0"] = {.amplitude = 10, .frequency = frequency};
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustR573Timebase},
                   {calibrationKey::referenceValue, frequency}});
  }
};
// The amplitude is the peak, about 8.91 V, so the tone has the 6.3 V rms that the tests give as
// its reference value.
const modules::tSignal kTone{.amplitude = 6.3 * std::sqrt(2.0), .frequency = 1000};

TEST_F(tR573Session, SelfCalibrationTakesErrorsAway) {
  setErrors(0.005, 0.04);
  // The two areas start with different codes, neither of them near the expected 2264, so the
  // checks below can tell a new code from either old one.
  store(kSelf, 28, u16{2000});  // of the clock
  store(kExternal, 28, u16{2300});
  // The common-mode constants of both outputs: a weight and, four bytes later, an offset. The
  // second output's lie 112 bytes after the first one's.
  for (const u32 common : {422, 534}) {
    store(kSelf, common, 9.1e-5f);
    store(kSelf, common + 4, -0.6f);
  }
  device->temperature = 31.5;
  expectRight(false);
  EXPECT_EQ(selfCalibrate(), 0);
  // The clock must already run with the code that was stored.
  EXPECT_EQ(device->signals.clockCode, stored<u16>(kSelf, 28));
  expectRight();
  EXPECT_NEAR(stored<u16>(kSelf, 28), 2264, 1);
  for (const u32 common : {422, 534}) {
    EXPECT_NEAR(stored<f32>(kSelf, common), 8.9836e-5, 1e-9);
    EXPECT_NEAR(stored<f32>(kSelf, common + 4), -0.435, 1e-4);
  }
  // The calibrated delay of each output in seconds, to within 10 ns.
  for (const u32 channel : {0, 1}) EXPECT_NEAR(stored<f64>(kSelf, 430 + 112 * channel), 164.81e-6, 1e-8) << channel;
  expectStamps(kSelf, true);
  expectStamps(kExternal, false);
  EXPECT_EQ(getAreas(), storedBlob(device));
  // The reset puts the external constants back in use. These were never adjusted here, so the
  // clock returns to 2300 and the errors are visible again.
  manager->resetSelfCalibration(status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(device->signals.clockCode, 2300);
  expectRight(false);
}

TEST_F(tR573Session, SelfCalibrationSurvivesACutOffAnywhere) {
  setErrors(0.005, 0.04);
  surviveCuts(500);
  // Whatever the interruptions left behind, the constants in use must cancel the errors in the
  // end.
  expectRight();
}

TEST_F(tR573Session, SelfCalibrationLeavesNothingInTheStore) {
  setErrors(0.005, 0.04);
  EXPECT_EQ(open(), 0);  // reads the constants before the module begins to fail
  const auto before = getStored();
  device->fail(kRuntimeMsgReadTCXOCount, -123);
  device->fail(kRuntimeMsgReadBlock, -124, 1000);  // the old constants can't be read back
  // The failure that stopped the calibration is the one to report, not the later -124 from the
  // clean-up.
  EXPECT_EQ(selfCalibrate(), -123);
  EXPECT_EQ(getStored(), before);
}

TEST_F(tR573Session, AFailureLeavesNoVoltageOnTheOutputs) {
  setErrors(0.005, 0.04);
  EXPECT_EQ(open(), 0);
  for (const u32 place : {200, 680}) {  // while levels and while delays are measured
    device->failAfter(place, -123);
    EXPECT_EQ(adjustLevels(6.3, kTone), -123);
    // At 0 V the bench itself adds up to 2e-3 * 10 V = 20 mV of offset. 30 mV lets that pass, but
    // not a level that is still being driven.
    for (const Wide output : {u"ao0", u"ao1"}) EXPECT_NEAR(device->bench.level(output), 0, 0.03) << place;
  }
}

// A step tries its constants in the store, where all tasks find them. They must not stay there: the tool may go away,
// and whoever loads the module's own would replace them.
TEST_F(tR573Session, OnlyACommitChangesWhatOthersMeasureWith) {
  constexpr u16 clockCode = 2000;
  setErrors(0.005, 0.04);
  store(kSelf, 28, clockCode);
  EXPECT_EQ(open(), 0);
  const auto before = getStored();
  // The second turn runs with a new manager, so the steps also have to work on constants that were
  // loaded afresh in the middle of a session.
  for (u32 turn = 0; turn < 2; ++turn) {
    EXPECT_EQ(adjustClock(89990), 0);
    // The step tries other codes, but the clock must be back at the stored one when it ends.
    EXPECT_EQ(device->signals.clockCode, clockCode);
    EXPECT_EQ(adjustLevels(6.3, kTone), 0);
    EXPECT_TRUE(getStored() == before);
    createManager();  // loads them
  }
  // No step runs between the last createManager() and this commit, so the results must outlive the
  // manager that found them.
  EXPECT_EQ(close(), 0);
  expectRight();
}

TEST_F(tR573Session, ACommitLeavesOutAStepThatFailed) {
  setErrors(0.005, 0.04);
  EXPECT_EQ(open(), 0);
  // The gain of the first input in its first range. It is compared as raw bits, so the slightest
  // change counts.
  const u32 gain = stored<u32>(kExternal, 38);
  EXPECT_EQ(adjustClock(89990), 0);
  device->failAfter(680, -123);  // while delays are measured
  EXPECT_EQ(adjustLevels(6.3, kTone), -123);
  // The commit succeeds with the clock's step alone; the levels keep their old constants.
  EXPECT_EQ(close(), 0);
  EXPECT_EQ(stored<u32>(kExternal, 38), gain);
}

// The store was away when a step ended, and kept what that has tried.
TEST_F(tR573Session, ACancelledSessionBringsBackTheModulesConstants) {
  const auto copy = storedBlob(device);
  auto tried = copy;
  // One flipped bit is enough to tell the tried constants from the module's own.
  tried.back() ^= std::byte{1};
  for (const bool isAway : {false, true}) {  // still
    EXPECT_EQ(open(), 0);
    // Puts the store in the state that an interrupted step would leave.
    writeCalBlob(device->getGUID(), {}, tried, status);
    if (isAway) zcs::tStore::open().untilFailure = 0;
    // Discarding has to write the module's constants back, so it must report a store that can't be
    // reached. The tried ones then remain there.
    EXPECT_EQ(close(discard), isAway ? code::configurationUnavailable : 0);
    EXPECT_EQ(storedBlob(device) == copy, !isAway);
    EXPECT_EQ(manager->getExternalCalibrationInterval(status), 24u);
  }
}

// An area that the module has lost comes back from the store, where a calibration tries its constants.
TEST_F(tR573Session, AnErasedModuleGetsNoConstantsThatWereOnlyTried) {
  setErrors(0.005, 0.04);
  const auto copy = storedBlob(device);
  eraseConstants(*device);
  for (const i32 action : {discard, closeAction::store}) {
    // The external area is gone from the module, and open() says that it was replaced. The second
    // turn finds the module erased again, because the first one wrote nothing to it.
    EXPECT_EQ(open(), code::coefficientReplaced);
    EXPECT_EQ(adjustLevels(6.3, kTone), 0);
    device->fail(kRuntimeMsgWriteByte, -123);
    // Discarding succeeds although the module refuses writes. Storing fails, and even then the
    // tried constants must not remain in the store.
    EXPECT_EQ(close(action), action == discard ? 0 : -123);
    EXPECT_TRUE(storedBlob(device) == copy) << action;
  }
}

TEST_F(tR573Session, AToneFromOutsideCalibratesEverything) {
  setErrors(-0.004, -0.03);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(adjustClock(89990), 0);
  EXPECT_EQ(adjustLevels(6.3, kTone), 0);
  EXPECT_EQ(close(), 0);
  expectRight();
  expectStamps(kSelf, true);
  expectStamps(kExternal, true);
  EXPECT_EQ(getAreas(), storedBlob(device));
  // An external calibration fills both areas, so the self area doesn't keep constants from before
  // it.
  for (const i32 area : {kExternal, kSelf}) {
    SCOPED_TRACE(area);
    EXPECT_NEAR(stored<f32>(area, 24), 5, 1e-5);  // the reference of the next self-calibrations
    // The tolerance is wider than the 1 of a self-calibration.
    EXPECT_NEAR(stored<u16>(area, 28), 2264, 20);
  }
  // Within 1 ppm of 10 MHz.
  EXPECT_NEAR(stored<f64>(kExternal, 30), 1e7, 10);
}

TEST_F(tR573Session, AToneFromOutsideCalibratesAnErasedModule) {
  setErrors(-0.004, -0.03);
  eraseConstants(*device);
  // Empties the store as well, so there is no copy to replace the module's constants from.
  writeCalBlob(device->getGUID(), {}, {}, status);
  EXPECT_EQ(open(), code::coefficientReplaced);
  EXPECT_EQ(adjustLevels(6.3, kTone), code::coefficientReplaced);  // it begins with nominal ones
  EXPECT_EQ(adjustClock(89990), 0);
  EXPECT_EQ(close(), 0);
  expectRight();
  // The new external constants must be good enough for a self-calibration to start from.
  EXPECT_EQ(selfCalibrate(), 0);
  expectRight();
}

TEST_F(tR573Session, ASessionOutlivesAFailedSelfCalibration) {
  setErrors(-0.004, -0.03);
  for (const bool isTakenAgain : {false, true}) {
    SCOPED_TRACE(isTakenAgain);
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(adjustLevels(6.3, kTone), 0);
    device->fail(kRuntimeMsgReadTCXOCount, -123);  // after the new levels
    EXPECT_EQ(selfCalibrate(), -123);
    // The session has to commit in both cases: with the levels from before the failure, and with
    // levels that were adjusted again after it.
    if (isTakenAgain) {
      EXPECT_EQ(adjustLevels(6.3, kTone), 0);
    }
    EXPECT_EQ(close(), 0);
    expectRight();
    EXPECT_EQ(getAreas(), storedBlob(device));
    // Different errors for the second turn; the constants of the first one would no longer pass.
    setErrors(0.004, 0.03);
  }
}

TEST_F(tR573Session, ASessionOutlivesAReset) {
  constexpr u16 clockCode = 2300;
  setErrors(-0.004, -0.03);
  store(kExternal, 28, clockCode);
  for (const i32 action : {discard, closeAction::store}) {
    SCOPED_TRACE(action);
    // Even after an open() that failed, a reset must leave the module in a state where the next
    // one succeeds.
    device->fail(kRuntimeMsgReadBlock, -123);
    EXPECT_EQ(open(), -123);
    manager->resetSelfCalibration(status);
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(adjustClock(89990), 0);
    EXPECT_EQ(adjustLevels(6.3, kTone), 0);
    manager->resetSelfCalibration(status);
    EXPECT_EQ(status.code, 0);
    // The reset within the session brings back the stored external code, not the one that
    // adjustClock() has just found.
    EXPECT_EQ(device->signals.clockCode, clockCode);
    EXPECT_EQ(close(action), 0);
    // Discarding comes first in the loop, while the errors are still uncorrected; after a commit
    // it could not show that nothing was taken over.
    expectRight(action == closeAction::store);
    EXPECT_EQ(getAreas(), storedBlob(device));
  }
}

TEST_F(tR573Session, AFailedStepLeavesTheOthers) {
  device->memory.bytes[device->memory.area(kExternal).address + 28] = std::byte{0};  // of the clock's code
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(adjustClock(89990), 0);
  // Without a signal the step is refused. The clock's result must survive that, and the same step
  // may be repeated with a proper tone.
  EXPECT_EQ(adjustLevels(6.3, {}), code::referenceOutOfRange);
  EXPECT_EQ(adjustLevels(6.3, kTone), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(stored<u16>(kExternal, 28), 2264, 20);
}

TEST_F(tR573Session, CancelledAndRefusedSessionsChangeNothing) {
  setErrors(0.005, 0.04);
  const auto before = getStored();
  const f64 amplitude = kTone.amplitude;
  // The reference claimed, the signal applied, the step's code, how the session is closed and the
  // code of that. A session whose only step was refused can be discarded, but a commit of it is
  // incomplete.
  const struct {
    f64 rms;
    modules::tSignal signal;
    i32 code, action, closed;
  } cases[] = {
      {6.3, kTone, 0, discard, 0},
      {6.3,
       {.amplitude = 0.94 * amplitude, .frequency = 1000},
       code::referenceOutOfRange,
       0,
       code::calibrationIncomplete},
      {6.3, {.amplitude = amplitude, .frequency = 949}, code::calibrationFailed, 0, code::calibrationIncomplete},
      {6.3, {}, code::referenceOutOfRange, 0, code::calibrationIncomplete},
      {6.4, kTone, code::calibrationFailed, discard, 0}};  // 1.6 % too much
  for (const auto& [rms, signal, code, action, closed] : cases) {
    SCOPED_TRACE(testing::Message() << rms << ' ' << signal.amplitude << ' ' << signal.frequency);
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(adjustLevels(rms, signal), code);
    EXPECT_EQ(close(action), closed);
    // Compared after each case, so a change can't be hidden by the next session.
    EXPECT_EQ(getStored(), before);
  }
  // The refused sessions must not stand in the way of a good one.
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(adjustLevels(6.3, kTone), 0);
  EXPECT_EQ(close(), 0);
  expectRight();
}

TEST_F(tR573Session, TheModuleTellsItsInterval) {
  // What erased memory reads as. It is no interval, so the manager tells the default of 24 months
  // instead.
  constexpr u32 erased = 0xFFFFFFFF;
  for (const auto& [stored, told] : {std::pair(24u, 24u), {12u, 12u}, {erased, 24u}}) {
    store(kExternal, 12, stored);
    // The interval is looked up anew from what was just stored.
    manager->initialize(device.channel, status);
    EXPECT_EQ(manager->getExternalCalibrationInterval(status), told);
  }
  EXPECT_EQ(status.code, 0);
}

TEST(R573FlashAccessor, ReachesTheConstants) {
  tDevice device("PXIe-R573");
  Status status;
  const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R573", status);
  const auto accessor = createAs<tPXIe_R573FlashAccessor>(caps->flashAccessor, status);
  accessor->initialize(device.channel, *caps, false, status);
  constexpr i32 differential = value::differential, pseudo = value::pseudoDifferential;
  accessor->pxieR573SetAIGainConstant(kSelf, 1, 5, pseudo, 8400000, status);
  accessor->pxieR573SetAIOffsetConstant(kSelf, 0, 2, differential, value::ac, -17, status);
  accessor->pxieR573SetAOGainConstant(kExternal, 1, pseudo, 3, 8300000, status);
  accessor->pxieR573SetAOOffsetConstant(kExternal, 0, differential, 1, 99, status);
  accessor->pxieR573SetPhaseOffsetConstant(kSelf, 1, 1.7e-4, status);
  accessor->pxieR573SetAOCommonModeLSBWeight(kSelf, 0, 9e-5f, status);
  accessor->pxieR573SetAOCommonModeOffset(kSelf, 1, -0.5f, status);
  accessor->pxieR573SetVCXOCalDacValue(kSelf, 2300, status);
  accessor->pxieR573SetTCXOFrequency(kExternal, 10000001.5, status);
  // The setters' changes reach the module's memory with this call: 0 writes them, 1 further below
  // drops them.
  accessor->transferConstants(0, status);
  // The last argument only names the type to read.
  const auto at = [&]<class T>(i32 area, u32 offset, T) {
    return device->memory.get<T>(device->memory.area(area).address + offset);
  };
  // An input has 12 entries of 12 bytes: six ranges for each of two terminal configurations.
  // Channel 1, pseudodifferential, range 5 is entry 12 + 6 + 5 = 23.
  EXPECT_EQ(at(kSelf, 38 + 12 * 23, u32{}), 8400000u);
  // An entry holds the gain, the offset for DC coupling at 4 and the one for AC at 8.
  EXPECT_EQ(at(kSelf, 38 + 12 * 2 + 8, i32{}), -17);
  // The pseudodifferential gains of the first output begin at 374, those of the second 112 bytes
  // later; 12 bytes lead to the next range.
  EXPECT_EQ(at(kExternal, 374 + 112 + 12 * 3, u32{}), 8300000u);
  EXPECT_EQ(at(kExternal, 330 + 12, i32{}), 99);
  accessor->pxieR573SetAIGainConstant(kSelf, 1, 5, pseudo, 1, status);
  accessor->transferConstants(1, status);  // the change is dropped
  // The dropped 1 must not linger in the accessor either.
  EXPECT_EQ(accessor->pxieR573GetAIGainConstant(kSelf, 1, 5, pseudo, status), 8400000u);
  EXPECT_EQ(accessor->pxieR573GetAIOffsetConstant(kSelf, 0, 2, differential, value::ac, status), -17);
  EXPECT_EQ(accessor->pxieR573GetAOGainConstant(kExternal, 1, pseudo, 3, status), 8300000u);
  EXPECT_EQ(accessor->pxieR573GetAOOffsetConstant(kExternal, 0, differential, 1, status), 99);
  EXPECT_EQ(accessor->pxieR573GetPhaseOffsetConstant(kSelf, 1, status), 1.7e-4);
  EXPECT_EQ(accessor->pxieR573GetAOCommonModeLSBWeight(kSelf, 0, status), 9e-5f);
  EXPECT_EQ(accessor->pxieR573GetAOCommonModeOffset(kSelf, 1, status), -0.5f);
  EXPECT_EQ(accessor->pxieR573GetVCXOCalDacValue(kSelf, status), 2300);
  EXPECT_EQ(accessor->pxieR573GetTCXOFrequency(kExternal, status), 10000001.5);
  EXPECT_EQ(status.code, 0);
  // The first is a configuration that exists but that the module lacks, the second is no
  // configuration at all. They give different codes, and the value is 0 in both cases.
  for (const auto& [terminals, code] :
       {std::pair(value::referencedSingleEnded, code::selectorOutOfRange), std::pair(1, code::codeNotInTable)}) {
    SCOPED_TRACE(terminals);
    Status own;
    EXPECT_EQ(accessor->pxieR573GetAIGainConstant(kExternal, 0, 0, terminals, own), 0u);
    EXPECT_EQ(own.code, code);
  }
}
}  // namespace
}  // namespace nOSTRA100
