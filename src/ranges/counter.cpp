/*
 * Holds the attribute ranges of the counters as constant tables, which counterInitializer.cpp
 * calls like functions to put them into an attribute map. Each tRow array lists attribute ids with
 * a value, a permitted set or both, and a tRangeTable joins one array with the rows that
 * filterLines makes for the filters. The tables are layered: device, timing, trigger and channel
 * stand alone, while a measurement combines a general input or output table with one or more of
 * its own. Choosing and ordering the measurement tables is left to the initializer.
 */
#include "ranges/counter.h"

#include "ranges/shared.h"

using namespace ranges;

// These defaults go into every filterLines call below, so a change here reaches the timing,
// trigger and measurement filters alike. The lower bound 2.23e-308 is just above the smallest
// normal double, which keeps 0.0 out while accepting practically any positive rate up to 100e6.
constexpr tFilterDefaults counterFilter{oneOf<1u, 0u>, u"100MHzTimebase", 100e6, between(2.23e-308, 100e6)};

// Where a row in this file has both a single value and a oneOf list, the value is not the list's
// first entry, as with bufferWait for outputWaitMode. The upper bound 4294967.295 is (2^32 - 1) /
// 1000. Limits include their ends: 255ul is both the value and the maximum of
// inputOnboardBufferSize. Literal suffixes matter, since 0u, 0ul and 0.0 have different types.
constexpr tRow counterDevice[] = {
    {overwriteMode, oneOf<overwriteUnread, keepUnread>},
    {regenerationMode, oneOf<allowRegeneration, forbidRegeneration>},
    {inputBufferSize, 1000ul},
    {outputBufferSize, 1000ul},
    {inputWaitMode, oneOf<chipWait, poll, yield, bufferWait>},
    {inputSleepTime, 0.001, between(0.0, 4294967.295)},
    {outputWaitMode, bufferWait, oneOf<chipWait, poll, yield, bufferWait>},
    {outputSleepTime, 0.001, between(0.0, 4294967.295)},
    {inputOnboardBufferSize, 255ul, between(0ul, 255ul)},
    {outputOnboardBufferSize, 127ul, between(2ul, 127ul)},
    {8985, 0u, oneOf<1u, 0u>},
};
// A constexpr object is private to its source file unless an extern declaration comes first, so
// ranges/counter.h has to be included above for other files to reach these tables.
constexpr tRangeTable initTOLK3CounterDeviceAttributeRanges{{counterDevice}};

// The rates here accept 0.0, unlike the filter rates, whose lower bound is above zero.
// sampleClockWaitMode lacks the bufferWait that the device's wait modes accept, and 8986 permits
// only chipWait and poll.
constexpr tRow counterTiming[] = {
    {sampleMode, oneOf<value::finite, hardwareTimedSinglePoint, continuous>},
    {sampleClockEdge, oneOf<rising, falling>},
    {timebaseRate, 0.0, between(0.0, 100e6)},
    {timebaseSource, u""},
    {samplesPerChannel, 1000ul},
    {referenceClockRate, 0.0, any},
    {referenceClockSource, u"None"},
    {sampleClockRate, 0.0, between(0.0, 100e6)},
    {sampleTimingType, oneOf<onDemand, sampleClock, 10451>},
    {sampleClockOutputTerminals, names},
    {5911, names},
    {5912, oneOf<10095, 10096>},
    {5967, 10307, oneOf<10265, 10307>},
    {sampleClockSource, u""},
    {6250, oneOf<levelAsIs, levelInverted>},
    {timebaseEdge, oneOf<rising, falling>},
    {timingSource, oneOf<outputTimingSource, inputTimingSource, 12494>},
    {timingSourceParameter, UINT32_MAX},
    {referenceClock10MHzOutputTerminals, names},
    {8941, 100u},
    {8942, 0u},
    {sampleClockWaitMode, oneOf<chipWait, poll, yield>},
    {inputSecondSize, 0ul},
    {outputSecondSize, 0ul},
    {8986, oneOf<chipWait, poll>},
    {9554, 0u},
    {9555, 0u},
    {underflowBehavior, oneOf<14615, 14616>},
    {overflowBehavior, oneOf<15862, 15863>},
    {12029, oneOf<14615, 14616>},
};
constexpr auto counterTimingFilters = filterLines(counterFilter, {sampleClockFilter});
constexpr tRangeTable initTOLK3CounterTimingAttributeRanges{{counterTiming, counterTimingFilters}};

