#pragma once
// Hardware configuration: device objects and physical channels.
#include "platform/qxmdbgu/status.h"

namespace nQXMHWCF100 {
struct IzcsStorage;
struct iCalibrationData {
  virtual ~iCalibrationData() = default;
  virtual i32 write(u32 size, const void*) = 0;
  virtual i32 read(u32 capacity, void* buffer, u32& size) = 0;
};  // at most `capacity` bytes, from the start; 0: size only
struct iCapability {
  virtual ~iCapability() = default;
  virtual i32 getInterface(u32 id, std::shared_ptr<iCalibrationData>&) = 0;
};  // id 0xE2C00014
struct iDeviceObject {
  virtual ~iDeviceObject() = default;
  virtual i32 getProperty(u32 id, u32& value) = 0;
  virtual i32 getPropertyU64(u32 id, u64& value) = 0;
  virtual i32 getGUID(Guid&) = 0;
  virtual i32 getStorage(std::shared_ptr<IzcsStorage>&) = 0;
};
using tDeviceObjectRef = std::shared_ptr<iDeviceObject>;
struct IzcsStorage {
  virtual ~IzcsStorage() = default;
  virtual i32 getDeviceObject(const Guid&, tDeviceObjectRef&) = 0;
  virtual i32 save() = 0;
  virtual i32 discard() = 0;
};

class tDeviceConfiguration {
 public:
  u32 getProductNumber(const Guid&, Status&);
  void getDeviceIdentifier(const Guid&, Wide& name, Status&);
};
class tMHWConfiguration {
 public:
  static tMHWConfiguration* initialize(const Wide& host, u32 zero, Status&);
  static tMHWConfiguration* initialize2(std::shared_ptr<IzcsStorage>, Status&);
  std::shared_ptr<IzcsStorage> getStorage(Status&);
  tDeviceConfiguration& getDeviceConfiguration();
  static bool getCapabilityByCLSID(iDeviceObject&, const Guid& classID, std::shared_ptr<iCapability>&,
                                   Status&);  // false: no such capability
  void finalize(Status&);                     // the object is gone
};

struct tPhysicalChannelInfo {
  Wide name;
  std::vector<i32> terminalConfigurations;
  std::string deviceExpertClass;
  Guid deviceGUID;
  std::vector<u32> usageTypes;
  u32 flag = 0, kind = 0;  // kind 0 connector, 1 and 2 internal
  std::array<u32, 4> numbers{};
  u32 isLine = 0, isPort = 0, portValue1 = 0, portValue2 = 0;  // digital entries only
  std::vector<Wide> expansion, aliases;
};
struct iPhysicalChannelSupplier : virtual Object {
  virtual void supplyPhysicalChannels(const Guid&, std::vector<tPhysicalChannelInfo>&, tMHWConfiguration&, Status&) = 0;
};
struct tParentChannelEntry {
  Guid device;
  std::vector<Wide> physicalChannelNames;
  std::string deviceExpertClass;
};
struct iParentPhysicalChannelMapper : virtual Object {
  virtual void mapParentChannel(tMHWConfiguration&, const tParentChannelEntry&, std::vector<tParentChannelEntry>& out,
                                Status&) = 0;
};
}  // namespace nQXMHWCF100
