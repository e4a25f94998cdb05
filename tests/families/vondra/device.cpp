// Device experts driven by hand: what they leave in the task's store, and the operations that they ask for.
#include "families/vondra/settings.h"
#include "families/yurek/settings.h"
#include "platform/module/module.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/device/baseDeviceExpert.h"
#include "registration/terminalNames.h"
#include "tests/qxmiox/transfer/fixture.h"
#include "tests/qxmiox/transfer/operations.h"

namespace {
struct tAccessory : iAccessoryDeviceExpert {  // a terminal block that only has an id
  explicit tAccessory(u32 id) : id(id) {}
  u32 id;
  u32 getProductID() override { return id; }
  void addTimingOperations(iItemAdder<Op>&, Status&) override {}
  void initialize(iTaskFacade*, nQXMHWCF100::tDeviceObjectRef, Status&) override {}
  void setParentDeviceExpert(iDeviceExpert*, Status&) override {}
  void addChildDeviceExpert(iDeviceExpert*, Status&) override {}
  iChannelExpert* createChannelExpert(const Wide&, const tPhysicalChannelConfigurationItr&, Status&) override {
    return nullptr;
  }
  void deleteChannelExpert(const Wide&, Status&) override {}
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
  void updateChannelExperts(Status&) override {}
  void prepare(Status&) override {}
  void commit(Status&) override {}
  Object* getInterface(const Class&, Status&) override { return nullptr; }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  iAttribute* getAttribute(i32, Status&) override { return &state; }
  void addCommitControlOperations(iItemAdder<Op>&, Status&) override {}
  void addStartControlOperations(iItemAdder<Op>&, Status&) override {}
  void addStopControlOperations(iItemAdder<Op>&, Status&) override {}
  void addUncommitControlOperations(iItemAdder<Op>&, Status&) override {}
  tAttribute<u32> state{attribute::accessoryState};
};

class tDevice {  // a module with the expert of its family
 public:
  explicit tDevice(std::string_view model, std::string_view expertClass, u32 accessoryID = 0) : accessory(accessoryID) {
    module = std::make_shared<modules::tModule>(model, u"Dev1");
    module->isSimulated = true;
    modules::plugIn(module);
    Status status;
    expert = createAs<iDeviceExpert>(expertClass, status);
    nQXMHWCF100::tDeviceObjectRef object;
    nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);
    expert->initialize(&store, object, status);
    if (accessoryID) expert->addChildDeviceExpert(&accessory, status);
    EXPECT_EQ(status.code, 0);
  }
  ~tDevice() { modules::unplug(module->getGUID()); }

  i32 create(const Wide& name, const Wide& physicalName) {
    Status status;
    const tPhysicalChannelConfigurationItr chain({{{physicalName}, u"Dev1", module->getGUID(), true}});
    iChannelExpert* channel = expert->createChannelExpert(name, chain, status);
    EXPECT_EQ(channel != nullptr, status.isNotFatal());
    if (channel) channels.push_back(channel);
    return status.code;
  }
  template <class T>
  void set(u32 channel, i32 id, const T& value) {
    Status status;
    dynamic_cast<tAttribute<T>&>(*channels.at(channel)->getAttribute(id, status))
        .setValueAndCommit(kUser, value, status);
    EXPECT_EQ(status.code, 0);
  }
  template <class T>
  void setTiming(i32 id, const T& value) {
    Status status;
    auto* timing = interfaceOf<iTimingExpert>(*expert, status);
    ASSERT_NE(timing, nullptr);
    dynamic_cast<tAttribute<T>&>(*timing->getAttribute(id, status)).setValueAndCommit(kUser, value, status);
    EXPECT_EQ(status.code, 0);
  }
  i32 commit() {
    Status status;
    expert->updateChannelExperts(status);
    expert->prepare(status);
    expert->commit(status);
    return status.code;
  }
  std::string operations(void (iControlProviderExpert::*add)(iItemAdder<Op>&, Status&)) {
    Status status;
    std::vector<Op> list;
    nQXMETL100::tVectorItemAdder<Op> adder(list);
    (interfaceOf<iControlProviderExpert>(*expert, status)->*add)(adder, status);
    std::string text;
    for (const Op& operation : list)
      addOperation(text, store.records.at(operation.primitiveID).supervisor, operation.action);
    return text;
  }
  template <class T>
  const T* findRecord() const {
    for (const auto& [id, entry] : store.records)
      if (auto* record = dynamic_cast<const T*>(entry.record.get())) return record;
    return nullptr;
  }

  std::shared_ptr<modules::tModule> module;
  tStore store;
  tAccessory accessory;
  std::unique_ptr<iDeviceExpert> expert;
  std::vector<iChannelExpert*> channels;
};
constexpr char kVondra[] = "nOSTRAX100::tPXIe_QVVondraDeviceExpert", kYurek[] = "nOSTRAX100::tYurekDeviceExpert";
}  // namespace

