// Calibrations of the four-channel module for vibration sensors.
#include <cmath>

#include "families/mezzik/flashAccessor.h"
#include "tests/families/twoAreas.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kRanges[] = {0.316, 1, 3.16, 10, 31.6, 100};  // volts
// Each gain belongs to the range at the same index, by range = 10 * 10^(-dB / 20): 20 dB is 1 V,
// -20 dB is 100 V.
constexpr f64 kDecibels[] = {30, 20, 10, 0, -10, -20};
const Wide kInputs[] = {u"ai0", u"ai1", u"ai2", u"ai3"};
constexpr i32 kExternal = value::externalCalibrationArea, kSelf = value::selfCalibrationArea;

struct tMezzikSession : tSelfCalibrating {
  tMezzikSession() : tSelfCalibrating("PXIe-R572") {}

  // The gain error falls by half of `gain` from input to input: 0.03 gives 0.03, 0.015, 0 and
  // -0.015. So ai2 is wrong by its offset alone, 3 mV on the range of 10 V. A further call
  // replaces the errors, which is how a test lets the module drift.
  void setErrors(f64 gain) {  // of each input; offsets differ by range
    for (u32 i = 0; i < std::size(kInputs); ++i)
      for (const f64 range : kRanges)
        device->bench.errors[{kInputs[i], range}] = {gain * (1 - 0.5 * i), 1e-4 * range * (i + 1)};
  }
  // With false, each input must be wrong on each range, not just one of them. The offsets see to
  // that for ai2: 3e-4 of the range is far above the tolerance of 1e-6.
  void expectRight(bool isRight = true) {
    for (u32 i = 0; i < std::size(kInputs); ++i)
      for (const f64 range : kRanges) {
        // Four fifths of the range are applied, except on the range of 100 V, which gets 40 V and
        // not 80.
        const f64 volts = std::min(0.8 * range, 40.0), error = measure(u"Dev1/" + kInputs[i], volts, range) - volts;
        EXPECT_EQ(std::abs(error) < 1e-6 * range, isRight) << i << " " << range << " " << error;
      }
  }
  // Uses whatever is connected at the moment, so the signal has to be there before. The reference
  // is only what the step is told: 0 for DC, the RMS value for AC. That lets a test claim one
  // thing and apply another.
  i32 takePoint(f64 reference, f64 decibels, i32 coupling) {
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustInput},
                   {calibrationKey::referenceValue, reference},
                   {attribute::inputGain, decibels},
                   {attribute::coupling, coupling}});
  }
  i32 takeZero(f64 decibels) {
    connect({});
    return takePoint(0, decibels, value::dc);
  }
  i32 takeTone(f64 decibels, f64 frequency = 1000) {
    // The factor 0.891251 is 1 dB below full scale: 20 dB is the range of 1 V and gets a peak of
    // 0.891 V. From 0 dB downwards the limit of 6.3 V RMS holds. Its peak of 8.9095 V is just
    // below the 8.9125 V that 0 dB would give.
    const f64 amplitude = std::min(10 * std::pow(10, -decibels / 20) * 0.891251, 6.3 * std::sqrt(2));
    connect({.amplitude = amplitude, .frequency = frequency});
    return takePoint(amplitude / std::sqrt(2), decibels, value::ac);
  }
  // The step is told `frequency` while the terminals carry `applied`. Where the two differ, the
  // module's clock looks wrong by their ratio.
  i32 adjustClock(f64 frequency, f64 applied) {
    connect({.amplitude = 10, .frequency = applied});
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustTimebase},
                   {calibrationKey::referenceValue, frequency}});
  }
  // The steps name no channel, so all four inputs get the same signal. It stays until the next
  // call.
  void connect(const modules::tSignal& signal) {
    for (const Wide& input : kInputs) device->bench.terminals[input] = signal;
  }
};

TEST_F(tMezzikSession, SelfCalibrationTakesErrorsAway) {
  setErrors(0.03);
  device->temperature = 31.5;
  expectRight(false);
  EXPECT_EQ(selfCalibrate(), 0);
  expectRight();
  expectStamps(kSelf, true);
  expectStamps(kExternal, false);
  // The errors are still on the bench. That they show again proves that the constants of the
  // self-calibration had hidden them.
  manager->resetSelfCalibration(status);
  EXPECT_EQ(status.code, 0);
  expectRight(false);
}

TEST_F(tMezzikSession, SelfCalibrationRefusesWhatIsOutsideTheLimits) {
  const auto before = getStored();
  // Only ai0 is beyond the limit here: ai1 and ai3 are off by 0.045, less than the 0.06 that
  // passes below. One bad input is enough to keep the whole result out of the memory.
  setErrors(0.09);
  EXPECT_EQ(selfCalibrate(), code::calibrationFailed);
  EXPECT_EQ(getStored(), before);
  setErrors(0.06);
  EXPECT_EQ(selfCalibrate(), 0);
}

