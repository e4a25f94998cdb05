// What the PXIe-R869 can do: 32 thermocouples with eight cold junctions.
#include "qxmiorlp/record.h"

#include "families/corvik/ranges.h"

namespace nOSTRALP100 {
namespace {
constexpr text kExpert = "nOSTRAX100::tPXIe_QVCorvikDeviceExpert";
constexpr u8 kInputUsages[] = {usage::voltage, usage::thermocouple},
             kColdJunctionUsages[] = {usage::voltage, usage::builtInThermometer, usage::thermistor};
constexpr u8 kColdJunctionTerminals[] = {terminalIndex::referencedSingleEnded};
constexpr auto kInputs = connectorInputs<32>({.terminals = kDifferential, .usages = kInputUsages, .expert = kExpert});
constexpr auto kInternals = [] {
  auto all = channels({{u"_aignd_vs_aignd0", 258},
                       {u"_aignd_vs_aignd1", 259},
                       {u"_cjtemp0", 274},
                       {u"_cjtemp1", 275},
                       {u"_cjtemp2", 276},
                       {u"_cjtemp3", 277},
                       {u"_cjtemp4", 278},
                       {u"_cjtemp5", 279},
                       {u"_cjtemp6", 280},
                       {u"_cjtemp7", 281}},
                      {.origin = 2, .terminals = kDifferential, .usages = kInputUsages, .expert = kExpert});
  for (tChannelCaps& channel : all) {
    if (!channel.name.starts_with(u"_cjtemp")) continue;
    channel.origin = 1;
    channel.terminals = kColdJunctionTerminals;
    channel.usages = kColdJunctionUsages;
  }
  return all;
}();

constexpr tRange kRanges[] = {*kColdJunctionRange, *kThermocoupleRange};
constexpr auto kRules = [] {  // each channel has one of the two ranges
  std::array<tConstraintRule, kInputs.size() + kInternals.size()> rules;
  size_t next = 0;
  for (const tChannelCaps& channel : kInputs)
    rules[next++] = {.kind = eRule::hardwareExcludes, .target = 0, .match = channel.hardware};
  for (const tChannelCaps& channel : kInternals)
    rules[next++] = {
        .kind = eRule::hardwareExcludes, .target = channel.origin == 1 ? 1u : 0u, .match = channel.hardware};
  return rules;
}();

constexpr tADCMode kModes[] = {{5, 5882352, 5802107}, {6, 2941176, 2903376}, {7, 1470588, 1463680}, {8, 735294, 733832},
                               {9, 367647, 366016},   {10, 183823, 183000},  {11, 65359, 64960}};
constexpr text kAccessories[] = {"PXIe QV 32-chan thermocouple", "PXIe QV 32-chan thermocouple calibration"};
}  // namespace

constexpr tDeviceCaps kR869 = modelRecord(
    "PXIe-R869", product::pxieR869,
    {.syncClass = eSyncClass::thermocouple,
     .driver = "nOSTRA100::tCorvikDriver",
     .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tCorvikChannelInterfacePrimitive,"
                         "nOSTRA100::tCorvikChannelInterfaceSettings>",
     .flashAccessor = "nOSTRA100::tPXIe_QVBaseFlashAccessor",
     .accessoryAllowance = 750,
     .timebase = kDividedTimebase,
     .calibration = {.manager = "nOSTRA100::tCorvikCalibrationManager",
                     .adjustCode = calibrationStep::adjustCorvik,
                     .temperatureSensor = eTemperatureSensor::onBus},
     .connector = {.inputs = kInputs,
                   .internals = kInternals,
                   .counters = kCountersAndFrequencyOutput,
                   .accessories = kAccessories,
                   .pins = kPins<kTbR869>},
     .input = sampleClocked({.converterCount = 3,
                             .resolution = 24,
                             .minimumPeriod = 1111111,
                             .minimumSharedPeriod = 1111111,
                             .modes = kModes,
                             .bufferBytes = 4088,
                             .updateRate = true,
                             .timingExpert = "nOSTRAX100::tPXIe_QV_AICorvikTimingExpert",
                             .frontEnd = {.reference = kThermocoupleRange->interval,
                                          .maximum = kColdJunctionRange->interval.high.toDouble(),
                                          .minimum = kThermocoupleRange->interval.low.toDouble(),
                                          .ranges = kRanges,
                                          .rules = kRules,
                                          .autoZeroCount = 3}})});

static const tListed listed{kR869};
}  // namespace nOSTRALP100
