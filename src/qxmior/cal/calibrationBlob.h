#pragma once
// The copy of a device's calibration constants in the configuration store. The experts of a task take them from there.
#include "platform/qxmhwcfu/configuration.h"

namespace nOSTRALP100 {
struct tDeviceCaps;
}

namespace nOSTRA100 {
class tMIOEEPROMRuntimeManager;

struct iZCSCalBlobUpdater : virtual Object {  // copies the constants from the device into the store
  // The storage belongs to the device. Its runtime may be open, and is open or closed afterwards.
  virtual void updateCalibrationBlob(const Guid& device, std::string_view host, tMIOEEPROMRuntimeManager& storage,
                                     const nOSTRALP100::tDeviceCaps& caps, Status& status) = 0;
};

// Null after an error
std::shared_ptr<nQXMHWCF100::IzcsStorage> openConfigurationStore(const Wide& host, Status& status);

std::vector<std::byte> readCalBlob(const Guid& device, std::string_view host, Status& status);
// All or nothing: after an error the store holds the old copy.
void writeCalBlob(const Guid& device, std::string_view host, std::span<const std::byte> blob, Status& status);
}  // namespace nOSTRA100
