#pragma once
// Switches of the driver, set by an administrator in the registry.
#include "platform/qxmdbgu/status.h"

namespace driverParameter {
inline constexpr std::u16string_view disableAutoUpdate = u"DisableAutoUpdate";
inline constexpr std::u16string_view overrideDisabledDevices = u"OverrideDisabledDevices";
inline constexpr std::u16string_view initPLLSourceToPXIeClk100 = u"InitPLLSourceToPXIeClk100";
}  // namespace driverParameter

// 0 when the parameter is not set. Each is read once, unless the caller wants it fresh. From any thread.
u32 getGlobalDriverParameter(std::u16string_view name, Status& status, bool refresh = false);
