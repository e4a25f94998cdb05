#pragma once
// What the framework does when a device comes and goes.
#include "platform/qxmxdfu/driverProxy.h"

namespace nQXMRL120 {
class iDriverClient : public virtual Object {
 public:
  virtual void attach(tDriverProxy& device, Status&) = 0;  // keeps a clone
  virtual void sendControl16(Status&) = 0;
  virtual void startDevice(Status&) = 0;
  virtual Object* getInterface(const Class&, Status&) = 0;
};
class iDriverFinalizer : public virtual Object {
 public:
  virtual void finalizeDevice(tDriverProxy& device, Status&) = 0;
};
}  // namespace nQXMRL120
namespace nQXMRL100 {
class iDriverClientCompatibilityAdapter : public virtual Object {
 public:
  virtual void sendControl2(Status&) = 0;
  virtual void sendControl3(Status&) = 0;
};
class iDriverInitializer : public virtual Object {
 public:
  virtual void initializeDevice(tDriverProxy& device, Status&) = 0;
};
}  // namespace nQXMRL100

namespace nQXMRL120 {
class tDeviceHost {  // what the framework does for one device
 public:
  tDeviceHost(const Guid& device, Status&);  // add
  ~tDeviceHost();                            // remove, when it was not yet
  void remove(Status&);
  iDriverClient* getClient() const { return client.get(); }

 private:
  std::unique_ptr<tDriverProxy> proxy;
  std::unique_ptr<iDriverFinalizer> finalizer;
  std::unique_ptr<iDriverClient> client;
};
}  // namespace nQXMRL120
