#include "platform/qxmxdfu/driverProxy.h"

#include "platform/names.h"
#include "platform/qxvdxfu/strings.h"
#include "platform/zcs/store.h"

namespace modules {
namespace {
struct tSlots {
  std::mutex guard;
  std::map<Guid, std::shared_ptr<iModule>> plugged;
  std::map<Guid, u64> unplugged;
  u64 unplugs = 0;
};
tSlots& slots() {
  static tSlots& all = *new tSlots;  // static objects of a component may still ask
  return all;
}

void requireFreeName(const iModule& device) {
  std::lock_guard lock(slots().guard);
  for (const auto& [id, other] : slots().plugged)
    if (id != device.getGUID() && nQXVDXS100::compareFolded(other->getName(), device.getName()) == 0)
      throw std::invalid_argument("another module has this name");
}
}  // namespace

void plugIn(std::shared_ptr<iModule> device) {
  const Guid id = device->getGUID();
  zcs::tObject object;
  object.name = device->getName();
  device->describe(object);
  zcs::tStore& store = zcs::tStore::open();
  std::lock_guard writer(store.writerLock);  // saving must not take over what a session is still writing
  requireFreeName(*device);
  if (auto known = store.find(id)) object.calibrationBlob = std::move(known->calibrationBlob);
  store.write(id, std::move(object));
  store.save();
  std::lock_guard lock(slots().guard);
  slots().plugged[id] = std::move(device);
}

void unplug(const Guid& device) {
  std::shared_ptr<iModule> gone;  // outlives the lock
  std::lock_guard lock(slots().guard);
  const auto found = slots().plugged.find(device);
  if (found == slots().plugged.end()) return;
  gone = std::move(found->second);
  slots().plugged.erase(found);
  slots().unplugged[device] = ++slots().unplugs;
}

std::shared_ptr<iModule> find(const Guid& device) {
  std::lock_guard lock(slots().guard);
  const auto found = slots().plugged.find(device);
  return found == slots().plugged.end() ? nullptr : found->second;
}

u64 countUnplugs() {
  std::lock_guard lock(slots().guard);
  return slots().unplugs;
}
u64 lastUnplug(const Guid& device) {
  std::lock_guard lock(slots().guard);
  const auto found = slots().unplugged.find(device);
  return found == slots().unplugged.end() ? 0 : found->second;
}
}  // namespace modules

namespace nQXMRL120 {
namespace {
std::shared_ptr<modules::iModule> findModule(const Guid& device, Status& status) {
  if (status.isFatal()) return nullptr;
  auto module = modules::find(device);
  if (!module) status.mergeCode(code::notFound);
  return module;
}
}  // namespace

tDriverProxy::tDriverProxy(const Guid& device, std::string_view hostname, Status& status)
    : device(device), hostname(hostname) {
  findModule(device, status);
}
tDriverProxy::tDriverProxy(const Guid& device, Status& status) : tDriverProxy(device, {}, status) {}

std::unique_ptr<tDriverProxy> tDriverProxy::clone(Status& status) const {
  return status.isFatal() ? nullptr : std::make_unique<tDriverProxy>(*this);
}
void tDriverProxy::control(u32 command, Block* input, Block* output, Status& status) {
  if (const auto module = findModule(device, status)) module->control(command, input, output, status);
}
Guid tDriverProxy::getDeviceGUID(Status& status) const { return status.isFatal() ? Guid{} : device; }
std::string tDriverProxy::getHostname(Status& status) const { return status.isFatal() ? std::string() : hostname; }

void tDeviceIdentifierManager::queryDeviceIdentifierByDeviceGUID(tDeviceIdentifier& identifier, Status& status) {
  if (const auto module = findModule(identifier.device, status)) identifier.name = module->getName();
}
}  // namespace nQXMRL120