TEST_F(tMezzikSession, SelfCalibrationTunesTheClock) {
  const u32 code = device->memory.area(kSelf).address + 16;
  // The clock's code, a u16 at offset 16, is wiped first. A calibration that left it alone could
  // not pass with the code that was there before.
  device->memory.bytes[code] = std::byte{0};
  device->memory.bytes[code + 1] = std::byte{0};
  EXPECT_EQ(selfCalibrate(), 0);
  EXPECT_NEAR(stored<u16>(kSelf, 16), 2264, 1);
}

TEST_F(tMezzikSession, SelfCalibrationSurvivesACutOffAnywhere) {
  setErrors(0.03);
  surviveCuts(61);
  expectRight();
}

TEST_F(tMezzikSession, OutsideSignalsCalibrateEverything) {
  setErrors(-0.04);
  // Written straight into the memory before the session opens. A self-calibration relying on 4.9 V
  // would be wrong by 2 %, so the session has to measure the reference and store 5 V.
  constexpr f32 outdated = 4.9f;  // what the module believes of its reference
  const u32 reference = device->memory.area(kExternal).address + 12;
  std::memcpy(&device->memory.bytes[reference], &outdated, sizeof outdated);
  device->temperature = 28;
  EXPECT_EQ(open(), 0);
  for (const f64 decibels : kDecibels) {
    SCOPED_TRACE(decibels);
    // The tone comes before the zero here and after it in WhatAnotherProgramCalibratedStays: a
    // range takes its two points in either order.
    EXPECT_EQ(takeTone(decibels), 0);
    EXPECT_EQ(takeZero(decibels), 0);
  }
  EXPECT_EQ(adjustClock(90010, 90010), 0);
  EXPECT_EQ(close(), 0);
  expectRight();
  expectStamps(kSelf, true);
  expectStamps(kExternal, true);
  EXPECT_EQ(getAreas(), storedBlob(device));
  EXPECT_NEAR(stored<f32>(kExternal, 12), 5, 1e-5);  // the reference of the next self-calibrations
  // The session tunes one clock but leaves its code in both areas.
  for (const i32 area : {kExternal, kSelf}) EXPECT_NEAR(stored<u16>(area, 16), 2264, 20) << area;
  EXPECT_NEAR(stored<f64>(kExternal, 18), 1e7, 10);
  // These errors replace those of -0.04, so the constants from outside no longer fit. The
  // self-calibration has to find new ones with the reference stored above.
  setErrors(0.02);  // years later
  EXPECT_EQ(selfCalibrate(), 0);
  expectRight();
}

TEST_F(tMezzikSession, StepsThatWereCutOffCanBeTakenAgain) {
  setErrors(0.03);
  EXPECT_EQ(open(), 0);
  // With all tones taken, each zero below completes the pair of its range.
  for (const f64 decibels : kDecibels) EXPECT_EQ(takeTone(decibels), 0) << decibels;
  for (const f64 decibels : kDecibels) {  // the last one also measures the reference
    i32 result = -123;
    // Each attempt moves the failure 11 further, until the step ends without meeting it. Starting
    // with -123 gets the loop going.
    for (u32 place = 0; result == -123; place += 11) {
      device->failAfter(place, -123);
      result = takeZero(decibels);
      // Disarmed after each attempt, so that the failure cannot hit the calls that follow the
      // loop.
      device->failAfter(0, 0);
    }
    // An attempt that failed must not count as taken, or the next one would get stepAlreadyDone.
    EXPECT_EQ(result, 0) << decibels;
  }
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(stored<f32>(kExternal, 12), 5, 1e-5);
  expectRight();
}

TEST_F(tMezzikSession, WhatAnotherProgramCalibratedStays) {
  auto another = createManager();
  setErrors(0.03);
  EXPECT_EQ(open(), 0);
  for (const f64 decibels : kDecibels) {
    SCOPED_TRACE(decibels);
    EXPECT_EQ(takeZero(decibels), 0);
    EXPECT_EQ(takeTone(decibels), 0);
  }
  EXPECT_EQ(close(), 0);
  manager.swap(another);
  EXPECT_EQ(selfCalibrate(), 0);
  expectRight();
  manager.swap(another);
  // A session without a single point closes with 0. It must not spoil what the other manager has
  // stored since this one last looked.
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(close(), 0);
  // Unlike in SelfCalibrationTakesErrorsAway, the errors do not come back: the calibration from
  // outside was made with them present.
  manager->resetSelfCalibration(status);
  expectRight();
}

