#pragma once
// What a module needs from its own storage before it can be used.
#include "qxmior/cal/calibrationAccessors.h"
#include "qxmior/cal/eepromRuntimeManager.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
// Copies the calibration constants into the configuration store, sends the module the trim values among them, and has
// its accessory looked up.
void runEEPROMProbe(const nOSTRALP100::tDeviceCaps& caps, nQXMRL120::tDriverProxy& driver, bool isSimulated,
                    Status& status);

// Only the copy. The storage's runtime may be open, and may be closed afterwards.
void runCalBlobUpdater(tMIOEEPROMRuntimeManager& storage, const nOSTRALP100::tDeviceCaps& caps, Status& status);

// Only the trim values of the converters
void trimCapacitors(iTrimCapacitorRetriever& capacitors, nQXMRL120::tDriverProxy& driver, Status& status);
}  // namespace nOSTRA100
