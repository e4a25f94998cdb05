// The strategy for oversampling modules with one that cannot drive the sync pulse. No module of today is such a one.
#include "foundation/reportItems.h"
#include "platform/module/module.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/runtime.h"
#include "platform/qxvdxfu/task/operations.h"
#include "tests/qxmiox/transfer/fixture.h"

// After what it needs
#include "tests/report.h"

namespace {
using namespace attribute;

// Stands in for one device of the task. The strategy reads and writes its settings through
// getAttribute(), and each control step is only noted by tell(), so that a case can compare what
// was settled and in which order the devices were driven.
struct tTimedDevice : iDeviceExpertAccessor, iTimingExpert, iResourceController {
  tSettings settings;
  // Both devices get the same string, which keeps the order between them. It has to be set before
  // a control step runs, since tell() writes through it.
  std::string* told = nullptr;  // what the device did itself, after those before it
  // All attributes that the strategy may look up are added here with plain starting values; the
  // two devices differ in nothing but canMasterSyncPulse.
  explicit tTimedDevice(bool canMaster) {
    for (const i32 id : {startTriggerTerminal, referenceTriggerTerminal, syncPulseTerminal, referenceClockSource,
                         syncPulseSource, startTriggerSource, referenceTriggerSource})
      settings.add(id, Name());
    for (const i32 id : {startTriggerType, referenceTriggerType, syncPulseMode}) settings.add(id, value::none);
    for (const i32 id : {startTriggerEdge, referenceTriggerEdge}) settings.add(id, value::rising);
    for (const i32 id : {engineDelay, commonEngineDelay, counterTaskDelay, strategyDelay}) settings.add(id, 0.0);
    settings.add(sampleClockRate, 1000.0)
        .add(sampleTimingType, value::sampleClock)
        .add(samplesPerChannel, u64{1000})
        .add(pretriggerSamples, 2u)
        .add(pretriggerShift, 40u)
        .add(syncPulseOutputTerminals, std::vector<Name>())
        .add(canMasterSyncPulse, u32{canMaster});
  }
  // Only iResourceController is granted, with the pointer taken through the iTimingExpert base; a
  // request for any other interface gets null.
  Object* getInterface(const Class& type, Status&) override {
    return type == nQXORB100::classOf<iResourceController>() ? static_cast<iTimingExpert*>(this) : nullptr;
  }
  // The flag from the constructor names the device: commit() of the one built with true adds
  // "master commits, ", that of the one built with false "other commits, ".
  void tell(std::string_view step) {
    told->append(settings.at<u32>(canMasterSyncPulse).coerced ? "master " : "other ").append(step).append(", ");
  }
  void commit(Status&) override { tell("commits"); }
  void start(Status&) override { tell("starts"); }
  void stop(Status&) override { tell("stops"); }
  void uncommit(Status&) override { tell("uncommits"); }
  iAttribute* getAttribute(i32 id, Status&) override { return settings.find(id); }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
};

// Dev1 follows, Dev2 is the master.
struct tTaskOfTwo : nQXMAS100::iTask, nQXMAS100::iRemoteTargetAccessor, nQXMAS100::iChannelManager {
  tStore store;
  // The follower comes first in all lists below, as Dev1 does in modules, so index 0 means the
  // same device in the records, the device experts and the timing experts.
  tTimedDevice follower{false}, master{true};
  std::shared_ptr<modules::tModule> modules[2]{std::make_shared<modules::tModule>("PXIe-R845", u"Dev1"),
                                               std::make_shared<modules::tModule>("PXIe-R845", u"Dev2")};
  nQXMS100::iStorageSession* session = nullptr;
  Status status;
  std::unique_ptr<nQXMAS100::iSynchronizationStrategy> strategy;

