#include "platform/qxvdxfu/storageSession.h"

#include "platform/names.h"
#include "platform/os/system.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/strings.h"
#include "platform/zcs/store.h"

namespace nQXMS100 {
struct iStorageSession {
  tURL url;
};

namespace {
zcs::tStore& store() { return zcs::tStore::open(); }

std::optional<zcs::tObject> find(const Guid& id, Status& status) {
  if (status.isFatal()) return std::nullopt;
  auto object = store().find(id);
  if (!object) raise(status, {code::notFound}, item(report::device, id));
  return object;
}

template <class T, class Stored = T>
T getAttribute(const Guid& object, i32 id, Status& status) {
  const auto found = find(object, status);
  if (!found) return {};
  const auto attribute = found->attributes.find(id);
  if (attribute != found->attributes.end())
    if (const auto* value = std::get_if<Stored>(&attribute->second)) return *value;
  raise(status, {code::notFound}, item(report::device, object), property(report::attribute, id));
  return {};
}

void setAttribute(const Guid& id, i32 attribute, zcs::tAttributeValue value, Status& status) {
  auto object = find(id, status);
  if (!object) return;
  object->attributes.insert_or_assign(attribute, std::move(value));
  store().write(id, std::move(*object));
}

void requireSession(const iStorageSession* session, Status& status) {
  if (!session) status.mergeCode(code::notFound);
}
}  // namespace

void tURL::getIPv4NetworkAddressPortion(Wide& address, Status& status) const {
  if (status.isFatal()) return;
  const std::string own = os::hostName();
  const Name name(host);
  const bool isHere = name.empty() || name == u"localhost" || name == Wide(own.begin(), own.end());
  address = isHere ? Wide(u"127.0.0.1") : host;
}

iStorageSession* tStorageSessionBuilderAndBroker::getSession(const tURL& url, Status& status) {
  return status.isFatal() ? nullptr : new iStorageSession{url};
}
void tStorageSessionBuilderAndBroker::releaseSession(iStorageSession* session, Status&) { delete session; }

tStorageSessionReaderWithLock::tStorageSessionReaderWithLock(iStorageSession* session)
    : lock(store().writerLock), session(session) {}

tURL tStorageSessionReaderWithLock::getHostURL(Status& status) {
  requireSession(session, status);
  return status.isFatal() ? tURL() : session->url;
}
Guid tStorageSessionReaderWithLock::getClassIDForObject(const Guid& id, Status& status) {
  requireSession(session, status);
  const auto object = find(id, status);
  return object ? object->classID : Guid{};
}
Guid tStorageSessionReaderWithLock::getParent(const Guid& id, Status& status) {
  requireSession(session, status);
  const auto object = find(id, status);
  return object ? object->parent : Guid{};
}
Wide tStorageSessionReaderWithLock::getName(const Guid& id, Status& status) {
  requireSession(session, status);
  const auto object = find(id, status);
  return object ? object->name : Wide{};
}

Wide tStorageSessionWriterWithLock::getStringAttribute(const Guid& object, i32 id, Status& status) {
  requireSession(session, status);
  return getAttribute<Wide, zcs::tText>(object, id, status);
}
u32 tStorageSessionWriterWithLock::getU32Attribute(const Guid& object, i32 id, Status& status) {
  requireSession(session, status);
  return getAttribute<u32>(object, id, status);
}
void tStorageSessionWriterWithLock::setStringAttribute(const Guid& object, i32 id, const Wide& value, Status& status) {
  requireSession(session, status);
  setAttribute(object, id, value, status);
}
void tStorageSessionWriterWithLock::setU32Attribute(const Guid& object, i32 id, u32 value, Status& status) {
  requireSession(session, status);
  setAttribute(object, id, value, status);
}
void tStorageSessionWriterWithLock::setBoolAttribute(const Guid& object, i32 id, bool value, Status& status) {
  requireSession(session, status);
  setAttribute(object, id, value, status);
}
void tStorageSessionWriterWithLock::deleteObject(const Guid& id, u32, Status& status) {
  requireSession(session, status);
  if (find(id, status)) store().remove(id);
}
void tStorageSessionWriterWithLock::save(Status& status) {
  requireSession(session, status);
  if (status.isNotFatal() && !store().save()) raise(status, {code::configurationUnavailable});
}

Guid nStorageSessionAccessory::getConnectedAccessory(tStorageSessionReaderWithLock& reader, const Guid& device,
                                                     u32 index, Status& status) {
  reader.getName(device, status);  // an unknown device is an error, one without accessory is not
  if (status.isFatal()) return {};
  for (const auto& [id, object] : store().read())
    if (object.parent == device && index-- == 0) return id;
  return {};
}

Guid nStorageSessionAccessory::createAccessory(tStorageSessionWriterWithLock& writer, const Guid& classID,
                                               const Guid& device, u32 index, Status& status) {
  const Wide productType = writer.getName(classID, status);
  const u32 productID = writer.getU32Attribute(classID, attribute::accessoryClassProductID, status);
  writer.getName(device, status);
  if (status.isFatal()) return {};
  Guid id = device;  // free for accessories: the ids of modules end with zeros
  id.bytes.back() = static_cast<u8>(index + 1);
  store().write(
      id, {.classID = classID,
           .parent = device,
           .name = productType,
           .attributes = {{attribute::accessoryStoreName, productType}, {attribute::accessoryProductID, productID}}});
  return id;
}

i32 tCapabilitiesAccessor::getClassI32Attribute(const tURL&, const Guid& classID, i32 id, Status& status) {
  return static_cast<i32>(getAttribute<u32>(classID, id, status));
}
u32 tCapabilitiesAccessor::getClassU32Attribute(const tURL&, const Guid& classID, i32 id, Status& status) {
  return getAttribute<u32>(classID, id, status);
}
Wide tCapabilitiesAccessor::getClassStringAttribute(const tURL&, const Guid& classID, i32 id, Status& status) {
  return getAttribute<Wide, zcs::tText>(classID, id, status);
}
void tCapabilitiesAccessor::getClassIDsFromProductType(const tURL&, const Wide& productType, std::vector<Guid>& ids,
                                                       Status& status) {
  if (status.isFatal()) return;
  for (const auto& [id, object] : store().read())  // only classes have no class
    if (object.classID.isZero() && Name(object.name) == productType) ids.push_back(id);
}
Wide tCapabilitiesAccessor::getProductTypeFromClassID(const tURL&, const Guid& classID, Status& status) {
  const auto found = find(classID, status);
  return found ? found->name : Wide{};
}
}  // namespace nQXMS100
