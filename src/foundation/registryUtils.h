#pragma once
// Texts from the registry, and where the driver is installed.
#include <optional>

#include "foundation/statusProxy.h"
#include "platform/os/registry.h"

// Nothing when the value is missing or is no text.
std::optional<Wide> readRegistryText(const os::tRegistryKey& key, std::u16string_view name);
Wide readDriverInstallPath(tStatusProxy status);  // ends with a separator
