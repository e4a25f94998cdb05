/*
 * Registers the settings of the resistance inputs under the name used in the device record.
 */
#include "families/tesk/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tTeskChannelInterfaceSettings>("nOSTRA100::tTeskChannelInterfaceSettings"),
};
}  // namespace nOSTRA100
