/*
 * Registers one channel configuration settings type under its qualified name.
 */
#include "qxmior/settings/lumik.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tLumikChannelConfigSettings>("nOSTRA100::tLumikChannelConfigSettings"),
};
}  // namespace nOSTRA100
