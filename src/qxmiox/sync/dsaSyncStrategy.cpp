/*
 * Carries out the steps that delta-sigma strategies have in common and leaves to virtual hooks
 * what depends on the kind of module. canSynchronize finds the devices, sets isInput and names
 * provisional masters. verify then chooses the clock master, looks for a pulse from outside,
 * shares triggers, rates, clocks and terminals in a fixed order, and at last puts the final
 * masters in place. commit finds the devices again and hands over to align. The steps work
 * together through devices, clockMaster, referenceTrigger and hasOutsidePulse, so each relies on
 * those before it.
 */
#include "qxmiox/sync/dsaSyncStrategy.h"

#include "platform/qxmdbgu/create.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
const auto kClass = registeredAbstract<tDSABaseSyncStrategy>("nOSTRAX100::tDSABaseSyncStrategy");

constexpr i32 kStartTriggerOutputPolarity = 1413, kReferenceTriggerOutputPolarity = 1425, kActiveHigh = 10194;
}  // namespace

// Returns false without raising an error of its own when no device can master, so a refusal is not
// a failure. The iterator points into devices, so the list must not change between the search and
// the computation of the index.
bool tDSABaseSyncStrategy::canSynchronize(Status& status) {
  findDevices(status);
  const auto master = std::ranges::find_if(devices, [&](const tSyncDevice& d) { return canMaster(d, status); });
  if (status.isFatal() || master == devices.end()) return false;
  const i32 type = getChannelType(status);
  // verify reads isInput to decide whether pretrigger samples and the reference trigger are shared
  // at all. Mixed channel types give 0 and so count as not input here; accepts has the last word
  // on them.
  isInput = type == value::analogInput;
  if (!haveCompatibleDeviceClasses(status) || !accepts(type, status) || status.isFatal()) return false;
  // A user may ask for attributes of the masters, or reset them, before anything is verified.
  const auto index = static_cast<u32>(master - devices.begin());
  // One device stands in for all three roles for now. settleReferenceTrigger replaces the third
  // for input tasks, and the end of verify replaces the other two.
  masters = {index, index, index};
  shareTriggerWishes(devices, index, triggerWishes);
  return true;
}

std::vector<Name> tDSABaseSyncStrategy::getChannelNames(Status& status) const {
  std::vector<Name> names;
  channels->getChannels(names, status);
  return names;
}

i32 tDSABaseSyncStrategy::getChannelType(Status& status) const {
  const std::vector<Name> names = getChannelNames(status);
  // A task without channels counts as analog input, so that it isn't refused for its type.
  if (names.empty()) return value::analogInput;
  const auto types = getOfChannels<i32>(attribute::channelType, names, status);
  // After an error getOfChannels gives an empty list, which ends here too and keeps types[0] below
  // within bounds.
  if (types.size() != names.size()) return 0;  // one has no type
  const i32 first = read(*types[0], status);
  const bool isCommon = std::ranges::all_of(types, [&](auto* type) { return read(*type, status) == first; });
  return isCommon ? first : 0;
}

void tDSABaseSyncStrategy::verify(Status& status) {
  tBaseSyncStrategy::verify(status);
  refuseOnDemandTiming(status);
  // The clock master must be known before checkOutsidePulse, which reads its sync pulse mode;
  // getClockMaster indexes devices without a check.
  chooseClockMaster(status);
  checkOutsidePulse(status);
  if (status.isFatal()) return;
  shareStartTriggerType(status);
  alignEngineRates(status);
  shareEngine(status);
  if (isInput) {
    shareTaskValue<u32>(attribute::pretriggerSamples);  // first: the owner of the trigger checks them
    settleReferenceTrigger(status);
    if (status.isFatal()) return;
  }
  // Comes after settleReferenceTrigger, and shareReferenceTrigger follows it because it takes the
  // terminal that settleReferenceTrigger has reported to the task.
  shareClocksOnVerify(status);
  if (isInput) shareReferenceTrigger(status);
  markSettled({8609}, status);
  for (const i32 id : {attribute::startTriggerOutputTerminals, attribute::referenceTriggerOutputTerminals,
                       attribute::sampleClockOutputTerminals, attribute::referenceClock10MHzOutputTerminals,
                       attribute::syncPulseOutputTerminals, 6393}) {
    distributeTerminals(id, clockMaster.index, status);
  }
  shareTaskValue<u32>(attribute::timingSourceParameter);
  shareTaskValue<i32>(attribute::timingSource);
  if (status.isFatal()) return;
  // Written only when nothing has failed, so after an error these two keep the provisional index
  // from canSynchronize.
  masters.clock = masters.trigger = clockMaster.index;
  markSettled({attribute::engineDelay, attribute::commonEngineDelay}, status);
}

