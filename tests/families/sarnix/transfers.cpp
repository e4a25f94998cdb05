// The ways by which samples reach the outputs of a PXIe-R838, and the records for them.
#include "families/sarnix/deviceExpert.h"
#include "fixture.h"
#include "platform/qxvdxfu/synchronization.h"

namespace {
using namespace nQXMEL200;

constexpr std::pair<std::string_view, std::string_view> kNames[] = {  // of the records, by their supervisors
    {"nOSTRA100::tSarnixDACSupervisor", "converters"},
    {"nOSTRA100::tOutputTimingControllerSupervisor", "clock"},
    {"nOSTRA100::tAOImmedTransferSupervisor", "immediate"},
    {"nOSTRA100::tTOLK3AOMemoryMappedSupervisor", "mapped"},
    {"nOSTRA100::tOutputFIFOTransferSupervisor", "fifo"},
    {"nQXTOLK3X100::tOutputDMATransferSupervisor", "dma"},
    {"nOSTRA100::tOutputHWTSPControllerSupervisor", "point"},
    {"nOSTRA100::tOutputUserHWTSPControllerSupervisor<nOSTRAP100::tTOLK3AO_HWTSPControllerPrimitive>", "mappedPoint"},
    {"nQXTOLK3R100::tMappedIOSupervisor", "io"}};

// Passes every call on to the real context and keeps a short name for each record by its ID. Tests
// can so compare which records exist, and can make a chosen call fail to see how a commit copes
// with it.
struct tRecords : tContext {  // what a task leaves in its runtime, but for the routes of clocks and triggers
  using tContext::tContext;
  std::map<u32, std::string> all;
  u32 callsToFailure = 0;  // 0: none fails

  // With 2, the first call passes and the second fails. The count is then 0, so later calls pass
  // again. A count that is still above zero after a commit means that the commit made fewer calls.
  void countDown(Status& s) {
    if (callsToFailure && !--callsToFailure) s.mergeCode(-123);
  }
  void updatePrimitive(const Record& record, const Env& environment, u32 changed, Status& s) override {
    countDown(s);
    tContext::updatePrimitive(record, environment, changed, s);
  }
  void addPrimitive(const Record& record, std::string_view supervisor, const Env& environment, Status& s) override {
    countDown(s);
    // A record that was refused is neither noted nor added, so the map keeps in step with the
    // runtime.
    if (s.isFatal()) return;
    const auto known = std::ranges::find(kNames, supervisor, &std::pair<std::string_view, std::string_view>::first);
    // Records of other supervisors, such as those for routes, are added without being noted.
    if (known != std::end(kNames)) all[record.getRuntimePrimitiveID()] = known->second;
    tContext::addPrimitive(record, supervisor, environment, s);
  }
  // Removals are not counted and so are not made to fail.
  void removePrimitive(u32 id, const Env& environment, Status& s) override {
    all.erase(id);
    tContext::removePrimitive(id, environment, s);
  }
  // A multiset, since a name can occur twice: the mapped single point needs two records named io.
  std::multiset<std::string> getNames() const {
    std::multiset<std::string> names;
    for (const auto& [id, name] : all) names.insert(name);
    return names;
  }
};

// One way of moving samples: the four settings that select it, the records it must leave, and the
// operations on them in order. An operation is written as the name of its record and the number of
// the action.
struct tWay {
  i32 timingType, sampleMode;
  u64 bufferSize;
  u32 memoryMapped;
  std::multiset<std::string> records;
  std::string operations[4];  // to commit, start, stop and uncommit
};
// In each way the uncommit goes through the records in the reverse order of the commit. Records
// named io take part in no operation, and the fifo has none for the stop.
const tWay kWays[] = {
    {value::onDemand,
     value::finite,
     0,
     0,
     {"converters", "immediate"},
     {"converters 1", "converters 2", "immediate 3, converters 3", "converters 4"}},
    {value::onDemand,
     value::finite,
     0,
     1,
     {"converters", "io", "mapped"},
     {"mapped 1, converters 1", "mapped 2, converters 2", "converters 3, mapped 3", "converters 4, mapped 4"}},
    {value::sampleClock,
     value::finite,
     0,
     0,
     {"clock", "converters", "fifo"},
     {"converters 1, fifo 1, clock 1", "clock 4100, converters 2, fifo 2, clock 2", "clock 3, converters 3, clock 4101",
      "clock 4, fifo 4, converters 4"}},
    {value::sampleClock,
     value::continuous,
     100,
     0,
     {"clock", "converters", "dma"},  // the chip starts the clock
     {"converters 1, clock 1, dma 1", "clock 4100, converters 2, dma 2", "dma 3, converters 3, clock 4101",
      "dma 4, clock 4, converters 4"}},
    {value::sampleClock,
     value::hardwareTimedSinglePoint,
     0,
     0,
     {"clock", "converters", "point"},
     {"converters 1, point 1, clock 1", "clock 4100, converters 2, point 2, clock 2",
      "clock 3, point 3, converters 3, clock 4101", "clock 4, point 4, converters 4"}},
    {value::sampleClock,
     value::hardwareTimedSinglePoint,
     0,
     1,
     {"clock", "converters", "io", "io", "mappedPoint", "point"},
     {"converters 1, point 1, mappedPoint 1, clock 1", "clock 4100, converters 2, point 2, mappedPoint 2, clock 2",
      "clock 3, mappedPoint 3, point 3, converters 3, clock 4101", "clock 4, mappedPoint 4, point 4, converters 4"}},
};

struct tOutputTransfers : testing::Test {
  tPluggedModule module;
  Status status;
  tRecords records{{}, status};
  // Belongs to the device in the records above, so it must not be deleted here.
  nOSTRAX100::tAORefactorDeviceExpert* expert = nullptr;

