#pragma once
#include "foundation/statusProxy.h"

// Does the name mean this computer? An empty one does. Letter case counts.
bool isLoopbackHost(std::string_view host, tStatusProxy status);
bool isLoopbackHost(std::u16string_view host, tStatusProxy status);
