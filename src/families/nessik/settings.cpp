/*
 * Registers the channel settings record under its class name as a static object.
 */
#include "families/nessik/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tNessikChannelConfigSettings>("nOSTRA100::tNessikChannelConfigSettings"),
};
}  // namespace nOSTRA100
