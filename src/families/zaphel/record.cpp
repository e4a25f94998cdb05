// What the PXIe-R571 can do: two outputs for waveforms.
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
constexpr tChannelCaps kInputs[] = {{.name = u"_calADC",
                                     .terminals = kDifferentialOrPseudo,
                                     .usages = kVibrationUsages,
                                     .expert = "nOSTRAX100::tZaphelCalAIDeviceExpert",
                                     .hardware = inputHardware(0),
                                     .paired = inputPaired(0)}};
constexpr u8 kOutputUsages[] = {usage::outputVoltage};
constexpr auto kOutputs = channels({{u"ao0", 0}, {u"ao1", 1}}, {.kind = tChannelCaps::output,
                                                                .terminals = kDifferentialOrPseudo,
                                                                .usages = kOutputUsages,
                                                                .expert = "nOSTRAX100::tZaphelDeviceExpert"});
constexpr tRange kInputRanges[] = {{plusMinus(10, 0, unit::volts), 0}};
constexpr tRange kOutputRanges[] = {{plusMinus(141422, -6, unit::volts), 3, 65535},
                                    {plusMinus(1414220, -6, unit::volts), 2, 65535},
                                    {plusMinus(10, 0, unit::volts), 1, 65535}};
constexpr tTerminal kTerminals[] = {{u"_external_channel"},
                                    {u"_ao0_vs_ao0neg", node::ao0, node::aognd},
                                    {u"_ao1_vs_ao1neg", node::ao1, node::aognd},
                                    {u"_ao0neg_vs_ao0", node::aognd, node::ao0},
                                    {u"_ao1neg_vs_ao1", node::aognd, node::ao1},
                                    {u"_5Vref_vs_aognd", node::calref, node::aognd},
                                    {u"_aognd_vs_5Vref", node::aognd, node::calref},
                                    {u"_aognd_vs_aognd", node::aognd, node::aognd}};
}  // namespace

// A generator. Its one input reads the outputs and the reference while it is calibrated.
constexpr tDeviceCaps kR571 =
    modelRecord("PXIe-R571", product::pxieR571,
                {.syncClass = eSyncClass::resampling,
                 .driver = "nOSTRA100::tZaphelDriver",
                 .channelInterface = "nOSTRA100::tZaphelChannelInterfaceSupervisor",
                 .flashAccessor = "nOSTRA100::tZaphelFlashAccessor",
                 .attribute9020 = 2,
                 .firmware = {.vcxo = true},
                 .timebase = kEngineTimebase,
                 .calibration = {.manager = "nOSTRA100::tZaphelCalibrationManager",
                                 .loader = "nOSTRA100::tZaphelCalibrationLoader",
                                 .inputRetriever = {},
                                 .setupCode = calibrationStep::setUpZaphelOutput,
                                 .adjustCode = calibrationStep::adjustZaphelOutput,
                                 .intervalMonths = 24,
                                 .temperatureSensor = eTemperatureSensor::behindEngine,
                                 .self = true},
                 .connector = {.inputs = kInputs, .outputs = kOutputs},
                 .input = {{.converterCount = 1,
                            .resolution = 24,
                            .minimumPeriod = 152,
                            .minimumSharedPeriod = 152,
                            .sampleWidth = 2,
                            .channelWord = 2,
                            .triggers = false,
                            .timingExpert = "nOSTRAX100::tZaphelCalAITimingExpert",
                            .clockRouteExpert = {},
                            .timingSupervisor = "nOSTRA100::tZaphelCalAITimingEngineSupervisor",
                            .singlePointSupervisor = {},
                            .frontEnd = {.ranges = kInputRanges, .terminals = kTerminals}}},
                 .output = resampledOutput(kOutputRanges, "nOSTRAX100::tZaphelAOTimingExpert",
                                           "nOSTRA100::tZaphelDSATimingEngineSupervisor"),
                 .dsa = {{.maximumRate = 51200,
                          .minimumRate = 100,
                          .output = {16777216, 3, 0},
                          .minimumDelay = 8,
                          .names = &nOSTRAX100::kTwoEnginesWithoutReferenceTrigger}}});

static const tListed listed{kR571};
}  // namespace nOSTRALP100
