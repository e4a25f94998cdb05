#include "qxmiox/device/baseDeviceExpert.h"

#include <algorithm>

#include "platform/qxmdbgu/create.h"
#include "qxmior/settings/blocks.h"
#include "qxmiox/channels/scanlist.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tPXIe_QV_AIBaseDeviceExpert";

void add(auto& part, u32 action, iItemAdder<Op>& list, Status& status) {
  switch (action) {
    case action::commit:
      return part.addCommitControlOperations(list, status);
    case action::start:
      return part.addStartControlOperations(list, status);
    case action::stop:
      return part.addStopControlOperations(list, status);
    case action::uncommit:
      return part.addUncommitControlOperations(list, status);
  }
}
void addTiming(iPXIe_QVTimingExpert& timing, u32 action, iItemAdder<Op>& list, Status& status) {
  switch (action) {
    case action::timingStart:
      return timing.addTimingCommitControlOperations(list, status);
    case action::timingArm:
      return timing.addTimingStartControlOperations(list, status);
    case action::timingStop:
      return timing.addTimingStopControlOperations(list, status);
    default:
      return add(timing, action, list, status);
  }
}
}  // namespace

void tPXIe_QVBaseDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) {
  if (!task) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  context = task;
  map.initialize(context, getAttributeOrder());
  binding.open(*context, object, status);
}

void tPXIe_QVBaseDeviceExpert::createTimingExpert(std::string_view className, nQXMHWCF100::tDeviceObjectRef object,
                                                  Status& status) {
  if (status.isFatal()) return;
  timing = createAs<iPXIe_QVTimingExpert>(className, status);
  if (!timing) return;
  timing->initialize(context, std::move(object), *binding.terminals, binding.device, *binding.caps, status);
}

void tPXIe_QVBaseDeviceExpert::setParentDeviceExpert(iDeviceExpert*, Status& status) {
  raise(status, {code::notSupported, kSource, 272});
}
void tPXIe_QVBaseDeviceExpert::addChildDeviceExpert(iDeviceExpert* child, Status& status) {
  if (status.isNotFatal()) accessory = dynamic_cast<iAccessoryDeviceExpert*>(child);
}
iChannelExpert* tPXIe_QVBaseDeviceExpert::createChannelExpert(const Wide&, const tPhysicalChannelConfigurationItr&,
                                                              Status& status) {
  raise(status, {code::notSupported, kSource, 295});
  return nullptr;
}
void tPXIe_QVBaseDeviceExpert::deleteChannelExpert(const Wide&, Status& status) {
  raise(status, {code::notSupported, kSource, 303});
}
// A verification begins here: nothing that the last one derived decides this one.
void tPXIe_QVBaseDeviceExpert::updateChannelExperts(Status& status) {
  map.restoreDesired(status);
  if (timing) timing->getAttributeProvider()->restoreDesired(status);
  if (getScanlist()) getScanlist()->restoreDesired(status);
  updateChannels(status);
}
void tPXIe_QVBaseDeviceExpert::updateChannels(Status& status) { raise(status, {code::notSupported, kSource, 318}); }
void tPXIe_QVBaseDeviceExpert::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) {
  map.exportUserDesiredValues(target, status);
}

void tPXIe_QVBaseDeviceExpert::commit(Status& status) {
  isCommitted = false;
  iPXIe_QVScanlist* scanlist = getScanlist();
  if (!timing || !scanlist) status.mergeCode(code::notFound);
  if (status.isFatal()) return;

  timing->commit(*this, *scanlist, status);
  commitTransfer(selectDataTransfer(status), status);
}

void tPXIe_QVBaseDeviceExpert::commitTransfer(iPXIe_QVDataTransferSubExpert* chosen, Status& status) {
  isCommitted = false;
  if (status.isFatal()) return;
  iPXIe_QVDataTransferSubExpert* previous = std::exchange(transfer, chosen);
  if (previous && previous != transfer) previous->removeSettings(status);
  transfer->commit(status);
  if (status.isNotFatal()) setStreamPrimitiveID(transfer->getStreamPrimitiveID(), status);
  map.markAllAttributesModified(status);
  isCommitted = status.isNotFatal();
}

