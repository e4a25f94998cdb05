#include "qxmiox/sync/resamplingSyncStrategy.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/device/channelExpansion.h"

namespace nOSTRAX100 {
bool tResamplingSyncStrategy::canMaster(const tSyncDevice& device, Status& status) const {
  auto* expansion = status.isFatal() ? nullptr : interfaceOf<iDeviceCanMasterChannelExpansion>(*device.expert, status);
  return expansion && expansion->canMasterChannelExpansion(getClass(status.code));
}

bool tResamplingSyncStrategy::accepts(i32 channelType, Status& status) {
  classes.clear();
  if (channelType != value::analogInput && channelType != value::analogOutput) return false;
  for (const tSyncDevice& device : devices) {
    if (status.isNotFatal()) classes.push_back(classifyModule(device, status));
  }
  return status.isNotFatal() && fitTogether(status);
}

void tResamplingSyncStrategy::checkClasses(Status& status) {
  findDevices(status);
  if (status.isFatal() || classes.size() == devices.size()) return;
  if (!canSynchronize(status)) raise(status, {code::internalInconsistency, places.file});
}

void tResamplingSyncStrategy::verify(Status& status) {
  checkClasses(status);
  takeBackChannelDelays(status);
  tDSABaseSyncStrategy::verify(status);
}

// While an engine is open, its terminals have no name that others could take.
void tResamplingSyncStrategy::chooseEngine(const tSyncDevice& device, Status& status) {
  auto* engine = device.find<u32>(attribute::timingEngine, status);
  if (!engine) raise(status, {code::internalInconsistency, places.file, places.noEngine});
  const auto* known = engine ? findRange<tDiscreteRangeFlyweight<u32>>(*engine, status) : nullptr;
  if (!known || !known->count) raise(status, {code::internalInconsistency, places.file, places.noEngineList});
  if (status.isNotFatal()) forceValue(*engine, known->values[known->count - 1], status);
}

void tResamplingSyncStrategy::shareEngine(Status& status) {
  const auto* wanted = castAttribute<tAttribute<u32>>(shadows.getAttribute(attribute::timingEngine, status), status);
  if (status.isFatal()) return;
  if (isUserSet(*wanted)) {
    for (const tSyncDevice& device : devices) device.force(wanted->id, wanted->desired, status);
  } else {
    for (const tSyncDevice& device : devices) takeBack(device.find<u32>(wanted->id, status), status);
    chooseEngine(getClockMaster(), status);
  }
  // As it is in force: an engine that was open until now would ask the runtime, which is not ready.
  const auto* chosen = getClockMaster().need<u32>(wanted->id, status);
  if (chosen) report<u32>(wanted->id, chosen->coerced, status);
}

void tResamplingSyncStrategy::settleEngine(const tSyncDevice& owner, Status& status) {
  const auto* wanted = findShadow<u32>(attribute::timingEngine, status);
  const bool isChosen = (wanted && isUserSet(*wanted)) || !owner.get(attribute::timingEngine, status);
  if (!isChosen) chooseEngine(owner, status);
  prepare(owner, status);
}

Name tResamplingSyncStrategy::getTerminal(const tSyncDevice& owner, i32 attribute, Status& status) const {
  return owner.read<Name>(attribute, status);
}

// The shift of a bridge module has the two samples by which the others see its trigger later. That of an owner that
// drives the sync pulse has the one by which a driver is ahead.
i64 tResamplingSyncStrategy::getPretriggerOffset(u32 device, i64 shift, Status&) const {
  if (referenceTrigger.type == value::digitalEdge) return 0;
  const u32 owner = referenceTrigger.owner.index;
  const i64 later = classes[owner] == eSyncClass::oversampling ? 0 : 2 - isDriver(owner);
  return shift + later + isDriver(device);
}

void tResamplingSyncStrategy::align(Status& status) {
  checkClasses(status);
  if (status.isFatal()) return;
  shareClocks(status);
  shareStartTrigger(status);
  recordName(status);
  alignSampleRate(status);
  shareClockDivisor(has(eSyncClass::oversampling), status);
  if (isInput) {
    prepare(getTriggerMaster(), status);
    alignPretriggerSamples(status);
    settleChannels(status);
    alignChannelDelays(status);
  }
  for (const tSyncDevice& device : devices) prepare(device, status);  // rates and filters are those of the task now
  alignStarts(status);
  alignEngineDelays(status);
}

void tResamplingSyncStrategy::alignSampleRate(Status& status) {
  f64 highest = 0, highestOfFollowers = 0;
  for (u32 i = 0; i < devices.size(); ++i) {
    const f64 rate = devices[i].read<f64>(attribute::sampleClockRate, status);
    highest = std::max(highest, rate);
    if (takesSampleClock(classes[i])) highestOfFollowers = std::max(highestOfFollowers, rate);
  }
  for (u32 i = 0; i < devices.size() && status.isNotFatal(); ++i) {
    const bool keepsRate = canMaster(devices[i], status);
    if (!keepsRate && !takesSampleClock(classes[i])) {
      checkOwnRate(devices[i], highest, status);
      continue;
    }
    auto* rate = devices[i].need<f64>(attribute::sampleClockRate, status);
    if (rate) forceValue(*rate, keepsRate ? highest : highestOfFollowers, status);
    // Also one that follows the sample clock of the master gets that many samples, whether it can convert them or not.
    if (status.isNotFatal() && !isRateKept(read(*rate, status), highest)) refuseRate(highest, status);
  }
  report<f64>(attribute::sampleClockRate, highest, status);
}

// Modules settle their timing anew before they are aligned again, maybe in a mode that has no such delays.
void tResamplingSyncStrategy::takeBackChannelDelays(Status& status) {
  const std::vector<Name> names = getChannelNames(status);
  for (auto* a : getOfChannels<u32>(attribute::delayCompensation, names, status)) takeBack(a, status);
  for (auto* a : getOfChannels<f64>(attribute::inputExtraDelay, names, status)) takeBack(a, status);
}

static bool areAllSinglePoint(const tSyncDevices& devices, Status& status) {  // and set so, not by default
  return std::ranges::all_of(devices, [&](const tSyncDevice& device) {
    if (!device.timing) raise(status, {code::notFound, "nSyncToolbox", 93});
    auto* type = device.find<i32>(attribute::sampleTimingType, status);
    auto* mode = device.find<i32>(attribute::sampleMode, status);
    return type && mode && isSet(*type) && read(*type, status) != value::onDemand && isSet(*mode) &&
           read(*mode, status) == value::hardwareTimedSinglePoint && status.isNotFatal();
  });
}

// Every channel makes up for the delay of its filters. Where one cannot, all others are late by the same time.
void tResamplingSyncStrategy::alignChannelDelays(Status& status) {
  if (areAllSinglePoint(devices, status)) return;
  const std::vector<Name> names = getChannelNames(status);
  f64 common = 0;
  for (const Name& name : names) {
    const u32 device = findDeviceOfChannel(name);
    if (device == tMasters::kNone) raise(status, {code::internalInconsistency, places.file});
    if (status.isFatal()) return;
    if (takesSampleClock(classes[device])) continue;
    for (auto* compensation : getOfChannels<u32>(attribute::delayCompensation, {name}, status)) {
      Status refused;
      if (!isUserSet(*compensation)) compensation->setValueAndCommit(kExpert, makesUpForDelay(device), refused);
      if (refused.code != code::valueOutOfRange) continue;
      for (auto* delay : getOfChannels<f64>(attribute::inputFilterDelay, {name}, status)) {
        const f64 own = -read(*delay, status);
        if (common != 0 && common != own) {
          raise(status, {code::channelDelaysDiffer, places.file, places.delaysDiffer},
                property(report::header304, delay->id));
        }
        common = own;
      }
    }
  }
  if (common == 0) return;
  for (auto* extra : getOfChannels<f64>(attribute::inputExtraDelay, names, status)) {
    extra->setValueAndCommit(kExpert, common, status);
  }
}
}  // namespace nOSTRAX100
