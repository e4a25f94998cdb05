#pragma once
// Steps of the host program. Each plugs in the modules that it needs, uses them and tells in a few words what it found.
// What goes wrong ends it by the status or by an exception.
#include "platform/qxmdbgu/status.h"

// outputs.cpp
std::string putOutVoltage(Status& status);
std::string playRamp(Status& status);
std::string playTone(Status& status);
std::string hearOutput(Status& status);

// inputs.cpp
std::string readOnce(Status& status);
std::string readThousand(Status& status);
std::string readContinuously(Status& status);
std::string readTogether(Status& status);

// sensors.cpp
std::string readMains(Status& status);
std::string readAccelerometer(Status& status);
std::string readThermocouple(Status& status);
std::string readThermocouples(Status& status);
std::string readBridge(Status& status);
std::string readStrainGauges(Status& status);
std::string readPosition(Status& status);