  tOutputTransfers() {
    for (const char16_t* channel : {u"Dev1/ao0", u"Dev1/ao1", u"Dev1/ao2"})
      records.createUserChannel(channel, channel, status);
    expert = &dynamic_cast<nOSTRAX100::tAORefactorDeviceExpert&>(*records.getDevices().at(0)->expert);
    expert->memoryMapping.singlePoint = true;  // no module can do it yet
  }
  template <class T>
  void set(iAttribute* found, const T& value) {
    dynamic_cast<tAttribute<T>&>(*found).setValueAndCommit(kUser, value, status);
  }
  // Sets all four settings each time, even those at their defaults, so that nothing of the way
  // before is left over.
  void commit(const tWay& way) {
    auto& timing = dynamic_cast<iTimingExpert&>(*expert->getInterface(nQXORB100::classOf<iTimingExpert>(), status));
    set(timing.getAttribute(attribute::sampleTimingType, status), way.timingType);
    set(timing.getAttribute(attribute::sampleMode, status), way.sampleMode);
    set(expert->getAttribute(attribute::outputBufferSize, status), way.bufferSize);
    // Every channel gets the same value, because channels that differ in a transfer setting can be
    // refused.
    for (const auto& channel : records.getChannels())
      set(channel->expert.getAttribute(attribute::outputMemoryMapped, status), way.memoryMapped);
    expert->updateChannelExperts(status);
    expert->commit(status);
  }
  std::string getOperations(void (iControlProviderExpert::*add)(iItemAdder<Op>&, Status&)) {
    std::vector<Op> list;
    nQXMETL100::tVectorItemAdder<Op> adder(list);
    (expert->*add)(adder, status);
    std::string text;
    // Operations on records that were not noted are dropped, so routes do not show up in the text.
    // The rest keep their order, joined as in "clock 3, converters 3".
    for (const auto& [id, action] : list)
      if (records.all.contains(id)) text += (text.empty() ? "" : ", ") + records.all[id] + " " + std::to_string(action);
    return text;
  }
};
}  // namespace

// Tries all 36 pairs of the six ways, also each way after itself. Records of the earlier way must
// be gone, and those that both need must be there just once.
TEST_F(tOutputTransfers, EachWayLeavesItsOwnRecordsAlone) {
  for (const tWay& before : kWays) {
    for (const tWay& way : kWays) {
      SCOPED_TRACE(testing::Message() << &way - kWays << " after " << &before - kWays);
      commit(before);
      commit(way);
      ASSERT_EQ(status.code, 0);
      EXPECT_EQ(records.getNames(), way.records);
      EXPECT_EQ(getOperations(&iControlProviderExpert::addCommitControlOperations), way.operations[0]);
      EXPECT_EQ(getOperations(&iControlProviderExpert::addStartControlOperations), way.operations[1]);
      EXPECT_EQ(getOperations(&iControlProviderExpert::addStopControlOperations), way.operations[2]);
      EXPECT_EQ(getOperations(&iControlProviderExpert::addUncommitControlOperations), way.operations[3]);
    }
  }
}

