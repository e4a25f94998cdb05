#pragma once
// The accessory manager that a calibration manager makes when it is first asked for one, and keeps.
#include "platform/qxmdbgu/errors.h"
#include "qxmior/accessories/calAccessoryManager.h"

namespace nOSTRA100 {
template <class Manager>
class tAccessoryOnRequest {
 public:
  Object* get(nQXMRL120::tDriverProxy* device, const nOSTRALP100::tDeviceCaps* caps, Status& status) {
    if (!device || !caps) raise(status, {code::notFound});
    if (status.isFatal()) return nullptr;
    const Guid id = device->getDeviceGUID(status);
    if (!manager || owner != id) {
      auto made = std::make_unique<Manager>();
      made->initialize(*device, *caps, status);
      if (status.isFatal()) return nullptr;
      manager = std::move(made);
      owner = id;
    }
    return manager->___ORBGetTObject();
  }
  Manager* find() const { return manager.get(); }  // null: nobody asked

 private:
  std::unique_ptr<Manager> manager;
  Guid owner;
};
}  // namespace nOSTRA100
