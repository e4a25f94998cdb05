#pragma once
// Sessions of the configuration store.
#include "platform/qxmdbgu/status.h"

namespace nQXMS100 {
class tURL {  // where a store is
 public:
  explicit tURL(const Wide& host = {}) : host(host) {}
  void getIPv4NetworkAddressPortion(Wide&, Status&) const;  // this computer: "127.0.0.1"; else the given name

 private:
  Wide host;
};

struct iStorageSession;
struct tStorageSessionBuilderAndBroker {
  static iStorageSession* getSession(const tURL&, Status&);
  static void releaseSession(iStorageSession*, Status&);
};

// Reader and writer hold the store's lock while they live; a thread may open several. Without a session there are no
// objects. An unknown object, class or attribute is an error.
class tStorageSessionReaderWithLock {
 public:
  explicit tStorageSessionReaderWithLock(iStorageSession*);
  tURL getHostURL(Status&);
  Guid getClassIDForObject(const Guid&, Status&);
  Guid getParent(const Guid&, Status&);
  Wide getName(const Guid&, Status&);

 protected:
  std::unique_lock<std::recursive_mutex> lock;
  iStorageSession* session;
};
class tStorageSessionWriterWithLock : public tStorageSessionReaderWithLock {
 public:
  explicit tStorageSessionWriterWithLock(iStorageSession* session, u32 /*mode*/ = 1)
      : tStorageSessionReaderWithLock(session) {}
  Wide getStringAttribute(const Guid&, i32 id, Status&);
  u32 getU32Attribute(const Guid&, i32 id, Status&);
  void setStringAttribute(const Guid&, i32 id, const Wide&, Status&);
  void setU32Attribute(const Guid&, i32 id, u32, Status&);
  void setBoolAttribute(const Guid&, i32 id, bool, Status&);
  void deleteObject(const Guid&, u32 mode, Status&);
  void save(Status&);
};

namespace nStorageSessionAccessory {
// The zero GUID: none. An accessory that was marked as disconnected is found, too, lest it be stored twice.
Guid getConnectedAccessory(tStorageSessionReaderWithLock&, const Guid& device, u32 index, Status&);
Guid createAccessory(tStorageSessionWriterWithLock&, const Guid& classID, const Guid& device, u32 index, Status&);
}  // namespace nStorageSessionAccessory

struct tCapabilitiesAccessor {  // attributes of classes
  static i32 getClassI32Attribute(const tURL&, const Guid& classID, i32 id, Status&);
  static u32 getClassU32Attribute(const tURL&, const Guid& classID, i32 id, Status&);
  static Wide getClassStringAttribute(const tURL&, const Guid& classID, i32 id, Status&);
  static void getClassIDsFromProductType(const tURL&, const Wide& productType, std::vector<Guid>&, Status&);
  static Wide getProductTypeFromClassID(const tURL&, const Guid& classID, Status&);
};
}  // namespace nQXMS100
