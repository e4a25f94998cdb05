/*
 * Answers attribute lookups for a task that spans at least two devices. Initialization makes a
 * shadow, one value for the whole task, for those table rows that some device supports. Lookups
 * for a master's timing attribute, and the plain timing list, try the shadows first and ask the
 * devices' timing experts if there is none; buffer and device lookups go to the device experts.
 * Experts are fetched from the task again on each lookup and masters are read at that moment, so a
 * new choice of master counts at once. The two trigger wish functions stand apart: they compare
 * and copy user settings between devices as exported bytes.
 */
#include "qxmiox/sync/shadowedTimingAttributes.h"

#include <algorithm>

#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tShadowedTimingAttributes";
const auto kClass = registered<tShadowedTimingAttributes>("nOSTRAX100::tShadowedTimingAttributes");

using tShadow = std::unique_ptr<tAttributeBase>;

// Numbers begin with the default of the devices, texts and lists empty.
template <class T>
tShadow createShadow(i32 id, iAttribute* ofDevice, iTaskFacade* owner, Status& status) {
  T initial{};
  if constexpr (std::is_arithmetic_v<T>) {
    // Without a fitting device attribute the value stays zero. Names and lists skip the cast, so
    // for them the type on the device is not checked here.
    const auto* a = castAttribute<tAttribute<T>>(ofDevice, status);
    if (a) initial = a->defaultValue;
  }
  auto shadow = std::make_unique<tAttribute<T>>(id);
  shadow->owner = owner;
  shadow->initializeValues(initial, status);
  return shadow;
}

// The function pointer hides the type of the value, so that one loop can create shadows of
// different types.
struct tShadowed {
  i32 id = 0;
  tShadow (*create)(i32 id, iAttribute* ofDevice, iTaskFacade* owner, Status& status) = nullptr;
};
// Rows that no device supports are skipped, so a place in this table is not a place in the list of
// shadows.
constexpr tShadowed kShadowed[] = {
    // in the order of their export
    {attribute::sampleClockSource, createShadow<Name>},
    {attribute::startTriggerTerminal, createShadow<Name>},
    {attribute::referenceTriggerTerminal, createShadow<Name>},
    {attribute::syncPulseTerminal, createShadow<Name>},
    {attribute::startTriggerOutputTerminals, createShadow<std::vector<Name>>},
    {attribute::referenceTriggerOutputTerminals, createShadow<std::vector<Name>>},
    {attribute::timebase20MHzOutputTerminals, createShadow<std::vector<Name>>},
    {attribute::sampleClockOutputTerminals, createShadow<std::vector<Name>>},
    {5767, createShadow<std::vector<Name>>},
    {6393, createShadow<std::vector<Name>>},
    {8609, createShadow<std::vector<Name>>},
    {attribute::syncPulseOutputTerminals, createShadow<std::vector<Name>>},
    {attribute::referenceClock10MHzOutputTerminals, createShadow<std::vector<Name>>},
    {attribute::timingSource, createShadow<i32>},
    {attribute::pretriggerSamples, createShadow<u32>},
    {attribute::timingSourceParameter, createShadow<u32>},
    {attribute::timingEngine, createShadow<u32>},
    {attribute::sampleClockRate, createShadow<f64>},
    {attribute::engineDelay, createShadow<f64>},
    {attribute::commonEngineDelay, createShadow<f64>},
};

// Serves two purposes: these ids are looked up on the master of the reference trigger, and their
// user values are shared among the devices. An id added here changes both.
std::span<const i32> getReferenceTriggerIDs() {
  using namespace attribute;
  // clang-format off
  static constexpr i32 kIDs[] = {
      1415, 1425, 1426, 5251, 5252, 5635, 5966, 6232, 6233, 6234, 6235, 6518, 6519, 8642, 8830, 8831,
      referenceTriggerOutputTerminals, referenceTriggerType, referenceTriggerHysteresis, referenceTriggerLevel,
      referenceTriggerSlope, referenceTriggerAnalogSource, referenceTriggerWindowSource,
      referenceTriggerWindowCondition, referenceTriggerWindowBottom, referenceTriggerWindowTop, referenceTriggerEdge,
      referenceTriggerSource, pretriggerSamples, referenceTriggerWindowCoupling, referenceTriggerCoupling};
  // clang-format on
  return kIDs;
}
bool isOfReferenceTrigger(i32 id) {
  const auto ids = getReferenceTriggerIDs();
  return std::ranges::find(ids, id) != ids.end();
}

