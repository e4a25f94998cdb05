/*
 * Keeps the devices and channels of a task and the experts behind them. A user channel is created
 * by finding its device, opening the device's expert on first use, adding an accessory's expert if
 * the channel lies behind one, and letting one of the two make the channel's expert. Experts call
 * back to create, share and give up hidden channels, which exist as long as they have a user. The
 * list of channels owns them and the map by name points into it, so both change together, in keep
 * and remove. Channels refer to their device and creator, so a device may go only after its
 * channels.
 */
#include "platform/qxvdxfu/task/context.h"

#include <algorithm>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/channelLists.h"
#include "platform/qxvdxfu/task/physicalChannels.h"

namespace nQXMSAI100 {
using namespace nQXMEL200;
using nQXVDXS100::compareFolded;

namespace {
nQXMHWCF100::tDeviceObjectRef findDeviceObject(const Guid& device, Status& status) {
  nQXMHWCF100::tDeviceObjectRef object;
  const i32 result = nQXMHWCF100::openStorage()->getDeviceObject(device, object);
  // Only negative results are failures. One of them gets a code of its own, the others pass
  // unchanged.
  if (result < 0) status.mergeCode(result == resultUnavailable ? code::configurationUnavailable : result);
  return object;
}

// A sensor's limits are in its own unit, so the ranges of its channel come from a class that the accessory names.
void initializeSensorRanges(iChannelExpert& channel, Status& status) {
  const auto* name = dynamic_cast<tAttribute<Name>*>(channel.getAttribute(attribute::rangeInitializerClass, status));
  // No such attribute, one of another type or an empty class name all mean that the ranges stay as
  // they are.
  if (!name || name->coerced.empty()) return;
  const std::string className(name->coerced.begin(), name->coerced.end());
  if (const auto ranges = makeOwned<iAttributeRangeInitializer>(className, status))
    ranges->initializeRanges(channel, status);
}

// What all channels of a device must agree on, or at least those that share its stream.
constexpr i32 kSharedAttributes[]{
    // These have to be i32 or u32 attributes: updateHiddenChannels tries both types, and any other
    // would be skipped without an error.
    attribute::inputTransferMechanism, attribute::inputTransferCondition, attribute::inputMemoryMapped, 12358,
    attribute::converterMode,          attribute::converterEntry,         attribute::bypassCalibration};

// Does nothing unless both attributes exist and hold a T, so a caller can try one type after
// another.
template <class T>
void copyUserValue(iAttribute* from, iAttribute* to, Status& status) {
  const auto* source = dynamic_cast<const tAttribute<T>*>(from);
  auto* target = dynamic_cast<tAttribute<T>*>(to);
  if (!source || !target) return;
  if (source->valueState == kUser) {
    target->setValueAndCommit(kUser, source->desired, status);
  } else if (target->valueState == kUser) {
    // The source has no user value now, so one that was copied earlier must not outlive it.
    target->resetToDefault(status);
  }
}
}  // namespace

tContext::~tContext() {
  // An accessory's expert has the device's expert as its parent, so all accessories go before the
  // first device does.
  for (const auto& device : devices) device->accessory = nullptr;
  devices.clear();  // while the channels can still be looked up
}

tChannel* tContext::find(const Wide& name) const {
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

// A hidden channel without users counts as missing here, even while it is still in the list.
iChannelExpert* tContext::getChannelExpert(const Wide& name, Status& status) {
  const tChannel* channel = status.isFatal() ? nullptr : find(name);
  return channel && channel->exists() ? &channel->expert : nullptr;
}

// An expert's way to a hidden channel. If the name is taken, by a visible channel or a hidden one,
// the expert just becomes a user of it. Otherwise the device must already be in the task; unlike a
// user channel, this doesn't add one.
void tContext::createChannel(const tLocalChannelSpecification& wanted, iChannelExpert* user, Status& status) {
  if (status.isFatal()) return;
  if (find(wanted.name)) return addChannel(wanted.name, user, status);
  const auto device = std::ranges::find_if(
      devices, [&](const auto& d) { return compareFolded(d->name, wanted.endpointDeviceIdentifier) == 0; });
  if (device == devices.end() || wanted.physicalChannelNames.empty()) return void(status.mergeCode(code::notFound));
  const tPhysicalChannelConfiguration physical(wanted.physicalChannelNames, (*device)->name, (*device)->id, true);
  iDeviceExpert& creator = *(*device)->expert;
  auto* expert = creator.createChannelExpert(wanted.name, tPhysicalChannelConfigurationItr({physical}), status);
  if (!expert) status.mergeCode(code::internalInconsistency);
  if (status.isFatal()) return;
  keep({wanted.name, **device, creator, *expert, physical, true, {user}}, status);
}

void tContext::addChannel(const Wide& name, iChannelExpert* user, Status& status) {
  if (status.isFatal()) return;
  tChannel* channel = find(name);
  if (!channel) return void(status.mergeCode(code::notFound));
  // A user is listed once however often it asks, so a single removeChannel ends its use.
  if (std::ranges::find(channel->users, user) == channel->users.end()) channel->users.push_back(user);
}

void tContext::removeChannel(const Wide& name, iChannelExpert* user, Status& status) {
  if (tChannel* channel = status.isFatal() ? nullptr : find(name)) std::erase(channel->users, user);
  // Otherwise a channel that lost its last user stays in the list until the next
  // dropUnusedChannels.
  if (isDroppingAtOnce) dropUnusedChannels(status);
}

const tChannel* tContext::keep(tChannel channel, Status& status) {
  // Each channel has its own allocation, so the pointers in byName and those handed out survive
  // when the vector grows.
  tChannel& kept = *channels.emplace_back(std::make_unique<tChannel>(std::move(channel)));
  byName[kept.name] = &kept;
  kept.expert.setParent(nullptr, status);
  return &kept;
}

void tContext::remove(const tChannel& channel, Status& status) {
  const auto place = std::ranges::find(channels, &channel, &std::unique_ptr<tChannel>::get);
  // Holds the channel until the end of the method: the parameter refers to it, and its name and
  // creator are still needed after it has left the list.
  const std::unique_ptr<tChannel> gone = std::move(*place);
  channels.erase(place);  // before its expert goes, which may change the list, too
  byName.erase(gone->name);
  // Gets its own status, so that the expert is deleted even if the task has already failed.
  withOwnStatus(status, [&](Status& own) { gone->creator.deleteChannelExpert(gone->name, own); });
}

void tContext::dropUnusedChannels(Status& status) {
  const auto findUnused = [&] { return std::ranges::find_if(channels, [](const auto& c) { return !c->exists(); }); };
  // Searches from the start after each removal, since an expert that goes may give up other
  // channels. If hidden A was the last user of hidden B, B turns up in the next search; an
  // iterator kept across remove would be invalid.
  for (auto unused = findUnused(); unused != channels.end(); unused = findUnused()) remove(**unused, status);
}

const tChannel* tContext::createUserChannel(const Name& name, const Wide& physicalChannel, Status& status) {
  dropUnusedChannels(status);
  // Switches the flag off on every way out, exceptions included.
  const struct tScope {
    bool& isOn;
    ~tScope() { isOn = false; }
  } scope{isDroppingAtOnce};
  isDroppingAtOnce = true;
  return addUserChannel(name, physicalChannel, status);
}

const tChannel* tContext::addUserChannel(const Name& name, const Wide& physicalChannel, Status& status) {
  // The lookup sees hidden channels as well, so one that is still in use blocks its name.
  if (find(name)) raise(status, {code::duplicateChannel}, item(report::requestedChannel, Wide(name)));
  if (status.isFatal()) return nullptr;
  Wide deviceName, channelName;
  parseNameToComponentsW(physicalChannel, deviceName, channelName, status);
  // The device stays in the list even if the channel fails below. removeUserChannels clears away
  // devices without channels.
  tDevice& device = findOrAddDevice(deviceName, status);
  const auto* info = open(device, channelName, status);
  if (!info) return nullptr;

  const auto parents = getParentChannels(*info, status);
  std::vector<tPhysicalChannelConfiguration> chain;  // from the accessory to the module
  // Each entry goes to the front, which reverses the order: module, accessory becomes accessory,
  // module. The flag is true just for the first one inserted, which ends up last.
  for (const auto& entry : parents)
    chain.emplace(chain.begin(), entry.physicalChannelNames, device.name, entry.device, chain.empty());
  if (chain.empty()) status.mergeCode(code::internalInconsistency);
  // One entry means that the channel is the module's own. With two, the second names the class of
  // the accessory's expert, and that expert creates the channel.
  const bool isBehindAccessory = parents.size() > 1;
  if (isBehindAccessory) addAccessory(device, parents[1].deviceExpertClass, status);
  if (status.isFatal()) return nullptr;

  iDeviceExpert& creator = isBehindAccessory ? *device.accessory : *device.expert;
  // Copied before the chain is moved away in the next call.
  const auto physical = chain.back();
  auto* expert = creator.createChannelExpert(name, tPhysicalChannelConfigurationItr(std::move(chain)), status);
  if (!expert) status.mergeCode(code::internalInconsistency);
  if (status.isFatal()) return nullptr;
  const tChannel* channel = keep({name, device, creator, *expert, physical}, status);
  // The channel is already kept, so if this fails it is still returned, and the caller has to
  // remove it.
  if (isBehindAccessory) initializeSensorRanges(*expert, status);
  return channel;
}

tDevice& tContext::findOrAddDevice(const Wide& name, Status& status) {
  for (const auto& device : devices)
    if (compareFolded(device->name, name) == 0) return *device;
  tDevice& device = *devices.emplace_back(std::make_unique<tDevice>(name, nQXMHWCF100::findDevice(name)));
  // With a zero id the list stays empty, and open then reports an unknown physical channel.
  if (!device.id.isZero()) device.physicalChannels = getPhysicalChannels(device.id, status);
  return device;
}

// The first channel of a device decides the class of its expert, and later ones must need the same
// class. The pointer returned leads into the device's own list, which isn't changed after the
// device was added.
const nQXMHWCF100::tPhysicalChannelInfo* tContext::open(tDevice& device, const Wide& channel, Status& status) {
  if (status.isFatal()) return nullptr;
  const auto info = std::ranges::find_if(device.physicalChannels,
                                         [&](const auto& known) { return compareFolded(known.name, channel) == 0; });
  if (info == device.physicalChannels.end()) {
    raise(status, {code::unknownPhysicalChannel}, item(report::device, device.id),
          item(report::physicalChannel, channel));
    return nullptr;
  }
  if (device.expert) {
    if (device.expertClass != info->deviceExpertClass) status.mergeCode(code::notSupported);
    return status.isFatal() ? nullptr : &*info;
  }
  device.expertClass = info->deviceExpertClass;
  device.expert = makeOwned<iDeviceExpert>(device.expertClass, status);
  const auto object = findDeviceObject(device.id, status);
  if (status.isNotFatal()) device.expert->initialize(this, object, status);
  return status.isFatal() ? nullptr : &*info;
}

void tContext::addAccessory(tDevice& device, const std::string& expertClass, Status& status) {
  if (device.accessory) return;
  auto accessory = makeOwned<iDeviceExpert>(expertClass, status);
  const auto object = findDeviceObject(device.id, status);
  if (status.isFatal()) return;
  accessory->initialize(this, object, status);
  accessory->setParentDeviceExpert(device.expert.get(), status);
  // Up to here a failure destroys the accessory with the local owner, before the device's expert
  // has heard of it.
  if (status.isFatal()) return;
  device.expert->addChildDeviceExpert(accessory.get(), status);
  device.accessory = std::move(accessory);
}

// Names that aren't found are skipped. The order matters: removed channels may leave hidden ones
// without users, and only when those are gone does it show which devices are empty.
void tContext::removeUserChannels(const std::vector<Wide>& names, Status& status) {
  for (const Wide& name : names)
    if (const tChannel* channel = find(name)) remove(*channel, status);
  dropUnusedChannels(status);
  std::erase_if(devices, [&](const auto& device) {
    return std::ranges::none_of(channels, [&](const auto& channel) { return &channel->device == device.get(); });
  });
}

void tContext::updateHiddenChannels(Status& status) {
  dropUnusedChannels(status);
  for (const auto& channel : channels) {
    if (!channel->isHidden) continue;
    // The first visible channel on the same device is the model for the hidden one.
    const auto first = std::ranges::find_if(
        channels, [&](const auto& other) { return !other->isHidden && &other->device == &channel->device; });
    for (const i32 id : kSharedAttributes) {
      if (first == channels.end() || status.isFatal()) return;
      iAttribute *from = (*first)->expert.getAttribute(id, status), *to = channel->expert.getAttribute(id, status);
      // The attribute has one type, so at most one of these two calls does anything.
      copyUserValue<i32>(from, to, status);
      copyUserValue<u32>(from, to, status);
    }
  }
}
}  // namespace nQXMSAI100