TEST_F(tMezzikSession, CancelledAndRefusedSessionsChangeNothing) {
  setErrors(0.03);
  const auto before = getStored();
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(takeZero(0), 0);
  EXPECT_EQ(takeTone(0), 0);
  EXPECT_EQ(adjustClock(90000, 90000), 0);
  // The pair of points is complete and the clock is tuned, so only the discarding keeps them from
  // being stored.
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);

  EXPECT_EQ(open(), 0);
  EXPECT_EQ(takeZero(0), 0);
  EXPECT_EQ(close(), code::calibrationIncomplete);  // the gain is missing
  EXPECT_EQ(getStored(), before);

  setErrors(0.09);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(takeZero(0), 0);
  // The zero was accepted, but a refused tone leaves the gain missing, so closing ends as if it
  // had not been tried.
  EXPECT_EQ(takeTone(0), code::calibrationFailed);
  EXPECT_EQ(close(), code::calibrationIncomplete);
  EXPECT_EQ(getStored(), before);

  setErrors(0.03);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(takeZero(0), 0);
  EXPECT_EQ(takeTone(0), 0);
  // One complete pair is enough to close. The other five ranges were not calibrated, so only that
  // of 10 V is measured.
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(measure(u"Dev1/ai0", 8, 10), 8, 1e-5);
}

TEST_F(tMezzikSession, SignalsMustBeThoseOfTheStep) {
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(takePoint(0.001, 0, value::dc), code::calibrationFailed);
  EXPECT_EQ(takePoint(0, 5, value::dc), code::noSuchRange);
  EXPECT_EQ(takePoint(0, 0, value::ground), code::calibrationFailed);
  EXPECT_EQ(takePoint(5.9, 0, value::ac), code::referenceOutOfRange);
  EXPECT_EQ(takeTone(0, 980), code::calibrationFailed);
  connect({});
  EXPECT_EQ(takePoint(6.3, 0, value::ac), code::calibrationFailed);  // no signal at all
  // The refused points at 0 dB above do not count as taken. This one does, and its repetition is
  // refused.
  EXPECT_EQ(takeZero(0), 0);
  EXPECT_EQ(takeZero(0), code::stepAlreadyDone);
  // Told and applied agree here, so it is the frequency itself that is refused.
  EXPECT_EQ(adjustClock(90135, 90135), code::referenceFrequencyOutOfRange);
  // A deviation of 6.7 % is reported as another fault than the 0.11 % of the next line.
  EXPECT_EQ(adjustClock(90000, 84000), code::timebaseFarOff);
  EXPECT_EQ(adjustClock(90000, 90100), code::timebaseNotAdjusted);
  connect({.amplitude = 5, .frequency = 90000});
  EXPECT_EQ(adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                    {calibrationKey::step, calibrationStep::adjustTimebase},
                    {calibrationKey::referenceValue, 90000.0}}),
            code::referenceAmplitudeWrong);
  EXPECT_EQ(adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                    {calibrationKey::step, calibrationStep::adjustTesk}}),
            code::calibrationNotSupported);
}

TEST(MezzikFlashAccessor, ReachesTheConstants) {
  tDevice device("PXIe-R572");
  Status status;
  const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R572", status);
  const auto accessor = createAs<tMezzikFlashAccessor>(caps->flashAccessor, status);
  accessor->initialize(device.channel, *caps, false, status);
  accessor->mezzikSetAIGainConstant(kSelf, 1, 5, 8400000, status);
  accessor->mezzikSetAIOffsetConstant(kExternal, 3, 2, -17, status);
  accessor->transferConstants(0, status);
  const u32 self = device->memory.area(kSelf).address, external = device->memory.area(kExternal).address;
  // Gain and offset are a pair of 8 bytes, with six ranges for each input, from offset 34 on.
  // Input 1, range 5 is pair 11: 34 + 8 * 11 = 122. The offset of input 3, range 2 lies in pair
  // 20, 4 bytes behind its gain.
  EXPECT_EQ(device->memory.get<u32>(self + 122), 8400000u);
  EXPECT_EQ(device->memory.get<i32>(external + 38 + 8 * 20), -17);
  // Transfer 0 writes to the module and 1 reads from it. The gain of 1 exists only in the
  // accessor, so reading must bring back 8400000.
  accessor->mezzikSetAIGainConstant(kSelf, 1, 5, 1, status);
  accessor->transferConstants(1, status);
  EXPECT_EQ(accessor->mezzikGetAIGainConstant(kSelf, 1, 5, status), 8400000u);
  EXPECT_EQ(accessor->mezzikGetAIOffsetConstant(kExternal, 3, 2, status), -17);
  EXPECT_EQ(status.code, 0);
}
}  // namespace
}  // namespace nOSTRA100
