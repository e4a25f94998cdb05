// Channels of a task: their names, ranges and accessories.
#include "experts.h"

namespace {
struct tAccessory : tTestInputs {  // hands every channel on to the module
  iDeviceExpert* module = nullptr;
  void initialize(iTaskFacade*, nQXMHWCF100::tDeviceObjectRef, Status& status) override {
    note("accessory initialize", status);
  }
  void setParentDeviceExpert(iDeviceExpert* parent, Status&) override { module = parent; }
  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& entry,
                                      Status& status) override {
    EXPECT_FALSE(entry.getPhysicalChannelConfigurationRef().isEndpoint());
    EXPECT_TRUE(entry.getParent().getPhysicalChannelConfigurationRef().isEndpoint());
    auto* channel = module->createChannelExpert(name, entry.getParent(), status);
    dynamic_cast<tAttributes&>(*channel).add(attribute::rangeInitializerClass, Name(u"test::tRanges"), nullptr);
    return channel;
  }
  void updateChannelExperts(Status& status) override { note("accessory update", status); }
  void commit(Status& status) override { note("accessory settle", status); }
};
struct tRanges : iAttributeRangeInitializer {
  void initializeRanges(iAttributeProvider& channel, Status& status) override {
    EXPECT_EQ(dynamic_cast<tAttribute<i32>*>(channel.getAttribute(attribute::inputMeasurementType, status))->coerced,
              0);
    note("ranges", status);
  }
};
struct tMapper : nQXMHWCF100::iParentPhysicalChannelMapper {
  void mapParentChannel(nQXMHWCF100::tMHWConfiguration&, const nQXMHWCF100::tParentChannelEntry& entry,
                        std::vector<nQXMHWCF100::tParentChannelEntry>& out, Status&) override {
    out.push_back(entry);
    if (entry.physicalChannelNames[0] != u"ai2")
      out.push_back({entry.device, entry.physicalChannelNames, "test::tAcc"});
  }
};
}  // namespace

TEST_F(tTasks, AccessoryStandsBeforeItsModule) {
  const nQXORB100::tClassImplementation classes[]{registered<tAccessory>("test::tAcc"),
                                                  registered<tRanges>("test::tRanges"),
                                                  registered<tMapper>("nOSTRAX100::tChildAccPhysicalChannelMapper")};
  tTask& task = create(u"Dev1/ai2, Dev1/ai0:1");
  EXPECT_EQ(takeJournal(),
            "Dev1 initialize, Dev1/ai2 create, Dev1/ai2 parent, "
            "accessory initialize, Dev1 child, Dev1/ai0 create, Dev1/ai0 parent, ranges, "
            "Dev1/ai1 create, Dev1/ai1 parent, ranges");
  task.verify(status);
  EXPECT_EQ(takeJournal(), "accessory update, Dev1 update, Dev1 prepare, Dev1 settle, accessory settle");
  destroy(&task);
  EXPECT_EQ(takeJournal(), " gone, Dev1 gone");
}

TEST_F(tTasks, HiddenChannelServesWhileItIsUsed) {
  modules[0]->bench.terminals[u"_zero"].dc = 10;
  tTask& task = create(u"Dev1/ai0, Dev1/ai3");
  AttributeList list;
  getChannelAttributeList(task, attribute::inputTransferCondition, {}, list, status);
  ASSERT_EQ(list.size(), 2u);
  dynamic_cast<tAttribute<i32>&>(*list[0]).setValueAndCommit(kUser, 10241, status);
  const auto values = read(task, 10, 2);
  ASSERT_EQ(values.size(), 20u);
  EXPECT_NEAR(values[0], 0, 0.001);
  EXPECT_NEAR(values[10], -10, 0.001);  // less the "zero" of 10 V

  auto* channels = dynamic_cast<iChannelTaskFacade*>(interfaceOf<iTaskFacade>(task, status));
  ASSERT_TRUE(channels->channelExists(u"_Dev1/_zero", status));
  auto* condition =
      channels->getAttributeProvider(u"_Dev1/_zero", status)->getAttribute(attribute::inputTransferCondition, status);
  EXPECT_EQ(dynamic_cast<tAttribute<i32>*>(condition)->coerced, 10241);  // as the first channel of the user

  auto* user = dynamic_cast<tTestChannel*>(channels->getChannelExpert(u"Dev1/ai3", status));
  user->dropZero();
  EXPECT_FALSE(channels->channelExists(u"_Dev1/_zero", status));
  setAttributeStateNotVerified(task, status);
  takeJournal();
  EXPECT_NEAR(read(task, 10, 2)[10], 0, 0.001);
  EXPECT_NE(takeJournal().find("_Dev1/_zero delete, Dev1 update"), std::string::npos);
}

