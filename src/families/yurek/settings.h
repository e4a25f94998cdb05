#pragma once
// What a task tells the Yurek inputs.
#include "qxmior/settings/isolatedInputs.h"

namespace nOSTRA100 {
struct tYurekChannelInterfaceSettings : tIsolatedInputSettings<tYurekChannelInterfaceSettings> {};
}  // namespace nOSTRA100
