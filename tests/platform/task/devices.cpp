// Tasks over several devices.
#include "experts.h"

namespace {
struct tStrategy : virtual nQXMAS100::iSynchronizationStrategy, virtual nQXMAS100::iMultiDeviceTimingExpert {
  nQXMAS100::iTask* task = nullptr;
  void initialize(nQXMAS100::iTask* given, Status& status) override {
    task = given;
    note("strategy initialize", status);
  }
  void release(Status& status) override { note("strategy release", status); }
  bool canSynchronize(Status&) override { return true; }
  void verify(Status& status) override { note("strategy verify", status); }
  void commit(Status& status) override { note("strategy commit", status); }
  void addControlOperations(iItemAdder<nQXMAS100::iControlOperation*>& commit,
                            iItemAdder<nQXMAS100::iControlOperation*>& start,
                            iItemAdder<nQXMAS100::iControlOperation*>& stop,
                            iItemAdder<nQXMAS100::iControlOperation*>& uncommit, Status& status) override {
    using iProvider = iControlProviderExpert;
    std::vector<iDeviceExpertAccessor*> devices;
    task->getDeviceExperts(devices, status);
    for (auto* device : devices) {
      auto& provider = *interfaceOf<iProvider>(*device, status);
      const auto add = [&](auto& list, auto fill) {
        auto* operation = new nQXMAS100::tMRLControlOperation;
        (provider.*fill)(*operation, status);
        list.addItem(operation, status);
      };
      add(commit, &iProvider::addCommitControlOperations), add(start, &iProvider::addStartControlOperations);
      add(stop, &iProvider::addStopControlOperations), add(uncommit, &iProvider::addUncommitControlOperations);
    }
  }
  u32 getMasterPrimitiveID(Status&) override { return 0; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
  Object* getInterface(const Class&, Status&) override { return this; }
  Object* getDeviceInterface(const Class&, Status&) override { return nullptr; }

  void getTimingAttributePtrList(i32 id, std::vector<iAttribute*>& list, Status& status) override {
    std::vector<iTimingExpert*> experts;
    task->getTimingExperts(experts, status);
    for (auto* expert : experts) list.push_back(expert->getAttribute(id, status));
  }
  void getTimingAttributePtrListWithContext(i32, const Wide&, std::vector<iAttribute*>&, Status& status) override {
    status.mergeCode(code::contextNotSupported);
  }
  iAttribute* getClockMasterTimingAttribute(i32 id, Status& status) override {
    std::vector<iAttribute*> all;
    getTimingAttributePtrList(id, all, status);
    return all.back();
  }
  iAttribute* getTriggerMasterTimingAttribute(i32 id, Status& status) override {
    return getClockMasterTimingAttribute(id, status);
  }
  iAttribute* getClockMasterTimingAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  iAttribute* getTriggerMasterTimingAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
};
struct tWaiting : iClock {  // time goes by only for those who wait
  u64 now = 0;
  tPALTime getTime() override { return {}; }
  u64 getMicroseconds() override { return now; }
  void sleep(u64 microseconds) override { now += microseconds; }
};
struct tSlowStream : nQXMRL100::tPassiveSupervisor,
                     nQXMSRL100::iInputStreamPrimitiveSupervisor,
                     nQXMSRL100::iInputStream {       // counts its scans
  inline static std::vector<u32> arriving, timeouts;  // scans of the next reads, of all streams in turn
  i16 next = 0;
  iInputStream* getInputStream() override { return this; }
  u32 read(u32 scans, u32 timeout, void* buffer, u32, nQXMSRL100::iTimingSink*, Status&) override {
    timeouts.push_back(timeout);
    const u32 count = std::min(scans, arriving.front());
    arriving.erase(arriving.begin());
    if (count < scans) tTimerTimeWasterSleep::sleep(u64{timeout} * 1000);
    for (u32 i = 0; i < count; ++i) static_cast<i16*>(buffer)[i] = next++;
    return count;
  }
  u32 secondOperation(Status&) override { return 0; }
};
struct tUnwilling : tStrategy {
  bool canSynchronize(Status& status) override {
    status.mergeCode(-5);
    return false;
  }
};
}  // namespace

TEST_F(tTasks, StrategyDrivesSeveralDevices) {
  const nQXORB100::tClassImplementation classes[]{registered<tStrategy>("test::tStrategy"),
                                                  registered<tUnwilling>("test::tUnwilling")};
  modules[0]->bench.terminals[u"ai0"] = {1};
  modules[1]->bench.terminals[u"ai1"] = {2};
  tTask& task = create(u"Dev2/ai1, Dev1/ai0");
  takeJournal();
  AttributeList list;
  getTimingAttributePtrList(task, {}, attribute::sampleMode, list, status);
  EXPECT_EQ(list.size(), 2u);
  getClockMasterTimingAttributePtrList(task, {}, attribute::sampleMode, list, status);
  EXPECT_EQ(list.size(), 1u);
  EXPECT_EQ(takeJournal(), "strategy initialize, strategy release, strategy initialize");  // the first one is unwilling
  task.commit(status);
  EXPECT_EQ(takeJournal(),
            "Dev2 update, Dev1 update, strategy verify, Dev2 prepare, Dev1 prepare, strategy commit, "
            "Dev2 settle, Dev1 settle, Dev2 initialize, Dev1 initialize, Dev2 resolve, Dev1 resolve, "
            "Dev2 acquire, Dev1 acquire, Dev2 program, Dev1 program, Dev2 1, Dev1 1");
  const auto values = read(task, 10, 2);
  ASSERT_EQ(values.size(), 20u);
  EXPECT_NEAR(values[0], 2, 0.001);
  EXPECT_NEAR(values[10], 1, 0.001);
  EXPECT_EQ(takeJournal(), "Dev2 2, Dev1 2, Dev2 3, Dev1 3");
  destroy(&task);
  EXPECT_EQ(takeJournal().substr(0, 14), "Dev2 4, Dev1 4");
}

TEST_F(tTasks, SeveralDevicesNeedAStrategy) {
  tTask& task = create(u"Dev1/ai0, Dev2/ai0");
  task.commit(status);
  EXPECT_EQ(takeCode(), code::notSupported);
  const auto unwilling = registered<tUnwilling>("test::tUnwilling");
  task.commit(status);
  EXPECT_EQ(takeCode(), -5);
}

TEST_F(tTasks, StreamsStayInStep) {
  const nQXORB100::tClassImplementation classes[]{registered<tStrategy>("test::tStrategy"),
                                                  registered<tSlowStream>(nQXTOLK3X100::kInputDMASupervisor)};
  tWaiting clock;
  setClock(&clock);
  tTask& task = create(u"Dev1/ai0, Dev2/ai0");
  task.start(status);
  auto* timeout = dynamic_cast<tAttribute<f64>*>(task.getReader()->getAttribute(attribute::readTimeout, status));
  timeout->setValue(kUser, 0.25, status);
  std::array<i16, 10> codes{};
  u64 count = 0;
  tSlowStream::arriving = {5, 3, 2, 4};
  task.getReader()->readRaw(0, 5, codes.data(), count, status);
  EXPECT_EQ(takeCode(), code::readTimedOutByTask);
  EXPECT_EQ(count, 3u);
  EXPECT_EQ(codes, (std::array<i16, 10>{0, 0, 1, 1, 2, 2}));
  EXPECT_EQ(tSlowStream::timeouts[0], 250u);
  timeout->setValue(kUser, -1, status);
  task.getReader()->readRaw(0, 4, codes.data(), count, status);
  EXPECT_EQ(codes, (std::array<i16, 10>{3, 3, 4, 4, 5, 5, 6, 6}));
  EXPECT_EQ(tSlowStream::timeouts.back(), UINT32_MAX);

  timeout->setValue(kUser, 0.25, status);
  tSlowStream::arriving = {0, 0}, tSlowStream::timeouts.clear();
  task.getReader()->readRaw(0, 1, codes.data(), count, status);
  EXPECT_EQ(takeCode(), code::readTimedOutByTask);
  EXPECT_EQ(tSlowStream::timeouts, (std::vector<u32>{250, 0}));  // one time-out for both
  destroy(&task);
  setClock(nullptr);
}
