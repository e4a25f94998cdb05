// Accessory channels of modules whose sensors need more than a scale.
#include "platform/qxmdbgu/create.h"
#include "qxmiox/accessories/channelExpert.h"
#include "tests/qxmior/accessories/images.h"
#include "tests/qxmiox/ai/channel/fixture.h"

namespace {
using Names = std::vector<Name>;

struct tModuleChannel : tTestChannel {
  tAttribute<u32> isCombined{attribute::combinedInputs};
  tAttribute<i32> wires{attribute::resistanceConfiguration};
  tAttribute<Name> coldJunction{attribute::coldJunctionChannel};
  tModuleChannel(const Wide& physicalName, tTestDevice& device) {
    Status dropped;  // the front end of a family is no matter here
    create(physicalName, {{physicalName}, u"Dev1", {}, true}, &device, device, nullptr, dropped);
  }
  iAttribute* getAttribute(i32 id, Status& status) override {
    for (tAttributeBase* own : {static_cast<tAttributeBase*>(&isCombined), static_cast<tAttributeBase*>(&wires),
                                static_cast<tAttributeBase*>(&coldJunction)}) {
      if (own->id == id) return own;
    }
    return tTestChannel::getAttribute(id, status);
  }
};

template <class T>
T valueOfAttribute(iAttribute* found) {
  const auto* typed = dynamic_cast<const tAttribute<T>*>(found);
  return typed ? typed->coerced : T{};
}
}  // namespace

TEST(Wiring, NamesWhatIsPrinted) {
  using namespace attribute;
  const struct {
    std::string_view model;
    std::u16string_view accessory;
    u32 positive, negative;
    i32 measured, wires;
    std::map<i32, Wide> texts;
    std::map<i32, Names> lists;
  } cases[] = {
      {"PXIe-R812",
       u"TB-R812",
       0,
       8,
       value::voltage,
       0,
       {{accessoryName, u"TB-R812"}, {positiveInputTerminal, u"AI0+"}, {negativeInputTerminal, u"AI0-"}},
       {}},
      {"PXIe-R869", u"TB-R869", 5, node::aignd, value::voltage, 0, {{negativeInputTerminal, u"AIGND/5"}}, {}},
      {"PXIe-R853",
       u"TB-R853",
       2,
       10,
       value::bridge,
       0,
       {{sensePositiveTerminal, u""}},
       {{shuntCalibrationTerminals, {u"CH2 SCA0", u"CH2 SCA1"}}}},
      {"PXIe-R857",
       u"TB-R857",
       1,
       9,
       value::lvdt,
       0,
       {{12560, u"CH1 CT"}, {sensePositiveTerminal, u"CH1 RS+"}, {senseNegativeTerminal, u"CH1 RS-"}},
       {}},
      {"PXIe-R872",
       u"TB-R872",
       0,
       8,
       value::resistance,
       2,
       {{positiveInputTerminal, u""}, {negativeInputTerminal, u""}},
       {}},
      {"PXIe-R812", u"Unknown", 0, 8, value::voltage, 0, {{accessoryName, u""}, {positiveInputTerminal, u""}}, {}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.model);
    tTestDevice device(test.model);
    tModuleChannel channel(u"ai1", device);
    channel.terminal.measurementType.desired = test.measured;
    channel.wires.coerced = test.wires;
    Status& status = device.status;
    const auto wiring = createAs<tAccWiringSubExpert>(device.caps->connector.wiringExpert, status);
    wiring->initialize(&device, *device.caps, nOSTRALP100::lookupAccessoryByProductType(test.accessory), channel,
                       status);
    wiring->configureTerminals(test.positive, test.negative, true, status);
    EXPECT_EQ(status.code, 0);
    for (const auto& [id, text] : test.texts) EXPECT_EQ(valueOfAttribute<Name>(wiring->getAttribute(id)), text) << id;
    for (const auto& [id, list] : test.lists) EXPECT_EQ(valueOfAttribute<Names>(wiring->getAttribute(id)), list) << id;
  }
}