TEST_F(tTasks, ModuleForgetsChannelsThatGo) {
  tTask& task = create(u"Dev1/ai3");
  task.commit(status);
  auto* channels = dynamic_cast<iChannelTaskFacade*>(interfaceOf<iTaskFacade>(task, status));
  dynamic_cast<tTestChannel*>(channels->getChannelExpert(u"Dev1/ai3", status))->dropZero();
  add(task, u"Dev1/ai9");  // refused, but the zero goes with it
  EXPECT_EQ(takeCode(), code::unknownPhysicalChannel);
  EXPECT_EQ(read(task, 10).size(), 10u);
  add(task, u"Dev1/ai0");
  EXPECT_EQ(read(task, 10, 2).size(), 20u);
}

TEST_F(tTasks, RefusedChannelsLeaveNoTrace) {
  tTask& task = create(u"Dev1/ai0");
  const struct {
    Wide channels;
    i32 type, code;
  } cases[]{{u"Dev1/ai1, Dev1/ai9", value::analogInput, code::unknownPhysicalChannel},
            {u"Dev2/ai3, Dev9/ai0", value::analogInput, code::unknownPhysicalChannel},
            {u"Dev1/ai1, Dev1/ai0", value::analogInput, code::duplicateChannel},
            {u"Dev1/ao0", value::analogOutput, code::notSupported},  // a second expert for the device
            {u"", value::analogInput, code::noChannels}};
  for (const auto& [channels, type, expected] : cases) {
    SCOPED_TRACE(testing::PrintToString(channels));
    add(task, channels, type);
    EXPECT_EQ(takeCode(), expected);
    EXPECT_TRUE(created.empty());
    EXPECT_EQ(read(task, 10).size(), 10u);
    AttributeList list;
    getChannelAttributeList(task, attribute::inputMeasurementType, {}, list, status);
    EXPECT_EQ(list.size(), 1u);
  }
  tTask& empty = create(u"Dev1/ai9");
  takeCode();
  empty.start(status);
  EXPECT_EQ(takeCode(), code::noChannels);
}

TEST_F(tTasks, AttributesOfNamedChannels) {
  tTask& task = create(u"Dev1/ai0:2");
  AttributeList list;
  Transactions transactions;
  const std::vector<Name> names{u"dev1/AI2", u"Dev1/ai1"};
  getChannelAttributeList(task, attribute::inputMeasurementType, names, list, transactions, status);
  ASSERT_EQ(list.size(), 2u);
  EXPECT_EQ(dynamic_cast<tAttribute<i32>*>(list[0])->desired, value::voltage);
  EXPECT_EQ(transactions.size(), 1u);  // of the one channel that has them
  Wide context;
  getChannelAttributeErrorContext(task, attribute::inputMeasurementType, names, 0, context, status);
  EXPECT_EQ(context, u"Dev1/ai2");
  getChannelAttributeList(task, attribute::inputMeasurementType, {u"Dev1/ai7"}, list, status);
  EXPECT_EQ(takeCode(), code::channelNotInTask);
  getChannelAttributeList(task, attribute::coupling, {}, list, status);
  EXPECT_EQ(takeCode(), code::attributeNotAvailable);
  getTimingAttributePtrList(task, {}, attribute::coupling, list, status);
  EXPECT_EQ(takeCode(), code::attributeNotAvailable);
  EXPECT_TRUE(list.empty());
}
