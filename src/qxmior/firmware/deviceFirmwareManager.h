#pragma once
// What firmware a module has, what it could have, and the update. Each manager serves one module and several threads.
#include <atomic>

#include "platform/names.h"
#include "platform/qxmxdfu/services.h"
#include "qxmior/firmware/catalogue.h"
#include "qxmior/firmware/flash.h"
#include "qxmior/supervisors/customUserInformationSection.h"

namespace nOSTRA100 {
class tAutoUpdateFirmwareThread;
class tFirmwareAction;

struct iFirmwareCompatibilityVerifier : virtual Object {
  QXORB_EXPORTS
  // The verdict is the compatibility; the status takes only what goes wrong on the way to it.
  virtual void verifyCompatibility(const Wide& version, Status& compatibility, Status& status) = 0;
  virtual void getAvailableVersions(std::vector<Wide>& versions, Wide& preferred, Status& status) = 0;  // newest first
};

class tDeviceFirmwareManager : public virtual nQXDCL100::iDeviceFirmwareManager2,
                               public virtual nQXDCL100::iDeviceFirmwareVersionProvider,
                               public virtual iFirmwareCompatibilityVerifier {
 public:
  tDeviceFirmwareManager();
  ~tDeviceFirmwareManager() override;  // waits for its updates
  void initialize(const nOSTRALP100::tDeviceCaps* newCaps, bool isSimulatedDevice, nQXMRL120::tDriverProxy& device,
                  Status& status);  // once

  Object* getInterface(const Class& wanted, Status& status) override;
  nQXDCL100::iFirmwareAction* createFirmwareAction(Status& status) override;
  void getStatus(i32& state, u32& progress, Status& result, Status& status) override;
  void getInstalledFirmwareVersion(Wide& version, Status& status) override;
  void verifyCompatibility(const Wide& version, Status& compatibility, Status& status) override;
  void getAvailableVersions(std::vector<Wide>& versions, Wide& preferred, Status& status) override;

  // The device attributes that concern the firmware
  void getAttribute(u32 id, nQXAVL100::iValue& value, Status& status);
  void setAttribute(u32 id, const nQXAVL100::iValue& value, Status& status);
  void resetAttribute(u32 id, Status& status);

  bool isAutoUpdateDisabled(Status& status);
  bool isVersionInstalled(const Wide& version, Status& status);
  bool needsUpdate(Wide& version, Status& status);  // gives the version to install
  void performUpdateIfNeeded(Status& status);

 private:
  friend class tFirmwareAction;
  struct tVersionWords {
    u32 newest = 0, oldest = 0;  // interface numbers that the running firmware works with
    u32 required = 0;            // the lowest newest one that the module takes
  };
  struct tInstalled {
    u32 version = 0;
    const tFirmwareVersionRecord* record = nullptr;  // null: the catalogue does not have what the module runs
  };

  bool isUsable(Status& status) const;
  void endBrokenUpdate(Status& status);  // one that nobody is working on any more
  Guid getDevice() const;
  void setState(i32 newState);

  tVersionWords readVersionWords(Status& status) const;
  const tFirmwareVersionRecord* findCompatible(const tFirmwareCatalogue& catalogue, Status& status) const;
  tInstalled readInstalled(const tFirmwareCatalogue& catalogue, Status& status);
  u32 readInstalledVersion(Status& status);
  void changeUserInformation(Status& status, const std::function<void(tCustomUserInformationSection&)>& change);
  std::unique_ptr<tAutoUpdateFirmwareThread> setAutoUpdateDisabled(bool isDisabled, Status& status);

  // Both answer the state to take.
  i32 updateFirmware(const Wide& version, Status& status);
  i32 install(const Wide& version, Status& status);
  void writeImage(std::span<const std::byte> image, const tStorageExtent& region, Status& status);

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  bool isSimulated = false, isInitialized = false;
  tFlash flash;

  // Held by everything that reads or changes the firmware, and during an update. Taken before the state lock.
  std::recursive_mutex actionLock;
  std::unique_ptr<tAutoUpdateFirmwareThread> autoUpdate;

  std::mutex stateLock;  // of these three
  i32 state = firmwareState::ready;
  Status result;  // of the last action
  std::unique_ptr<tFirmwareAction> action;

  std::atomic<u32> progress = 0xFFFFFFFF;  // percent
};
}  // namespace nOSTRA100
