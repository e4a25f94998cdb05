#pragma once
// Hardware configuration: device objects, their calibration data and their physical channels. All of it is a view on
// the configuration store. Results of type i32 are negative on failure; an unknown id is no failure and leaves the
// output alone.
#include "platform/qxmdbgu/status.h"

namespace nQXMHWCF100 {
struct IzcsStorage;

struct iCalibrationData {
  virtual ~iCalibrationData() = default;
  virtual i32 write(u32 size, const void*) = 0;
  virtual i32 read(u32 capacity, void* buffer, u32& size) = 0;  // at most `capacity` bytes; 0: size only
};
struct iCapability {
  virtual ~iCapability() = default;
  virtual i32 getInterface(u32 id, std::shared_ptr<iCalibrationData>&) = 0;
};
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
std::shared_ptr<IzcsStorage> openStorage();
// The module called "Dev1"; zero: none. One that is plugged in goes before one that has had the name.
Guid findDevice(std::u16string_view name);

inline constexpr Guid kCalibrationCapability{
    {0xd5, 0x16, 0x20, 0x5e, 0x2f, 0xe4, 0x38, 0x03, 0x11, 0x5b, 0x8b, 0xef, 0x28, 0x87, 0x5d, 0x96}};

class tDeviceConfiguration {
 public:
  u32 getProductNumber(const Guid&, Status&);
  void getDeviceIdentifier(const Guid&, Wide& name, Status&);  // "Dev1"
};
class tMHWConfiguration {
 public:
  static tMHWConfiguration* initialize(const Wide& host, u32 zero, Status&);
  static tMHWConfiguration* initialize2(std::shared_ptr<IzcsStorage>, Status&);
  std::shared_ptr<IzcsStorage> getStorage(Status&) { return storage; }
  tDeviceConfiguration& getDeviceConfiguration() { return devices; }
  // False: no such capability.
  static bool getCapabilityByCLSID(iDeviceObject&, const Guid& classID, std::shared_ptr<iCapability>&, Status&);
  void finalize(Status&) { delete this; }

 private:
  explicit tMHWConfiguration(std::shared_ptr<IzcsStorage> storage) : storage(std::move(storage)) {}
  ~tMHWConfiguration() = default;
  std::shared_ptr<IzcsStorage> storage;
  tDeviceConfiguration devices;
};

struct tPhysicalChannelInfo {
  Wide name;
  std::vector<i32> terminalConfigurations;
  std::string deviceExpertClass;
  Guid deviceGUID;
  std::vector<u32> usageTypes;
  u32 flag = 0, kind = 0;  // kind 0 connector, 1 and 2 internal
  std::array<u32, 4> numbers{};
  u32 isLine = 0, isPort = 0, portValue1 = 0, portValue2 = 0;  // of digital entries, as the next two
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
