/*
 * Registers the settings record of the bridge inputs under its full class name.
 */
#include "families/orlin/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tOrlinChannelInterfaceSettings>("nOSTRA100::tOrlinChannelInterfaceSettings"),
};
}  // namespace nOSTRA100
