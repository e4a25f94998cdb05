/*
 * Registers the two settings records of the family by name, so that they can be created from a
 * string.
 */
#include "families/grolt/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tGroltChannelConfigSettings>("nOSTRA100::tGroltChannelConfigSettings"),
    registered<tGroltAccessoryConfigurationSettings>("nOSTRA100::tGroltAccessoryConfigurationSettings"),
};
}  // namespace nOSTRA100
