#include "qxmior/firmware/deviceFirmwareManager.h"

#include "foundation/atExit.h"
#include "foundation/driverParameters.h"
#include "foundation/folding.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/device/attributeErrors.h"
#include "qxmior/firmware/autoUpdate.h"
#include "qxmior/firmware/firmwareAction.h"
#include "qxmior/firmware/updateTurn.h"

namespace nOSTRA100 {
using nQXAVL100::tValue;

namespace {
std::mutex userInformationLock;  // each of a module's managers may change its own record there

// Both sides must accept each other: the image the driver's interface number, and the module the image.
void judge(u32 driver, u32 oldest, u32 newest, u32 required, Status& compatibility) {
  if (oldest <= driver && driver <= newest && newest >= required) return;
  raise(compatibility, {driver < oldest ? code::firmwareTooNew : code::firmwareTooOld});
}
}  // namespace

tDeviceFirmwareManager::tDeviceFirmwareManager() = default;

tDeviceFirmwareManager::~tDeviceFirmwareManager() {
  autoUpdate.reset();  // their threads use everything else, and the locks
  action.reset();
  Status dropped;
  if (flash.getDriver()) withOwnStatus(dropped, [&](Status& own) { endBrokenUpdate(own); });
}

void tDeviceFirmwareManager::endBrokenUpdate(Status& status) {
  const tUpdateTurn turn(getDevice(), tUpdateTurn::whenFree);
  if (!turn) return;  // somebody else is updating the module
  Status probe;
  send<>(*flash.getDriver(), kDriverCmdCheckNormalMode, probe);
  if (probe.code == code::updateRunning) {
    send<>(*flash.getDriver(), kDriverCmdReportUpdateFailure, status, code::updateInterrupted);
  }
}

void tDeviceFirmwareManager::initialize(const nOSTRALP100::tDeviceCaps* newCaps, bool isSimulatedDevice,
                                        nQXMRL120::tDriverProxy& device, Status& status) {
  if (isInitialized) raise(status, {code::internalInconsistency});
  if (status.isFatal()) return;
  caps = newCaps;
  isSimulated = isSimulatedDevice;
  flash.initialize(device, status);
  if (!caps) raise(status, {code::notFound});
  isInitialized = status.isNotFatal();
}

bool tDeviceFirmwareManager::isUsable(Status& status) const {
  if (!isInitialized) raise(status, {code::internalInconsistency});
  return status.isNotFatal();
}
Guid tDeviceFirmwareManager::getDevice() const {
  Status dropped;
  return flash.getDriver()->getDeviceGUID(dropped);
}
void tDeviceFirmwareManager::setState(i32 newState) {
  std::lock_guard lock(stateLock);
  state = newState;
}

Object* tDeviceFirmwareManager::getInterface(const Class& wanted, Status& status) {
  return status.isNotFatal() && wanted == nQXORB100::classOf<iFirmwareCompatibilityVerifier>() ? this : nullptr;
}

nQXDCL100::iFirmwareAction* tDeviceFirmwareManager::createFirmwareAction(Status& status) {
  if (!isUsable(status)) return nullptr;
  auto created = std::make_unique<tFirmwareAction>(this);
  std::unique_ptr<tFirmwareAction> old;
  {
    std::lock_guard lock(stateLock);
    if (state != firmwareState::ready && state != firmwareState::automatic) {
      raise(status, {code::updateRunning});
      return nullptr;
    }
    state = firmwareState::begun;  // bars others from here on
    old = std::move(action);
  }
  old.reset();  // waits for its thread, which may still need the lock
  std::lock_guard lock(stateLock);
  state = firmwareState::begun;  // the old one's thread may have left another
  result.clear();
  action = std::move(created);
  return action.get();
}

void tDeviceFirmwareManager::getStatus(i32& currentState, u32& currentProgress, Status& lastResult, Status& status) {
  if (!isUsable(status)) return;
  std::lock_guard lock(stateLock);
  if (action && action->isFinished) action.reset();
  currentProgress = progress;
  currentState = state;
  lastResult.merge(result);
}

tDeviceFirmwareManager::tVersionWords tDeviceFirmwareManager::readVersionWords(Status& status) const {
  const auto [newest, oldest, required] =
      send<u32, u32, u32>(*flash.getDriver(), kDriverCmdGetFirmwareVersionWords, status);
  return {newest, oldest, required};
}

u32 tDeviceFirmwareManager::readInstalledVersion(Status& status) {
  std::vector<std::byte> section = flash.read(flash.getRegion(flashRegion::userInformation, status), status);
  return tCustomUserInformationSection(section).getSSVersion(status);
}

void tDeviceFirmwareManager::changeUserInformation(Status& status,
                                                   const std::function<void(tCustomUserInformationSection&)>& change) {
  std::lock_guard lock(userInformationLock);
  const tStorageExtent place = flash.getRegion(flashRegion::userInformation, status);
  std::vector<std::byte> bytes = flash.read(place, status);
  tCustomUserInformationSection section(bytes);
  change(section);
  flash.write(bytes, place.address, status);
}

tDeviceFirmwareManager::tInstalled tDeviceFirmwareManager::readInstalled(const tFirmwareCatalogue& catalogue,
                                                                         Status& status) {
  const u32 version = readInstalledVersion(status);
  const tVersionWords running = readVersionWords(status);
  const tFirmwareVersionRecord* record = status.isFatal() ? nullptr : catalogue.find(version);
  const bool isRunning =
      record && record->hardwareVersion == running.newest && record->oldestCompatibleVersion == running.oldest;
  return {version, isRunning ? record : nullptr};
}

void tDeviceFirmwareManager::getInstalledFirmwareVersion(Wide& version, Status& status) {
  if (!isUsable(status)) return;
  version.clear();
  if (isSimulated) return;
  std::lock_guard lock(actionLock);
  const u32 installed = readInstalled({*caps, status}, status).version;
  if (status.isNotFatal()) version = formatVersion(installed);
}

bool tDeviceFirmwareManager::isVersionInstalled(const Wide& version, Status& status) {
  if (!isUsable(status)) return false;
  std::lock_guard lock(actionLock);
  const tFirmwareCatalogue catalogue(*caps, status);
  const tFirmwareVersionRecord* wanted = catalogue.find(version, status);
  const tInstalled installed = readInstalled(catalogue, status);
  return status.isNotFatal() && installed.record && *installed.record == *wanted;
}

void tDeviceFirmwareManager::verifyCompatibility(const Wide& version, Status& compatibility, Status& status) {
  if (!isUsable(status)) return;
  std::lock_guard lock(actionLock);
  const u32 driver = caps->firmware.interfaceNumber;
  const tFirmwareCatalogue catalogue(*caps, status);
  Status unknown;
  if (const tFirmwareVersionRecord* record = catalogue.find(version, unknown)) {
    const tVersionWords module = readVersionWords(status);
    if (status.isNotFatal()) {
      judge(driver, record->oldestCompatibleVersion, record->hardwareVersion, module.required, compatibility);
    }
    return;
  }
  const u32 installed = readInstalledVersion(status);  // the catalogue may no longer list it
  if (status.isFatal()) return;
  if (compareFoldedWide(formatVersion(installed), version) != 0) {
    compatibility.merge(unknown);
    return;
  }
  send<>(*flash.getDriver(), kDriverCmdCheckNormalMode, compatibility);
  if (compatibility.isFatal()) return;
  const tVersionWords running = readVersionWords(status);
  if (status.isNotFatal()) judge(driver, running.oldest, running.newest, running.required, compatibility);
}

// The newest version that driver and module can work with; null without an error when there is none.
const tFirmwareVersionRecord* tDeviceFirmwareManager::findCompatible(const tFirmwareCatalogue& catalogue,
                                                                     Status& status) const {
  if (status.isFatal() || catalogue.records.empty()) return nullptr;
  const tVersionWords module = readVersionWords(status);
  if (status.isFatal()) return nullptr;
  for (const tFirmwareVersionRecord& candidate : catalogue.records) {
    const tFirmwareVersionRecord* record = catalogue.find(candidate.version);  // the one that would be installed
    Status compatibility;
    judge(caps->firmware.interfaceNumber, record->oldestCompatibleVersion, record->hardwareVersion, module.required,
          compatibility);
    if (compatibility.isNotFatal()) return record;
  }
  return nullptr;
}

void tDeviceFirmwareManager::getAvailableVersions(std::vector<Wide>& versions, Wide& preferred, Status& status) {
  if (!isUsable(status)) return;
  const tFirmwareCatalogue catalogue(*caps, status);
  const tFirmwareVersionRecord* best = findCompatible(catalogue, status);
  if (status.isFatal()) return;
  for (const tFirmwareVersionRecord& record : catalogue.records) versions.push_back(formatVersion(record.version));
  if (!best && !catalogue.records.empty()) best = &catalogue.records.front();
  preferred = best ? formatVersion(best->version) : Wide();
}

bool tDeviceFirmwareManager::needsUpdate(Wide& version, Status& status) {
  if (!isUsable(status) || isSimulated) return false;
  if (getGlobalDriverParameter(driverParameter::disableAutoUpdate, status, true) != 0) return false;
  if (isAutoUpdateDisabled(status)) return false;
  const tFirmwareCatalogue catalogue(*caps, status);
  const tFirmwareVersionRecord* best = findCompatible(catalogue, status);
  if (!best) return false;
  version = formatVersion(best->version);

  Status own;
  const tVersionWords running = readVersionWords(own);
  if (own.code == code::endOfData) {
    raise(status, {code::internalInconsistency, "tParameterBlockValidateHelper", 61});
    return false;
  }
  judge(caps->firmware.interfaceNumber, running.oldest, running.newest, running.required, own);
  if (own.isFatal()) return true;
  if (running.newest > best->hardwareVersion) return false;
  const u32 installed = readInstalledVersion(own);
  return own.isFatal() || installed < best->version;
}

bool tDeviceFirmwareManager::isAutoUpdateDisabled(Status& status) {
  if (!isUsable(status) || isSimulated) return false;
  std::lock_guard lock(actionLock);
  std::vector<std::byte> section = flash.read(flash.getRegion(flashRegion::userInformation, status), status);
  return tCustomUserInformationSection(section).getAutoUpdate(status) == 0;
}

// Answers the thread that a new one has replaced. Its end needs the action lock, so it must outlive the caller's hold.
std::unique_ptr<tAutoUpdateFirmwareThread> tDeviceFirmwareManager::setAutoUpdateDisabled(bool isDisabled,
                                                                                         Status& status) {
  if (isSimulated || isAutoUpdateDisabled(status) == isDisabled || status.isFatal()) return nullptr;
  changeUserInformation(status, [&](auto& section) { section.setAutoUpdate(!isDisabled, status); });
  Wide version;
  if (isDisabled || !needsUpdate(version, status)) return nullptr;
  Status probe;
  send<>(*flash.getDriver(), kDriverCmdCheckNormalMode, probe);
  if (probe.code == code::updateRunning) return nullptr;
  auto old = std::exchange(autoUpdate, std::make_unique<tAutoUpdateFirmwareThread>(*this));
  autoUpdate->start(status);
  return old;
}

void tDeviceFirmwareManager::getAttribute(u32 id, nQXAVL100::iValue& value, Status& status) {
  if (!isUsable(status)) return;
  std::lock_guard lock(actionLock);
  Wide version;
  std::vector<Wide> versions;
  switch (id) {
    case attribute::installedFirmwareVersion:
      getInstalledFirmwareVersion(version, status);
      return value.assign(tValue(version), status);
    case attribute::automaticFirmwareUpdate: {
      const u32 isEnabled = !isAutoUpdateDisabled(status);
      return value.assign(tValue(isEnabled), status);
    }
    case attribute::availableFirmwareVersions:
      getAvailableVersions(versions, version, status);
      return value.assign(tValue(versions), status);
    default:
      refuseAttribute(id, getDevice(), status);
  }
}

void tDeviceFirmwareManager::setAttribute(u32 id, const nQXAVL100::iValue& value, Status& status) {
  if (!isUsable(status)) return;
  if (id != attribute::automaticFirmwareUpdate) return refuseAttribute(id, getDevice(), status);
  if (!caps->firmware.isUpdatable()) return;
  const tValue<u32> isEnabled(value, status);
  if (status.isFatal()) return;
  std::unique_ptr<tAutoUpdateFirmwareThread> replaced;
  std::lock_guard lock(actionLock);
  replaced = setAutoUpdateDisabled(isEnabled.get() == 0, status);
}

void tDeviceFirmwareManager::resetAttribute(u32 id, Status& status) {
  if (!isUsable(status)) return;
  if (id != attribute::automaticFirmwareUpdate) return refuseAttribute(id, getDevice(), status);
  std::lock_guard lock(actionLock);
  setAutoUpdateDisabled(true, status);
}

QXORB_EXPORTS_OF(iFirmwareCompatibilityVerifier)
static const nQXORB100::tClassImplementation registrations[]{
    registered<tDeviceFirmwareManager>("nOSTRA100::tDeviceFirmwareManager"),
    registeredAbstract<iFirmwareCompatibilityVerifier>("nOSTRA100::iFirmwareCompatibilityVerifier"),
};
}  // namespace nOSTRA100
