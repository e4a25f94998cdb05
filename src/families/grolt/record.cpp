// What the PXIe-R853 can do: eight bridges, strain gauges or voltages.
#include "qxmiorlp/record.h"

#include "families/grolt/ranges.h"

namespace nOSTRALP100 {
namespace {
// Seven usages, as many as the measurement types that groltChannel in ranges.cpp allows; the named
// ones stand at the same places in both lists.
constexpr u8 kUsages[] = {usage::voltage, usage::voltageWithExcitation, usage::strainGauge, 19, 21, 22, usage::bridge};
// The expert is given by name and must match the string with which deviceExpert.cpp registers it.
constexpr auto kInputs = connectorInputs<8>(
    {.terminals = kDifferential, .usages = kUsages, .expert = "nOSTRAX100::tGroltDeviceExpert", .couplings = 5});

// Voltage, then ratios for excitations of up to 2.5 V, then for those above.
constexpr tRange kRanges[] = {
    {plusMinus(100, -3, unit::volts), 0, 0},        {plusMinus(200, -3, unit::volts), 1, 0},
    {plusMinus(500, -3, unit::volts), 2, 0},        {plusMinus(10, 0, unit::volts), 3, 0},
    {plusMinus(40, -3, unit::voltsPerVolt), 0, 1},  {plusMinus(80, -3, unit::voltsPerVolt), 1, 1},
    {plusMinus(200, -3, unit::voltsPerVolt), 2, 1}, {plusMinus(4, 0, unit::voltsPerVolt), 3, 1},
    {plusMinus(10, -3, unit::voltsPerVolt), 0, 0},  {plusMinus(20, -3, unit::voltsPerVolt), 1, 0},
    {plusMinus(50, -3, unit::voltsPerVolt), 2, 0},  {plusMinus(1, 0, unit::voltsPerVolt), 3, 0}};
// The targets are positions in kRanges, so inserting or moving a range there silently shifts what
// these rules exclude.
constexpr auto kRules = [] {  // each of the ten excitations leaves four of the ratios
  std::array<tConstraintRule, 40> rules;
  for (u32 i = 0; i < rules.size(); ++i) {
    // Four rules in a row belong to one excitation, counted from 1. Excitations 1 to 5 exclude
    // ranges 8 to 11 and keep 4 to 7; from 6 on it is the other way round. With i = 17 the
    // excitation is 5 and the target 8 + 1 = 9; with i = 20 they are 6 and 4. The voltage ranges 0
    // to 3 are never a target.
    const u32 excitation = i / 4 + 1, first = excitation <= 5 ? 8 : 4;
    rules[i] = {.kind = eRule::excitationExcludes, .target = first + i % 4, .match = excitation};
  }
  return rules;
}();
// The first terminal names no nodes and keeps the defaults of its type. The second names aineg
// before aipos, and the third has ground at both ends.
constexpr tTerminal kTerminals[] = {{u"_external_channel"},
                                    {u"_paired_channel_excitation", node::aineg, node::aipos},
                                    {u"_aignd_vs_aignd", node::aignd, node::aignd}};

// Each usage in kUsages except plain voltage has a row with excitation::none, so a usage added
// there needs a decision here too. The accessory rows pair external excitation with 0 and the
// three terminal blocks.
constexpr tExcitationRule kExcitationRules[] = {
    {tExcitationRule::usage, &excitation::none, usage::strainGauge},
    {tExcitationRule::usage, &excitation::none, usage::voltageWithExcitation},
    {tExcitationRule::usage, &excitation::none, 19},
    {tExcitationRule::usage, &excitation::none, 21},
    {tExcitationRule::usage, &excitation::none, 22},
    {tExcitationRule::usage, &excitation::none, usage::bridge},
    {tExcitationRule::accessory, &excitation::external, 0},
    {tExcitationRule::accessory, &excitation::external, accessory::tbR853},
    {tExcitationRule::accessory, &excitation::external, accessory::tbR853B},
    {tExcitationRule::accessory, &excitation::external, accessory::tbR853C}};
constexpr text kAccessories[] = {"PXIe QV 8-chan universal bridge"};
// Works on a copy, so the shared kBridge keeps its own value of the flag and the other properties
// are taken over as they are.
constexpr tBridgeCaps kCompletedBridge = [] {
  auto bridge = kBridge;
  bridge.completedByAccessory = true;
  return bridge;
}();
}  // namespace

// Drivers, experts, settings and calibration classes are given as strings that have to equal the
// names under which they are registered, such as the flash accessor's in flashAccessor.cpp. A
// renamed class still compiles here, so look for its string too. The ranges and their rules belong
// together because the rules count positions in kRanges, and the cutoffs are the same array that
// the channel attributes use.
constexpr tDeviceCaps kR853 = modelRecord(
    "PXIe-R853", product::pxieR853,
    {.syncClass = eSyncClass::resampling,
     .driver = "nOSTRA100::tGroltDriver",
     .channelInterface = "nOSTRA100::tResamplingDSAChannelInterfaceSupervisor<nOSTRAP100::tGroltChannelConfigPrimitive,"
                         "nOSTRA100::tGroltChannelConfigSettings>",
     .flashAccessor = "nOSTRA100::tGroltFlashAccessor",
     .accessoryAllowance = 1000,
     .firmware = {.vcxo = true},
     .timebase = kEngineTimebase,
     .calibration = {.manager = "nOSTRA100::tGroltCalibrationManager",
                     .loader = "nOSTRA100::tGroltCalibrationLoader",
                     .setupCode = calibrationStep::setUpGrolt,
                     .adjustCode = calibrationStep::adjustGrolt,
                     .temperatureSensor = eTemperatureSensor::behindEngine},
     .teds = kEngineTEDS,
     .connector = {.inputs = kInputs, .accessories = kAccessories, .pins = kPins<kTbR853>},
     .input = {{.converterCount = 8,
                .resolution = 24,
                .triggerBits = 24,
                .hardwareTimedSinglePoint = true,
                .timingExpert = "nOSTRAX100::tGroltResamplingDSATimingExpert",
                .timingSupervisor = "nOSTRA100::tGroltDSATimingEngineSupervisor",
                .immediateSupervisor = "nOSTRA100::tDSATimingEngineImmediateTransferSupervisor<"
                                       "nOSTRAP100::tGroltDSATimingEnginePrimitive>",
                .frontEnd = {.ranges = kRanges,
                             .rules = kRules,
                             .terminals = kTerminals,
                             .bridge = kCompletedBridge,
                             .excitation = {{.defaultVoltage = &excitation::volts2_5,
                                             .allowed = kBridgeExcitations,
                                             .rules = kExcitationRules}},
                             .excitedUnit = unit::volts,
                             .digitalCutoffs = kGroltCutoffs,
                             .designedFilters = true}}},
     .dsa = {{.maximumRate = 25600,
              .minimumRate = 1,
              .input = {8388608, 1, 0},
              .minimumDelay = 8,
              .names = &nOSTRAX100::kTwoEngines}}});

// Nothing else in this file uses kR853; constructing this object hands the record on, so it must
// stay although its name is never read.
static const tListed listed{kR853};
}  // namespace nOSTRALP100
