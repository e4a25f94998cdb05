/*
 * Registers the seven settings types for timing and moving analog output under their qualified
 * names. The table is static and is not read here; the types themselves consist of plain values
 * and need no other code in this place.
 */
#include "qxmior/settings/output.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tAORefactorMemoryMappedSettings>("nOSTRA100::tAORefactorMemoryMappedSettings"),
    registered<tAORefactorDACSettings>("nOSTRA100::tAORefactorDACSettings"),
    registered<tAOImmedTransferSettings>("nOSTRA100::tAOImmedTransferSettings"),
    registered<tOutputDMATransferSettings>("nOSTRA100::tOutputDMATransferSettings"),
    registered<tOutputFIFOTransferSettings>("nOSTRA100::tOutputFIFOTransferSettings"),
    registered<tOutputTimingControllerSettings>("nOSTRA100::tOutputTimingControllerSettings"),
    registered<tOutputHWTSPControllerSettings>("nOSTRA100::tOutputHWTSPControllerSettings"),
};
}  // namespace nOSTRA100
