#pragma once
// Keeps the configuration store up to date about the accessories of all modules: while at least one module takes part,
// a thread waits for the drivers' word that an accessory came or went.
#include "qxmior/accessories/accessoryScan.h"

namespace nOSTRA100 {
void addAccessoryDetectionDevice(const Guid& device, Status& status);     // an error if it takes part already
void removeAccessoryDetectionDevice(const Guid& device, Status& status);  // the last one ends the thread

void postDeviceInitialized(const Guid& device, Status& status);  // has the thread look at the module's accessory
}  // namespace nOSTRA100
