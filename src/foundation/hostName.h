#pragma once
// Does the name mean this computer? An empty one does. Letter case counts.
#include "foundation/statusProxy.h"

bool isLoopbackHost(std::string_view host, tStatusProxy status);
bool isLoopbackHost(std::u16string_view host, tStatusProxy status);
