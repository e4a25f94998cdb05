/*
 * Takes a task through its states: channels are added, then it is verified, committed, started,
 * stopped and uncommitted. Each step up makes sure of the one before: start commits and commit
 * verifies, while uncommit stops first. Verifying lets the experts settle their settings and
 * gathers the streams and four lists of operations; committing, starting and their opposites run
 * these lists. With several devices, a strategy coordinates them, and timing that the user has set
 * is carried over when another device joins. The rest answers experts that ask for interfaces,
 * devices or channels.
 */
#include "platform/qxvdxfu/task/measurementTask.h"

#include <algorithm>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nQXMSAI100 {
using namespace nQXMEL200;
using namespace nQXMAS100;
using nQXORB100::classOf, nQXORB100::guarded;

namespace {
struct tTypeAttribute {  // where a new channel finds what it is to measure or to deliver
  i32 channelType = 0, attribute = 0;
};
// A channel type without a row here can't be added: addChannels raises notSupported before it
// changes anything.
constexpr tTypeAttribute kTypeAttributes[]{
    {value::analogInput, attribute::inputMeasurementType},
    {value::analogOutput, attribute::outputType},
    {value::counterOutput, 6325},
};

void setType(iChannelExpert& channel, i32 id, i32 type, Status& status) {
  auto* found = channel.getAttribute(id, status);
  auto* attribute = dynamic_cast<tAttribute<i32>*>(found);
  if (!found) status.mergeCode(code::notSupported);  // an output among inputs
  // The cast of a null is null, so a missing attribute merges both codes, and one of another type
  // just this one.
  if (!attribute) status.mergeCode(code::wrongClass);
  if (attribute) attribute->setValueAndCommit(kUser, type, status);
}
}  // namespace

// Adds all the channels or none. The caller's list grows only at the end, when nothing can fail
// any more.
void tMeasurementTask::addChannels(const Wide& name, const Wide& physicalChannels, i32 measurementType, i32 channelType,
                                   std::vector<Wide>& created, Status& status) {
  const auto type = std::ranges::find(kTypeAttributes, channelType, &tTypeAttribute::channelType);
  if (type == std::end(kTypeAttributes)) return raise(status, {code::notSupported});
  if (isRunning()) return raise(status, {code::attributeLocked});
  std::vector<Wide> wanted, added;
  parseColonSyntaxStringToVectorW(physicalChannels, wanted, status);
  if (wanted.empty()) return raise(status, {code::noChannels});
  uncommit(status);  // unused channels may go below, and a committed module still asks them for settings
  // Makes the next verify set up the devices again, with the new channels.
  isVerified = false;
  // Has to come before the first new channel, while the present devices can still be asked for
  // what the user set.
  keepTiming();
  const size_t devices = context.getDevices().size();
  for (const Wide& physicalChannel : wanted) {
    // A given name goes to each physical channel in turn, so it suits a single one. With two, the
    // second meets duplicateChannel and both are rolled back.
    const Wide& channelName = name.empty() ? physicalChannel : name;
    const tChannel* channel = context.createUserChannel(channelName, physicalChannel, status);
    if (!channel) break;
    // Noted before its type is set, so that a channel that fails there is rolled back, too.
    added.push_back(channelName);
    setType(channel->expert, type->attribute, measurementType, status);
    if (channelType == value::counterOutput) setType(channel->expert, attribute::channelType, channelType, status);
  }
  // Devices are only added in the loop above, so another count means a new one. From 1 to 2 the
  // timing must be shared; a second channel on the same device changes nothing.
  const bool isJoined = status.isNotFatal() && devices != context.getDevices().size();
  if (isJoined) shareTiming(status);
  if (status.isFatal()) {
    // The status is fatal by now and would stop the cleanup, hence a separate one. Timing is
    // shared again only if a device had joined; otherwise the old devices were not touched.
    withOwnStatus(status, [&](Status& own) {
      context.removeUserChannels(added, own);
      if (isJoined) shareTiming(own);
    });
    return;
  }
  // One reader serves all inputs and one writer all analog outputs. Later calls keep them.
  if (channelType == value::analogInput && !reader) reader = std::make_unique<tTaskReader>(*this);
  if (channelType == value::analogOutput && !writer) writer = std::make_unique<tTaskWriter>(*this);
  created.insert(created.end(), added.begin(), added.end());
}

