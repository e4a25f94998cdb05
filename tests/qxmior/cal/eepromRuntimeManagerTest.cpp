// What goes over to the module's memory and back.
#include <algorithm>

#include "qxmior/cal/eepromRuntimeManager.h"
#include "tests/qxmior/cal/device.h"

namespace nOSTRA100 {
namespace {
// Opens a session and then clears the traffic, so that a test sees its own messages only.
// lastInput needs at least one message since then.
struct tStorageTest : testing::Test {
  tDevice device{"PXIe-R812"};
  tMIOEEPROMRuntimeManager storage;
  Status status;
  tStorageTest() {
    // Must come before openRuntime, which reports notFound without a device.
    storage.initialize(device.channel, status);
    storage.openRuntime(status);
    EXPECT_EQ(status.code, 0);
    device->traffic.clear();
  }
  const std::vector<std::byte>& lastInput() const { return device->traffic.back().input; }
};

TEST_F(tStorageTest, TextsTravelCutToFiveCharacters) {
  storage.writeString(storage::informationString, u"abc", status);
  // The property's number, then the size in bytes, then 16-bit characters: three and the
  // terminator make 8.
  EXPECT_EQ(lastInput(), bytesOf({0x62, 0x39, 0, 0, 8, 0, 0, 0, 'a', 0, 'b', 0, 'c', 0, 0, 0}));
  storage.writeString(storage::informationString, u"abcdef", status);
  // Five characters fill the 10 bytes, which leaves no room for a terminator; reading has to
  // manage without one.
  EXPECT_EQ(lastInput(),
            bytesOf({0x62, 0x39, 0, 0, 10, 0, 0, 0, 'a', 0, 'b', 0, 'c', 0, 'd', 0, 'e', 0}));  // not terminated
  EXPECT_EQ(storage.readString(storage::informationString, 5, status), u"abcde");
  storage.writeString(storage::informationString, u"", status);
  // An empty text still sends its terminator, hence 2 bytes.
  EXPECT_EQ(lastInput(), bytesOf({0x62, 0x39, 0, 0, 2, 0, 0, 0, 0, 0}));
  EXPECT_EQ(storage.readString(storage::informationString, 5, status), u"");
  EXPECT_EQ(status.code, 0);
}

TEST_F(tStorageTest, ConstantsCarryTheirSize) {
  constexpr tInterval range{{-10, 0, unit::volts}, {10, 0, unit::volts}};
  storage.selectArea(value::externalCalibrationArea, status);
  storage.writeCalConstant(storage::linearityC1OrGain, 2, range, 0, 1.5f, status);
  // Nine 32-bit words and then the value. The fourth word is the lower limit, -10 in two's
  // complement, and the ninth is the size of the value, 4 for an f32.
  EXPECT_EQ(lastInput(), bytesOf({17, 0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0, 0xF6, 0xFF, 0xFF, 0xFF, 0, 0, 1,    0,
                                  10, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 4,    0,    0,    0,    0, 0, 0xC0, 0x3F}));
  storage.writeCalConstant(storage::linearityOrder, 2, range, 1, u8{2}, status);
  // The same 36 bytes of header with a single byte for the u8; a read, as below, sends the header
  // alone.
  EXPECT_EQ(lastInput().size(), 37u);
  EXPECT_EQ(storage.readCalConstant<f32>(storage::linearityC1OrGain, 1, 2, range, 0, status), 1.5f);
  EXPECT_EQ(lastInput().size(), 36u);
  EXPECT_EQ(storage.readCalConstant<u8>(storage::linearityOrder, 1, 2, range, 1, status), 2);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tStorageTest, PropertiesBelongToTheSelectedArea) {
  storage.selectArea(value::selfCalibrationArea, status);
  storage.writeCalibrationDate(0x0123456789ABCDEF, status);
  EXPECT_EQ(lastInput(), bytesOf({0x5F, 0x39, 0, 0, 8, 0, 0, 0, 0xEF, 0xCD, 0xAB, 0x89, 0x67, 0x45, 0x23, 0x01}));
  storage.writeCalibrationTemperature(-2.5f, status);
  storage.commitArea(status);
  EXPECT_EQ(storage.readCalibrationDate(status), 0x0123456789ABCDEFu);
  EXPECT_EQ(storage.readCalibrationTemperature(status), -2.5f);
  // The date and temperature written above must not show up here: this area still answers with its
  // own, 25 for the temperature.
  storage.selectArea(value::externalCalibrationArea, status);
  EXPECT_NE(storage.readCalibrationDate(status), 0x0123456789ABCDEFu);
  EXPECT_EQ(storage.readCalibrationTemperature(status), 25);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tStorageTest, AFailedReadLeavesTheDestinationAlone) {
  std::array<std::byte, 3> buffer{std::byte{7}, std::byte{8}, std::byte{9}};
  const auto before = buffer;
  device->fail(kRuntimeMsgReadBlock, -123);
  storage.readBlock(buffer, 0x1000, status);
  EXPECT_EQ(status.code, -123);
  EXPECT_EQ(buffer, before);

  device->traffic.clear();
  // The status still holds -123, so neither call sends anything: the first answers with a default,
  // the second with an empty text.
  EXPECT_EQ(storage.queryArea(status), 14693u);
  EXPECT_EQ(storage.readString(storage::password, 5, status), u"");
  EXPECT_TRUE(device->traffic.empty());
}

TEST_F(tStorageTest, FlashBytesAreWrittenAtOnce) {
  const auto [size, address] = storage.queryRegion(flashRegion::firmware, status);
  EXPECT_EQ(size, 8192u);
  // Erased bytes read as 0xFF, which is why the two that are not written come back that way.
  storage.eraseRange(address, 4, status);
  storage.writeBytes(bytesOf({1, 2}), address, status);
  std::array<std::byte, 4> read;
  storage.readBytes(read, address, status);
  EXPECT_EQ(std::vector(read.begin(), read.end()), bytesOf({1, 2, 0xFF, 0xFF}));
  EXPECT_EQ(status.code, 0);
}

TEST_F(tStorageTest, SessionsFollowEachOther) {
  storage.openRuntime(status);
  EXPECT_EQ(device.takeMessages(),
            (tMessages{action::uncommit, action::commit}));  // the first one ends before the second one begins
  // With an error in the status closing sends nothing and the session stays open, as the close
  // after clear shows by sending its uncommit.
  status.code = -1;
  storage.closeRuntime(status);
  EXPECT_TRUE(device->traffic.empty());
  status.clear();
  storage.closeRuntime(status);
  // There is no session left to end, so the messages below hold a single uncommit.
  storage.closeRuntime(status);
  EXPECT_EQ(device.takeMessages(), tMessages{action::uncommit});
  EXPECT_EQ(status.code, 0);
  storage.beginWrite(status);
  EXPECT_EQ(status.code, code::notFound);  // no session, nothing sent
  EXPECT_TRUE(device->traffic.empty());
}

TEST_F(tStorageTest, AnAccessEndsAfterAFailure) {
  device->fail(kRuntimeMsgWriteBytes, -123);
  {
    // The access opens a session of its own, which first ends that of the fixture. Its destructor
    // sends the end of the access and closes the session in spite of the failed write.
    tStorageAccess access(storage, tStorageAccess::write, status);
    storage.writeBytes(bytesOf({1}), 0, status);
  }
  EXPECT_EQ(status.code, -123);
  EXPECT_EQ(device.takeMessages(), (tMessages{action::uncommit, action::commit, kRuntimeMsgBeginWrite,
                                              kRuntimeMsgWriteBytes, kRuntimeMsgEndAccess, action::uncommit}));
}

TEST_F(tStorageTest, ARefusedAccessDoesNotEndThatOfSomebodyElse) {
  // The numbers are the messages that begin a read and a write. When one is refused, 263, which
  // ends an access, must not follow.
  for (const auto& [kind, begin] : {std::pair{tStorageAccess::read, 261u}, {tStorageAccess::write, 262u}}) {
    SCOPED_TRACE(begin);
    device->fail(begin, -123);
    { tStorageAccess access(storage, kind, status); }
    // Clears the status for the next round, whose access would otherwise start with an error.
    EXPECT_EQ(std::exchange(status, {}).code, -123);
    const auto messages = device.takeMessages();
    EXPECT_EQ(std::ranges::count(messages, begin), 1);
    EXPECT_EQ(std::ranges::count(messages, 263u), 0);
  }
}

// Without initialize the storage has no device to talk to, so opening reports an error.
TEST(Storage, NeedsAKnownDevice) {
  tMIOEEPROMRuntimeManager storage;
  Status status;
  storage.openRuntime(status);
  EXPECT_EQ(status.code, code::notFound);
}
}  // namespace
}  // namespace nOSTRA100
