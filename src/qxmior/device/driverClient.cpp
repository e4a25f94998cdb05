// The host's way to everything that a device offers. Each service is made when it is first asked for.
#include "foundation/hostName.h"
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/deviceEntry.h"
#include "qxmior/accessories/accessoryDetection.h"
#include "qxmior/accessories/accessoryRetriever.h"
#include "qxmior/accessories/tedsRuntimeManager.h"
#include "qxmior/cal/calSourceRuntimeManager.h"
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/managers/checksummingCalibrationManager.h"
#include "qxmior/cal/managers/remotingCalibrationManager.h"
#include "qxmior/cal/temperatureSources.h"
#include "qxmior/device/attributeErrors.h"
#include "qxmior/device/networkVersion.h"
#include "qxmior/device/powerAmpAttributeReflector.h"
#include "qxmior/firmware/deviceFirmwareManager.h"

namespace nOSTRA100 {
using nQXAVL100::tValue;
using nQXORB100::classOf;

// Until attach has filled caps, a client can't serve its device. The services belong to the
// client, so the pointers it hands out end with it at the latest; those to calibration managers
// and source managers end earlier if they are released.
class tDriverClient : public virtual nQXMRL120::iDriverClient,
                      public virtual nQXMRL100::iDriverClientCompatibilityAdapter,
                      public virtual nQXCAL100::iCalibrationManagerBroker,
                      public virtual nQXDCL100::iReadableDeviceAttributes,
                      public virtual nQXDCL100::iWriteableDeviceAttributes,
                      public virtual iCalSourceManagerBroker {
 public:
  void attach(nQXMRL120::tDriverProxy& device, Status& status) override;
  void sendControl16(Status& status) override { sendBare(kDriverCmdControl16, status); }
  void sendControl2(Status& status) override { sendBare(kDriverCmdAdapterControl2, status); }
  void sendControl3(Status& status) override { sendBare(kDriverCmdAdapterControl3, status); }
  void startDevice(Status& status) override;
  Object* getInterface(const Class& wanted, Status& status) override;

  nQXCAL100::iCalibrationManager* getCalibrationManager(Status& status) override;
  void releaseCalibrationManager(Status& status) override;
  tCalSourceRuntimeManager* createCalSourceManager(Status& status) override;
  void destroyCalSourceManager(tCalSourceRuntimeManager* manager, Status& status) override;

  void getAttribute(const u32& id, std::u16string_view context, nQXAVL100::iValue& value, Status& status) override;
  void setAttribute(const u32& id, std::u16string_view context, const nQXAVL100::iValue& value,
                    Status& status) override;
  void resetAttribute(const u32& id, std::u16string_view context, Status& status) override;

 private:
  bool isAttached(Status& status) const;
  void sendBare(u32 command, Status& status);
  std::unique_ptr<nQXCAL110::iCalibrationManager> makeCalibrationManager(Status& status);
  Wide readChecksum(Status& status);
  nQXDCL100::iDeviceAttributes* getReflector(Status& status);
  nQXDCL100::iWriteableDeviceAttributes* getWriteableReflector(u32 id, Status& status);

  Object* getSelf(Status&) { return this; }
  Object* getNetworkVersion(Status& status);
  Object* getTEDSCommunicator(Status& status);
  Object* getTemperatureSource(Status& status);
  Object* getFlashAccessor(Status& status);
  Object* getConstantAccessor(Status& status);
  Object* getFirmwareManager(Status& status) { return useFirmwareManager(status); }
  tDeviceFirmwareManager* useFirmwareManager(Status& status);

  // In the order in which they need each other. One whose initialization failed is kept: it may do part of its work.
  std::unique_ptr<tAccessoryRetriever> accessoryRetriever;
  // A clone of its own, so the client doesn't hold on to the proxy that was passed to attach.
  std::unique_ptr<nQXMRL120::tDriverProxy> driver;
  // Null until attach has found them, which is how isAttached tells.
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  bool isSimulated = false;
  Guid device;
  std::string host;
  std::unique_ptr<tTEDSRuntimeManager> teds;
  // Declared after accessoryRetriever, to which it may hold a plain pointer, so that it is
  // destroyed first.
  std::unique_ptr<nQXDCL100::iDeviceAttributes> reflector;
  // The one that getCalibrationManager hands out again and again; readChecksum makes another for
  // itself.
  std::unique_ptr<nQXCAL110::iCalibrationManager> calibrationManager;
  std::unique_ptr<nQXCAL100::iCalibrationTemperature> temperatureSource;
  std::unique_ptr<iPXIe_QVFlashAccessor> flashAccessor;
  std::unique_ptr<tDeviceFirmwareManager> firmwareManager;
  // Held by pointer, so that an address given out stays valid when the vector grows.
  std::vector<std::unique_ptr<tCalSourceRuntimeManager>> calSources;
};

namespace {
// These ids go to the firmware manager and skip the reflector.
bool isFirmwareAttribute(u32 id) {
  return id == attribute::installedFirmwareVersion || id == attribute::automaticFirmwareUpdate ||
         id == attribute::availableFirmwareVersions;
}
}  // namespace

// After an earlier error the client stays as it was. What is gathered here is used later to create
// the services, and the caps decide which of them the device has.
void tDriverClient::attach(nQXMRL120::tDriverProxy& proxy, Status& status) {
  if (status.isFatal()) return;
  driver = proxy.clone(status);
  device = proxy.getDeviceGUID(status);
  host = proxy.getHostname(status);
  const auto [productID] = send<u32>(proxy, kDriverCmdGetProductID, status);
  caps = nOSTRALP100::tCapsList::findCapsByProductID(productID, status);
  isSimulated = std::get<0>(send<u32>(proxy, kDriverCmdGetSimulated, status)) != 0;
}
// True only with caps and a good status, so a caller may use caps afterwards without a further
// test. It is also false, with no new error, when the status came in fatal.
bool tDriverClient::isAttached(Status& status) const {
  if (!caps) raise(status, {code::notFound});
  return status.isNotFatal();
}

void tDriverClient::sendBare(u32 command, Status& status) {
  if (isAttached(status)) send<>(*driver, command, status);
}
void tDriverClient::startDevice(Status& status) {
  sendBare(kDriverCmdStartDevice, status);
  if (status.isFatal() || isSimulated) return;  // a simulated device has the accessory of its configuration
  // Only a connector that lists accessories is scanned, and the number that the scan returns isn't
  // used.
  if (!caps->connector.accessories.empty()) runAccessoryScan(device, host, status);
}

// Looks for exactly the class asked for. One that isn't in the table gives null without an error,
// and so does a listed service that the caps don't provide. The getters may create their service
// at this point, so a mere request can fail.
Object* tDriverClient::getInterface(const Class& wanted, Status& status) {
  using tSelf = tDriverClient;
  // Static, since it holds classes and member functions but nothing of a single client.
  static const struct {
    Class type;
    Object* (tSelf::*get)(Status&);
  } services[] = {
      {classOf<nQXMRL100::iDriverClientCompatibilityAdapter>(), &tSelf::getSelf},
      {classOf<nQXMXRPCServer100::iNetworkVersion>(), &tSelf::getNetworkVersion},
      {classOf<nQXDCL100::iDeviceAttributes>(), &tSelf::getSelf},
      {classOf<nQXDCL100::iReadableDeviceAttributes>(), &tSelf::getSelf},
      {classOf<nQXDCL100::iWriteableDeviceAttributes>(), &tSelf::getSelf},
      {classOf<nQXDCL100::iTEDSCommunicator>(), &tSelf::getTEDSCommunicator},
      {classOf<nQXCAL100::iCalibrationManagerBroker>(), &tSelf::getSelf},
      {classOf<nQXCAL100::iCalibrationTemperature>(), &tSelf::getTemperatureSource},
      {classOf<iPXIe_QVFlashAccessor>(), &tSelf::getFlashAccessor},
      {classOf<iCalConstantAccessor>(), &tSelf::getConstantAccessor},
      {classOf<nQXDCL100::iDeviceFirmwareManager2>(), &tSelf::getFirmwareManager},
      {classOf<nQXDCL100::iDeviceFirmwareVersionProvider>(), &tSelf::getFirmwareManager},
  };
  if (status.isFatal()) return nullptr;
  for (const auto& service : services) {
    if (service.type == wanted) return (this->*service.get)(status);
  }
  return nullptr;
}

Object* tDriverClient::getNetworkVersion(Status&) {
  static tNetworkVersion version;  // one for all devices
  return &version;
}

Object* tDriverClient::getTEDSCommunicator(Status& status) {
  if (!isAttached(status) || caps->teds.manager.empty()) return nullptr;
  if (!teds) {
    // Kept local until it is initialized. Unlike the flash accessor, one that fails is dropped,
    // and the next request starts anew.
    auto created = createAs<tTEDSRuntimeManager>(caps->teds.manager, status);
    if (created) created->initialize(*caps, device, host, status);
    if (status.isFatal()) return nullptr;
    teds = std::move(created);
  }
  return teds.get();
}

Object* tDriverClient::getTemperatureSource(Status& status) {
  if (!isAttached(status)) return nullptr;
  if (!temperatureSource) temperatureSource = createTemperatureSource({host, device, caps, isSimulated}, status);
  return temperatureSource.get();
}

Object* tDriverClient::getFlashAccessor(Status& status) {
  if (!isAttached(status)) return nullptr;
  if (!flashAccessor && !caps->flashAccessor.empty()) {
    // Stored before initialize, so one that failed there stays, and later requests return it
    // without initializing it again.
    flashAccessor = createAs<iPXIe_QVFlashAccessor>(caps->flashAccessor, status);
    if (flashAccessor) flashAccessor->initialize(*driver, *caps, isSimulated, status);
  }
  return flashAccessor.get();
}
Object* tDriverClient::getConstantAccessor(Status& status) {
  // The same object seen through another interface; null when there is no accessor or when it
  // doesn't offer constants.
  return dynamic_cast<iCalConstantAccessor*>(getFlashAccessor(status));
}

tDeviceFirmwareManager* tDriverClient::useFirmwareManager(Status& status) {
  if (!isAttached(status)) return nullptr;
  // A module whose firmware can't be updated gets null without an error here; the attribute
  // methods turn that into a refusal.
  if (!firmwareManager && caps->firmware.isUpdatable()) {
    firmwareManager = std::make_unique<tDeviceFirmwareManager>();
    firmwareManager->initialize(caps, isSimulated, *driver, status);
  }
  return firmwareManager.get();
}

// Chooses by place first, then by simulation. For a remote host the result is a remoting manager
// that is told the class from the caps, even if the device is simulated. On this host a simulated
// device gets the simulated manager and a real one the class named in the caps. Null comes back
// without an error when the client has no caps or the caps name no manager.
std::unique_ptr<nQXCAL110::iCalibrationManager> tDriverClient::makeCalibrationManager(Status& status) {
  if (status.isFatal() || !caps || caps->calibration.manager.empty()) return nullptr;
  std::unique_ptr<nQXCAL110::iCalibrationManager> manager;
  if (!isLoopbackHost(host, status)) {
    auto remote = std::make_unique<tRemotingCalibrationManager>();
    remote->setManagerClass(caps->calibration.manager);
    manager = std::move(remote);
  } else {
    manager = createAs<nQXCAL110::iCalibrationManager>(
        isSimulated ? "nOSTRA100::tSimulatedCalibrationManager" : caps->calibration.manager, status);
  }
  // Both kinds are initialized here, the remoting one after it has been told its class.
  if (manager) manager->initialize(*driver, status);
  if (status.isFatal()) manager.reset();  // one that doesn't know its module must not be used
  return manager;
}
nQXCAL100::iCalibrationManager* tDriverClient::getCalibrationManager(Status& status) {
  // A failed attempt leaves null, so the next call tries again.
  if (!calibrationManager) calibrationManager = makeCalibrationManager(status);
  // After an error an existing manager is kept but not handed out.
  return status.isFatal() ? nullptr : calibrationManager.get();
}
void tDriverClient::releaseCalibrationManager(Status& status) {
  // Destroys the manager, so pointers from getCalibrationManager end here, and the next request
  // makes a new one. With a fatal status it stays.
  if (status.isNotFatal()) calibrationManager.reset();
}

tCalSourceRuntimeManager* tDriverClient::createCalSourceManager(Status& status) {
  if (!isAttached(status)) return nullptr;
  // The caller borrows the manager and gives it back through destroyCalSourceManager; otherwise it
  // lives as long as the client.
  return calSources.emplace_back(std::make_unique<tCalSourceRuntimeManager>(device, host)).get();
}
void tDriverClient::destroyCalSourceManager(tCalSourceRuntimeManager* manager, Status& status) {
  if (status.isFatal()) return;
  // Found by address. Null or a pointer from elsewhere erases nothing and is reported.
  if (std::erase_if(calSources, [=](const auto& own) { return own.get() == manager; }) == 0) {
    raise(status, {code::notFound});
  }
}

// The callers have made sure that the client is attached, as caps are used here without a test.
nQXDCL100::iDeviceAttributes* tDriverClient::getReflector(Status& status) {
  if (reflector) return reflector.get();
  // A module without outputs of its own but with outputs on its connector gets the power
  // amplifier's reflector; the rest share the general one.
  if (!caps->output && !caps->connector.outputs.empty()) {
    auto created = std::make_unique<tPowerAmpAttributeReflector>();
    created->initialize(*caps, isSimulated, *driver, *this, status);
    if (status.isNotFatal()) reflector = std::move(created);
  } else {
    // Made before the reflector, which gets a plain pointer to it. An old retriever may be
    // replaced here, because no reflector has been kept that could point to it.
    accessoryRetriever = std::make_unique<tAccessoryRetriever>(host, device, status);
    auto created = std::make_unique<tAttributeReflector>();
    created->initialize(caps, device, accessoryRetriever.get());
    // Only a reflector that was set up without an error is kept; otherwise the next question
    // builds it again.
    if (status.isNotFatal()) reflector = std::move(created);
  }
  return reflector.get();
}

// Of a manager that lives no longer than this question, since a session may be open on the other one.
Wide tDriverClient::readChecksum(Status& status) {
  // Without a checksum in the caps, or after a failed creation, manager is null. A manager that
  // can't tell a checksum becomes null in the cast. All of these end in the refusal below.
  const auto manager = caps->calibration.checksum ? makeCalibrationManager(status) : nullptr;
  auto* source = dynamic_cast<iChecksummingCalibrationManager*>(manager.get());
  if (!source) refuseAttribute(attribute::calibrationChecksum, device, status);
  // The refusal has made the status fatal if source is null, so source is used only when it points
  // to the manager, which lives until the return.
  return status.isFatal() ? Wide() : widenString(source->getCalibrationChecksum(status));
}

void tDriverClient::getAttribute(const u32& id, std::u16string_view context, nQXAVL100::iValue& value, Status& status) {
  if (!isAttached(status)) return;
  // Answered first, since the checksum comes from a calibration manager and needs no reflector.
  if (id == attribute::calibrationChecksum) return value.assign(tValue(readChecksum(status)), status);
  if (isFirmwareAttribute(id)) {
    // A null manager means that the firmware can't be updated or that an error came first; both go
    // on to the refusal.
    if (auto* manager = useFirmwareManager(status)) return manager->getAttribute(id, value, status);
    return refuseAttribute(id, device, status);
  }
  if (auto* attributes = getReflector(status)) attributes->getAttribute(id, context, value, status);
}

nQXDCL100::iWriteableDeviceAttributes* tDriverClient::getWriteableReflector(u32 id, Status& status) {
  // A reflector that can only be read gives null in the cast, and the attribute is refused under
  // the id asked for.
  auto* attributes = dynamic_cast<nQXDCL100::iWriteableDeviceAttributes*>(getReflector(status));
  if (!attributes) refuseAttribute(id, device, status);
  return attributes;
}
void tDriverClient::setAttribute(const u32& id, std::u16string_view context, const nQXAVL100::iValue& value,
                                 Status& status) {
  if (!isAttached(status)) return;
  // The same routes as in getAttribute, except that the checksum has none of its own and goes to
  // the reflector.
  if (isFirmwareAttribute(id)) {
    if (auto* manager = useFirmwareManager(status)) return manager->setAttribute(id, value, status);
    return refuseAttribute(id, device, status);
  }
  if (auto* attributes = getWriteableReflector(id, status)) attributes->setAttribute(id, context, value, status);
}
void tDriverClient::resetAttribute(const u32& id, std::u16string_view context, Status& status) {
  if (!isAttached(status)) return;
  // A reset takes the same two routes as a write, so an attribute is reset by the object that
  // would store it.
  if (isFirmwareAttribute(id)) {
    if (auto* manager = useFirmwareManager(status)) return manager->resetAttribute(id, status);
    return refuseAttribute(id, device, status);
  }
  if (auto* attributes = getWriteableReflector(id, status)) attributes->resetAttribute(id, context, status);
}

// Enters the class under its name while static objects are set up, before anyone can ask for it by
// that name.
static const auto registration = registered<tDriverClient>("nOSTRA100::tDriverClient");
}  // namespace nOSTRA100
