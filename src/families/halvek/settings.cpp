/*
 * Registers the two settings records of the family under their full names, so that they can be
 * created by name.
 */
#include "families/halvek/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tHalvekChannelConfigSettings>("nOSTRA100::tHalvekChannelConfigSettings"),
    registered<tHalvekTimingSettings>("nOSTRA100::tHalvekTimingSettings"),
};
}  // namespace nOSTRA100