  // The modules are plugged in first, because the strategy gets their GUIDs from
  // getDeviceRecords() once it knows this task.
  tTaskOfTwo() {
    for (const auto& module : modules) modules::plugIn(module);
    session = nQXMS100::tStorageSessionBuilderAndBroker::getSession(nQXMS100::tURL(), status);
    strategy = createAs<nQXMAS100::iSynchronizationStrategy>("nOSTRAX100::tDSA_PXIe_QVSyncStrategy", status);
    strategy->initialize(this, status);
    EXPECT_TRUE(strategy->canSynchronize(status));
  }
  // The session and the plugged modules are given back here, while the strategy still exists. It
  // is declared last and therefore goes first among the members, before the devices it was given.
  ~tTaskOfTwo() override {
    nQXMS100::tStorageSessionBuilderAndBroker::releaseSession(session, status);
    for (const auto& module : modules) modules::unplug(module->getGUID());
  }
  // Sets a value as a user would on the whole task, on whatever attributes the strategy lists for
  // this id. T must be the stored type exactly, hence 100u or Name(...) at the callers; otherwise
  // the cast throws std::bad_cast.
  template <class T>
  void setForTask(i32 id, const T& value) {
    auto* timing = dynamic_cast<nQXMAS100::iMultiDeviceTimingExpert*>(
        strategy->getInterface(nQXORB100::classOf<nQXMAS100::iMultiDeviceTimingExpert>(), status));
    std::vector<iAttribute*> found;
    timing->getTimingAttributePtrList(id, found, status);
    for (iAttribute* one : found) dynamic_cast<tAttribute<T>&>(*one).setValue(kUser, value, status);
  }
  // Uses a Status of its own, so that a refusal which a case expects does not stay in status and
  // disturb the calls after it.
  std::string settle() {
    Status own;
    strategy->verify(own);
    strategy->commit(own);
    return describe(own);
  }

  // A request for iTaskFacade gets the store, any other the task itself.
  Object* getInterface(const Class& type, Status&) override {
    return type == nQXORB100::classOf<iTaskFacade>() ? static_cast<Object*>(&store) : this;
  }
  nQXMS100::iStorageSession* getStorageSession(Status&) override { return session; }
  void getDeviceRecords(std::vector<nQXMAS100::tDeviceRecord>& all, Status&) override {
    all = {{modules[0]->getGUID()}, {modules[1]->getGUID()}};
  }
  void getDeviceExperts(std::vector<iDeviceExpertAccessor*>& all, Status&) override { all = {&follower, &master}; }
  void getTimingExperts(std::vector<iTimingExpert*>& all, Status&) override { all = {&follower, &master}; }
  void getTargetName(Wide&, Status&) override {}
  u32 getTargetNumber(Status&) override { return 0; }
  void getChannels(std::vector<Name>&, Status&) override {}
  void getChannelsWithAttribute(i32, std::vector<Name>&, Status&) override {}
  void getChannelAttributes(i32, const std::vector<Name>&, std::vector<iAttribute*>&, Status&) override {}
  void getPhysicalChannelConfigurations(const std::vector<Name>&, std::vector<tPhysicalChannelConfiguration>&,
                                        Status&) override {}
};
}  // namespace

TEST(OversamplingStrategy, StartsWithADelayWhoCannotDriveThePulse) {
  const struct {
    f64 rate, samples;  // the second: by which the converter of the follower is behind
  } kRates[] = {{150, 0.5},
                {200.05, 0.5},
                {800.2, 0.5 + 220.0 / 16384},
                {1600, 0.5 + 220.0 / 16384},
                {102400, 0.5 - 5.0 / 256},
                {204800.05, 0.5 - 5.0 / 128}};
  // One task goes through all rates, so each round must also replace the delay of the round
  // before.
  tTaskOfTwo task;
  for (const auto& [rate, samples] : kRates) {
    task.setForTask(sampleClockRate, rate);
    ASSERT_EQ(task.settle(), "0") << rate;
    for (auto* device : {&task.follower, &task.master}) {
      // The delay is in seconds and the same on both devices: half a sample at a rate of 150 is
      // 0.5 / 150, about 3.33 ms.
      EXPECT_DOUBLE_EQ(device->settings.at<f64>(strategyDelay).coerced, samples / rate) << rate;
      EXPECT_EQ(device->settings.at<f64>(sampleClockRate).coerced, rate);
    }
  }
  // Just above the limit: 204800.05 was still accepted, 204800.2 is not.
  task.setForTask(sampleClockRate, 204800.2);
  EXPECT_EQ(task.settle(), reported(code::internalInconsistency));
  // Read after the refused rate, the settings still show the roles: Dev1 receives the pulse that
  // Dev2 drives and starts with the delayed trigger of Dev2, which itself waits for no trigger.
  EXPECT_EQ(task.follower.settings.at<i32>(syncPulseMode).coerced, value::syncPulseReceiver);
  EXPECT_EQ(task.follower.settings.at<Name>(syncPulseSource).coerced, u"/Dev2/SyncPulse");
  EXPECT_EQ(task.follower.settings.at<Name>(startTriggerSource).coerced, u"/Dev2/ai/_delayedStartTrigger");
  EXPECT_EQ(task.master.settings.at<i32>(syncPulseMode).coerced, value::syncPulseDriver);
  EXPECT_EQ(task.master.settings.at<i32>(startTriggerType).coerced, value::none);
  EXPECT_EQ(task.master.settings.at<f64>(counterTaskDelay).coerced, 63.5);
}

