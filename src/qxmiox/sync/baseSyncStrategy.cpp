/*
 * Runs the devices of a task as one by ordering their operations around a clock master and a
 * trigger master. After initialize has taken the interfaces it needs from the task, verify hands
 * the task's rate and clock source to the devices, and addControlOperations later fills the four
 * operation lists. The device list holds pointers borrowed from the task and is built anew by the
 * entry points that use it. The masters are indices into that list, so they are compared with its
 * size before use. The shadows stand for the task's own timing attributes towards callers.
 */
#include "qxmiox/sync/baseSyncStrategy.h"

#include <algorithm>

#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
using nQXORB100::classOf;

namespace {
constexpr char kSource[] = "tBaseSyncStrategy";
const auto kClass = registeredAbstract<tBaseSyncStrategy>("nOSTRAX100::tBaseSyncStrategy");

struct tStep {  // of a device that drives itself, or of one that lists what is to be done
  void (iResourceController::*run)(Status&);
  void (iControlProviderExpert::*add)(iItemAdder<Op>&, Status&);
};
constexpr tStep kCommit{&iResourceController::commit, &iControlProviderExpert::addCommitControlOperations};
constexpr tStep kStart{&iResourceController::start, &iControlProviderExpert::addStartControlOperations};
constexpr tStep kStop{&iResourceController::stop, &iControlProviderExpert::addStopControlOperations};
constexpr tStep kUncommit{&iResourceController::uncommit, &iControlProviderExpert::addUncommitControlOperations};

// A device that is a resource controller gets one operation that calls the step on it. Otherwise a
// provider fills a list of its own, which then counts as one operation. A device that is neither
// is an error.
void addOperation(const tSyncDevice& device, const tStep& step, tBaseSyncStrategy::tControlList& list, Status& status) {
  if (status.isFatal()) return;
  std::unique_ptr<nQXMAS100::iControlOperation> operation;
  if (auto* controller = interfaceOf<iResourceController>(*device.expert, status)) {
    operation = std::make_unique<nQXMAS100::tResourceControllerOperation>(*controller, step.run);
  } else if (auto* provider = interfaceOf<iControlProviderExpert>(*device.expert, status)) {
    // Kept under its own type at first, because the provider needs it as an item adder, which the
    // base pointer does not offer.
    auto listed = std::make_unique<nQXMAS100::tMRLControlOperation>();
    (provider->*step.add)(*listed, status);
    operation = std::move(listed);
  } else {
    status.mergeCode(code::wrongClass);
  }
  if (status.isFatal()) return;
  // Until the list has accepted the operation, the unique pointer owns it and deletes it after a
  // failure.
  list.addItem(operation.get(), status);
  if (status.isNotFatal()) operation.release();  // the list's now
}

constexpr i32 kBusGroups[][2] = {{12582, 13612}, {12583, value::pxie}};  // buses whose modules share their clocks
}  // namespace

void tBaseSyncStrategy::initialize(nQXMAS100::iTask* given, Status& status) {
  // A null task becomes an error here, before the first use of the pointer.
  if (!given) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  task = given;
  session = task->getStorageSession(status);
  auto* target = interfaceOf<nQXMAS100::iRemoteTargetAccessor>(*task, status);
  channels = interfaceOf<nQXMAS100::iChannelManager>(*task, status);
  if (!target || !channels) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  Wide host;
  target->getTargetName(host, status);
  const u32 isRemote = target->getTargetNumber(status);
  terminals.reset(nQXMRU220::tTerminalUtilitiesFactory::createTerminalUtilities(isRemote, host, status));
  shadows.initialize(*task, masters, status);
}

void tBaseSyncStrategy::release(Status& status) {
  if (status.isFatal()) return;
  // Finding the devices may fail at this point. That must not spoil the caller's status or keep
  // the rest from being released.
  Status dropped;
  if (task) findDevices(dropped);
  // Has to come while the device list and the reference trigger's master still belong together,
  // and before the shadows are cleared.
  shareTriggerWishes(devices, masters.referenceTrigger, triggerWishes);  // the next strategy chooses masters anew
  shadows.clear();
  isReleased = true;
}

void tBaseSyncStrategy::findDevices(Status& status) {
  devices.clear();
  std::vector<nQXMAS100::tDeviceRecord> records;
  std::vector<iDeviceExpertAccessor*> experts;
  std::vector<iTimingExpert*> timings;
  task->getDeviceRecords(records, status);
  task->getDeviceExperts(experts, status);
  task->getTimingExperts(timings, status);
  // The three lists are joined by index, so they must be equally long. If they are not, the device
  // list stays empty without an error, and callers have to check its size.
  if (status.isFatal() || records.size() != experts.size() || records.size() != timings.size()) return;
  for (size_t i = 0; i < records.size(); ++i) devices.push_back({records[i].deviceGUID, experts[i], timings[i]});
}

