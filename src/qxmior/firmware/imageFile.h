#pragma once
// The file that a firmware update reads.
#include "platform/qxmdbgu/status.h"

std::vector<std::byte> readImageFile(const Wide& path, Status& status);  // all of it