TEST(OversamplingStrategy, CountsPretriggerSamplesFromTheStartOfEachModule) {
  tTaskOfTwo task;
  task.setForTask(referenceTriggerType, value::digitalEdge);
  task.setForTask(referenceTriggerSource, Name(u"/Dev2/PFI0"));
  task.setForTask(pretriggerSamples, 100u);
  ASSERT_EQ(task.settle(), "0");
  EXPECT_EQ(task.master.settings.at<u32>(pretriggerSamples).coerced, 100u);
  // 100 + 1 - 64 = 37.
  EXPECT_EQ(task.follower.settings.at<u32>(pretriggerSamples).coerced, 37u);  // one more, and 64 that it misses
  // The follower listens to the terminal of Dev2, not to the PFI0 that the user named for the
  // task.
  EXPECT_EQ(task.follower.settings.at<Name>(referenceTriggerSource).coerced, u"/Dev2/ai/ReferenceTrigger");

  // By the same sum 62 would give the follower 62 + 1 - 64 = -1 samples. The lowest count
  // accepted, 63, leaves it with 0.
  task.setForTask(pretriggerSamples, 62u);
  EXPECT_EQ(task.settle(), reported(code::valueOutOfRange, {{report::attribute, pretriggerSamples},
                                                            {report::requestedValue, 62},
                                                            {report::upperBound, ~0u},
                                                            {report::lowerBound, 63}}));
  // Now the follower would need 2000 + 1 - 64 = 1937 pretrigger samples, and the 1000 samples per
  // channel from the constructor cannot hold them. The bound reported is two more, 1939.
  task.setForTask(pretriggerSamples, 2000u);
  EXPECT_EQ(task.settle(), reported(code::valueOutOfRange, {{report::attribute, samplesPerChannel},
                                                            {report::requestedValue, 1000},
                                                            {report::upperBound, ~u64{0}},
                                                            {report::lowerBound, 1939}}));
}

TEST(OversamplingStrategy, OrdersDevicesThatDriveThemselves) {
  tTaskOfTwo task;
  nQXMSAI100::tOperations commit, start, stop, uncommit;
  task.strategy->addControlOperations(commit, start, stop, uncommit, task.status);
  nQXMRL110::iRuntime* runtime = nQXMRL110::tRuntimeFactory::createRuntime(task.status);
  std::string told;
  // One string for both devices, set before the lists run.
  task.follower.told = task.master.told = &told;
  for (const auto* list : {&commit, &start, &stop, &uncommit}) list->runForward(*runtime, task.status);
  nQXMRL110::tRuntimeFactory::destroyRuntime(runtime, task.status);
  // Stopping alone begins with the master; in the other three lists the follower comes first. All
  // four lists are run forward, so this order is the one in which the operations were added.
  EXPECT_EQ(told,
            "other commits, master commits, other starts, master starts, "
            "master stops, other stops, other uncommits, master uncommits, ");
  EXPECT_EQ(describe(task.status), "0");
}
