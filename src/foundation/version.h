#pragma once
// Other components of the driver check here that their range of versions meets this one's.
#include "platform/qxpalu/log.h"

namespace nOSTRA100 {
tSSVersion getCurrentVersion(i32& code);
tSSVersion getOldestCompatibleVersion(i32& code);
void compareVersion(const tSSVersion& callerCurrent, const tSSVersion& callerOldest, i32& code,
                    const char* componentName);  // may be null
}  // namespace nOSTRA100