// The initializer applies this table together with the timing table, not in a call of its own.
// Rows such as retrigger and syncPulseMode name their value separately because it stands last in
// the list.
constexpr tRow counterTrigger[] = {
    {pauseTriggerType, oneOf<none, digitalLevel>},
    {pauseTriggerSource, u"Low"},
    {pauseTriggerDigitalActiveLevel, levelInverted, oneOf<levelAsIs, levelInverted>},
    {startTriggerType, oneOf<none, digitalEdge>},
    {startTriggerEdge, oneOf<rising, falling>},
    {startTriggerSource, u""},
    {5140, oneOf<none, digitalEdge>},
    {5141, oneOf<rising, falling>},
    {5143, u"PFI0"},
    {retrigger, 0u, oneOf<1u, 0u>},
    {syncPulseMode, none, oneOf<syncPulseDriver, syncPulseReceiver, none>},
};
// Three filters get rows here, for the start trigger, the pause trigger and id 8749, all with the
// values of counterFilter.
constexpr auto counterTriggerFilters = filterLines(counterFilter, {startTriggerFilter, pauseTriggerFilter, 8749});
constexpr tRangeTable initTOLK3CounterTriggerAttributeRanges{{counterTrigger, counterTriggerFilters}};

// 6304 starts with 10125, the last of its eleven permitted values.
constexpr tRow counterChannel[] = {
    {channelType, oneOf<counterInput, counterOutput>},
    {6304, 10125, oneOf<10179, 10256, 10359, 10289, 10267, 15864, 15865, 15866, 10360, 10361, 10125>},
    {6325, oneOf<10119, 10269, pulseTicks>},
    {6438, u""},
    {11976, 0u, oneOf<1u, 0u>},
    {12358, flag},
};
constexpr tRangeTable initTOLK3CounterChannelAttributeRanges{{counterChannel}};

// Every input measurement gets these rows before its own. A oneOf with a single entry, as for 328
// or 12292, leaves just that one value permitted.
constexpr tRow inputMeasurement[] = {
    {328, oneOf<0u>},           {329, oneOf<levelAsIs>},
    {336, oneOf<0u>},           {512, oneOf<onDemandTransfer, 10204, dma, dmaEquivalent>},
    {6300, 125e6, any},         {6301, 0.0, any},
    {8761, oneOf<1u, 2u, 8u>},  {10898, oneOf<0u>},
    {11986, 0u, oneOf<1u, 0u>}, {12027, oneOf<10241>},
    {12292, oneOf<0u>},
};
constexpr tRangeTable initTOLK3CounterInputAttributeRanges{{inputMeasurement}};

// Only measurements 3 to 7 and 10 get these rows. The value of 6322, 100e6, is also its upper
// limit.
constexpr tRow inputTimebase[] = {
    {322, oneOf<rising, falling>},
    {323, u"100MHzTimebase"},
    {6322, 100e6, between(0.0, 100e6)},
    {8620, oneOf<1u>},
};
constexpr auto inputTimebaseFilters = filterLines(counterFilter, {8817});
constexpr tRangeTable initTOLK3CounterInputTimebaseAttributeRanges{{inputTimebase, inputTimebaseFilters}};

// Measurement 2 gets this table ahead of the one for its kind, so rows common to all three kinds
// belong here. 6338 excludes 0.0, whereas 6322 on the input side permits it.
constexpr tRow outputMeasurement[] = {
    {659, oneOf<0u>},
    {660, oneOf<levelAsIs>},
    {661, 0u, between(0u, 255u)},
    {counterTimebaseSource, u"100MHzTimebase"},
    {833, oneOf<rising, falling>},
    {6338, 100e6, between(2.23e-308, 100e6)},
    {8813, oneOf<1u, 2u, 8u>},
    {10899, oneOf<0u>},
    {11977, 0u, oneOf<1u, 0u>},
    {11979, 0u, oneOf<1u, 0u>},
    {11980, oneOf<onDemandTransfer, 10204, dma, dmaEquivalent>},
    {11981, oneOf<whileNotFull>},
    {11987, 0u, oneOf<1u, 0u>},
    {12293, oneOf<0u>},
};
constexpr auto outputMeasurementFilters = filterLines(counterFilter, {8822});
constexpr tRangeTable initTOLK3CounterOutputAttributeRanges{{outputMeasurement, outputMeasurementFilters}};

