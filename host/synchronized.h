#pragma once
// One task over two modules.
#include "platform/qxmdbgu/status.h"

std::string readTogether(Status& status);
