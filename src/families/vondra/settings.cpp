/*
 * Registers the settings of the Vondra inputs under the name used in the device record.
 */
#include "families/vondra/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const auto registration =
    registered<tVondraChannelInterfaceSettings>("nOSTRA100::tVondraChannelInterfaceSettings");
}  // namespace nOSTRA100