void tDSABaseSyncStrategy::chooseClockMaster(Status& status) {
  if (status.isFatal()) return;
  // The same rule as in canSynchronize, the first device that can master, so the order of devices
  // decides between several candidates.
  const auto master = std::ranges::find_if(devices, [&](const tSyncDevice& d) { return canMaster(d, status); });
  if (master == devices.end()) return raise(status, {code::internalInconsistency, places.file, places.noMaster});
  clockMaster = {.device = master->id, .index = static_cast<u32>(master - devices.begin())};
}

// With a pulse from outside nobody but the user can say where it comes from, and what starts the modules together.
void tDSABaseSyncStrategy::checkOutsidePulse(Status& status) {
  if (status.isFatal()) return;
  auto* mode = getClockMaster().need<i32>(attribute::syncPulseMode, status);
  if (status.isFatal()) return;
  // Receiver mode alone is not enough: shareClocks forces it on followers as well, so only a mode
  // that the user set means a pulse from outside.
  hasOutsidePulse = read(*mode, status) == value::syncPulseReceiver && isUserSet(*mode);
  if (!hasOutsidePulse) return;
  tSyncDevices receivers = devices;
  // Devices without a sync pulse source have nothing to name and must not count when the sources
  // are collected.
  std::erase_if(receivers, [&](const tSyncDevice& d) { return !d.get(attribute::syncPulseSource, status); });
  const auto triggers = collect(devices, attribute::startTriggerType, {value::none}, status);
  const auto sources =
      collect<Name>(receivers, attribute::syncPulseSource, {Name(terminal::syncPulse), u""}, status, true);
  if (triggers.areDefault) {
    raise(status, {code::syncPulseNeedsStartTrigger, places.file, places.noStartTrigger},
          property(report::relatedAttribute, attribute::startTriggerType));
  }
  if (sources.areDefault) raise(status, {code::noSyncPulseSource, places.file, places.noPulseSource});
}

void tDSABaseSyncStrategy::settleReferenceTrigger(Status& status) {
  findReferenceTrigger(clockMaster, status);
  if (status.isFatal()) return;
  // A reference on purpose: the assignment in the next line changes referenceTrigger itself, which
  // getTriggerMaster and isTriggerMaster read from then on. A digital edge moves to the clock
  // master, while other types stay with the device where findReferenceTrigger found them.
  u32& owner = referenceTrigger.owner.index;
  if (referenceTrigger.type == value::digitalEdge) owner = clockMaster.index;
  masters.referenceTrigger = owner;
  if (referenceTrigger.type == value::none) return report<Name>(attribute::referenceTriggerTerminal, {}, status);
  const bool isOutside = hasOutsidePulse && referenceTrigger.type == value::digitalEdge;
  // The engine has to be settled before getTerminal is asked, since a derived strategy may build
  // the name of the terminal from it. With an outside digital trigger the user's own terminal is
  // passed on and no engine is needed.
  if (!isOutside) settleEngine(getTriggerMaster(), status);
  const Name terminal = isOutside ? Name(referenceTrigger.owner.terminal)
                                  : getTerminal(getTriggerMaster(), attribute::referenceTriggerTerminal, status);
  report<Name>(attribute::referenceTriggerTerminal, terminal, status);
}