// Turns a missing attribute into an error that names its id, and passes a found one through, so a
// lookup can be wrapped in one expression.
iAttribute* require(iAttribute* found, i32 id, u32 line, Status& status) {
  if (!found) raise(status, {code::attributeNotAvailable, kSource, line}, property(report::attribute, id));
  return found;
}

// One attribute of each expert, or an empty list on an error.
void collectAll(const auto& experts, std::vector<iAttribute*>& list, Status& status, const auto& get) {
  // Entry i belongs to expert i. If the second of three lookups fails, its null is appended, the
  // loop ends and the list is emptied, so callers get no partial result.
  list.clear();
  for (u32 i = 0; i < experts.size() && status.isNotFatal(); ++i) list.push_back(get(i));
  if (status.isFatal()) list.clear();
}

iAttribute* getOfBuffer(const std::vector<iDeviceExpertAccessor*>& experts, u32 index, i32 id, const Wide& context,
                        Status& status) {
  // Also catches a master that was not chosen: kNone is greater than any possible place.
  if (index >= experts.size()) raise(status, {code::internalInconsistency, kSource, 1361});
  if (status.isFatal()) return nullptr;
  iAttribute* found = nullptr;
  if (auto* buffer = interfaceOf<iBufferExpert>(*experts[index], status)) {
    found = context.empty() ? buffer->getAttribute(id, status) : buffer->getAttributeWithContext(id, context, status);
  } else if (context.empty()) {
    // The device expert stands in for a missing buffer expert only without a context. With one,
    // nothing is found, and the error below reports id and context.
    found = experts[index]->getAttribute(id, status);
  }
  if (found || context.empty()) return require(found, id, 1403, status);
  raise(status, {code::attributeNotAvailable, kSource, 1403}, property(report::attribute, id),
        item(report::context, context));
  return nullptr;
}

iAttribute* getOfTiming(const std::vector<iTimingExpert*>& timings, u32 index, i32 id, const Wide& context,
                        Status& status) {
  const bool hasContext = !context.empty();
  if (index >= timings.size()) raise(status, {code::internalInconsistency, kSource, hasContext ? 1326u : 1291u});
  if (status.isFatal()) return nullptr;
  iTimingExpert* timing = timings[index];
  iAttribute* found = nullptr;
  // An entry may be null for a device without a timing expert; that ends in the same error as an
  // attribute that is not there.
  if (timing)
    found = hasContext ? timing->getAttributeWithContext(id, context, status) : timing->getAttribute(id, status);
  return require(found, id, hasContext ? 1341 : 1305, status);
}
}  // namespace

// Errors stay in the local status: a device that lacks the attribute has no wish, and the caller
// goes on.
static std::vector<std::byte> getWish(const tSyncDevice& device, i32 id) {  // empty: none
  Status absent;
  std::vector<std::byte> wish;
  nQXORB100::tArrayObjectWriter writer(wish);
  if (const iAttribute* own = device.get(id, absent)) own->exportUserDesiredValue(writer, absent);
  return wish;
}

// Empty wishes are recorded too and replace older ones. That is how a later comparison can tell a
// reset from a value that was never set.
void noteTriggerWishes(const tSyncDevices& devices, tTriggerWishes& known) {
  for (const i32 id : getReferenceTriggerIDs())
    for (const tSyncDevice& device : devices) known[{id, device.id}] = getWish(device, id);
}

