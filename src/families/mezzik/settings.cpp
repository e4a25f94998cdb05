/*
 * Registers the Mezzik channel settings under their full class name, given as text.
 */
#include "families/mezzik/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tMezzikChannelConfigSettings>("nOSTRA100::tMezzikChannelConfigSettings"),
};
}  // namespace nOSTRA100
