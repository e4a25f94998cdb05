#pragma once
// Properties of a device in the hardware configuration.
#include "platform/qxmhwcfu/configuration.h"

u64 getConfigurationPropertyU64(const nQXMHWCF100::tDeviceObjectRef& device, u32 property, Status& status);