void shareTriggerWishes(const tSyncDevices& devices, u32 master, tTriggerWishes& known) {
  // Without a present master nothing is shared, and what is known stays as it was.
  if (master >= devices.size()) return;
  for (const i32 id : getReferenceTriggerIDs()) {
    std::vector<std::byte> wish = getWish(devices[master], id);
    // Say master A and device B were both known with X. If A is now empty and B still has X, B's
    // wish is old, none is found, and B is reset as well. If B has Y, that is new, and all get Y.
    const bool isReset = wish.empty() && !known[{id, devices[master].id}].empty();
    // Does not run if the master has a wish. Otherwise the first device in task order with a wish
    // that counts wins.
    for (auto device = devices.begin(); device != devices.end() && wish.empty(); ++device) {
      auto other = getWish(*device, id);
      if (!isReset || other != known[{id, device->id}]) wish = std::move(other);
    }
    for (const tSyncDevice& device : devices) {
      // A fresh status for each device, so that one that refuses the value doesn't keep the others
      // from getting it.
      Status refused;
      auto* own = dynamic_cast<tAttributeBase*>(device.get(id, refused));
      if (own && !wish.empty()) {
        // Each import needs its own reader, since it has to start at the first byte again.
        nQXORB100::tArrayObjectReader reader(wish);
        reader.readI32(refused.code);  // the id
        own->importUserDesiredValue(reader, refused);
      } else if (own && isUserSet(*own)) {
        own->resetToDefault(refused);
      }
    }
  }
  // Read back from the devices rather than taken from the wish, so a device that refused is known
  // with what it really has.
  noteTriggerWishes(devices, known);
}

// Fetched anew on each call, not kept. With a fatal status the task is not asked and the list is
// empty.
tShadowedTimingAttributes::tExperts tShadowedTimingAttributes::getExperts(Status& status) const {
  tExperts experts;
  if (!task) status.mergeCode(code::notFound);  // made by name, never initialized
  if (status.isNotFatal()) task->getDeviceExperts(experts, status);
  return experts;
}
tShadowedTimingAttributes::tTimings tShadowedTimingAttributes::getTimings(Status& status) const {
  tTimings timings;
  if (!task) status.mergeCode(code::notFound);
  if (status.isNotFatal()) task->getTimingExperts(timings, status);
  return timings;
}

// Keeps pointers to the task and the masters, so both must outlive the lookups. An error on the
// way drops the shadows, but not these pointers.
void tShadowedTimingAttributes::initialize(nQXMAS100::iTask& given, const tMasters& chosen, Status& status) {
  clear();
  if (status.isFatal()) return;
  task = &given;
  masters = &chosen;
  const tTimings timings = getTimings(status);
  if (timings.empty()) raise(status, {code::noTimingExpert, kSource, 61});
  if (timings.size() == 1) raise(status, {code::notSupported, kSource, 66});  // a single device has values enough
  auto* owner = interfaceOf<iTaskFacade>(given, status);
  if (!owner) status.mergeCode(code::wrongClass);

  for (const tShadowed& row : kShadowed) {
    iAttribute* ofDevice = nullptr;
    for (iTimingExpert* timing : timings) {
      // The first device that has the attribute gives the default; those after it are not asked.
      if (timing && !ofDevice && status.isNotFatal()) ofDevice = timing->getAttribute(row.id, status);
    }
    if (ofDevice && status.isNotFatal()) shadows.push_back(row.create(row.id, ofDevice, owner, status));
  }
  // All or nothing: an error in one row drops the shadows of the rows before it.
  if (status.isFatal()) clear();
}

void tShadowedTimingAttributes::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) const {
  for (const auto& shadow : shadows) {
    if (status.isNotFatal()) shadow->exportUserDesiredValue(target, status);
  }
}

iAttribute* tShadowedTimingAttributes::getAttribute(i32 id, Status& status) {
  const auto found = std::ranges::find(shadows, id, [](const auto& shadow) { return shadow->id; });
  // Null also comes back on a fatal status, so it alone doesn't prove that there is no shadow. The
  // shadow stays owned here and is gone after clear().
  return status.isFatal() || found == shadows.end() ? nullptr : found->get();
}

// Refuses every id, since a buffer attribute has no single value for the task. The error lists the
// devices, so that one can be chosen.
iAttribute* tShadowedTimingAttributes::getBufferAttribute(i32, const Wide&, Status& status) {
  std::vector<nQXMAS100::tDeviceRecord> devices;
  if (task) task->getDeviceRecords(devices, status);
  raise(status, {code::bufferAttributePerDevice, kSource, 488}, [&](Description& d, Status& s) {
    for (const auto& device : devices) item(report::device, device.deviceGUID)(d, s);
  });
  return nullptr;
}
void tShadowedTimingAttributes::getBufferAttributePtrList(i32 id, const Wide& context, tList& list, Status& status) {
  if (status.isFatal()) return;
  const tExperts experts = getExperts(status);
  collectAll(experts, list, status, [&](u32 i) { return getOfBuffer(experts, i, id, context, status); });
}
iAttribute* tShadowedTimingAttributes::getClockMasterBufferAttribute(i32 id, const Wide& context, Status& status) {
  const tExperts experts = getExperts(status);
  // The status must be tested first: the masters are set together with the task, and without a
  // task getExperts() has failed.
  return status.isFatal() ? nullptr : getOfBuffer(experts, masters->clock, id, context, status);
}

