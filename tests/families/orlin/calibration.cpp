// An outside tool calibrates bridge inputs with a simulator that it connects to them.
#include <cmath>

#include "families/orlin/calConstantAccessor.h"
#include "families/orlin/calibrationLoader.h"
#include "qxmior/cal/internalTask.h"
#include "tests/families/session.h"

namespace nOSTRA100 {
namespace {
using namespace calibrationPoint;
// Runs calibration sessions against a device whose inputs the bench simulates, then checks the
// bytes left in its memory and what ordinary tasks read afterwards. A session goes from open to
// begin, which names channels and one excitation, then to apply for each of three signals, and
// ends with close; calibrate joins begin with the three applies. New constants reach the memory
// only through a close that succeeds, so several tests compare the stored bytes before and after.
// Both apply and measure overwrite the bench's terminals, so neither can count on a level set
// earlier. The last test leaves sessions aside and writes through the accessor.
constexpr f64 kCode = 0.2 / 0x1p24;  // volts a volt

struct tOrlinSession : tSessionTest {
  explicit tOrlinSession(std::string_view model = "PXIe-R846") : tSessionTest(model) {}

  i32 begin(const Wide& channels, f64 volts) {
    return setUp({{calibrationKey::step, calibrationStep::setUpOrlin},
                  {attribute::physicalChannelName, channels},
                  {attribute::excitationValue, volts}});
  }
  // Puts one ratio on three terminals, whether or not they are being calibrated, and reports the
  // matching voltage: 0.09 at 2.5 V is 0.225 V. The default volts fit only a begin at 2.5 V, so
  // calibrate hands on its own.
  i32 apply(i32 signal, f64 ratio, f64 volts = 2.5) {
    for (const auto* channel : {u"ai0", u"ai1", u"ai6"}) device->bench.terminals[channel].dc = ratio;
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustOrlin},
                   {attribute::excitationActualValue, volts},
                   {calibrationKey::referenceVoltage, ratio * volts},
                   {calibrationKey::point, signal}});
  }
  // Stops at the first step that is refused and returns its code, so a test sees which error came
  // first and the later signals are not applied.
  i32 calibrate(const Wide& channels, f64 volts) {
    if (const i32 code = begin(channels, volts)) return code;
    for (const auto& [signal, ratio] : {std::pair(low, -0.08), {zero, 0}, {high, 0.09}})
      if (const i32 code = apply(signal, ratio, volts)) return code;
    return 0;
  }
  // Returns the last of ten ratios. If none arrive it returns 0, which also fails the callers'
  // comparisons with 0.05.
  f64 measure(const Wide& channel, f64 volts, f64 rate) {  // as any user's task does
    device->bench.terminals[channel].dc = 0.05;
    tInternalTask task;
    task.create(device.channel,
                {.channels = u"Dev1/" + channel, .measurement = value::bridge, .rate = rate, .samples = 10}, status);
    task.setChannel(attribute::bridgeConfiguration, value::fullBridge, status);
    task.setChannel(attribute::excitationValue, volts, status);
    const auto ratios = task.read(10, 10, status);
    EXPECT_EQ(status.code, 0);
    return ratios.empty() ? 0 : ratios.back();
  }
  // Each entry takes 8 bytes, an f32 gain and then an i32 offset, with the rate point running
  // fastest. Channel 6 at excitation 4, rate point 1, lies at 16 + 8 * (1 + 3 * 64) = 1560.
  static u32 placeOf(u32 channel, u32 excitation, u32 ratePoint) {
    return 16 + 8 * (ratePoint + 3 * (excitation + 10 * channel));
  }
};

TEST_F(tOrlinSession, BridgesAreRightAfterwards) {
  const modules::tBench::tError errors[] = {{0.006, 2e-4}, {-0.004, -1e-4}};
  device->bench.errors = {{{u"ai0", 0.1}, errors[0]}, {{u"ai6", 0.1}, errors[1]}};
  device->temperature = 31.5;
  // Uncorrected, ai0 is off by 0.05 * 0.006 + 0.0002 = 0.0005, which is clearly above the bound of
  // 0.0004.
  EXPECT_GT(std::abs(measure(u"ai0", 2.5, 1000) - 0.05), 4e-4);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate(u"Dev1/ai0, Dev1/ai6", 2.5), 0);
  EXPECT_EQ(calibrate(u"Dev1/ai6", 5), 0);
  EXPECT_GT(std::abs(measure(u"ai0", 2.5, 1000) - 0.05), 4e-4);  // not before the session is closed
  EXPECT_EQ(close(), 0);

  for (const f64 rate : {1000.0, 25600.0, 102400.0}) {
    SCOPED_TRACE(rate);
    EXPECT_NEAR(measure(u"ai0", 2.5, rate), 0.05, 2 * kCode);
    EXPECT_NEAR(measure(u"ai6", 2.5, rate), 0.05, 2 * kCode);
    EXPECT_NEAR(measure(u"ai6", 5, rate), 0.05, 2 * kCode);
    // ai1 has no error on the bench and was not calibrated, so it must still read right to a
    // single code.
    EXPECT_NEAR(measure(u"ai1", 2.5, rate), 0.05, kCode);
  }
  // One pass over the three signals has to fill all three rate points, although the tool never
  // names a rate.
  for (u32 point = 0; point < 3; ++point) {
    for (const auto& [channel, excitation, error] :
         {std::tuple(0, 4, errors[0]), std::tuple(6, 4, errors[1]), std::tuple(6, 7, errors[1])}) {
      SCOPED_TRACE(testing::Message() << channel << ' ' << excitation << ' ' << point);
      const auto reading = [&, &error = error](f64 ratio) { return ratio * (1 + error.gain) + error.offset; };
      // The slope through the outer two signals gives the gain. The offset cancels out, so for ai0
      // it is 1 / 1.006, about 0.99404.
      const f64 gain = (0.09 + 0.08) / (reading(0.09) - reading(-0.08));
      EXPECT_NEAR(stored<f32>(placeOf(channel, excitation, point)), gain, 2e-7);
      // The offset is stored in codes with its sign turned: 0.0002 / kCode is about 16777, so ai0
      // gets -16777.
      EXPECT_NEAR(stored<i32>(placeOf(channel, excitation, point) + 4), -error.offset / kCode, 2);
    }
    // ai0 was calibrated at 2.5 V alone, so its gains at 5 V (index 7) keep the default.
    EXPECT_EQ(stored<f32>(placeOf(0, 7, point)), 1);
  }
  EXPECT_EQ(stored<f32>(8), 31.5f);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
}