Wide tBaseSyncStrategy::getName(const tSyncDevice& device, Status& status) const {
  return nQXMS100::tStorageSessionReaderWithLock(session).getName(device.id, status);
}
i32 tBaseSyncStrategy::getModelNumber(const tSyncDevice& device, i32 attribute, Status& status) const {
  const Guid model = nQXMS100::tStorageSessionReaderWithLock(session).getClassIDForObject(device.id, status);
  return nQXMS100::tCapabilitiesAccessor::getClassI32Attribute(nQXMS100::tURL(), model, attribute, status);
}
Wide tBaseSyncStrategy::getModelName(const tSyncDevice& device, Status& status) const {
  const Guid model = nQXMS100::tStorageSessionReaderWithLock(session).getClassIDForObject(device.id, status);
  return nQXMS100::tCapabilitiesAccessor::getClassStringAttribute(nQXMS100::tURL(), model, attribute::modelName,
                                                                  status);
}

// The first device selects the bus group, and the others must belong to the same one: 12582 goes
// with 13612, but not with 12583. An empty device list counts as compatible.
bool tBaseSyncStrategy::haveCompatibleDeviceClasses(Status& status) const {
  const i32* group = nullptr;
  for (const tSyncDevice& device : devices) {
    const i32 bus = getModelNumber(device, attribute::busFamily, status);
    const auto isIn = [=](const i32* buses) { return bus == buses[0] || bus == buses[1]; };
    if (!group) {
      const auto found = std::ranges::find_if(kBusGroups, isIn);
      // A first bus outside the groups is an error, whereas a later device from another group
      // merely gives false.
      if (found == std::end(kBusGroups)) raise(status, {code::internalInconsistency, kSource, 464});
      if (status.isFatal()) return false;
      group = *found;
    }
    if (status.isFatal() || !isIn(group)) return false;
  }
  return true;
}

void tBaseSyncStrategy::refuseOnDemandTiming(Status& status) const {
  const auto types = collect<i32>(devices, attribute::sampleTimingType, {value::onDemand}, status);
  // One device with on-demand timing is enough to refuse the task.
  if (std::ranges::find(types.values, value::onDemand) == types.values.end()) return;
  raise(status, {code::onDemandInMultiDevice, kSource, 575});
}

void tBaseSyncStrategy::prepare(const tSyncDevice& device, Status& status) const {
  auto* expert = dynamic_cast<iDeviceExpert*>(device.expert);
  if (!expert) status.mergeCode(code::wrongClass);
  if (status.isNotFatal()) expert->prepare(status);
}

void tBaseSyncStrategy::verify(Status& status) {
  isReleased = false;
  findDevices(status);
  const auto* rate = castAttribute<tAttribute<f64>>(shadows.getAttribute(attribute::sampleClockRate, status), status);
  if (status.isFatal()) return;
  const bool isWanted = isUserSet(*rate);
  // The state goes along with the value, so a device can still tell a user's rate from a default.
  // A device that refuses keeps its own rate, and no error appears here.
  offerValue(devices, rate->id, isWanted ? rate->desired : rate->defaultValue, rate->valueState);
  for (const tSyncDevice& device : devices) {
    // The common delay of an earlier verification would otherwise still be in force when the
    // delays are aligned again.
    if (auto* common = device.find<f64>(attribute::commonEngineDelay, status)) common->resetToDefault(status);
  }
  shareClockSource(status);
}

// Each module says itself whether it takes the clock that the user names for all.
void tBaseSyncStrategy::shareClockSource(Status& status) {
  const auto* wanted = dynamic_cast<tAttribute<Name>*>(shadows.getAttribute(attribute::sampleClockSource, status));
  for (const tSyncDevice& device : devices) {
    auto* source = device.find<Name>(attribute::sampleClockSource, status);
    if (!source || !wanted) continue;
    // Resetting first removes the previous source even if the user no longer names one. Unlike
    // with the rate, a refusal reaches the caller's status.
    source->resetToDefault(status);
    if (isUserSet(*wanted)) source->setValueAndCommit(kUser, wanted->desired, status);
  }
}