void tPXIe_QVBaseDeviceExpert::settleTriggerChannel(Status& status) {
  auto* accessor = dynamic_cast<iPXIe_QV_AITimingExpertAccessor*>(timing.get());
  if (!accessor) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  tChannelNameAttribute *reference = nullptr, *pause = nullptr;
  accessor->getAnalogTriggerSourceAttributes(reference, pause, status);
  verifyChannelNamesInScanlist(reference, pause, *getScanlist(), status);
  hasTriggerChannel = reference || pause;
  nOSTRA100::tChannelSubRecord* record = getChannelInterfaceRecord(status);
  if (record) record->position = 0;
  if (!hasTriggerChannel || status.isFatal()) return;

  iPXIe_QVChannelExpertAccessor* last = nullptr;
  u32 position = 0;
  for (tChannelNameAttribute* source : {reference, pause}) {
    if (!source) continue;
    auto* channel = getScanlist()->findChannelByName(read(*source, status), status);
    const u32 found = getScanlist()->getIndexOfChannel(channel, status);
    if (last && found < position) continue;
    last = channel;
    position = found;
  }
  if (status.isNotFatal()) last->describeTriggerChannel(triggerChannel, status);
  if (record && status.isNotFatal()) record->position = static_cast<u8>(getTriggerPosition(position));
}

Object* tPXIe_QVBaseDeviceExpert::getInterface(const Class& type, Status&) {
  if (type == nQXORB100::classOf<nQXMSEL200::iTerminalProviderExpert>() ||
      type == nQXORB100::classOf<iControlProviderExpert>() || type == nQXORB100::classOf<iCapsProvider>()) {
    return this;
  }
  if (type == nQXORB100::classOf<iTimingExpert>() || type == nQXORB100::classOf<iSupportedSyncStrategies>()) {
    return dynamic_cast<Object*>(timing.get());
  }
  return nullptr;
}

iAttribute* tPXIe_QVBaseDeviceExpert::getAttribute(i32 id, Status& status) {
  iAttribute* own = map.getAttribute(id, status);
  constexpr std::array ofAccessory{attribute::accessoryState, attribute::connectedAccessories,
                                   attribute::outputAccessoryState, attribute::outputConnectedAccessories};
  return own || std::ranges::find(ofAccessory, id) == ofAccessory.end() || !accessory
             ? own
             : accessory->getAttribute(id, status);
}

u32 tPXIe_QVBaseDeviceExpert::getIndexOfChannel(const iPXIe_QVChannelExpertAccessor* channel, Status& status) {
  iPXIe_QVScanlist* scanlist = getScanlist();
  return scanlist ? scanlist->getIndexOfChannel(channel, status) : 0;
}

void tPXIe_QVBaseDeviceExpert::addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag, Status& status) {
  if (isCommitted) transfer->addTerminals(list, flag, status);
}

void tPXIe_QVBaseDeviceExpert::addOperations(std::span<const tControlStep> steps, iItemAdder<Op>& list,
                                             Status& status) {
  const iPXIe_QVScanlist* scanlist = getScanlist();
  if (!scanlist || !scanlist->getNumberOfChannels()) return;
  for (const tControlStep& step : steps) {
    if (status.isFatal()) return;
    if (step.part == tControlStep::channels || step.part == tControlStep::faults) {
      addOwnOperation(step, list, status);
    } else if (!isCommitted) {
      continue;
    } else if (step.part == tControlStep::transfer) {
      add(*transfer, step.action, list, status);
    } else if (step.part == tControlStep::timing) {
      addTiming(*timing, step.action, list, status);
    } else if (accessory && step.action == action::timingStart) {
      accessory->addTimingOperations(list, status);
    } else if (accessory) {
      add(*accessory, step.action, list, status);
    }
  }
}
void tPXIe_QVBaseDeviceExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  addOperations(getControlOrder().commit, list, status);
}
void tPXIe_QVBaseDeviceExpert::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  addOperations(getControlOrder().start, list, status);
}
void tPXIe_QVBaseDeviceExpert::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  addOperations(getControlOrder().stop, list, status);
}
void tPXIe_QVBaseDeviceExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  addOperations(getControlOrder().uncommit, list, status);
}
static const auto registration = registeredAbstract<tPXIe_QVBaseDeviceExpert>("nOSTRAX100::iPXIe_QVBaseDeviceExpert");
}  // namespace nOSTRAX100
