/*
 * Registers the four settings types for timing and moving analog input under their qualified
 * names, in a static table that nothing else here reads.
 */
#include "qxmior/settings/input.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tInputImmediateTransferSettings>("nOSTRA100::tInputImmediateTransferSettings"),
    registered<tInputHWTSPControllerSettings>("nOSTRA100::tInputHWTSPControllerSettings"),
    registered<tInputTimingControllerSettings>("nOSTRA100::tInputTimingControllerSettings"),
    registered<tDSATimingEngineSettings>("nOSTRA100::tDSATimingEngineSettings"),
};
}  // namespace nOSTRA100
