// Lists of channels with a condition, such as an overload.
#include "qxmiox/device/flaggedChannels.h"

#include "tests/qxmiox/transfer/fixture.h"

namespace {
constexpr tCondition kConditions[] = {
    {.flag = 8564, .list = 8565},
    {.flag = 10902, .list = 10903, .message = 800, .sendsID = false, .isReadOnce = true},
    {.list = 12741},
    {.flag = attribute::wiringFault,
     .list = attribute::wiringFaultChannels,
     .keepsNames = true,
     .reasons = attribute::wiringFaultTexts,
     .getReason = [](u32 answer, u32 channel) { return Wide(answer >> channel & 2 ? u"both" : u"one"); }}};
constexpr i32 kIDs[] = {8564,
                        8565,
                        10902,
                        10903,
                        12741,
                        attribute::wiringFault,
                        attribute::wiringFaultChannels,
                        attribute::wiringFaultTexts};
using tNames = std::vector<Name>;

struct tConditions : testing::Test {
  tConditions() {
    Status status;
    device.channelNumbers = {0, 8, 32};
    map.initialize(&store, kIDs);
    conditions.registerAttributes(map, status);
    conditions.bind(store, 5, device);
  }
  template <class T>
  T get(i32 id, i32 expected = 0) {
    Status status;
    const T value = readAttribute<T>(map.getAttribute(id, status), status);
    EXPECT_EQ(status.code, expected) << id;
    return value;
  }
  tStore store;
  tTestDevice device{"PXIe-R812", 3};
  tMIOAttributeMap map;
  tFlaggedChannels conditions{kConditions};
};
}  // namespace

TEST_F(tConditions, ListIsReadableAfterItsFlag) {
  EXPECT_EQ(get<tNames>(8565, code::flagNotRead), tNames{});
  store.answers = {1u << 8};
  EXPECT_EQ(get<u32>(8564), 1u);
  EXPECT_EQ(get<tNames>(8565), tNames{u"b"});
  EXPECT_EQ(get<tNames>(8565), tNames{u"b"});
  EXPECT_EQ(store.questions, (std::vector<std::pair<u32, u32>>{{805, 8564}}));

  get<u32>(8564, code::notFound);  // the module is gone
  get<tNames>(8565, code::flagNotRead);
}

TEST_F(tConditions, SomeListsAreHandedOutOnce) {
  store.answers = {0xFFFFFFFF};
  EXPECT_EQ(get<u32>(10902), 1u);
  EXPECT_EQ(get<tNames>(10903), (tNames{u"a", u"b"}));  // the third channel has no bit
  EXPECT_EQ(get<tNames>(10903, code::flagNotRead), tNames{});
}

TEST_F(tConditions, ListWithoutFlagAsksEveryTime) {
  store.answers = {0, 1};
  EXPECT_EQ(get<tNames>(12741), tNames{u"a"});
  EXPECT_EQ(get<tNames>(12741), tNames{});
}

TEST_F(tConditions, ReasonsStandBesideTheNames) {
  get<tNames>(attribute::wiringFaultTexts, code::flagNotRead);
  store.answers = {1u << 4, 1u << 8 | 3};
  EXPECT_EQ(get<u32>(attribute::wiringFault), 1u);
  EXPECT_EQ(get<tNames>(attribute::wiringFaultChannels), (tNames{u"a", u"b"}));
  EXPECT_EQ(get<tNames>(attribute::wiringFaultTexts), (tNames{u"both", u"one"}));
  EXPECT_EQ(get<u32>(attribute::wiringFault), 0u);  // of a channel that the task does not have
  EXPECT_EQ(get<tNames>(attribute::wiringFaultChannels), (tNames{u"a", u"b"}));
}