TEST_F(tOutputTransfers, DeviceWithoutChannelsHasNothingToCommit) {
  // The last name is in capitals: channels are found without regard to case, or ao2 would remain
  // and the commit below would have something to do.
  for (const char16_t* channel : {u"Dev1/ao0", u"Dev1/ao1", u"DEV1/AO2"}) expert->deleteChannelExpert(channel, status);
  expert->updateChannelExperts(status);
  expert->getAttribute(10730, status);
  EXPECT_EQ(status.code, 0);
  auto& flag = dynamic_cast<tAttribute<u32>&>(*expert->getAttribute(10730, status));
  // Without channels the flag reads as 0 and causes no error; only the commit is refused.
  flag._invokeRetrievalStrategy(status);
  EXPECT_EQ(flag.coerced, 0u);
  EXPECT_EQ(status.code, 0);
  expert->commit(status);
  EXPECT_EQ(status.code, code::internalInconsistency);
}

// Lets the first call of a commit fail, then the second, and so on, until the commit gets by with
// fewer calls. After each failure the same commit is repeated and must leave exactly the records
// of its way, with nothing doubled or missing.
TEST_F(tOutputTransfers, ABrokenCommitIsMendedByTheNext) {
  // Begins with the last way, so the change from the last to the first is covered as well.
  const tWay* before = &std::end(kWays)[-1];
  for (const tWay& way : kWays) {
    for (u32 call = 1;; ++call) {
      SCOPED_TRACE(testing::Message() << &way - kWays << ' ' << call);
      // Goes back to the earlier way first, so each failure hits the same change from the same
      // state.
      commit(*before);
      records.callsToFailure = call;
      commit(way);
      // Takes the rest of the count and sets it to zero in one step, so that it cannot strike in
      // the commits that follow.
      if (std::exchange(records.callsToFailure, 0)) break;  // there are no more calls
      EXPECT_EQ(std::exchange(status, {}).code, -123);
      commit(way);
      ASSERT_EQ(status.code, 0);
      EXPECT_EQ(records.getNames(), way.records);
    }
    before = &way;
  }
}

TEST_F(tOutputTransfers, CanBeBoundAgain) {
  nQXMHWCF100::tDeviceObjectRef object;
  nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);
  // The second initialization of an expert that already has channels must leave it able to commit;
  // the way chosen is the continuous one with a buffer of 100.
  expert->initialize(&records, object, status);
  commit(kWays[3]);  // the channels use the constants that they got first
  EXPECT_EQ(status.code, 0);
}

TEST(RemoteOutputs, AreNotMapped) {
  const tPluggedModule module;
  Status status;
  // Both rounds use the same settings and differ only in the host that the context is given.
  for (const auto& [host, expected] : {std::pair{u"", 1u}, {u"elsewhere", 0u}}) {
    SCOPED_TRACE(expected);
    tRecords records(host, status);
    auto* channel = records.createUserChannel(u"a", u"Dev1/ao0", status);
    ASSERT_EQ(status.code, 0);
    auto& expert = dynamic_cast<nOSTRAX100::tAORefactorDeviceExpert&>(*records.getDevices().at(0)->expert);
    auto& timing = dynamic_cast<iTimingExpert&>(*expert.getInterface(nQXORB100::classOf<iTimingExpert>(), status));
    dynamic_cast<tAttribute<i32>&>(*timing.getAttribute(attribute::sampleTimingType, status))
        .setValueAndCommit(kUser, value::sampleClock, status);
    dynamic_cast<tAttribute<u64>&>(*expert.getAttribute(attribute::outputBufferSize, status))
        .setValueAndCommit(kUser, 100, status);
    expert.updateChannelExperts(status);
    expert.commit(status);
    // The test does not set this attribute itself, so the value shows what the expert chose: 0 for
    // the host named elsewhere, without an error.
    const auto* mapped = channel->expert.getAttribute(attribute::outputMemoryMapped, status);
    EXPECT_EQ(dynamic_cast<const tAttribute<u32>&>(*mapped).coerced, expected);
    EXPECT_EQ(status.code, 0);
  }
}
