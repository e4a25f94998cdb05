#pragma once
// The devices of one task as a synchronization strategy works on them: through the attributes of their timing experts.
#include <algorithm>

#include "platform/qxvdxfu/ranges.h"
#include "platform/qxvdxfu/synchronization.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
// A strategy's value replaces that of the user. One that the user chose himself stays his, so that the next
// verification finds his choice again.
template <class T>
void forceValue(tAttribute<T>& a, const std::type_identity_t<T>& value, Status& status) {
  if (isUserSet(a) && a.desired == value) return;
  if (isUserSet(a)) a.resetToDefault(status);
  a.setValueAndCommit(kExpert, value, status);
}

// Undoes it, before what is no longer needed stands in the way of what the user wants now.
template <class T>
void takeBack(tAttribute<T>* a, Status& status) {
  if (a && a->valueState == kExpert) a->resetToDefault(status);
}

// What an attribute's range accepts, when it is of the given kind; null otherwise.
template <class Record, class T>
const Record* findRange(const tAttribute<T>& a, Status& status) {
  const bool isOfKind = a.range && a.range == tRangeFactory::getRangeInstancePtr(Record{}, status);
  return isOfKind ? static_cast<const Record*>(a.rangeRecord) : nullptr;
}

struct tSyncDevice {
  Guid id;
  iDeviceExpertAccessor* expert = nullptr;
  iTimingExpert* timing = nullptr;  // null: nothing to synchronize, and no attributes

  iAttribute* get(i32 attribute, Status& status) const {
    return timing && status.isNotFatal() ? timing->getAttribute(attribute, status) : nullptr;
  }
  template <class T>
  tAttribute<T>* find(i32 attribute, Status& status) const {  // null: none of this type
    return dynamic_cast<tAttribute<T>*>(get(attribute, status));
  }
  template <class T>
  tAttribute<T>* need(i32 attribute, Status& status) const {  // null: an error
    return castAttribute<tAttribute<T>>(get(attribute, status), status);
  }
  template <class T>
  T read(i32 attribute, Status& status) const {
    return readAttribute<T>(get(attribute, status), status);
  }
  template <class T>
  void force(i32 attribute, const T& value, Status& status) const {  // skips a device without it
    if (get(attribute, status)) forceNeeded(attribute, value, status);
  }
  template <class T>
  void forceNeeded(i32 attribute, const T& value, Status& status) const {
    if (!get(attribute, status)) {
      raise(status, {code::attributeNotAvailable, "tDSABaseSyncStrategy", 30}, property(report::attribute, attribute));
    }
    if (auto* a = need<T>(attribute, status)) forceValue(*a, value, status);
  }
};
using tSyncDevices = std::vector<tSyncDevice>;  // in the order of the task

// Offers a value to each device that has the attribute. One that refuses keeps what it has.
template <class T>
void offerValue(const tSyncDevices& devices, i32 attribute, const T& value, u32 state = kExpert) {
  for (const tSyncDevice& device : devices) {
    Status dropped;
    if (auto* a = device.find<T>(attribute, dropped)) a->setValueAndCommit(state, value, dropped);
  }
}

// What is wanted of the devices in one attribute.
template <class T>
struct tCollected {
  std::vector<T> values;   // of each device
  bool areDefault = true;  // each is one of the defaults, or was forced by a strategy
};
template <class T>
tCollected<T> collect(const tSyncDevices& devices, i32 attribute, std::initializer_list<T> defaults, Status& status,
                      bool takesOwnDefault = false) {
  tCollected<T> all;
  const auto add = [&](const auto* a) {
    if (!a) return false;
    const T& wanted = a->desired;  // what came into force may name the device: "/Dev1/PXI_Trig3"
    all.areDefault &= a->valueState == kExpert || std::ranges::find(defaults, wanted) != defaults.end() ||
                      (takesOwnDefault && wanted == a->defaultValue);
    all.values.push_back(wanted);
    return true;
  };
  for (const tSyncDevice& device : devices) {
    iAttribute* found = device.get(attribute, status);
    bool isThere = add(dynamic_cast<tAttribute<T>*>(found));
    if constexpr (std::is_same_v<T, Name>) {  // names of channels are a type of their own
      using tChannelName = tAttribute<Name, tChannelNameAttributeSerializationStrategy>;
      isThere = isThere || add(dynamic_cast<tChannelName*>(found));
    }
    if (!isThere) raise(status, {code::notFound, "tBaseSyncStrategy", 1621});
    if (status.isFatal()) return all;
  }
  return all;
}
}  // namespace nOSTRAX100
