#include "families/vondra/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tVondraChannelInterfaceSettings>("nOSTRA100::tVondraChannelInterfaceSettings"),
    registered<tYurekChannelInterfaceSettings>("nOSTRA100::tYurekChannelInterfaceSettings"),
};
}  // namespace nOSTRA100
