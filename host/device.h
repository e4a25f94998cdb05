#pragma once
// Steps in the life of a module with outdated firmware, from plugging it in to unplugging it.
#include "platform/qxmdbgu/status.h"

std::string addOutdatedModule(Status& status);  // which is updated at once, in the background
std::string installFirmwareAgain(Status& status);
std::string connectAccessory(Status& status);
std::string removeModule(Status& status);
