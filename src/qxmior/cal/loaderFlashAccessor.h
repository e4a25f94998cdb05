#pragma once
// The accessor of a family whose constants a loader keeps. The family adds one line for each constant. Changes stay in
// memory until they are transferred.
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/flashAccessor.h"

namespace nOSTRA100 {
enum class eBackup { device, store };  // where a reload takes the constants from

template <class Loader, eBackup backup = eBackup::device>
class tLoaderFlashAccessor : public tPXIe_QVBaseFlashAccessor, public virtual iCalConstantAccessor {
 public:
  void initialize(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& record, bool isSimulatedDevice,
                  Status& status) override {
    if (status.isFatal()) return;
    isSimulated = isSimulatedDevice;
    loader.initialize(driver, record, isSimulated, status);
    tPXIe_QVBaseFlashAccessor::initialize(driver, record, isSimulated, status);
    loader.loadFromEEPROM(storage, isSimulated, status);
  }
  void writeDefaultConstants(Status& status) override { loader.writeDefaultConstants(status); }
  void transferConstants(u32 direction, Status& status) override {
    if (!storage.getDriver()) raise(status, {code::notFound});
    if (status.isFatal()) return;
    if (direction == 0) return loader.storeToEEPROM(storage, status);
    if constexpr (backup == eBackup::store) {
      loader.restoreFromStore(status);
    } else {
      loader.loadFromEEPROM(storage, isSimulated, status);
    }
  }

 protected:
  Loader loader;

 private:
  bool isSimulated = false;
};
}  // namespace nOSTRA100
