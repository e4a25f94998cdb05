#pragma once
// The configuration store is a library of its own that may be missing. It is loaded on first use, once.
#include "platform/zcs/store.h"

i32 initializeConfigurationStore();  // the store's own result on the first call, then 0; 0 when there is no store
// The host is null for this computer. Null and a failure in the result when there is no store.
std::shared_ptr<nQXMHWCF100::IzcsStorage> getConfiguration(u32 flags, const char16_t* host, i32* result = nullptr);
