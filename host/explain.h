#pragma once
// Errors in words, with the names and units of platform/names.h.
#include "platform/qxmdbgu/status.h"

std::string explain(Status status);
std::string listTerminalBlocks(
    u32 one);  // with the others for the same modules: "accessory::tbR814, rmR814"; unknown: empty

void refuse(Status& status, i32 code, const std::string& why);  // nothing after an error
void addHint(Status& status, const std::string& hint);          // one more line; nothing without an error
