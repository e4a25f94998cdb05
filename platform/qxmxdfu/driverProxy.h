#pragma once
// The driver channel of a device.
#include "platform/qxmxdfu/block.h"

namespace zcs {
struct tObject;
}

namespace nQXMRL120 {
class tDriverProxy {
 public:
  tDriverProxy(const Guid& device, std::string_view hostname, Status&);
  tDriverProxy(const Guid& device, Status&);  // this computer
  virtual ~tDriverProxy() = default;
  virtual std::unique_ptr<tDriverProxy> clone(Status&) const;
  virtual void control(u32 command, Block* input, Block* output, Status&);
  virtual Guid getDeviceGUID(Status&) const;
  virtual std::string getHostname(Status&) const;

 private:
  Guid device;
  std::string hostname;
};

class tDeviceIdentifier {
 public:
  tDeviceIdentifier() = default;
  explicit tDeviceIdentifier(const Guid& device) : device(device) {}
  void setDeviceHostName(std::string_view value) { hostname = value; }
  const Wide& getDeviceName() const { return name; }  // empty until the query succeeded
 private:
  friend struct tDeviceIdentifierManager;
  Guid device;
  std::string hostname;
  Wide name;
};
struct tDeviceIdentifierManager {
  static void queryDeviceIdentifierByDeviceGUID(tDeviceIdentifier& identifier, Status&);
};
}  // namespace nQXMRL120
namespace nQXMRL100 {
using tDriverProxy = nQXMRL120::tDriverProxy;
}

namespace modules {  // the seam to the simulated modules
class iModule {
 public:
  virtual ~iModule() = default;
  virtual const Guid& getGUID() const = 0;
  virtual const Wide& getName() const = 0;             // "Dev1"
  virtual const std::string& getHostname() const = 0;  // empty: this computer
  virtual void control(u32 command, Block* input, Block* output, Status&) = 0;
  virtual void describe(zcs::tObject&) const {}  // class and attributes for the configuration store, asked at plugIn
};
// Also writes its object into the configuration store. Names are unique over all hosts: std::invalid_argument when
// another module in a slot has this one.
void plugIn(std::shared_ptr<iModule> device);
void unplug(const Guid& device);                    // the store keeps the object
std::shared_ptr<iModule> find(const Guid& device);  // null when there is none

u64 countUnplugs();                  // of all devices so far
u64 lastUnplug(const Guid& device);  // its place in that count; 0: never
}  // namespace modules