void tShadowedTimingAttributes::getDeviceAttributePtrListWithContext(i32 id, const Wide& context, tList& list,
                                                                     Status& status) {
  if (status.isFatal()) return;
  const tExperts experts = getExperts(status);
  collectAll(experts, list, status,
             [&](u32 i) { return require(experts[i]->getAttributeWithContext(id, context, status), id, 650, status); });
}
void tShadowedTimingAttributes::getDeviceAttributePtrList(i32 id, tList& list, Status& status) {
  if (status.isFatal()) return;
  const tExperts experts = getExperts(status);
  collectAll(experts, list, status,
             [&](u32 i) { return require(experts[i]->getAttribute(id, status), id, 598, status); });
}
// Devices without the attribute are left out, and it is an error only if none has it. With three
// devices of which the second lacks it, the list has two entries, so places don't match devices.
void tShadowedTimingAttributes::getAvailableDeviceAttributePtrList(i32 id, tList& list, Status& status) {
  if (status.isFatal()) return;
  list.clear();
  for (iDeviceExpertAccessor* expert : getExperts(status)) {
    if (iAttribute* found = expert->getAttribute(id, status)) list.push_back(found);
  }
  require(list.empty() ? nullptr : list[0], id, 704, status);
}

void tShadowedTimingAttributes::getTimingAttributePtrListWithContext(i32 id, const Wide& context, tList& list,
                                                                     Status& status) {
  if (status.isFatal()) return;
  if (!context.empty()) {
    raise(status, {code::contextNotSupported, kSource, 782}, property(report::attribute, id));
  }
  // Goes past the shadows to the values of the devices. After the error above, getTimings()
  // returns nothing and the list ends up empty.
  const tTimings timings = getTimings(status);
  collectAll(timings, list, status, [&](u32 i) { return getOfTiming(timings, i, id, {}, status); });
}
void tShadowedTimingAttributes::getTimingAttributePtrList(i32 id, tList& list, Status& status) {
  if (status.isFatal()) return;
  // A shadow gives a list of one entry, however many devices there are.
  if (iAttribute* shadow = getAttribute(id, status)) return list.assign({shadow});
  getTimingAttributePtrListWithContext(id, {}, list, status);
}

iAttribute* tShadowedTimingAttributes::getOfMaster(u32 master, i32 id, const Wide& context, Status& status) {
  // A shadow wins whatever the master and the context are; both matter only for values of the
  // devices.
  if (iAttribute* shadow = getAttribute(id, status)) return shadow;
  const tTimings timings = getTimings(status);
  return status.isFatal() ? nullptr : getOfTiming(timings, master, id, context, status);
}
iAttribute* tShadowedTimingAttributes::getClockMasterTimingAttributeWithContext(i32 id, const Wide& context,
                                                                                Status& status) {
  // Before initialization there is no task either, so the lookup ends with notFound before kNone
  // is used as a place.
  return getOfMaster(masters ? masters->clock : tMasters::kNone, id, context, status);
}
iAttribute* tShadowedTimingAttributes::getClockMasterTimingAttribute(i32 id, Status& status) {
  return getClockMasterTimingAttributeWithContext(id, {}, status);
}
iAttribute* tShadowedTimingAttributes::getTriggerMasterTimingAttributeWithContext(i32 id, const Wide& context,
                                                                                  Status& status) {
  const tMasters chosen = masters ? *masters : tMasters{};
  // The two triggers can have different masters: referenceTriggerLevel is asked of the reference
  // trigger's master, an id outside that list of the other one.
  return getOfMaster(isOfReferenceTrigger(id) ? chosen.referenceTrigger : chosen.trigger, id, context, status);
}
iAttribute* tShadowedTimingAttributes::getTriggerMasterTimingAttribute(i32 id, Status& status) {
  return getTriggerMasterTimingAttributeWithContext(id, {}, status);
}
}  // namespace nOSTRAX100