// Followers see either the outside signal itself or what the owner puts out. In the first case the
// owner's input edge holds for them unchanged. In the second the polarity of the output counts:
// 10194 gives a rising edge, another value a falling one, whatever edge the owner itself waits
// for.
i32 tDSABaseSyncStrategy::getEdge(const tSyncDevice& owner, i32 ofOutput, i32 ofInput, bool isOutside,
                                  Status& status) const {
  Status dropped;  // a module that cannot tell has a rising edge
  auto* edge = owner.find<i32>(isOutside ? ofInput : ofOutput, dropped);
  if (!edge || status.isFatal()) return value::rising;
  const i32 current = read(*edge, dropped);
  return isOutside ? current : current == kActiveHigh ? value::rising : value::falling;
}

void tDSABaseSyncStrategy::shareReferenceTrigger(Status& status) {
  if (status.isFatal() || referenceTrigger.type == value::none) return;
  const bool isOutside = hasOutsidePulse && referenceTrigger.type == value::digitalEdge;
  const auto* terminal = findShadow<Name>(attribute::referenceTriggerTerminal, status);
  if (!terminal) return;
  const i32 edge =
      getEdge(getTriggerMaster(), kReferenceTriggerOutputPolarity, attribute::referenceTriggerEdge, isOutside, status);
  for (u32 i = 0; i < devices.size(); ++i) {
    // The owner keeps the trigger the user gave it. The others get a digital edge even if the
    // owner's trigger is of another type, because they listen to the terminal on which it passes
    // the trigger on.
    if (isTriggerMaster(i)) continue;
    devices[i].force(attribute::referenceTriggerType, value::digitalEdge, status);
    devices[i].force(attribute::referenceTriggerSource, terminal->coerced, status);
    devices[i].force(attribute::referenceTriggerEdge, edge, status);
  }
  noteTriggerWishes(devices, triggerWishes);
}

void tDSABaseSyncStrategy::shareClocks(Status& status) {
  const Name pulse = getTerminal(getClockMaster(), attribute::syncPulseTerminal, status);
  for (u32 i = 0; i < devices.size() && status.isNotFatal(); ++i) {
    const auto clock = takesFastClock(i, status) ? terminal::pxieClk100 : terminal::pxiClk10;
    devices[i].force(attribute::referenceClockSource, Name(clock), status);
    // With a pulse from outside isDriver is false for each device, so the clock master becomes a
    // receiver as well.
    devices[i].force(attribute::syncPulseMode, isDriver(i) ? value::syncPulseDriver : value::syncPulseReceiver, status);
    // Done for the driver too, so that a module that followed before and drives now keeps no
    // forced source. It must precede followPulse, which forces the new one.
    takeBack(devices[i].find<Name>(attribute::syncPulseSource, status), status);  // what it followed until now
    if (!isDriver(i)) followPulse(i, pulse, status);
  }
  const auto* ofUser = getClockMaster().need<Name>(outsidePulse, status);
  if (ofUser) report<Name>(attribute::syncPulseTerminal, hasOutsidePulse ? ofUser->desired : pulse, status);
}

void tDSABaseSyncStrategy::followPulse(u32 device, const Name& pulse, Status& status) {
  if (hasOutsidePulse) return;
  auto* source = devices[device].find<Name>(attribute::syncPulseSource, status);
  if (!source) return raise(status, {code::internalInconsistency, places.file, places.noPulseAttribute});
  // A source that the user chose is kept, unless it is just terminal::syncPulse, the name that
  // checkOutsidePulse also treats as a default. That one and an unset source are replaced by the
  // clock master's terminal.
  const bool isChosen = isUserSet(*source) && source->desired != terminal::syncPulse;
  if (!isChosen) forceValue(*source, pulse, status);
}