// 8620 also stands in inputTimebase. Measurement 1 is set up without that table, so it needs the
// row here.
constexpr tRow measurement1[] = {
    {1686, oneOf<10128, 10124, 10326>},
    {1687, oneOf<rising, falling>},
    {1688, 0u, atLeast(0u)},
    {8620, oneOf<1u>},
    {12207, 0u, oneOf<1u, 0u>},
    {12208, 0u, atLeast(0u)},
    {12210, oneOf<rising, falling>},
};
constexpr auto measurement1Filters = filterLines(counterFilter, {8689, 8694, 12211});
constexpr tRangeTable initTOLK3CounterMeasurement1AttributeRanges{{measurement1, measurement1Filters}};

// Kind 1 of measurement 2. Both tick counts must be at least 2, so the shortest pair is 2 + 2 = 4
// ticks.
constexpr tRow measurement2Ticks[] = {
    {counterInitialDelayTicks, 0u, atLeast(0u)},
    {counterPulseTicks, 10000u, atLeast(2u)},
    {4464, oneOf<levelAsIs, levelInverted>},
    {4465, 10000u, atLeast(2u)},
    {6414, oneOf<0u>},
    {8959, oneOf<0u>},
};
constexpr tRangeTable initTOLK3CounterMeasurement2Kind1AttributeRanges{{measurement2Ticks}};

// Kind 2 of measurement 2. The rows 4464, 6414 and 8959 recur in all three kinds, because exactly
// one of these tables is applied for a call.
constexpr tRow measurement2Seconds[] = {
    {4464, oneOf<levelAsIs, levelInverted>},
    {6330, 0.0005, atLeast(0.0)},
    {6331, 0.0005, atLeast(0.0)},
    {6332, 0.0, atLeast(0.0)},
    {6358, oneOf<seconds>},
    {6414, oneOf<0u>},
    {8959, oneOf<0u>},
};
constexpr tRangeTable initTOLK3CounterMeasurement2Kind2AttributeRanges{{measurement2Seconds}};

// Kind 3 of measurement 2. Its values agree with kind 2: 0.5 / 1000.0 = 0.0005. The maximum 25e6
// equals 100e6 / 4, matching the 4 ticks that kind 1 needs at least. The limits of 4470 add up to
// 1 within rounding, so 0 and 1 are shut out by the same margin.
constexpr tRow measurement2Frequency[] = {
    {665, 0.0, atLeast(0.0)},
    {4464, oneOf<levelAsIs, levelInverted>},
    {4470, 0.5, between(1.1920929665620903e-07, 0.9999998807907033)},
    {4472, 1000.0, between(2.23e-308, 25e6)},
    {6357, oneOf<10373>},
    {6414, oneOf<0u>},
    {8959, oneOf<0u>},
};
constexpr tRangeTable initTOLK3CounterMeasurement2Kind3AttributeRanges{{measurement2Frequency}};

// The rows 6444, 6445 and 6446 have the same values and limits as 324, 325 and 327 of measurement
// 4, under other ids.
constexpr tRow measurement3[] = {
    {2130, oneOf<rising, falling>},
    {6307, oneOf<seconds, ticks, 10065>},
    {6444, oneOf<10105, 10157, 10205>},
    {6445, 0.001, atLeast(1e-07)},
    {6446, 4u, atLeast(4u)},
    {11985, oneOf<1u, 0u>},
};
constexpr auto measurement3Filters = filterLines(counterFilter, {8684});
constexpr tRangeTable initTOLK3CounterMeasurement3AttributeRanges{{measurement3, measurement3Filters}};

constexpr tRow measurement4[] = {
    {324, oneOf<10105, 10157, 10205>}, {325, 0.001, atLeast(1e-07)},       {327, 4u, atLeast(4u)},
    {1945, oneOf<rising, falling>},    {6305, oneOf<10373, ticks, 10065>}, {11984, oneOf<1u, 0u>},
};
constexpr auto measurement4Filters = filterLines(counterFilter, {8679});
constexpr tRangeTable initTOLK3CounterMeasurement4AttributeRanges{{measurement4, measurement4Filters}};

