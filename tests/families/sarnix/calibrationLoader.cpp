// Where the constants and the power-up states of the PXIe-R838 lie.
#include "families/sarnix/calibrationLoader.h"

#include <cmath>

#include "platform/qxmdbgu/description.h"
#include "qxmiorlp/deviceCaps.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kStates = 0x80, kArea = 0x1000;  // in the module's memory

struct tSarnixTest : testing::Test {
  tDevice device{"PXIe-R838"};
  Status status;
  const nOSTRALP100::tDeviceCaps& caps = *nOSTRALP100::tCapsList::findCapsByName("PXIe-R838", status);
  tMIOEEPROMRuntimeManager storage;
  tSarnixCalibrationLoader loader;
  tSarnixTest() {
    storage.initialize(device.channel, status);
    loader.initialize(device.channel, caps, false, status);
    loader.loadFromEEPROM(storage, false, status);
    EXPECT_EQ(status.code, 0);
    device->traffic.clear();
  }
  i32 storedCode(u32 channel) const { return device->memory.get<i32>(kStates + 16 * channel); }
};

TEST_F(tSarnixTest, PowerUpStatesLeaveTheConstantsAlone) {
  loader.setAOGain(1.01, 2, value::voltage, status);
  loader.setAOOffset(2e-6, 2, value::voltage, status);
  loader.storeToEEPROM(status);
  const auto before = device->memory.bytes;

  loader.setPowerUpState(0, 2.5, value::voltage, status);
  loader.setPowerUpState(7, -0.01, value::current, status);
  device->traffic.clear();
  loader.storeToEEPROM(status);
  EXPECT_EQ(device.takeMessages(),
            (tMessages{action::commit, kRuntimeMsgOpenAccess, kRuntimeMsgBeginWrite, kRuntimeMsgSelectArea,
                       kRuntimeMsgQueryAreaLayout, kRuntimeMsgWriteByte, kRuntimeMsgQueryRegion, kRuntimeMsgWriteByte,
                       kRuntimeMsgCommitArea, kRuntimeMsgEndAccess, action::uncommit}));
  EXPECT_EQ(storedCode(0), 4905);
  EXPECT_EQ(storedCode(7), -15697);
  EXPECT_TRUE(std::equal(before.begin(), before.begin() + kStates, device->memory.bytes.begin()));
  EXPECT_TRUE(std::equal(before.begin() + kArea, before.end(), device->memory.bytes.begin() + kArea));

  tSarnixCalibrationLoader reader;  // takes all of it from the store
  reader.initialize(device.channel, caps, false, status);
  reader.loadCalibrationData(status);
  const auto [type, level] = reader.getPowerUpState(7, status);
  EXPECT_EQ(type, value::current);
  EXPECT_EQ(level, -0.01);
  EXPECT_EQ(reader.getPowerUpState(1, status).outputType, value::off);
  std::vector<f64> coefficients{1, 2, 3};
  reader.getCalibrationCoefficients(coefficients, 1, 2, status);
  EXPECT_EQ(coefficients, (std::vector{2000 * 1e-9 * (1010000000 * 1e-9), 1010000000 * 1e-9}));
  EXPECT_EQ(status.code, 0);
}

TEST_F(tSarnixTest, NewConstantsMoveThePowerUpCodes) {
  loader.setPowerUpState(3, 10, value::voltage, status);
  loader.setPowerUpState(4, 16, value::voltage, status);
  loader.setAOGain(1.1, 3, value::voltage, status);
  loader.setAOGain(2, 4, value::voltage, status);
  loader.reapplyPowerUpStates(status);
  loader.storeToEEPROM(storage, status);
  EXPECT_EQ(storedCode(3), 21583);
  EXPECT_EQ(storedCode(4), 32767);  // saturated
  EXPECT_EQ(loader.getPowerUpState(3, status).level, 10);

  device->memory.bytes[kStates + 16 * 5 + 4] = std::byte{2};
  loader.loadFromEEPROM(storage, false, status);
  loader.reapplyPowerUpStates(status);
  EXPECT_EQ(status.code, code::selectorOutOfRange);
}

TEST_F(tSarnixTest, RefusesWhatTheModuleCannotHold) {
  const struct {
    u32 channel;
    f64 level;
    i32 type;
    i32 code;
  } cases[] = {{0, 16 + 5e-8, value::voltage, 0},
               {0, 16 + 2e-7, value::voltage, code::valueOutOfRange},
               {0, -0.021, value::current, code::valueOutOfRange},
               {0, std::nan(""), value::voltage, code::valueOutOfRange},
               {0, 1, value::none, code::selectorOutOfRange},
               {8, 1, value::voltage, code::selectorOutOfRange},
               {8, 1, value::off, code::selectorOutOfRange}};
  for (const auto& [channel, level, type, code] : cases) {
    SCOPED_TRACE(testing::Message() << channel << ' ' << level << ' ' << type);
    const auto before = loader.getCalibrationBlob();
    Status own;
    loader.setPowerUpState(channel, level, type, own);
    EXPECT_EQ(own.code, code);
    EXPECT_EQ(loader.getCalibrationBlob() == before, code != 0);
  }
  const auto before = loader.getCalibrationBlob();
  for (const auto& [channel, type] : {std::pair{8u, value::voltage}, std::pair{0u, value::off}}) {
    SCOPED_TRACE(channel);
    Status own;
    loader.setAOGain(1, channel, type, own);
    EXPECT_EQ(own.code, code::selectorOutOfRange);
    own.clear();
    EXPECT_EQ(loader.getAOOffset(channel, type, own), 0);
    EXPECT_EQ(own.code, code::selectorOutOfRange);
  }
  EXPECT_EQ(loader.getCalibrationBlob(), before);
}

TEST_F(tSarnixTest, NeedsItsModule) {
  tSarnixCalibrationLoader unbound;
  EXPECT_EQ(unbound.getCodesPerUnit(1, status), 0);
  EXPECT_EQ(std::exchange(status, {}).code, code::internalInconsistency);
  unbound.setPowerUpState(0, 1, value::voltage, status);
  EXPECT_EQ(status.code, code::internalInconsistency);
}

TEST_F(tSarnixTest, ConstantsSaturate) {
  loader.writeDefaultConstants(status);
  EXPECT_EQ(loader.getAOGain(7, value::current, status), 1);
  EXPECT_EQ(loader.getAOOffset(7, value::current, status), 0);
  loader.setAOGain(5, 0, value::voltage, status);
  loader.setAOGain(-0.1, 1, value::voltage, status);
  loader.storeToEEPROM(status);
  EXPECT_EQ(device->memory.get<u32>(kArea + 16), 4294967295);
  EXPECT_EQ(device->memory.get<u32>(kArea + 24), 0u);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tSarnixTest, ASimulatedDeviceIsIdeal) {
  tSarnixCalibrationLoader simulated;
  simulated.initialize(device.channel, caps, true, status);
  device->traffic.clear();
  const auto blob = storedBlob(device);
  simulated.loadCalibrationData(status);
  simulated.loadFromEEPROM(storage, true, status);
  simulated.storeToEEPROM(status);
  EXPECT_EQ(simulated.getAOGain(0, value::voltage, status), 1);
  EXPECT_EQ(simulated.getAOOffset(0, value::voltage, status), 0);
  EXPECT_TRUE(device->traffic.empty());
  EXPECT_EQ(storedBlob(device), blob);
  EXPECT_EQ(status.code, 0);
}
}  // namespace
}  // namespace nOSTRA100
