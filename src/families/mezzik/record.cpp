// What the PXIe-R572 can do: four sound or vibration sensors.
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
// One description serves the four inputs, so a change here reaches them all.
constexpr auto kInputs = connectorInputs<4>({.terminals = kDifferentialOrPseudo,
                                             .usages = kVibrationUsages,
                                             .expert = "nOSTRAX100::tMezzikDeviceExpert",
                                             .couplings = 3});
}  // namespace

// Classes are given as text, so the compiler cannot tell when a renamed class no longer matches.
// Adjacent literals are joined without a separator: the two halves of channelInterface become one
// template name with no space after the comma. Some numbers also occur in ranges.cpp and have to
// agree with it: the resolution of 25 bits, the maximum rate of 204800, and the nine terminals
// kept by first<9>(), as many as mezzikInputs has names. The front end is symmetric, because its
// minimum is the negated maximum.
constexpr tDeviceCaps kR572 =
    modelRecord("PXIe-R572", product::pxieR572,
                {.syncClass = eSyncClass::resampling,
                 .driver = "nOSTRA100::tMezzikDriver",
                 .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tMezzikChannelConfigPrimitive,"
                                     "nOSTRA100::tMezzikChannelConfigSettings>",
                 .flashAccessor = "nOSTRA100::tMezzikFlashAccessor",
                 .firmware = {.vcxo = true},
                 .timebase = kEngineTimebase,
                 .calibration = {.manager = "nOSTRA100::tMezzikCalibrationManager",
                                 .loader = "nOSTRA100::tMezzikCalibrationLoader",
                                 .adjustCode = calibrationStep::adjustInput,
                                 .intervalMonths = 24,
                                 .temperatureSensor = eTemperatureSensor::behindEngine,
                                 .self = true},
                 .teds = kEngineTEDS,
                 .connector = {.inputs = kInputs},
                 .input = {{.converterCount = 4,
                            .resolution = 25,
                            .triggerBits = 25,
                            .gain = true,
                            .timingExpert = "nOSTRAX100::tResamplingDSA_AITimingExpert",
                            .timingSupervisor = "nOSTRA100::tMezzikDSATimingEngineSupervisor",
                            .singlePointSupervisor = {},
                            .immediateSupervisor = "nOSTRA100::tDSATimingEngineImmediateTransferSupervisor<"
                                                   "nOSTRAP100::tMezzikDSATimingEnginePrimitive>",
                            .frontEnd = {.maximum = kVibrationMaximum,
                                         .minimum = -kVibrationMaximum,
                                         .ranges = kVibrationRanges,
                                         .terminals = list<tTerminal>(kVibrationTerminals).first<9>(),
                                         .excitation = kVibrationExcitation}}},
                 .dsa = {{.maximumRate = 204800,
                          .minimumRate = 100,
                          .input = {268435456, 30, 0},
                          .minimumDelay = 8,
                          .names = &nOSTRAX100::kTwoEngines}}});

// No code here reads this variable. It exists to hand kR572 to the constructor of tListed, so it
// must stay even though it looks unused.
static const tListed listed{kR572};
}  // namespace nOSTRALP100