// A module may check its triggers before the terminal that will start it has a name. Until then any other will do.
void tDSABaseSyncStrategy::shareStartTriggerType(Status& status) {
  const auto* ofMaster = getClockMaster().need<Name>(attribute::startTriggerSource, status);
  if (status.isFatal()) return;
  // Without an outside pulse this is a placeholder, the default of the clock master, which
  // shareStartTrigger replaces with the real terminal. With one, the user's source is already the
  // final name.
  const Name source = hasOutsidePulse ? ofMaster->desired : ofMaster->defaultValue;
  for (u32 i = 0; i < devices.size(); ++i) {
    if (isDriver(i)) {
      takeBack(devices[i].find<i32>(attribute::startTriggerType, status), status);
    } else {
      devices[i].forceNeeded(attribute::startTriggerType, value::digitalEdge, status);
      devices[i].forceNeeded(attribute::startTriggerSource, source, status);
    }
  }
}

void tDSABaseSyncStrategy::shareStartTrigger(Status& status) {
  const auto* ofUser = getClockMaster().need<Name>(attribute::startTriggerSource, status);
  if (status.isFatal()) return;
  const Name trigger =
      hasOutsidePulse ? ofUser->desired : getTerminal(getClockMaster(), attribute::startTriggerTerminal, status);
  report<Name>(attribute::startTriggerTerminal, trigger, status);
  const i32 edge =
      getEdge(getClockMaster(), kStartTriggerOutputPolarity, attribute::startTriggerEdge, hasOutsidePulse, status);
  for (u32 i = 0; i < devices.size(); ++i) {
    if (isDriver(i)) continue;
    // getStartTrigger may give a single device another terminal than the task reports. With an
    // outside pulse the clock master passes through here as well, as no device is a driver then.
    devices[i].forceNeeded(attribute::startTriggerSource, getStartTrigger(i, trigger, status), status);
    devices[i].forceNeeded(attribute::startTriggerEdge, edge, status);
  }
}

template <class T>
void tDSABaseSyncStrategy::shareTaskValue(i32 id) {
  Status dropped;  // one that refuses the value keeps its default
  auto* wanted = findShadow<T>(id, dropped);
  if (!wanted) return;
  for (const tSyncDevice& device : devices) {
    // All are reset before the value is offered, so a device that refuses it ends with its default
    // and not with a value from an earlier pass.
    if (auto* a = device.find<T>(id, dropped)) a->resetToDefault(dropped);
  }
  offerValue(devices, id, wanted->coerced);
  wanted->verified = 1;
}

void tDSABaseSyncStrategy::commit(Status& status) {
  findDevices(status);
  // The index was chosen in verify against an earlier list of devices. If the list found now is
  // shorter, align must not run, as getClockMaster would read past its end.
  if (clockMaster.index >= devices.size()) raise(status, {code::internalInconsistency, places.file});
  if (status.isNotFatal()) align(status);
}

void tDSABaseSyncStrategy::markSettled(std::initializer_list<i32> ids, Status& status) {
  for (const i32 id : ids) {
    if (auto* shadow = dynamic_cast<tAttributeBase*>(shadows.getAttribute(id, status))) shadow->verified = 1;
  }
}

Object* tDSABaseSyncStrategy::getDeviceInterface(const Class& type, Status& status) {
  if (status.isFatal() || type != nQXORB100::classOf<iWaitForNextSampleClockExpert>()) {
    return tBaseSyncStrategy::getDeviceInterface(type, status);
  }
  findDevices(status);
  // masters.clock is set as early as canSynchronize, so the interface can be had before verify; it
  // then comes from the provisional master.
  if (masters.clock >= devices.size()) raise(status, {code::internalInconsistency, places.file, places.noDevice});
  return status.isFatal() ? nullptr : devices[masters.clock].expert->getInterface(type, status);
}
}  // namespace nOSTRAX100