// The master has the last word. What was reset there the other devices may still know.
void tMeasurementTask::keepTiming() {
  // The getter below records the id in this same map, but the id is already there, so nothing is
  // inserted during the loop.
  for (auto& [id, wanted] : timing) {
    AttributeList found;
    Status none;
    getTriggerMasterTimingAttributePtrList(*this, {}, id, found, none);
    // What can't be read now keeps the value saved earlier.
    if (found.empty()) continue;
    wanted.clear();
    nQXORB100::tArrayObjectWriter writer(wanted);
    // The first attribute that writes something wins. If none does, the value stays empty and
    // shareTiming passes over it.
    for (const iAttribute* one : found)
      if (wanted.empty()) one->exportUserDesiredValue(writer, none);
  }
}

// The strategy that has kept some of it was made for other devices.
void tMeasurementTask::shareTiming(Status& status) {
  strategy.release(status);
  for (const auto& [id, wanted] : timing) {
    if (wanted.empty()) continue;
    AttributeList found;
    Status own;
    // Errors go to a separate status, which counts only if nothing was found and there is no
    // strategy either.
    getTimingAttributePtrList(*this, {}, id, found, own);
    // What can't be shared stays where it was set. It may be the next device that gives its clock to all.
    if (found.empty() && !strategy.isThere(*this, status)) status.merge(own);
    for (iAttribute* one : found) {
      // A value that the user has set on a device isn't overwritten.
      if (dynamic_cast<const tAttributeBase&>(*one).valueState == kUser) continue;
      // A new reader for each attribute, since each has to read the value from its beginning.
      nQXORB100::tArrayObjectReader reader(wanted);
      reader.readI32(status.code);  // the id
      one->importUserDesiredValue(reader, status);
    }
  }
}

// Does nothing for a task that is verified or running. After a failure isVerified stays false, so
// the next call tries again.
void tMeasurementTask::verify(Status& status) {
  if (status.isFatal() || isVerified || isRunning()) return;
  uncommit(status);  // the records that its operations name may go now
  guarded(status.code, [&] { setUpDevices(status); });
  isVerified = status.isNotFatal();
}

// The order of the steps counts: hidden channels first, then the channel experts, then the
// strategy's check, and its commit between the preparation and the commit of the devices. Streams
// and operations are collected last, from experts that have settled.
void tMeasurementTask::setUpDevices(Status& status) {
  const auto& devices = context.getDevices();
  if (devices.empty()) return raise(status, {code::noChannels});
  context.updateHiddenChannels(status);
  // A single device needs no strategy, and the null makes collectOperations turn to that device.
  auto* synchronization = devices.size() > 1 ? strategy.choose(*this, status) : nullptr;
  if (status.isFatal()) return;
  // Goes through the devices in order and skips the rest after a failure.
  const auto forEachDevice = [&](const auto& step) {
    for (const auto& device : devices)
      if (status.isNotFatal()) step(*device);
  };
  // Here the accessory comes before its device; at the commit below it comes after.
  forEachDevice([&](tDevice& device) {
    if (device.accessory) device.accessory->updateChannelExperts(status);
    device.expert->updateChannelExperts(status);
  });
  if (synchronization) synchronization->verify(status);
  forEachDevice([&](tDevice& device) { device.expert->prepare(status); });
  if (synchronization) synchronization->commit(status);
  forEachDevice([&](tDevice& device) {
    device.expert->commit(status);
    if (device.accessory) device.accessory->commit(status);
  });
  streams.collect(context, status);
  collectOperations(synchronization, status);
}