TEST(IsolatedDevice, OperationsInTheOrderThatTheModuleNeeds) {
  for (const i32 timing : {value::sampleClock, value::onDemand}) {
    SCOPED_TRACE(timing);
    tDevice device("PXIe-R812", kVondra);
    EXPECT_EQ(device.operations(&iControlProviderExpert::addCommitControlOperations), "");
    device.create(u"a", u"ai0");
    device.setTiming(attribute::sampleTimingType, timing);
    ASSERT_EQ(device.commit(), 0);
    EXPECT_EQ(device.operations(&iControlProviderExpert::addCommitControlOperations), "CI 1, DT 1, TC 1");
    EXPECT_EQ(device.operations(&iControlProviderExpert::addStartControlOperations),
              "TC 4100, CI 4100, CI 2, TC arm, DT 2");
    EXPECT_EQ(device.operations(&iControlProviderExpert::addStopControlOperations), "DT 3, CI 3, CI 4101, TC 4101");
    EXPECT_EQ(device.operations(&iControlProviderExpert::addUncommitControlOperations), "TC 4, DT 4, CI 4");
  }
}

TEST(IsolatedDevice, RecordHasAnEntryForEachChannel) {
  tDevice device("PXIe-R812", kVondra);
  EXPECT_EQ(device.create(u"first", u"ai3"), 0);
  EXPECT_EQ(device.create(u"second", u"ai0"), 0);
  EXPECT_EQ(device.create(u"third", u"AI3"), code::duplicateChannel);
  device.set(1, attribute::inputMaximum, 1.0);
  device.set(1, attribute::inputMinimum, 0.0);
  device.set(1, attribute::lowpassEnable, 1u);
  ASSERT_EQ(device.commit(), 0);

  const auto* record = device.findRecord<nOSTRA100::tVondraChannelInterfaceSettings>();
  ASSERT_NE(record, nullptr);
  ASSERT_EQ(record->channels.size(), 2u);
  EXPECT_EQ(record->channels[0].channel, 3);
  EXPECT_EQ(record->channels[0].range.high.toDouble(), 10);
  EXPECT_EQ(record->channels[0].lowpass, 0);
  EXPECT_EQ(record->channels[1].channel, 0);
  EXPECT_EQ(record->channels[1].range.high.toDouble(), 1);
  EXPECT_EQ(record->channels[1].lowpass, 2);
  EXPECT_EQ(record->tail.identifier.component, "ChannelInterface");
  EXPECT_EQ(record->tail.simulated, 1u);

  Status status;
  device.expert->deleteChannelExpert(u"FIRST", status);
  ASSERT_EQ(device.commit(), 0);
  EXPECT_EQ(device.findRecord<nOSTRA100::tVondraChannelInterfaceSettings>()->channels.size(), 1u);
}

TEST(IsolatedDevice, AnalogTriggerWatchesAChannelOfTheTask) {
  constexpr i32 kNoTrigger = 5;
  tDevice device("PXIe-R812", kVondra);
  device.create(u"a", u"ai0");
  device.create(u"b", u"ai2");
  device.setTiming(attribute::sampleTimingType, value::sampleClock);
  device.setTiming(attribute::pretriggerSamples, 30u);
  const struct {
    i32 typeID, type, level, source;
  } triggers[] = {{attribute::referenceTriggerType, value::analogEdge, attribute::referenceTriggerLevel,
                   attribute::referenceTriggerAnalogSource},
                  {attribute::pauseTriggerType, value::analogLevel, attribute::pauseTriggerLevel,
                   attribute::pauseTriggerAnalogSource}};
  for (const auto& [typeID, type, level, source] : triggers) {
    SCOPED_TRACE(typeID);
    device.setTiming(typeID, type);
    device.setTiming(level, 5.0);
    const auto commitWithSource = [&](const Name& name) {
      Status status;
      iAttribute* found = interfaceOf<iTimingExpert>(*device.expert, status)->getAttribute(source, status);
      dynamic_cast<tChannelNameAttribute&>(*found).setValueAndCommit(kUser, name, status);
      return device.commit();
    };
    EXPECT_EQ(commitWithSource(u"c"), code::triggerSourceNotInTask);
    ASSERT_EQ(commitWithSource(u"B"), 0);
    const auto& trigger = device.findRecord<nOSTRA100::tVondraChannelInterfaceSettings>()->trigger;
    EXPECT_EQ(trigger.position, 1);
    EXPECT_NE(trigger.mode, kNoTrigger);
    EXPECT_NEAR(trigger.firstCode, 5 / 20.0 * 65534, 1);
    const auto& timing = device.findRecord<nOSTRA100::tInputTimingControllerSettings>()->controller;
    EXPECT_EQ(timing.pauseTrigger, typeID == attribute::pauseTriggerType);
    EXPECT_EQ(timing.pretriggerSamples, timing.pauseTrigger ? 0u : 32u);  // the comparator is two samples late
    device.setTiming(typeID, value::none);
    ASSERT_EQ(device.commit(), 0);
    EXPECT_EQ(device.findRecord<nOSTRA100::tVondraChannelInterfaceSettings>()->trigger.mode, kNoTrigger);
  }
}

