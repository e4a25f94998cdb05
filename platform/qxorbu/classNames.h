#pragma once
// What the host and its components have registered.
#include "platform/types.h"

namespace nQXORB100 {
std::vector<std::string> getClassNames();  // in alphabetical order; a name that is registered twice comes twice
}  // namespace nQXORB100
