#pragma once
// Ranges of inputs for sound and vibration.
#include "qxmiorlp/record.h"
#include "ranges/limits.h"
#include "ranges/shared.h"

namespace ranges {
inline constexpr tRow vibrationChannel[] = {
    {coupling, dc, oneOf<ac, dc>},
    {inputMeasurementType, oneOf<voltage, 10354, accelerometer, 14835, 15895, 15966>},
    {inputVoltageUnits, oneOf<volts>},
    {inputTerminalConfiguration, pseudoDifferential, oneOf<differential, pseudoDifferential>},
    {autoZeroMode, oneOf<none>},
    {inputMaximum, 10.0, any},
    {inputMinimum, -10.0, any},
    {excitationSource, oneOf<internal, external, none>},
    {excitationValue, 0.0, any},
    {excitationKind, oneOf<current, voltage>},
    {excitationCoupling, oneOf<dc>},
    {excitedMeasurement, oneOf<1u, 0u>},
    {inputRangeHigh, 10.0,
     between(lowest<nOSTRALP100::kVibrationRanges>, highest<nOSTRALP100::kVibrationRanges>, 0, 1)},
    {inputRangeLow, -10.0, between(lowest<nOSTRALP100::kVibrationRanges>, highest<nOSTRALP100::kVibrationRanges>)},
    {inputGainUnits, oneOf<decibels, ratio>},
    {inputGain, 0.0, any},
    {excitationActualValue, 0.0, any},
    {6392, 0u},
    {deviceRangeLow, oneOf<-nOSTRALP100::kVibrationMaximum>},
    {deviceRangeHigh, oneOf<nOSTRALP100::kVibrationMaximum>},
    {rawDataCompressionType, oneOf<none>},
    {bypassResampler, oneOf<0u>},
    {calibrationArea, oneOf<selfCalibrationArea, externalCalibrationArea>},
    {12692, oneOf<1u>},
};
}  // namespace ranges
