/*
 * Keeps a channel on a zero reference in the task while the auto-zero mode asks for every sample,
 * and subtracts its readings from those of the owning channel. A change of the mode adds or
 * removes that channel. When expressions are built, wrapInputExpression puts the difference on top
 * of the owner's chain and bindSubtrahend fills in its second operand, which needs the reference
 * channel's own expressions to be built already. The reference is held both by name, for removal,
 * and by pointer, for reading.
 */
#include "qxmiox/ai/channel/autoZeroSubExpert.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
using nQXMSEL200::iInputProviderExpert;

// Without a task the removal would only raise an error. The status goes nowhere, as a destructor
// can't report.
tPXIe_QV_AIAutoZeroSubExpert::~tPXIe_QV_AIAutoZeroSubExpert() {
  Status dropped;
  if (task) removeZeroReferenceChannel(dropped);
}

void tPXIe_QV_AIAutoZeroSubExpert::initialize(tMIOAttributeMap& map, const Wide& deviceName,
                                              const nOSTRALP100::tDeviceCaps& caps, iTaskFacade* context,
                                              iChannelExpert& owner, iPXIe_QVScanlist& channels, Status& status) {
  map.registerAttributes(status, mode, physicalReference, referenceName);
  if (status.isFatal()) return;
  device = deviceName;
  user = &owner;
  scanlist = &channels;
  task = dynamic_cast<iChannelTaskFacade*>(context);
  if (!task) return void(status.mergeCode(code::wrongClass));
  isCapable = caps.input && caps.input->frontEnd.autoZeroCount > 0;
  // Observing starts last, when the task and the scan list that attributeChanged leads to are set.
  // On a device that can't auto-zero, a change of the mode has no effect here.
  if (isCapable) mode.observer = this;
}

void tPXIe_QV_AIAutoZeroSubExpert::attributeChanged(iAttribute&, iAttribute& changed, Status& status) {
  if (changed.getID(status) != mode.id) return raise(status, {code::notSupported});
  switch (read(mode, status)) {
    case value::everySample:
      // Setting the mode to the same value again must not add a second reference.
      if (!reference) addZeroReferenceChannel(status);
      return;
    case value::once:
    case value::none:
      return removeZeroReferenceChannel(status);
    default:
      raise(status, {code::notSupported}, valueOf(mode));
  }
}

void tPXIe_QV_AIAutoZeroSubExpert::addZeroReferenceChannel(Status& status) {
  const Name& physicalName = read(physicalReference, status);
  if (physicalName.empty()) return raise(status, {code::notSupported}, valueOf(physicalReference));
  Wide name;
  // A channel that already measures the reference is joined, not made twice. Otherwise device Dev1
  // and physical channel x give the name _Dev1/x.
  if (auto* existing = scanlist->findChannelByPhysicalName(physicalName, status)) {
    name = existing->getName();
    task->addChannel(name, user, status);
  } else {
    name = u"_" + device + u"/" + physicalName;
    task->createChannel({name, device, {physicalName}, {u"_AICustomScale"}}, user, status);
  }
  referenceName.setValueAndCommit(kExpert, name, status);
  reference = task->getChannelExpert(name, status);
  if (!reference) raise(status, {code::internalInconsistency}, item(report::channel, name));
}

void tPXIe_QV_AIAutoZeroSubExpert::removeZeroReferenceChannel(Status& status) {
  if (!task) return raise(status, {code::internalInconsistency});
  const Wide name = read(referenceName, status);
  if (task->channelExists(name, status)) task->removeChannel(name, user, status);
  referenceName.setValueAndCommit(kExpert, u"", status);
  if (status.isNotFatal()) reference = nullptr;
}

void tPXIe_QV_AIAutoZeroSubExpert::restoreZeroReferenceChannel(Status& status) {
  if (isCapable && !reference && read(mode, status) == value::everySample) addZeroReferenceChannel(status);
}
// A configured reference does not count until a channel for it has been added and its name stored.
bool tPXIe_QV_AIAutoZeroSubExpert::refersTo(const Wide& physicalName, Status& status) {
  return !read(referenceName, status).empty() && read(physicalReference, status) == physicalName;
}

void tPXIe_QV_AIAutoZeroSubExpert::wrapInputExpression(const nQXMSEL200::iInputExpression*& expression,
                                                       Status& status) {
  if (!isCapable || read(mode, status) != value::everySample || status.isFatal()) return;
  difference.setMinuendPtr(expression);
  expression = &difference;
}

void tPXIe_QV_AIAutoZeroSubExpert::bindSubtrahend(u32& count, Status& status) {
  if (!isCapable || read(mode, status) != value::everySample || status.isFatal()) return;
  if (!reference) return raise(status, {code::internalInconsistency}, valueOf(mode));
  auto* provider = dynamic_cast<iInputProviderExpert*>(
      reference->getInterfaceOrAskProvider(nQXORB100::classOf<iInputProviderExpert>(), status));
  if (!provider) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  // A channel built on the base expert gives null until it has built its expressions, so the
  // reference must be built before this call.
  const auto* subtrahend = provider->getInputExpressions(count, status);
  if (!subtrahend) return raise(status, {code::notFound});
  difference.setSubtrahendPtr(subtrahend);
}
}  // namespace nOSTRAX100
