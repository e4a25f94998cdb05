#pragma once
// What a task tells the Vondra inputs.
#include "qxmior/settings/isolatedInputs.h"

namespace nOSTRA100 {
struct tVondraChannelInterfaceSettings : tIsolatedInputSettings<tVondraChannelInterfaceSettings> {};
}  // namespace nOSTRA100