void tMeasurementTask::collectOperations(iSynchronizationStrategy* synchronization, Status& status) {
  // The old operations belong to the previous setup and must not run again.
  for (tOperations* list : {&committing, &starting, &stopping, &uncommitting}) list->clear();
  if (synchronization)
    return synchronization->addControlOperations(committing, starting, stopping, uncommitting, status);
  auto* provider = interfaceOf<iControlProviderExpert>(*context.getDevices()[0]->expert, status);
  // Without a provider the lists stay empty, and running them does nothing.
  if (!provider) return;
  const auto collect = [&](tOperations& list, auto add) {
    auto operation = std::make_unique<tMRLControlOperation>();
    (provider->*add)(*operation, status);
    // The list takes over the operation only if this succeeds; otherwise the unique_ptr still
    // deletes it.
    list.addItem(operation.get(), status);
    if (status.isNotFatal()) operation.release();  // the list's now
  };
  collect(committing, &iControlProviderExpert::addCommitControlOperations);
  collect(starting, &iControlProviderExpert::addStartControlOperations);
  collect(stopping, &iControlProviderExpert::addStopControlOperations);
  collect(uncommitting, &iControlProviderExpert::addUncommitControlOperations);
}

void tMeasurementTask::commit(Status& status) {
  if (status.isFatal() || isRunning()) return;
  // A commit that has lost its device is undone, so that the rest of the method builds it up anew.
  if (isCommitted && context.isDeviceLost()) uncommit(status);
  verify(status);
  // If settings have changed, verify has already uncommitted the task and this goes on. A task
  // that is still committed has nothing left to do.
  if (status.isFatal() || isCommitted) return;
  guarded(status.code, [&] { context.runCalibrationSteps(*this, status); });
  verify(status);  // what a step has measured takes effect in the settings
  context.bringUp(status);
  if (status.isFatal()) return;
  // Set before the steps that may fail; takeDown resets it.
  isCommitted = true;
  guarded(status.code, [&] { streams.connect(context.getRuntime(), status); });
  committing.runForward(context.getRuntime(), status);
  if (status.isFatal()) return takeDown(status);
  // Not before all operations have succeeded; takeDown withdraws it first.
  context.isReady = true;
}

// Undoes commit in the opposite order: operations, streams, then the runtime. commit itself calls
// it after a failure.
void tMeasurementTask::takeDown(Status& status) {
  context.isReady = false;
  uncommitting.runBackward(context.getRuntime(), status);
  streams.disconnect(status);
  context.bringDown(status);
  isCommitted = false;
}

void tMeasurementTask::start(Status& status) {
  commit(status);
  if (status.isFatal() || isRunning()) return;
  streams.restart();
  starting.runForward(context.getRuntime(), status);
  // Set even if the operations failed, because stop returns at once for a task that isn't running
  // and would undo nothing.
  context.isRunning = true;
  if (status.isFatal()) stop(status);
}

void tMeasurementTask::stop(Status& status) {
  if (!isRunning()) return;
  stopping.runBackward(context.getRuntime(), status);
  streams.stopOutputs();
  // Cleared whatever the status says, so a stop that failed isn't repeated.
  context.isRunning = isStartedByTransfer = false;
}

// For a task that is neither running nor committed, this does nothing.
void tMeasurementTask::uncommit(Status& status) {
  stop(status);
  if (isCommitted) takeDown(status);
}

void tMeasurementTask::destroy(Status& status) {
  uncommit(status);
  strategy.release(status);
  // The session is released with a separate status, so that earlier errors don't keep it open.
  withOwnStatus(status, [&](Status& own) {
    if (session) nQXMS100::tStorageSessionBuilderAndBroker::releaseSession(session, own);
  });
}

void tMeasurementTask::startForTransfer(Status& status) {
  if (isRunning()) return;
  start(status);
  // True only if this call has started the task. One that the user started returns above, and
  // finishTransfer will leave it running.
  isStartedByTransfer = isRunning();
}
void tMeasurementTask::finishTransfer(Status& status) {
  if (isStartedByTransfer && streams.isDone()) stop(status);
}
// Reports a timeout at once instead of waiting. If the streams are done, it stops a task that a
// transfer has started.
void tMeasurementTask::waitUntilDone(Status& status) {
  // The simulated modules do nothing between two calls, so time would change nothing.
  if (isRunning() && !streams.isDone()) return raise(status, {code::readTimedOutByTask});
  finishTransfer(status);
}

