// Whose a terminal is, and what follows from it: the device that gives the reference trigger to the others, and the
// devices that drive the terminals of a list.
#include <algorithm>

#include "foundation/folding.h"
#include "qxmiox/sync/baseSyncStrategy.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tBaseSyncStrategy";

// Only a match at the very start counts: "PFI0" begins with "PFI", "/Dev1/PFI0" does not. So the
// tests for bus and PFI names apply to names without a device in front.
bool beginsWith(const Wide& text, std::u16string_view begin) { return findFoldedWide(text, begin) == 0; }
bool isOnTriggerBus(const Wide& terminal) {  // a line that all modules share
  return beginsWith(terminal, u"TLNK") || beginsWith(terminal, u"PXI_Trig");
}
bool isAnalog(i32 type) { return type == value::analogEdge || type == value::analogWindow; }

i32 getSourceAttribute(i32 type) {
  switch (type) {
    case value::analogEdge:
      return attribute::referenceTriggerAnalogSource;
    case value::analogWindow:
      return attribute::referenceTriggerWindowSource;
    case value::digitalEdge:
      return attribute::referenceTriggerSource;
    default:
      return attribute::channelType;  // no timing expert has it: no other type can be shared
  }
}
}  // namespace

u32 tBaseSyncStrategy::findDevice(const Guid& device) const {
  const auto found = std::ranges::find(devices, device, &tSyncDevice::id);
  return found == devices.end() ? tMasters::kNone : static_cast<u32>(found - devices.begin());
}

// Only the first physical channel counts. An unknown channel and one on a device outside the task
// both give kNone.
u32 tBaseSyncStrategy::findDeviceOfChannel(const Wide& channel) const {
  Status dropped;  // not found is all that the caller reports
  std::vector<tPhysicalChannelConfiguration> physical;
  channels->getPhysicalChannelConfigurations({Name(channel)}, physical, dropped);
  return physical.empty() ? tMasters::kNone : findDevice(physical[0].getComponentGUIDRef());
}

// Without seenFrom the owner is looked up from the name alone, otherwise the name is resolved as
// that device sees it. An owner outside the task is no error here: it only leaves isResolved
// false. Index 0 then means nothing, so isResolved must be tested first.
tTerminalOwner tBaseSyncStrategy::resolveOwner(const Wide& terminal, const Guid* seenFrom, Status& status) const {
  tTerminalOwner owner{.isResolved = false, .index = 0, .terminal = terminal};
  std::string dropped;
  if (seenFrom) {
    terminals->resolve(terminal, *seenFrom, owner.device, dropped, status);
  } else {
    terminals->resolveOwner(terminal, owner.device, dropped, status);
  }
  const u32 index = status.isFatal() ? tMasters::kNone : findDevice(owner.device);
  owner.isResolved = index != tMasters::kNone;
  if (owner.isResolved) owner.index = index;
  return owner;
}

void tBaseSyncStrategy::findReferenceTrigger(const tTerminalOwner& clockMaster, Status& status) {
  if (status.isFatal()) return;
  // Comes before the values are taken back and the type is read, so that the type read below
  // already includes what the user told another device. The master must be a valid place by then,
  // as it is used as an index.
  shareTriggerWishes(devices, masters.referenceTrigger, triggerWishes);
  for (const tSyncDevice& device : devices) {  // nobody follows the last trigger any more
    takeBack(device.find<i32>(attribute::referenceTriggerType, status), status);
    takeBack(device.find<Name>(attribute::referenceTriggerSource, status), status);
    takeBack(device.find<i32>(attribute::referenceTriggerEdge, status), status);
  }
  const auto* type = devices[masters.referenceTrigger].need<i32>(attribute::referenceTriggerType, status);
  if (status.isFatal()) return;
  // The clock master is the owner until a source says otherwise, and remains so with no trigger or
  // a default source.
  referenceTrigger = {.type = type->desired, .owner = clockMaster};
  if (type->desired != value::none) findTriggerSource(clockMaster, status);
}

void tBaseSyncStrategy::findTriggerSource(const tTerminalOwner& clockMaster, Status& status) {
  const i32 id = getSourceAttribute(referenceTrigger.type);
  const auto sources = collect<Name>(devices, id, {u"PFI0"}, status);
  if (status.isFatal()) return;
  tTerminalOwner& owner = referenceTrigger.owner;
  // A copy, because owner is replaced below while the name is still needed.
  const Wide source = owner.terminal = sources.values[masters.referenceTrigger];
  if (sources.areDefault) return;
  if (beginsWith(source, u"PFI")) return raise(status, {code::pfiSourceNotResolvable, kSource, 1481});

  // Kept apart from the caller's status, since an unknown owner may still turn out to be a channel
  // or a bus line.
  Status unknown;
  owner = resolveOwner(source, nullptr, unknown);
  // A digital source is settled here unless its owner is unknown, even if that owner is outside
  // the task. An analog one is settled only if its owner is in the task; otherwise the name is
  // tried as a channel.
  const bool isFromTask = owner.isResolved || !isAnalog(referenceTrigger.type);
  if (unknown.code != code::terminalOwnerUnknown && isFromTask) return (void)status.merge(unknown);
  if (isAnalog(referenceTrigger.type)) {
    const u32 index = findDeviceOfChannel(source);
    if (index != tMasters::kNone) return (void)(owner = {true, devices[index].id, index, source});
    raise(status, {code::triggerSourceNotInTask, kSource, 1522}, property(report::attribute, id),
          item(report::value, source));
  } else if (isOnTriggerBus(source)) {
    resolveOwner(source, &clockMaster.device, status);  // must be there, and stays nobody's
  } else {
    status.merge(unknown);
  }
}

// Splits the task's list among the devices that own the terminals. With otherwise = 0, a terminal
// of device 1 goes to device 1, and a bus line without an owner to device 0.
void tBaseSyncStrategy::distributeTerminals(i32 attribute, u32 otherwise, Status& status) {
  using tNames = std::vector<Name>;
  auto* wanted = dynamic_cast<tAttribute<tNames>*>(shadows.getAttribute(attribute, status));
  // The verified flag marks a list that has been handed out already.
  if (!wanted || wanted->verified) return;
  if (otherwise >= devices.size()) return raise(status, {code::internalInconsistency, kSource});
  // The lists are built up by appending, so they must start afresh, or terminals of an earlier run
  // would stay in them.
  for (const tSyncDevice& device : devices) {
    if (auto* a = device.find<tNames>(attribute, status)) a->resetToDefault(status);
  }
  for (const Name& terminal : wanted->coerced) {
    Status own;
    tTerminalOwner owner = resolveOwner(terminal, nullptr, own);
    // A bus line may have no owner, so that first error is dropped and the line is resolved from
    // the fallback device. Other terminals keep their error.
    if (own.isFatal() && isOnTriggerBus(terminal)) {
      own.clear();
      owner = resolveOwner(terminal, &devices[otherwise].id, own);
    }
    status.merge(own);
    auto* target = devices[owner.isResolved ? owner.index : otherwise].need<tNames>(attribute, status);
    if (status.isFatal()) return;
    tNames names = target->coerced;
    // A single empty name stands for an empty list. Left in, it would become a first entry before
    // the real terminal.
    if (names.size() == 1 && names[0].empty()) names.clear();
    names.push_back(terminal);
    target->setValueAndCommit(kExpert, names, status);
  }
  // Set only after the last terminal, so a run that failed is repeated from the reset on.
  if (status.isNotFatal()) wanted->verified = 1;
}
}  // namespace nOSTRAX100
