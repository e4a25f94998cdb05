/*
 * Lists permitted values for the isolated voltage family and, separately, for its current terminal
 * block. The device, timing and channel tables put shared rows together with a few of the family's
 * own.
 */
#include "families/vondra/ranges.h"

#include "ranges/isolated.h"
#include "ranges/sensor.h"

using namespace ranges;
using namespace nOSTRALP100;

constexpr tRangeTable initVondraDeviceAttributeRanges{{inputDevice, inputBuffer}};

// Unlike the resistance family, analog levels, windows and edges may trigger here.
constexpr tRow vondraTiming[] = {
    {sampleClockRate, 1000.0, between(DBL_MIN, 10e6)},
    {pauseTriggerType, none, oneOf<analogLevel, analogWindow, digitalLevel, none>},
    {referenceTriggerType, none, oneOf<analogEdge, analogWindow, digitalEdge, none>},
    {maximumSampleClockRate, 10e6, between(DBL_MIN, 10e6)},
};
constexpr tRangeTable initVondraTimingAttributeRanges{{sampleLevelTiming, analogTriggerTiming, vondraTiming}};

constexpr tRow vondraChannel[] = {
    {lowpassCutoffFrequency, 10000.0, any},
};
constexpr tRangeTable initVondraChannelAttributeRanges{{isolatedChannel, vondraChannel}};

// The limits come from the same caps as the device record: 0.02 A through 50 ohms makes 1 V.
constexpr tRow terminalBlock[] = {
    {inputMaximum, kVondraCurrent.maximum, any},
    {inputMinimum, kVondraCurrent.minimum, any},
    {currentShuntLocation, oneOf<internal>},
    {currentShuntResistance, to12Digits<kVondraCurrent.shunt>},
};
constexpr tRangeTable initVondraTBR812CChanARIAttributeRanges{{terminalBlock}};
// The channel expert writes this exact string into the range initializer when it meets the block.
static const auto terminalBlockClass = registered<tSensorRanges<initVondraTBR812CChanARIAttributeRanges>>(
    "nOSTRAX100::nVondraTBR812CChan::tSensorChannelARI");