// The fixture is built by hand, because TEST_F would construct it with the default model. That is
// also why tSlow needs an empty TestBody, which is pure virtual in testing::Test.
TEST(OrlinCalibration, SlowerModelKeepsTheConstantsOfRatesThatItDoesNotReach) {
  struct tSlow : tOrlinSession {
    tSlow() : tOrlinSession("PXIe-R845") {}
    void TestBody() override {}
  } slow;
  slow.device->bench.errors[{u"ai1", 0.1}] = {.gain = 0.005};
  EXPECT_EQ(slow.open(), 0);
  EXPECT_EQ(slow.calibrate(u"Dev1/ai1", 10), 0);
  EXPECT_EQ(slow.close(), 0);
  EXPECT_NEAR(slow.stored<f32>(slow.placeOf(1, 9, 1)), 1 / 1.005, 2e-7);
  // The third rate point still holds the default gain of 1, while the second one has taken 1 /
  // 1.005.
  EXPECT_EQ(slow.stored<f32>(slow.placeOf(1, 9, 2)), 1);
  EXPECT_NEAR(slow.measure(u"ai1", 10, 25600), 0.05, 2 * kCode);
}

TEST_F(tOrlinSession, ACancelledSessionChangesNothing) {
  device->bench.errors[{u"ai0", 0.1}] = {.gain = 0.005};
  const auto before = getStored();
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate(u"Dev1/ai0", 2.5), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(getStored(), before);

  EXPECT_EQ(open(), 0);  // nor do its points count in the next one
  EXPECT_EQ(begin(u"Dev1/ai0", 2.5), 0);
  // If this point outlived the discarded session, the high signal in the calibrate below would
  // count as a second one and be refused.
  EXPECT_EQ(apply(high, 0.08), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate(u"Dev1/ai0", 2.5), 0);
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(measure(u"ai0", 2.5, 1000), 0.05, 2 * kCode);
}

// Each case leaves the set of signals incomplete in its own way. Whatever the extra step returns,
// close must report the missing points and leave the memory as it was.
TEST_F(tOrlinSession, StoresNothingUntilAllSignalsAreThere) {
  const struct {
    const char* what;
    std::function<i32(tOrlinSession&)> step;  // after the high signal
    i32 code;
  } cases[] = {{"missing", [](auto&) { return 0; }, 0},
               {"next excitation", [](auto& s) { return s.begin(u"Dev1/ai0", 5); }, code::pointsMissing},
               {"doubled", [](auto& s) { return s.apply(high, 0.08); }, code::calibrationFailed},
               {"unknown signal", [](auto& s) { return s.apply(10231, 0); }, code::selectorOutOfRange}};
  const auto before = getStored();
  for (const auto& [what, step, code] : cases) {
    SCOPED_TRACE(what);
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(begin(u"Dev1/ai0:1", 2.5), 0);
    EXPECT_EQ(apply(high, 0.08), 0);
    EXPECT_EQ(step(*this), code);
    EXPECT_EQ(close(), code::pointsMissing);
    EXPECT_EQ(getStored(), before);
  }
  // A complete session still succeeds after four failed ones, so none of them leaves anything
  // behind that blocks the next.
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(calibrate(u"Dev1/ai0:1", 2.5), 0);
  EXPECT_EQ(close(), 0);
}

