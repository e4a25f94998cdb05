#include "qxmior/settings/accessory.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tAccSettings>("nOSTRA100::tAccSettings"),
    registered<tAccessoryLEDSettings>("nOSTRA100::tAccessoryLEDSettings"),
    registered<tTroviAccessorySettings>("nOSTRA100::tTroviAccessorySettings"),
    registered<tCalAccessoryConfigurationSettings>("nOSTRA100::tCalAccessoryConfigurationSettings"),
};
}  // namespace nOSTRA100
