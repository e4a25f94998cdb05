// The six inputs for voltage and charge are calibrated with signals from outside.
#include <cmath>

#include "families/nessik/flashAccessor.h"
#include "qxmior/cal/channelStatistics.h"
#include "tests/families/session.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kRanges[] = {0.5, 1, 5, 10};  // volts
// Each belongs to the range at the same index, by 20 * log10(10 / range): 0.5 V is 26.0206 dB.
constexpr f64 kDecibels[] = {26.0206, 20, 6.0206, 0};
// So 20 nC fill the range that 10 V fill, and the smaller ranges shrink alike: 5 V goes with 10
// nC.
constexpr f64 kCharge = 20e-9;  // coulombs, at 0 dB
const Wide kAll = u"Dev1/ai0:5";

struct tNessikSession : tSessionTest {
  explicit tNessikSession(std::string_view model = "PXIe-R594") : tSessionTest(model) {}

  void connect(const modules::tSignal& signal) {
    for (const auto* input : {u"ai0", u"ai1", u"ai2", u"ai3", u"ai4", u"ai5"}) device->bench.terminals[input] = signal;
  }
  // Tells which channels and which kind of measurement the next points are for, so it comes before
  // take.
  i32 select(const Wide& channels, i32 measurement) {
    return setUp({{calibrationKey::step, calibrationStep::setUpNessik},
                  {attribute::physicalChannelName, channels},
                  {attribute::inputMeasurementType, measurement}});
  }
  i32 take(f64 reference, f64 decibels, i32 coupling) {
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustInput},
                   {calibrationKey::referenceValue, reference},
                   {attribute::inputGain, decibels},
                   {attribute::coupling, coupling}});
  }
  i32 takeZero(f64 decibels) {
    connect({});
    return take(0, decibels, value::dc);
  }
  // `high` is the full scale in volts or in coulombs, as selected before. The peak is 1 dB below
  // it: 10 V give 8.913 V, and the reference is its RMS value of 6.302 V.
  i32 takeTone(f64 high, f64 decibels) {
    const f64 amplitude = high * 0.891251;
    connect({.amplitude = amplitude, .frequency = 1000});
    return take(amplitude / std::sqrt(2), decibels, value::ac);
  }
  f64 measureCharge(const Wide& channel, f64 range) {  // of a tone with four fifths of it, relative to that
    connect({.amplitude = 0.8 * range, .frequency = 1000});
    // Ten whole periods make the RMS value independent of the phase at which the samples begin.
    constexpr u32 samples = 1024, rate = 102400;  // ten periods
    tInternalTask task;
    task.create(device.channel, {.channels = channel, .measurement = value::charge, .rate = rate, .samples = samples},
                status);
    task.setChannel(attribute::inputMaximum, range, status);
    task.setChannel(attribute::inputMinimum, -range, status);
    const auto levels = computeChannelAcRms(task.read(samples, 1, status), 1, status);
    EXPECT_EQ(status.code, 0);
    // The RMS value is turned into a peak and divided by the one applied, so 1 is right. If
    // nothing was read, 0 lets the caller's expectation fail.
    return levels.empty() ? 0 : levels[0] * std::sqrt(2) / (0.8 * range);
  }
  i32 calibrateVoltages() {
    i32 result = select(kAll, value::voltage);
    // All eight points are taken even if one is refused, and the first code that is not 0 is
    // returned. Braces guarantee that the zero is taken before the tone.
    for (u32 i = 0; i < std::size(kRanges); ++i)
      for (const i32 code : {takeZero(kDecibels[i]), takeTone(kRanges[i], kDecibels[i])})
        result = result ? result : code;
    return result;
  }
};

