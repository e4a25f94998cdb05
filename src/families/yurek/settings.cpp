#include "families/yurek/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const auto registration =
    registered<tYurekChannelInterfaceSettings>("nOSTRA100::tYurekChannelInterfaceSettings");
}  // namespace nOSTRA100