// Null without an error means that the task has no such interface now; the caller decides whether
// that is a failure. The interfaces for several devices exist from the second device on, which is
// why the timing getters ask a single device directly.
Object* tMeasurementTask::getInterface(const Class& type, Status& status) {
  if (status.isFatal()) return nullptr;
  if (type == classOf<iTaskFacade>()) return &context;
  if (type == classOf<iChannelManager>() || type == classOf<iRemoteTargetAccessor>() ||
      type == classOf<iAttributeStateFacade>())
    return this;
  const auto& devices = context.getDevices();
  const bool isWaiting = type == classOf<iWaitForNextSampleClockExpert>();
  const bool isOfSeveral =
      type == classOf<iMultiDeviceTimingExpert>() || type == classOf<iMultiDeviceDeviceAttributeAccessor>() ||
      type == classOf<iMultiDeviceBufferAttributeAccessor>() || type == classOf<iBufferAttributeAccessor>();
  if (devices.size() == 1 && isWaiting) return devices[0]->expert->getInterface(type, status);
  if (devices.size() < 2 || !(isWaiting || isOfSeveral)) return nullptr;
  // Chosen for the present devices on request, so an expert can ask before the task is verified.
  auto* synchronization = strategy.choose(*this, status);
  if (!synchronization) return nullptr;
  return isWaiting ? synchronization->getDeviceInterface(type, status) : synchronization->getInterface(type, status);
}

nQXMS100::iStorageSession* tMeasurementTask::getStorageSession(Status& status) {
  // Opened on first use and kept until destroy.
  if (!session) session = nQXMS100::tStorageSessionBuilderAndBroker::getSession(nQXMS100::tURL(host), status);
  return session;
}
void tMeasurementTask::getDeviceRecords(std::vector<tDeviceRecord>& records, Status& status) {
  if (status.isFatal()) return;
  for (const auto& device : context.getDevices()) records.push_back({device->id});
}
void tMeasurementTask::getDeviceExperts(std::vector<iDeviceExpertAccessor*>& experts, Status& status) {
  if (status.isFatal()) return;
  for (const auto& device : context.getDevices()) experts.push_back(device->expert.get());
}
// Adds an entry for each device, in order, and leaves a null where a device has no timing expert.
// Callers have to check.
void tMeasurementTask::getTimingExperts(std::vector<iTimingExpert*>& experts, Status& status) {
  if (status.isFatal()) return;
  for (const auto& device : context.getDevices())
    experts.push_back(interfaceOf<iTimingExpert>(*device->expert, status));
}

// Without names, gives all visible channels in the order of their creation; with names, their
// order, and a name given twice appears twice. Hidden channels are treated as unknown. One wrong
// name makes the whole result empty.
std::vector<const tChannel*> tMeasurementTask::findUserChannels(const std::vector<Name>& names, Status& status) const {
  std::vector<const tChannel*> found;
  if (status.isFatal()) return found;
  if (names.empty())
    for (const auto& channel : context.getChannels())
      if (!channel->isHidden) found.push_back(channel.get());
  for (const Name& name : names) {
    const tChannel* channel = context.find(name);
    if (!channel || channel->isHidden) {
      raise(status, {code::channelNotInTask}, item(report::requestedChannel, Wide(name)));
      return {};
    }
    found.push_back(channel);
  }
  return found;
}

void tMeasurementTask::getChannels(std::vector<Name>& names, Status& status) {
  for (const tChannel* channel : findUserChannels({}, status)) names.push_back(channel->name);
}
// Channels without the attribute are left out silently, here and in getChannelAttributes, whereas
// getChannelAttributeList makes an error of them.
void tMeasurementTask::getChannelsWithAttribute(i32 id, std::vector<Name>& names, Status& status) {
  for (const tChannel* channel : findUserChannels({}, status))
    if (channel->expert.getAttribute(id, status)) names.push_back(channel->name);
}
void tMeasurementTask::getChannelAttributes(i32 id, const std::vector<Name>& names,
                                            std::vector<iAttribute*>& attributes, Status& status) {
  for (const tChannel* channel : findUserChannels(names, status))
    if (iAttribute* attribute = channel->expert.getAttribute(id, status)) attributes.push_back(attribute);
}
void tMeasurementTask::getPhysicalChannelConfigurations(const std::vector<Name>& names,
                                                        std::vector<tPhysicalChannelConfiguration>& configurations,
                                                        Status& status) {
  for (const tChannel* channel : findUserChannels(names, status)) configurations.push_back(channel->physical);
}
}  // namespace nQXMSAI100
