// The power amplifier is calibrated with an outside instrument.
#include <cmath>

#include "platform/qxmxdfu/deviceEntry.h"
#include "platform/qxmxdfu/services.h"
#include "qxmior/cal/calibrationAccessors.h"
#include "tests/families/session.h"
#include "tests/qxmior/cal/erase.h"

namespace nOSTRA100 {
namespace {
struct tHaddixSession : tSessionTest {
  tHaddixSession() : tSessionTest("PXIe-R904") {}

  i32 recordTemperature(f64 degrees) {
    return adjust({{calibrationKey::procedure, calibrationProcedure::recordTemperature},
                   {calibrationKey::referenceValue, degrees}});
  }
  i32 tell(const Wide& channels, f64 gain, f64 offset) {
    return adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                   {calibrationKey::step, calibrationStep::adjustHaddix},
                   {attribute::physicalChannelName, channels},
                   {attribute::powerAmplifierGain, gain},
                   {attribute::powerAmplifierOffset, offset}});
  }
  std::unique_ptr<iPXIe_QVFlashAccessor> createAccessor(bool isSimulated = false) {
    const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R904", status);
    auto accessor = createAs<iPXIe_QVFlashAccessor>(caps->flashAccessor, status);
    accessor->initialize(device.channel, *caps, isSimulated, status);
    return accessor;
  }
  // What the amplifier delivers when a user asks for 50 V and drives its input as its constants say
  f64 amplify(u32 channel, f64 realGain) {
    std::vector<f64> scaling;
    dynamic_cast<iPowerAmpCalConstantAccessor&>(*createAccessor()).getScalingCoefficients(channel, scaling, status);
    EXPECT_EQ(status.code, 0);
    return scaling.size() == 2 ? (scaling[0] + 50 * scaling[1]) * realGain : 0;
  }
  f64 ask(u32 attribute) {  // as a host does, about the second channel
    nQXAVL100::tValue<f64> value;
    interfaceOf<nQXDCL100::iDeviceAttributes>(*host.getClient(), status)
        ->getAttribute(attribute, u"ch1", value, status);
    EXPECT_EQ(status.code, 0);
    return value.get();
  }
  const nQXMRL120::tDeviceHost host{device->getGUID(), status};
};

TEST_F(tHaddixSession, OutputsAreRightAfterwards) {
  EXPECT_NEAR(amplify(1, 10.0125), 50.0625, 1e-9);
  EXPECT_EQ(ask(attribute::powerAmplifierGain), 10);
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(recordTemperature(24.5), 0);
  EXPECT_EQ(tell(u"Dev1/ch1", 10.0125, -0.0025), 0);
  EXPECT_NEAR(amplify(1, 10.0125), 50.0625, 1e-9);  // not before the session is closed
  EXPECT_EQ(close(), 0);
  EXPECT_NEAR(amplify(1, 10.0125), 50, 1e-9);
  EXPECT_EQ(amplify(0, 10), 50);
  EXPECT_EQ(ask(attribute::powerAmplifierGain), 10.0125);
  EXPECT_EQ(ask(attribute::powerAmplifierOffset), -0.0025);
  EXPECT_EQ(stored<f32>(8), 24.5f);
  EXPECT_EQ(stored<i32>(24), -2'500'000);
  EXPECT_EQ(stored<u32>(28), 10'012'500u);
  EXPECT_EQ(manager->getCalibrationDate(1, status).seconds, clock.getTime().seconds);
}

TEST_F(tHaddixSession, ACancelledSessionChangesNothing) {
  const auto before = device->memory.bytes;
  EXPECT_EQ(open(), 0);
  EXPECT_EQ(recordTemperature(24.5), 0);
  EXPECT_EQ(tell(u"Dev1/ch0", 10.5, 0.5), 0);
  EXPECT_EQ(close(discard), 0);
  EXPECT_EQ(device->memory.bytes, before);

  EXPECT_EQ(open(), 0);  // nor does what it knew reach the next one
  EXPECT_EQ(close(), 0);
  EXPECT_EQ(stored<f32>(8), 25);
  EXPECT_EQ(stored<u32>(20), 10'000'000u);
}

TEST_F(tHaddixSession, AWrongPasswordOpensNothing) {
  const auto before = device->memory.bytes;
  EXPECT_EQ(open(u"wrong"), code::passwordWrong);
  EXPECT_EQ(handle, 0u);
  EXPECT_EQ(close(), code::wrongSession);
  EXPECT_EQ(device->memory.bytes, before);
}