TEST(Wiring, CombinesTerminalsOfHalvek) {
  using namespace attribute;
  tTestDevice device("PXIe-R821");
  tModuleChannel channel(u"ai3", device);
  Status& status = device.status;
  const auto& block = nOSTRALP100::lookupAccessoryByProductType(u"TB-R821 (ST)");
  const auto positive = block.getTerminalName(device.caps->connector, 3);
  for (const u32 isCombined : {0u, 1u}) {
    SCOPED_TRACE(isCombined);
    const auto wiring = createAs<tAccWiringSubExpert>(device.caps->connector.wiringExpert, status);
    channel.isCombined.coerced = isCombined;
    wiring->initialize(&device, *device.caps, block, channel, status);
    wiring->configureTerminals(3, node::aignd, false, status);
    Names positives{Wide(positive.begin(), positive.end())}, negatives{u"AIGND/3"};
    if (isCombined) positives.push_back(u"AI19+"), negatives.push_back(u"AI19-");
    EXPECT_EQ(valueOfAttribute<Names>(wiring->getAttribute(positiveInputTerminals)), positives);
    EXPECT_EQ(valueOfAttribute<Names>(wiring->getAttribute(negativeInputTerminals)), negatives);
    EXPECT_EQ(status.code, 0);
    wiring->configureTerminals(56, node::aignd, false, status);
    EXPECT_EQ(std::exchange(status, {}).code, code::internalInconsistency);
  }
}

TEST(AccessoryDevice, MakesNoChannelBeforeItKnowsItsAccessory) {
  Status status;
  const auto expert = createAs<iDeviceExpert>("nOSTRAX100::tAccDeviceExpert", status);
  ASSERT_TRUE(expert);
  const tPhysicalChannelConfigurationItr configuration({{{u"ai0"}, u"Dev1", {}, true}});
  EXPECT_EQ(expert->createChannelExpert(u"ai0", configuration, status), nullptr);
  EXPECT_EQ(status.code, code::accessoryDataInvalid);
}

TEST(AccessoryChannel, FindsItsEntryAndItsColdJunction) {
  using namespace attribute;
  const Bytes none = bytesOf(u8{0}, u8{0}, u8{0}), sensor = bytesOf(u8{2}, u8{0}, u8{3}, 1.f, 2.f, 3.f, 4.f);
  const std::vector blocks{scalingList(4, none + none + sensor + sensor),
                           modules::tAccessoryBlock{accessoryBlock::coldJunctionMap, bytesOf(u16{2}, u8{2}, u8{3})}};
  tTestDevice device("PXIe-R869");
  Status& status = device.status;
  tAccessoryBinding binding{.context = &device,
                            .caps = device.caps,
                            .accessory = &nOSTRALP100::lookupAccessoryByProductType(u"TB-R869"),
                            .device = {},
                            .internalChannels = {2, 7},
                            .eeprom = {}};
  binding.eeprom.parseAccessoryEEPROM(modules::accessoryImage(1, accessory::tbR869, 1, "", "", blocks), status);
  const struct {
    u32 number;
    Wide coldJunction;
    bool isSensor;
  } cases[] = {{0, u"_cjtemp0", false}, {1, u"_cjtemp1", false}, {2, u"", false}, {3, u"", true}, {4, u"", true}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.number);
    tModuleChannel channel(u"ai0", device);
    channel.number = test.number;
    tAccChannelExpert expert;
    expert.initializeAccessoryChannel(u"x", channel, binding, status);
    expert.setParent(nullptr, status);
    expert.restoreDesired(status);  // as each verification begins
    channel.coldJunction.restoreDesired(status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(channel.coldJunction.coerced, test.coldJunction);
    const i32 ids[] = {accessoryCoefficient0, accessoryCoefficient1, accessoryCoefficient2, accessoryCoefficient3};
    for (u32 i = 0; i < 4; ++i) {
      iAttribute* found = expert.getAttribute(ids[i], status);
      EXPECT_EQ(found != nullptr, test.isSensor) << ids[i];
      EXPECT_EQ(valueOfAttribute<f64>(found), test.isSensor ? i + 1 : 0);
    }
  }
  tModuleChannel channel(u"ai0", device);
  channel.number = 6;
  tAccChannelExpert expert;
  expert.initializeAccessoryChannel(u"x", channel, binding, status);
  EXPECT_EQ(status.code, code::internalInconsistency);
}
