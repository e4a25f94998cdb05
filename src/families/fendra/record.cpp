// What the PXIe-R857 can do: four LVDT or RVDT sensors.
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
constexpr u8 kUsages[] = {usage::lvdt, usage::rvdt}, kInternalUsages[] = {usage::voltage};
// The four inputs made here agree with converterCount = 4 in kR857, so a change of one calls for a
// change of the other.
constexpr auto kInputs =
    connectorInputs<4>({.terminals = kDifferential, .usages = kUsages, .expert = "nOSTRAX100::tFendraDeviceExpert"});
// Each input has two internal channels next to each other, _aiNpri at 2N and _aiNsec at 2N + 1, so
// _ai2sec is 2 * 2 + 1 = 5. The self-test channel is numbered apart from them, at 16.
constexpr auto kInternals = channels({{u"_ai0pri", 0},
                                      {u"_ai0sec", 1},
                                      {u"_ai1pri", 2},
                                      {u"_ai1sec", 3},
                                      {u"_ai2pri", 4},
                                      {u"_ai2sec", 5},
                                      {u"_ai3pri", 6},
                                      {u"_ai3sec", 7},
                                      {u"_selftest", 16}},
                                     {.origin = 2,
                                      .terminals = kDifferential,
                                      .usages = kInternalUsages,
                                      .expert = "nOSTRAX100::tFendraRawInternalDeviceExpert"});
constexpr text kAccessories[] = {"PXIe QV 4-chan AC LVDT"};
}  // namespace

// The classes are given by name, and a name has to match its registration letter for letter:
// timingExpert is the string under which timingExpert.cpp registers its class. Adjacent literals
// join into one name, so the two pieces of channelInterface must not gain a space at the seam.
// With hardwareTimedSinglePoint, that timing expert moves its engine mask up by
// kSinglePointProcessors.
constexpr tDeviceCaps kR857 = modelRecord(
    "PXIe-R857", product::pxieR857,
    {.syncClass = eSyncClass::resampling,
     .driver = "nOSTRA100::tFendraDriver",
     .channelInterface =
         "nOSTRA100::tResamplingDSAChannelInterfaceSupervisor<nOSTRAP100::tFendraChannelConfigPrimitive,"
         "nOSTRA100::tFendraChannelConfigSettings>",
     .flashAccessor = "nOSTRA100::tFendraFlashAccessor",
     .accessoryAllowance = 1000,
     .timebase = kEngineTimebase,
     .calibration = {.manager = "nOSTRA100::tFendraCalibrationManager",
                     .loader = "nOSTRA100::tFendraCalibrationLoader",
                     .temperatureSensor = eTemperatureSensor::behindEngine,
                     .self = true},
     .connector = {.inputs = kInputs, .internals = kInternals, .accessories = kAccessories, .pins = kPins<kTbR857>},
     .input = {{.converterCount = 4,
                .resolution = 24,
                .triggerBits = 24,
                .hardwareTimedSinglePoint = true,
                .timingExpert = "nOSTRAX100::tFendraResamplingDSATimingExpert",
                .intervalExpert = "nOSTRAX100::tFendraIntervalSubExpert",
                .clockRouteExpert = {},
                .timingSupervisor = "nOSTRA100::tFendraDSATimingEngineSupervisor",
                .immediateSupervisor = "nOSTRA100::tDSATimingEngineImmediateTransferSupervisor<"
                                       "nOSTRAP100::tFendraDSATimingEnginePrimitive>"}},
     .dsa = {{.maximumRate = 25600,
              .minimumRate = 1,
              .input = {8388608, 1, 1.536e-5},
              .minimumDelay = 8,
              .names = &nOSTRAX100::kFourEngines}}});

// kR857 is constexpr and so complete before dynamic initialization begins, whatever the order in
// which other files initialize.
static const tListed listed{kR857};
}  // namespace nOSTRALP100