constexpr tRow measurement5[] = {
    {6319, oneOf<seconds, ticks, 10065>},
    {8958, oneOf<rising, falling>},
};
constexpr auto measurement5Filters = filterLines(counterFilter, {8729});
constexpr tRangeTable initTOLK3CounterMeasurement5AttributeRanges{{measurement5, measurement5Filters}};

// This measurement has two edges and accordingly two filters, 8719 and 8724. The initializer also
// gives it two counter names.
constexpr tRow measurement6[] = {
    {2099, oneOf<rising, falling>},
    {2100, oneOf<rising, falling>},
    {6316, oneOf<seconds, ticks, 10065>},
};
constexpr auto measurement6Filters = filterLines(counterFilter, {8719, 8724});
constexpr tRangeTable initTOLK3CounterMeasurement6AttributeRanges{{measurement6, measurement6Filters}};

constexpr tRow measurement7[] = {
    {2083, oneOf<seconds, ticks, 10065>},
    {2085, oneOf<rising, falling>},
};
constexpr auto measurement7Filters = filterLines(counterFilter, {8714});
constexpr tRangeTable initTOLK3CounterMeasurement7AttributeRanges{{measurement7, measurement7Filters}};

// Rows that measurements 8 and 9 share. Each of them adds a table of its own afterwards, which
// holds its list of units and the rows that differ.
constexpr tRow measurement8And9[] = {
    {2184, 0.0, between(-infinity, infinity)},
    {2185, oneOf<10040, 10041, 10042, 10043>},
    {2192, 0u, oneOf<1u, 0u>},
    {8678, 10092, oneOf<10090, 10091, 10092, 10313>},
};
constexpr auto measurement8And9Filters = filterLines(counterFilter, {8699, 8704, 8709});
constexpr tRangeTable initTOLK3CounterMeasurement8And9AttributeRanges{{measurement8And9, measurement8And9Filters}};

// 2321 must be positive: its limit is above 0.0, while 2325 takes values of either sign.
constexpr tRow measurement8[] = {
    {2321, 1.0, atLeast(2.23e-308)},
    {2325, 0.0, between(-infinity, infinity)},
    {6313, oneOf<10219, 10379, ticks, 10065>},
};
constexpr tRangeTable initTOLK3CounterMeasurement8AttributeRanges{{measurement8}};

constexpr tRow measurement9[] = {
    {2165, 24u, atLeast(1u)},
    {2177, 0.0, between(-infinity, infinity)},
    {6310, oneOf<10146, 10273, ticks, 10065>},
};
constexpr tRangeTable initTOLK3CounterMeasurement9AttributeRanges{{measurement9}};

// Kinds 1 to 3 of measurement 10 run in the order ticks, seconds, frequency, as in measurement 2.
// Each kind has its own ids for edge and filter, and kind 1 has no row for a unit.
constexpr tRow measurement10Ticks[] = {
    {12053, oneOf<rising, falling>},
};
constexpr auto measurement10TicksFilters = filterLines(counterFilter, {12054});
constexpr tRangeTable initTOLK3CounterMeasurement10Kind1AttributeRanges{
    {measurement10Ticks, measurement10TicksFilters}};

constexpr tRow measurement10Seconds[] = {
    {12045, oneOf<rising, falling>},
    {12051, oneOf<seconds>},
};
constexpr auto measurement10SecondsFilters = filterLines(counterFilter, {12046});
constexpr tRangeTable initTOLK3CounterMeasurement10Kind2AttributeRanges{
    {measurement10Seconds, measurement10SecondsFilters}};

constexpr tRow measurement10Frequency[] = {
    {12037, oneOf<rising, falling>},
    {12043, oneOf<10373>},
};
constexpr auto measurement10FrequencyFilters = filterLines(counterFilter, {12038});
constexpr tRangeTable initTOLK3CounterMeasurement10Kind3AttributeRanges{
    {measurement10Frequency, measurement10FrequencyFilters}};

// Counter 2 alone limits the first filter of these measurements. Follows the common table.
constexpr tRow measurement8And9Counter2[] = {
    {8700, 0.0, atLeast(2.5e-08)},
};
// 8700 is one above 8699, the first filter id handed to filterLines for measurements 8 and 9. The
// initializer applies this table last, after the common and the specific one.
constexpr tRangeTable initTOLK3CounterMeasurement8And9Counter2AttributeRanges{{measurement8And9Counter2}};
