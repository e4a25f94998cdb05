#pragma once
// Steps of the host program that read sensors, each on a module of its own.
#include "platform/qxmdbgu/status.h"

std::string readAccelerometer(Status& status);
std::string readThermocouple(Status& status);
std::string readBridge(Status& status);
std::string readPosition(Status& status);