// Orders the steps by master. With three devices, clock master 1 and trigger master 0, commit runs
// 0, 2, 1, start runs 1, 2, 0, stop runs 1, 0, 2 and uncommit 0, 1, 2.
void tBaseSyncStrategy::addControlOperations(tControlList& commit, tControlList& start, tControlList& stop,
                                             tControlList& uncommit, Status& status) {
  if (status.isFatal()) return;
  findDevices(status);
  // The larger index stands for both. After this error the status tests below keep the list from
  // being indexed out of range.
  if (std::max(masters.clock, masters.trigger) >= devices.size()) raise(status, {code::internalInconsistency, kSource});
  const auto addOthers = [&](u32 master, const tStep& step, tControlList& list) {
    for (u32 i = 0; i < devices.size(); ++i) {
      if (i != master) addOperation(devices[i], step, list, status);
    }
  };
  const auto addMaster = [&](u32 master, const tStep& step, tControlList& list) {
    if (status.isNotFatal()) addOperation(devices[master], step, list, status);
  };
  // Whoever follows a clock or a trigger is ready before it comes.
  addOthers(masters.clock, kCommit, commit);
  addMaster(masters.clock, kCommit, commit);
  addOthers(masters.trigger, kStart, start);
  addMaster(masters.trigger, kStart, start);
  // The reverse of commit: the source of the clock stops before those that follow it.
  addMaster(masters.clock, kStop, stop);
  addOthers(masters.clock, kStop, stop);
  // No device has the index kNone, so nobody is left out.
  addOthers(tMasters::kNone, kUncommit, uncommit);
}

// Takes the first stream of the clock master, asking it as a stream provider and, if it is none,
// as a terminal provider. The value for "none" is also returned after an error, so only the status
// tells the two apart.
u32 tBaseSyncStrategy::getMasterPrimitiveID(Status& status) {
  using namespace nQXMSEL200;
  constexpr u32 none = 0xFFFFFFFF;
  findDevices(status);
  if (masters.clock >= devices.size()) raise(status, {code::internalInconsistency, kSource});
  if (status.isFatal()) return none;
  iDeviceExpertAccessor& master = *devices[masters.clock].expert;
  u32 flag = 0;
  if (auto* provider = interfaceOf<iStreamProvider>(master, status)) {
    std::vector<const iStreamWithProperties*> streams;
    nQXMETL100::tVectorItemAdder<const iStreamWithProperties*> adder(streams);
    provider->addStreams(adder, flag, status);
    // The error for an empty list also keeps the next line from reading its first entry.
    if (streams.empty()) raise(status, {code::noStream, kSource, 2276});
    return status.isFatal() ? none : streams[0]->getPrimitiveID(status);
  }
  if (auto* provider = interfaceOf<iTerminalProviderExpert>(master, status)) {
    std::vector<const tTerminal*> streams;
    nQXMETL100::tVectorItemAdder<const tTerminal*> adder(streams);
    provider->addTerminals(adder, flag, status);
    if (streams.empty()) raise(status, {code::noStream, kSource, 2301});
    return status.isFatal() ? none : streams[0]->getPrimitiveID();
  }
  return none;
}

// Writes the task's own wishes, then those of its masters, each device once: with clock and
// trigger master 0 and reference trigger master 1, devices 0 and 1 are written. A master index
// outside the list is skipped. After a release, the devices are left out until the next
// verification.
void tBaseSyncStrategy::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) {
  shadows.exportUserDesiredValues(target, status);
  if (isReleased || status.isFatal()) return;
  findDevices(status);
  std::vector<u32> done;  // a device may be master of several things
  for (const u32 master : {masters.clock, masters.trigger, masters.referenceTrigger}) {
    if (master >= devices.size() || std::ranges::find(done, master) != done.end()) continue;
    iTimingExpert* timing = devices[master].timing;
    if (timing && status.isNotFatal()) timing->exportUserDesiredValues(target, status);
    done.push_back(master);
  }
}

Object* tBaseSyncStrategy::getInterface(const Class& type, Status& status) {
  using namespace nQXMAS100;
  if (status.isFatal()) return nullptr;
  if (type == classOf<iSynchronizationStrategy>()) return this;
  const Class ofTiming[]{classOf<iBufferAttributeAccessor>(), classOf<iMultiDeviceBufferAttributeAccessor>(),
                         classOf<iMultiDeviceDeviceAttributeAccessor>(), classOf<iMultiDeviceTimingExpert>()};
  // The shadows answer for these, so that a caller works on the attributes of the task instead of
  // those of one device.
  if (std::ranges::find(ofTiming, type) != std::end(ofTiming)) return &shadows;
  raise(status, {code::notSupported, kSource, 2408});
  return nullptr;
}

Object* tBaseSyncStrategy::getDeviceInterface(const Class& type, Status& status) {
  // Another type gives null without an error, unlike in getInterface.
  if (status.isFatal() || type != classOf<iWaitForNextSampleClockExpert>()) return nullptr;
  findDevices(status);
  if (devices.size() > 1) raise(status, {code::waitNeedsOneDevice, kSource, 2434});
  return status.isFatal() || devices.empty() ? nullptr : devices[0].expert->getInterface(type, status);
}
}  // namespace nOSTRAX100
