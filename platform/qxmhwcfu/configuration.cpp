/*
 * Answers questions about devices out of the configuration store. The small objects keep at most a
 * device's GUID and look the device up again whenever they need its data, so one that has left the
 * store gives resultUnavailable instead of old values. Callers go from openStorage over
 * getDeviceObject and getCapabilityByCLSID to getInterface, which yields the calibration data.
 * Calibration writes change the store's object, while save and discard of the storage are passed
 * on to the store as a whole.
 */
#include "platform/qxmhwcfu/configuration.h"

#include <algorithm>
#include <cstring>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/driverProxy.h"
#include "platform/qxvdxfu/strings.h"
#include "platform/zcs/store.h"

namespace nQXMHWCF100 {
namespace {
class tCalibrationData : public iCalibrationData {
 public:
  explicit tCalibrationData(const Guid& device) : device(device) {}
  i32 write(u32 size, const void* bytes) override {
    zcs::tStore& store = zcs::tStore::open();
    std::lock_guard lock(store.writerLock);  // nobody else may change the object between reading and writing it
    auto object = store.find(device);
    if (!object) return resultUnavailable;
    const auto* first = static_cast<const std::byte*>(bytes);
    // The new bytes replace the whole blob, so a shorter write leaves no tail of the old one, and
    // size 0 empties it.
    object->calibrationBlob.assign(first, first + size);
    store.write(device, std::move(*object));
    return 0;
  }
  i32 read(u32 capacity, void* buffer, u32& size) override {
    const auto object = zcs::tStore::open().find(device);
    if (!object) return resultUnavailable;
    // The full size is set first, so that capacity 0 can answer it without touching the buffer.
    // Otherwise size becomes the count copied: a blob of 100 bytes read with capacity 40 gives
    // size 40 and result 0, with no sign of the cut.
    size = static_cast<u32>(object->calibrationBlob.size());
    if (capacity == 0) return 0;
    size = std::min(size, capacity);
    // An empty blob may have a null data pointer, which memcpy must not get even for zero bytes.
    if (size) std::memcpy(buffer, object->calibrationBlob.data(), size);
    return 0;
  }

 private:
  const Guid device;
};

class tCapability : public iCapability {
 public:
  explicit tCapability(const Guid& device) : device(device) {}
  i32 getInterface(u32 id, std::shared_ptr<iCalibrationData>& data) override {
    // The result is 0 for other ids too, so a caller has to test the pointer and not the result.
    if (id == calibrationBlobInterface) data = std::make_shared<tCalibrationData>(device);
    return 0;
  }

 private:
  const Guid device;
};

class tDeviceObject : public iDeviceObject {  // properties are attributes of the store's object
 public:
  explicit tDeviceObject(const Guid& device) : device(device) {}
  i32 getProperty(u32 id, u32& value) override { return get(id, value); }
  i32 getPropertyU64(u32 id, u64& value) override { return get(id, value); }
  i32 getGUID(Guid& value) override {
    value = device;
    return 0;
  }
  i32 getStorage(std::shared_ptr<IzcsStorage>& storage) override {
    storage = openStorage();
    return 0;
  }

 private:
  // Serves both widths: a stored u32 is widened for the u64 property. A missing attribute, or one
  // of another type, leaves value alone and still gives 0, so callers must set a default first.
  i32 get(u32 id, auto& value) {
    const auto object = zcs::tStore::open().find(device);
    if (!object) return resultUnavailable;
    const auto found = object->attributes.find(static_cast<i32>(id));
    if (found == object->attributes.end()) return 0;
    if (const u32* number = std::get_if<u32>(&found->second)) value = *number;
    return 0;
  }
  const Guid device;
};

class tStorage : public IzcsStorage {
 public:
  i32 getDeviceObject(const Guid& device, tDeviceObjectRef& object) override {
    // Existence is tested at this moment only. If the device goes later, the object still answers
    // its GUID, but its properties become unavailable.
    if (!zcs::tStore::open().find(device)) return resultUnavailable;
    object = std::make_shared<tDeviceObject>(device);
    return 0;
  }
  i32 save() override { return zcs::tStore::open().save() ? 0 : resultUnavailable; }
  i32 discard() override {
    zcs::tStore::open().discard();
    return 0;
  }
};
}  // namespace

std::shared_ptr<IzcsStorage> openStorage() { return std::make_shared<tStorage>(); }

Guid findDevice(std::u16string_view name) {
  Guid absent;
  for (const auto& [id, object] : zcs::tStore::open().read()) {
    // A module has a class and no parent; anything else in the store may bear the same name and is
    // passed over.
    const bool isModule = !object.classID.isZero() && object.parent.isZero();
    if (!isModule || nQXVDXS100::compareFolded(object.name, name) != 0) continue;
    if (modules::find(id)) return id;
    // Remembered only in case no module of that name is present. If the first "Dev1" is absent and
    // the second is plugged in, the second is returned; if both are absent, the one read last
    // wins.
    absent = id;
  }
  return absent;
}

u32 tDeviceConfiguration::getProductNumber(const Guid& device, Status& status) {
  u32 number = 0;
  if (status.isFatal()) return number;
  // Only a device missing from the store is an error. One without a product number gives 0 and
  // leaves the status alone.
  if (tDeviceObject(device).getProperty(deviceProperty::productID, number) < 0)
    raise(status, {code::configurationUnavailable}, item(report::device, device));
  return number;
}

void tDeviceConfiguration::getDeviceIdentifier(const Guid& device, Wide& name, Status& status) {
  if (status.isFatal()) return;
  const auto object = zcs::tStore::open().find(device);
  if (!object) return raise(status, {code::configurationUnavailable}, item(report::device, device));
  name = object->name;
}

tMHWConfiguration* tMHWConfiguration::initialize(const Wide&, u32, Status& status) {
  return initialize2(openStorage(), status);  // one store serves every host
}

tMHWConfiguration* tMHWConfiguration::initialize2(std::shared_ptr<IzcsStorage> storage, Status& status) {
  if (!storage) status.mergeCode(code::notFound);
  // An earlier error gives null as well. The caller ends the object with finalize, because the
  // destructor is private.
  return status.isFatal() ? nullptr : new tMHWConfiguration(std::move(storage));
}

bool tMHWConfiguration::getCapabilityByCLSID(iDeviceObject& object, const Guid& classID,
                                             std::shared_ptr<iCapability>& capability, Status& status) {
  Guid device;
  // No error is raised here, so false alone doesn't tell an unknown class from an earlier error or
  // a missing GUID.
  if (status.isFatal() || classID != kCalibrationCapability || object.getGUID(device) < 0) return false;
  capability = std::make_shared<tCapability>(device);
  return true;
}
}  // namespace nQXMHWCF100