TEST(IsolatedDevice, AnotherTransferTakesTheOldRecordsAway) {
  tDevice device("PXIe-R812", kVondra);
  device.create(u"a", u"ai0");
  device.setTiming(attribute::sampleTimingType, value::sampleClock);
  ASSERT_EQ(device.commit(), 0);
  const size_t records = device.store.records.size();
  EXPECT_EQ(device.findRecord<nOSTRA100::tInputImmediateTransferSettings>(), nullptr);
  device.set(0, attribute::inputTransferMechanism, value::onDemandTransfer);
  ASSERT_EQ(device.commit(), 0);
  EXPECT_NE(device.findRecord<nOSTRA100::tInputImmediateTransferSettings>(), nullptr);
  EXPECT_EQ(device.store.records.size(), records);
}

TEST(IsolatedDevice, ABrokenCommitIsMendedByTheNext) {
  struct tWay {
    i32 timingType, sampleMode;
    std::string transfer;
  } const ways[]{{value::sampleClock, value::finite, "nQXTOLK3X100::tInputDMATransferSupervisor"},
                 {value::onDemand, value::finite, "nOSTRA100::tInputImmediateTransferSupervisor"},
                 {value::sampleClock, value::hardwareTimedSinglePoint, "nOSTRA100::tInputHWTSPControllerSupervisor"}};
  const auto commit = [](tDevice& device, const tWay& way) {
    device.setTiming(attribute::sampleTimingType, way.timingType);
    device.setTiming(attribute::sampleMode, way.sampleMode);
    return device.commit();
  };
  const auto getTransfers = [](const tDevice& device) {
    std::vector<std::string> found;
    for (const auto& [id, entry] : device.store.records)
      if (entry.supervisor.find("Transfer") != std::string::npos || entry.supervisor.find("HWTSP") != std::string::npos)
        found.push_back(entry.supervisor);
    return found;
  };
  for (const tWay& before : ways) {
    for (const tWay& way : ways) {
      for (u32 call = 1;; ++call) {
        SCOPED_TRACE(testing::Message() << way.transfer << " after " << before.transfer << ' ' << call);
        tDevice device("PXIe-R812", kVondra);
        device.create(u"a", u"ai0");
        ASSERT_EQ(commit(device, before), 0);
        device.store.callsToFailure = call;
        const i32 code = commit(device, way);
        const bool isComplete = std::exchange(device.store.callsToFailure, 0) != 0;
        EXPECT_EQ(code, isComplete ? 0 : code::notFound);
        ASSERT_EQ(commit(device, way), 0);
        EXPECT_EQ(getTransfers(device), std::vector{way.transfer});
        if (isComplete) break;
      }
    }
  }
}

TEST(IsolatedDevice, TerminalBlocksRestrictTheChannels) {
  tDevice shunts("PXIe-R812", kVondra, accessory::tbR812C);
  shunts.create(u"a", u"ai0");
  shunts.set(0, attribute::inputMaximum, 1.0);  // their voltages are small
  shunts.set(0, attribute::inputMinimum, -1.0);
  EXPECT_EQ(shunts.commit(), code::notSupportedByAccessory);
  shunts.set(0, attribute::inputMeasurementType, value::current);
  EXPECT_EQ(shunts.commit(), 0);
  Status status;
  EXPECT_EQ(shunts.expert->getAttribute(attribute::accessoryState, status), &shunts.accessory.state);
}

TEST(IsolatedDevice, ADividerNeedsTheLowpass) {
  tDevice divider("PXIe-R826", kYurek, accessory::tbR826For600V);
  divider.create(u"a", u"ai0");
  divider.create(u"b", u"ai1");
  divider.set(1, attribute::lowpassEnable, 0u);
  ASSERT_EQ(divider.commit(), 0);
  const auto* record = divider.findRecord<nOSTRA100::tYurekChannelInterfaceSettings>();
  ASSERT_NE(record, nullptr);
  EXPECT_EQ(record->channels[0].lowpass, 1);  // noise of the divider
  EXPECT_EQ(record->channels[1].lowpass, 0);  // as the user wants it

  // This signal doesn't come through it.
  divider.set(0, attribute::inputSource, Name(internalChannel::calrefVsAignd));
  ASSERT_EQ(divider.commit(), 0);
  EXPECT_EQ(divider.findRecord<nOSTRA100::tYurekChannelInterfaceSettings>()->channels[0].lowpass, 0);
}

TEST(IsolatedDevice, ChannelNeedsAPhysicalOne) {
  tDevice device("PXIe-R812", kVondra);
  Status status;
  const tPhysicalChannelConfigurationItr nameless({{{}, u"Dev1", device.module->getGUID(), true}});
  EXPECT_EQ(device.expert->createChannelExpert(u"a", nameless, status), nullptr);
  EXPECT_EQ(status.code, code::internalInconsistency);
}