TEST_F(tOrlinSession, StoresNothingOutsideTheLimits) {
  const auto before = getStored();
  for (const modules::tBench::tError& error : {modules::tBench::tError{0.01, 0}, {-0.01, 0}, {0, 5.1e-4}}) {
    SCOPED_TRACE(error.gain);
    device->bench.errors[{u"ai1", 0.1}] = error;
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(calibrate(u"Dev1/ai0:1", 2.5), code::calibrationFailed);
    // Once constants have been rejected the session is lost: even a begin for a good channel at
    // another excitation gets the same code, and so does close.
    EXPECT_EQ(begin(u"Dev1/ai0", 5), code::calibrationFailed);
    EXPECT_EQ(close(), code::calibrationFailed);
    EXPECT_EQ(getStored(), before);
  }
  EXPECT_EQ(open(), 0);
  // ai1 still carries the last error of the loop, so this part calibrates ai0 alone.
  EXPECT_EQ(begin(u"Dev1/ai0", 2.5), 0);
  EXPECT_EQ(apply(high, 0.08), 0);
  EXPECT_EQ(apply(zero, 0), 0);
  // High and low now both sit at 0.08, which leaves no slope between them to take a gain from. The
  // reference voltage follows the ratio, so it agrees with the reading and cannot give the mistake
  // away.
  EXPECT_EQ(apply(low, 0.08), code::adjustmentFailed);  // the tool forgot to switch its simulator
  EXPECT_EQ(close(), code::calibrationFailed);
  EXPECT_EQ(getStored(), before);
}

// Steps refused here, unlike rejected constants, do not spoil the session: the same one goes on to
// calibrate ai0 and closes with 0.
TEST_F(tOrlinSession, RefusesStepsThatDoNotFit) {
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(apply(high, 0.08), code::calibrationFailed);  // no excitation yet
  EXPECT_EQ(begin(u"", 2.5), code::noChannels);
  EXPECT_EQ(begin(u"Dev2/ai0", 2.5), code::channelsDoNotFit);
  EXPECT_EQ(begin(u"Dev1/ai8", 2.5), code::channelNameInvalid);
  // The adjusting step belongs to apply's procedure, so asking for it through setUp is refused.
  EXPECT_EQ(setUp({{calibrationKey::step, calibrationStep::adjustOrlin}}), code::calibrationNotSupported);
  EXPECT_EQ(apply(high, 0.08), code::calibrationFailed);

  // A signal that could not be measured may be applied again.
  EXPECT_EQ(begin(u"Dev1/ai0", 2.5), 0);
  device->fail(action::start, -123);
  EXPECT_EQ(apply(low, -0.08), -123);
  // The failed start must not have recorded the point, or this second low signal would be refused
  // as doubled. The failure strikes once only.
  EXPECT_EQ(apply(low, -0.08), 0);
  EXPECT_EQ(apply(high, 0.08), 0);
  // Zero comes last here and in the middle in calibrate, so the order of the signals does not
  // matter.
  EXPECT_EQ(apply(zero, 0), 0);
  EXPECT_EQ(close(), 0);
}

TEST_F(tOrlinSession, ToolsWriteTheOtherConstants) {
  const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R846", status);
  const auto accessor = createAs<iPXIe_QVFlashAccessor>(caps->flashAccessor, status);
  accessor->initialize(device.channel, *caps, false, status);
  auto& constants = dynamic_cast<iOrlinCalConstantAccessor&>(*accessor);
  constants.orlinSetExcitationConstant(7, 9, 230, status);
  constants.orlinSetQBCConstant(7, 2, 0.5F, status);
  constants.orlinSetShuntCalAConstant(7, 1, 0.25F, status);
  // The setters only stage values; a transfer with 0 writes them, and one with 1 drops them.
  constants.transferConstants(0, status);
  EXPECT_EQ(stored<u8>(2015), 230);
  EXPECT_EQ(stored<f32>(2108), 0.5F);
  EXPECT_EQ(stored<f32>(2172), 0.25F);

  constants.orlinSetExcitationConstant(0, 0, 1, status);
  constants.transferConstants(1, status);  // forgets it
  constants.transferConstants(0, status);
  // The dropped value was 1, so the byte still holds 14, the nominal code for 0.625 V.
  EXPECT_EQ(stored<u8>(1936), 14);
  constants.writeDefaultConstants(status);
  constants.transferConstants(0, status);
  EXPECT_EQ(stored<u8>(2015), 229);
  EXPECT_EQ(stored<f32>(2172), 1);
  EXPECT_EQ(status.code, 0);

  // Calls one setter through a member pointer with a fresh Status, so an earlier refusal cannot
  // pass for this one.
  const auto refuses = [&](auto set, u32 channel, u32 index) {
    Status own;
    (constants.*set)(channel, index, 1, own);
    return own.code == code::outsideTable;
  };
  using tConstants = iOrlinCalConstantAccessor;
  EXPECT_TRUE(refuses(&tConstants::orlinSetExcitationConstant, 7, 10));
  EXPECT_TRUE(refuses(&tConstants::orlinSetExcitationConstant, 8, 0));
  // The tables lie flat, so without a check index 3 of channel 0 would fall on index 0 of channel
  // 1, at 2016 + 4 * 3 = 2028.
  EXPECT_TRUE(refuses(&tConstants::orlinSetQBCConstant, 0, 3));
  EXPECT_TRUE(refuses(&tConstants::orlinSetShuntCalAConstant, 0, 2));
}
}  // namespace
}  // namespace nOSTRA100
