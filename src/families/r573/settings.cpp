/*
 * Registers the three settings records of this family under their full class names, through one
 * table that is built during static initialization.
 */
#include "families/r573/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tPXIe_R573AIChannelConfigSettings>("nOSTRA100::tPXIe_R573AIChannelConfigSettings"),
    registered<tPXIe_R573AOChannelConfigSettings>("nOSTRA100::tPXIe_R573AOChannelConfigSettings"),
    registered<tPXIe_R573InternalStreamSettings>("nOSTRA100::tPXIe_R573InternalStreamSettings"),
};
}  // namespace nOSTRA100
