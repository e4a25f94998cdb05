/*
 * Registers the settings types of single device parts under their qualified names, in one static
 * table.
 */
#include "qxmior/settings/device.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
// The names are separate strings, so renaming a type leaves its entry unchanged.
// tIdentifiedSettings is a template and appears only through the five types built on it.
static const nQXORB100::tClassImplementation registrations[]{
    registered<tResamplingDSA_TCXOSettings>("nOSTRA100::tResamplingDSA_TCXOSettings"),
    registered<tEEPROMSettings>("nOSTRA100::tEEPROMSettings"),
    registered<tTemperatureSensorSettings>("nOSTRA100::tTemperatureSensorSettings"),
    registered<tCalSourceSettings>("nOSTRA100::tCalSourceSettings"),
    registered<tPowerAmpSettings>("nOSTRA100::tPowerAmpSettings"),
    registered<tAnalogTriggerSettings>("nOSTRA100::tAnalogTriggerSettings"),
    registered<tCounterTaskSettings>("nOSTRA100::tCounterTaskSettings"),
    registered<tTEDSSettings>("nOSTRA100::tTEDSSettings"),
    registered<tRemotingCalibrationManagerSettings>("nOSTRA100::tRemotingCalibrationManagerSettings"),
};
}  // namespace nOSTRA100
