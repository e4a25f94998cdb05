#pragma once
// Keeps the configuration store up to date about the accessory that each module carries.
#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
// While at least one module takes part, a thread of its own waits for the driver's word that an accessory came or went.
// The detection must not be asked from that thread.
void addAccessoryDetectionDevice(const Guid& device, Status& status);     // -50150: it takes part already
void removeAccessoryDetectionDevice(const Guid& device, Status& status);  // one that takes no part is no error

void postDeviceInitialized(const Guid& device, Status& status);  // has the thread look at the module's accessory

// Reads the accessory of a module and records it at once. 1 when the store now tells what the module carries; the host
// is that of the module and its store, empty for this computer.
u32 runAccessoryScan(const Guid& device, std::string_view host, Status& status);
}  // namespace nOSTRA100
