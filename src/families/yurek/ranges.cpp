#include "families/yurek/ranges.h"

#include "ranges/isolated.h"

using namespace ranges;

constexpr tRangeTable initYurekDeviceAttributeRanges{{inputDevice, inputBuffer}};

constexpr tRow yurekTiming[] = {
    {sampleClockRate, 1000.0, between(DBL_MIN, 400000.0)},
    {pauseTriggerType, none, oneOf<digitalLevel, none>},
    {referenceTriggerType, none, oneOf<analogEdge, analogWindow, digitalEdge, none>},
    {maximumSampleClockRate, 400000.0, between(DBL_MIN, 400000.0)},
};
constexpr tRangeTable initYurekTimingAttributeRanges{{sampleLevelTiming, analogTriggerTiming, yurekTiming}};

constexpr tRow yurekChannel[] = {
    {lowpassCutoffFrequency, 100000.0, any},
};
constexpr tRangeTable initYurekChannelAttributeRanges{{isolatedChannel, yurekChannel}};
