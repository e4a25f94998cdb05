// What the PXIe-R821 can do: 32 voltages or currents on eight converters.
#include "qxmiorlp/record.h"

#include "families/halvek/ranges.h"

namespace nOSTRALP100 {
namespace {
// Must equal the name under which deviceExpert.cpp registers the class. Inputs and inner signals
// both use it.
constexpr text kExpert = "nOSTRAX100::tHalvekDeviceExpert";
// These usages match the measurement types in ranges.cpp: voltage or current for the inputs,
// voltage alone for the inner signals.
constexpr u8 kInputUsages[] = {usage::voltage, usage::current}, kInternalUsages[] = {usage::voltage};
constexpr auto kInputs = connectorInputs<32>({.terminals = kDifferential, .usages = kInputUsages, .expert = kExpert});
// Four groups of eight, one signal for each converter. The order matters, since the converter is
// the channel number modulo 8: _calSrcHi_vs_aignd3 has index 11, thus number 32 + 11 = 43, and 43
// % 8 = 3. The numbers beside the names jump from 259 to 468 and cannot be derived from the index.
constexpr auto kInternals =
    channels({{u"_aignd_vs_aignd0", 258},    {u"_aignd_vs_aignd1", 259},    {u"_aignd_vs_aignd2", 468},
              {u"_aignd_vs_aignd3", 469},    {u"_aignd_vs_aignd4", 470},    {u"_aignd_vs_aignd5", 471},
              {u"_aignd_vs_aignd6", 472},    {u"_aignd_vs_aignd7", 473},    {u"_calSrcHi_vs_aignd0", 474},
              {u"_calSrcHi_vs_aignd1", 475}, {u"_calSrcHi_vs_aignd2", 476}, {u"_calSrcHi_vs_aignd3", 477},
              {u"_calSrcHi_vs_aignd4", 478}, {u"_calSrcHi_vs_aignd5", 479}, {u"_calSrcHi_vs_aignd6", 480},
              {u"_calSrcHi_vs_aignd7", 481}, {u"_calSrcLo_vs_aignd0", 482}, {u"_calSrcLo_vs_aignd1", 483},
              {u"_calSrcLo_vs_aignd2", 484}, {u"_calSrcLo_vs_aignd3", 485}, {u"_calSrcLo_vs_aignd4", 486},
              {u"_calSrcLo_vs_aignd5", 487}, {u"_calSrcLo_vs_aignd6", 488}, {u"_calSrcLo_vs_aignd7", 489},
              {u"_7VRef_vs_aignd0", 490},    {u"_7VRef_vs_aignd1", 491},    {u"_7VRef_vs_aignd2", 492},
              {u"_7VRef_vs_aignd3", 493},    {u"_7VRef_vs_aignd4", 494},    {u"_7VRef_vs_aignd5", 495},
              {u"_7VRef_vs_aignd6", 496},    {u"_7VRef_vs_aignd7", 497}},
             {.origin = 2, .terminals = kDifferential, .usages = kInternalUsages, .expert = kExpert});

constexpr text kAccessories[] = {"PXIe QV 32-chan Filtered AI Chop"};
// Copies the shared timebase and changes a few members while compiling, so that the record can
// stay a constant.
constexpr tTimebaseCaps kTimebase = [] {
  auto timebase = kEngineTimebase;
  timebase.subExpert = kFixedTimebase;
  timebase.output = timebase.chipReferenceClock = timebase.triggerFilters = true;
  return timebase;
}();
}  // namespace

// Several numbers here have a twin elsewhere and must change together with it. The periods of 50
// and 250 ticks are also the ones in getShortestPeriod, and the timing expert takes minimumPeriod
// as the length of a step when it computes the clock. converterCount decides which channels share
// a converter and how many conversion lists the device expert makes; with four channels on each,
// it gives the 32 inputs. Index 3 of kHalvekRanges is the 15 V range.
constexpr tDeviceCaps kR821 =
    modelRecord("PXIe-R821", product::pxieR821,
                {.syncClass = eSyncClass::sampled,
                 .driver = "nOSTRA100::tHalvekDriver",
                 .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tHalvekChannelConfigPrimitive,"
                                     "nOSTRA100::tHalvekChannelConfigSettings>",
                 .flashAccessor = "nOSTRA100::tHalvekFlashAccessor",
                 .accessoryAllowance = 1000,
                 .timebase = kTimebase,
                 .calibration = {.manager = "nOSTRA100::tHalvekCalibrationManager",
                                 .loader = "nOSTRA100::tHalvekCalibrationLoader",
                                 .adjustCode = calibrationStep::adjustHalvek,
                                 .intervalMonths = 24,
                                 .temperatureSensor = eTemperatureSensor::behindEngine,
                                 .self = true},
                 .connector = {.inputs = kInputs,
                               .internals = kInternals,
                               .accessories = kAccessories,
                               .pins = kPins<kTbR821>,
                               .wiringExpert = "nOSTRAX100::tHalvekAccWiringSubExpert"},
                 .input = sampleClocked({.converterCount = 8,
                                         .resolution = 18,
                                         .minimumPeriod = 50,
                                         .minimumSharedPeriod = 250,
                                         .timingExpert = "nOSTRAX100::tHalvekTimingExpert",
                                         .timingSupervisor = "nOSTRA100::tHalvekInputTimingControllerSupervisor",
                                         .frontEnd = {.maximum = kHalvekRanges[3].interval.high.toDouble(),
                                                      .minimum = kHalvekRanges[3].interval.low.toDouble(),
                                                      .ranges = kHalvekRanges,
                                                      .autoZeroCount = 3,
                                                      .channelsPerConverter = 4}})});

// kR821 is a constant local to this source file, so the rest of the program meets it through this
// object, which exists for as long as the library is loaded.
static const tListed listed{kR821};
}  // namespace nOSTRALP100
