/*
 * Registers the channel settings record under its class name at program start.
 */
#include "families/lumik/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tLumikChannelConfigSettings>("nOSTRA100::tLumikChannelConfigSettings"),
};
}  // namespace nOSTRA100