TEST_F(tHaddixSession, RefusesWhatNoAmplifierMeasures) {
  EXPECT_EQ(open(), 0);
  const struct {
    Wide channels;
    f64 gain, offset;
    i32 code;
  } cases[] = {{u"Dev1/ch0", 8.99, 0, code::calibrationFailed},
               {u"Dev1/ch0", 11.01, 0, code::calibrationFailed},
               {u"Dev1/ch0", 10, -1.01, code::calibrationFailed},
               {u"Dev1/ch0", std::nan(""), 0, code::calibrationFailed},
               {u"Dev1/ch0", 10, std::nan(""), code::calibrationFailed},
               {u"", 10.5, 0, code::noChannels},
               {u"Dev1/ch0:1", 10.5, 0, code::tooManyChannels},
               {u"Dev1/ch2", 10.5, 0, code::channelNameInvalid},
               {u"Dev2/ch0", 10.5, 0, code::channelsDoNotFit}};
  for (const auto& [channels, gain, offset, code] : cases)
    EXPECT_EQ(tell(channels, gain, offset), code) << gain << ' ' << offset;
  EXPECT_EQ(adjust({{calibrationKey::procedure, calibrationProcedure::adjust},
                    {calibrationKey::step, calibrationStep::adjustInput}}),
            code::calibrationNotSupported);
  EXPECT_EQ(close(), 0);
  EXPECT_EQ(amplify(0, 10), 50);
}

TEST_F(tHaddixSession, SessionsFollowOneAnotherOnOneManager) {
  for (const f64 gain : {9.0, 11.0}) {
    SCOPED_TRACE(gain);
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(tell(u"Dev1/ch0", gain, 1), 0);
    EXPECT_EQ(close(), 0);
    EXPECT_NEAR(amplify(0, gain), 50, 1e-9);
  }
}

// Wherever the commit is cut off, manager and module agree afterwards.
TEST_F(tHaddixSession, SurvivesAFailureAtAnyCommandOfTheCommit) {
  i32 code = -1;
  for (u32 place = 0; code != 0; ++place) {
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(tell(u"Dev1/ch0", 10.5, 0), 0);
    device->failAfter(place, -123);
    code = close();
    device->failAfter(0, 0);
    const u32 gain = stored<u32>(20);
    EXPECT_TRUE(gain == 10'500'000 || (code != 0 && gain == 10'000'000)) << place;
    EXPECT_EQ(open(), 0);
    EXPECT_EQ(close(), 0);
    EXPECT_EQ(stored<u32>(20), gain) << place;
  }
}

TEST_F(tHaddixSession, AnErasedAmplifierWarnsAtEachQuestion) {
  eraseConstants(*device);
  Status first;
  nQXMRL120::tDeviceHost host(device->getGUID(), first);
  for (const i32 attribute : {attribute::powerAmplifierGain, attribute::powerAmplifierOffset}) {
    Status own;
    nQXAVL100::tValue<f64> value;
    interfaceOf<nQXDCL100::iDeviceAttributes>(*host.getClient(), own)->getAttribute(attribute, u"ch1", value, own);
    EXPECT_EQ(own.code, code::coefficientReplaced) << attribute;
  }
}

TEST_F(tHaddixSession, ASimulatedAmplifierIsIdeal) {
  device->traffic.clear();
  const auto accessor = createAccessor(true);
  EXPECT_EQ(device.takeMessages(), tMessages());
  auto& constants = dynamic_cast<iPowerAmpCalConstantAccessor&>(*accessor);
  std::vector<f64> scaling;
  constants.getScalingCoefficients(5, scaling, status);
  EXPECT_EQ(scaling, (std::vector<f64>{0, 0.1}));
  EXPECT_EQ(constants.getGainConstant(5, status), 10);
  EXPECT_EQ(constants.getOffsetConstant(5, status), 0);
  EXPECT_EQ(status.code, 0);

  const auto real = createAccessor();
  auto& realConstants = dynamic_cast<iPowerAmpCalConstantAccessor&>(*real);
  realConstants.getScalingCoefficients(2, scaling, status);
  EXPECT_EQ(status.code, code::outsideTable);
  EXPECT_EQ(scaling.size(), 2u);
}
}  // namespace
}  // namespace nOSTRA100