TEST_F(tNessikSession, OutsideSignalsCalibrateEverything) {
  for (const f64 range : kRanges) {
    device->bench.errors[{u"ai0", range}] = {0.015, 1e-3 * range};
    device->bench.errors[{u"ai5", range}] = {-0.02, -5e-4 * range};
    // The range of 5 V becomes 10 nC here.
    const f64 charge = range / 10 * kCharge;  // amplified, it takes the way of the voltage
    device->bench.errors[{u"ai0", charge}] = {.gain = 0.015};
    // ai3 is right for voltages, so its charge scaler alone has to make up for the 1 %.
    device->bench.errors[{u"ai3", charge}] = {.gain = 0.01};
    // The 0.98 is the error of the voltage path, which its own constants correct. Only the 0.995
    // is left for the scaler.
    device->bench.errors[{u"ai5", charge}] = {.gain = 0.98 * 0.995 - 1};
  }
  // Makes sure that the errors show at all: 8 V are read 0.12 V + 0.01 V too high.
  EXPECT_GT(std::abs(measure(u"Dev1/ai0", 8, 10) - 8), 0.1);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrateVoltages(), 0);
  EXPECT_EQ(select(kAll, value::charge), 0);
  // One tone at 0 dB serves all ranges of charge: each channel has a single scaler, and the
  // constants of the voltages take care of the differences between ranges.
  EXPECT_EQ(takeTone(kCharge, 0), 0);
  connect({.amplitude = 10, .frequency = 90010});
  EXPECT_EQ(adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                    {calibrationKey::step, calibrationStep::adjustTimebase},
                    {calibrationKey::referenceValue, 90010.0}}),
            0);
  EXPECT_EQ(close(), 0);
  for (const f64 range : kRanges)
    for (const auto* input : {u"Dev1/ai0", u"Dev1/ai1", u"Dev1/ai5"})
      EXPECT_NEAR(measure(input, 0.8 * range, range), 0.8 * range, 2e-5 * range)
          << range << ' ' << testing::PrintToString(Wide(input));
  for (const f64 range : kRanges)
    for (const auto* input : {u"Dev1/ai0", u"Dev1/ai3", u"Dev1/ai5"})
      EXPECT_NEAR(measureCharge(input, range / 10 * kCharge), 1, 1e-5)
          << range << ' ' << testing::PrintToString(Wide(input));

  tNessikFlashAccessor constants;
  // A new accessor reads from the module, so what it tells was really stored.
  constants.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R594", status), false, status);
  // ai3 reads 1.01 times too much, hence the reciprocal, 0.990099. ai2 has no error and keeps 1.
  EXPECT_NEAR(constants.nessikGetAIChargeGainScalerConstant(3, status), 1 / 1.01, 1e-6);
  EXPECT_NEAR(constants.nessikGetAIChargeGainScalerConstant(2, status), 1, 1e-6);
  EXPECT_NEAR(stored<u16>(28), 2264, 20);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tNessikSession, PointsHaveRules) {
  const auto before = getStored();
  EXPECT_EQ(open(), 0);
  // Charges build on the voltage constants, so their points cannot come first.
  EXPECT_EQ(select(kAll, value::charge), code::voltagePointsMissing);
  EXPECT_EQ(select(kAll, value::current), code::selectorOutOfRange);
  EXPECT_EQ(select(u"", value::voltage), code::noChannels);
  EXPECT_EQ(take(0.0001, 0, value::dc), code::referenceOutOfRange);
  EXPECT_EQ(take(5.9, 0, value::ac), code::referenceOutOfRange);
  EXPECT_EQ(take(0, 3, value::dc), code::noSuchRange);
  EXPECT_EQ(take(0, 0, value::ground), code::calibrationFailed);
  // None of the selections above was accepted, and still a point can be taken.
  EXPECT_EQ(takeZero(0), 0);
  EXPECT_EQ(takeZero(0), code::stepAlreadyDone);
  // The only point is a zero. Without its tone the range has no gain.
  EXPECT_EQ(close(), code::calibrationIncomplete);
  EXPECT_EQ(getStored(), before);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrateVoltages(), 0);
  // All voltage points were good, so nothing but the discarding keeps them out of the memory.
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);
}

TEST_F(tNessikSession, RejectedRangesAreNotStored) {
  const auto before = getStored();
  // One channel on one range is beyond the limit, with 2.6 %. The 2 % of ai5 pass in the test
  // above.
  device->bench.errors[{u"ai2", 5}] = {.gain = 0.026};
  EXPECT_EQ(open(), 0);
  // calibrateVoltages goes on after the refusal, so the good ranges are complete when the session
  // closes. They are not stored either.
  EXPECT_EQ(calibrateVoltages(), code::calibrationFailed);
  EXPECT_EQ(close(), code::calibrationIncomplete);
  EXPECT_EQ(getStored(), before);
}

TEST(NessikFlashAccessor, ReachesTheConstants) {
  tDevice device("PXIe-R595");
  Status status;
  tNessikFlashAccessor accessor;
  accessor.initialize(device.channel, *nOSTRALP100::tCapsList::findCapsByName("PXIe-R595", status), false, status);
  accessor.nessikSetAIGainConstant(5, 3, 8388608, status);
  accessor.nessikSetAIOffsetConstant(0, 1, -3, status);
  accessor.nessikSetCalTemp(21.5, status);
  accessor.transferConstants(0, status);
  const u32 area = device->memory.area(value::externalCalibrationArea).address;
  // The pairs of gain and offset begin at 62, four ranges for each input: 62 + 8 * (5 * 4 + 3) =
  // 246. The offset of input 0, range 1 is at 62 + 8 + 4 = 74.
  EXPECT_EQ(device->memory.get<u32>(area + 246), 8388608u);
  EXPECT_EQ(device->memory.get<i32>(area + 74), -3);
  EXPECT_EQ(device->memory.get<f32>(area + 8), 21.5f);
  // The defaults change only the accessor's own copy. The module still has 8388608, which transfer
  // 1 brings back.
  accessor.writeDefaultConstants(status);
  EXPECT_EQ(accessor.nessikGetAIGainConstant(2, 0, status), 10745807u);
  accessor.transferConstants(1, status);
  EXPECT_EQ(accessor.nessikGetAIGainConstant(5, 3, status), 8388608u);
  EXPECT_EQ(status.code, 0);
  // Inputs end at 5. This comes last because the code stays in the status that is expected to be 0
  // above.
  accessor.nessikSetAIGainConstant(6, 0, 1, status);
  EXPECT_EQ(status.code, code::selectorOutOfRange);
}
}  // namespace
}  // namespace nOSTRA100
