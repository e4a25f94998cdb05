#pragma once
// Reads the accessory of one module and records it in the configuration store.
#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
// 1 when the store now tells what the module carries. The host is that of the module and its store, empty for this
// computer.
u32 runAccessoryScan(const Guid& device, std::string_view host, Status& status);

// For an accessory that no scan could record: it is stored by what its memory claims, without a look at the catalogue.
void handleAccessoryEvent(const Guid& device, std::string_view host, Status& status);
}  // namespace nOSTRA100
