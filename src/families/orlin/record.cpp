// What the PXIe-R845 and R846 can do: eight bridges.
#include "qxmiorlp/record.h"

#include "families/orlin/ranges.h"

namespace nOSTRALP100 {
namespace {
// Six usages in the same order as the six measurement types of orlinChannel in ranges.cpp, so the
// two lists should change together.
constexpr u8 kUsages[] = {usage::voltageWithExcitation, usage::strainGauge, 19, 21, 22, usage::bridge};
constexpr auto kInputs = connectorInputs<8>(
    {.terminals = kDifferential, .usages = kUsages, .expert = "nOSTRAX100::tPXIe_QVOrlinDeviceExpert", .couplings = 5});
// Both are plus or minus 100 thousandths, the 0.1 of the front end below. Their order matters: the
// first model takes only the first entry, and the voltage rules point at the second by its index,
// 1.
constexpr tRange kRanges[] = {{plusMinus(100, -3, unit::voltsPerVolt), 0}, {plusMinus(100, -3, unit::volts), 0}};
// The matches run from 1 to 10, as many as the excitations that the front end allows. If that
// number changes, the size of this array must follow.
constexpr auto kVoltageRules = [] {  // no volts with an internal excitation
  std::array<tConstraintRule, 10> rules;
  for (u32 i = 0; i < rules.size(); ++i) rules[i] = {.kind = eRule::excitationExcludes, .target = 1, .match = i + 1};
  return rules;
}();
// The same two names as orlinInputs in ranges.cpp; a name in one list alone would be known to only
// half of the code.
constexpr tTerminal kTerminals[] = {{u"_external_channel"}, {u"_aignd_vs_aignd", node::aignd, node::aignd}};
constexpr text kAccessories[] = {"PXIe QV 8-chan bridge"};
// Starts from the engine's timebase and takes just the reference clock values from the divided
// one.
constexpr tTimebaseCaps kTimebase = [] {
  auto timebase = kEngineTimebase;
  timebase.referenceFrequency = kDividedTimebase.referenceFrequency;
  timebase.referenceRates = kDividedTimebase.referenceRates;
  timebase.output = timebase.triggerFilters = true;
  return timebase;
}();
}  // namespace

// The classes are given as strings, so the compiler does not check them: each must equal its
// registered name to the letter, such as the expert in deviceExpert.cpp or the flash accessor in
// flashAccessor.cpp. The dsa block is needed too, because the timing expert reports notFound
// without it.
constexpr tDeviceCaps kR845 = modelRecord(
    "PXIe-R845", product::pxieR845,
    {.syncClass = eSyncClass::oversampling,
     .driver = "nOSTRA100::tOrlinDriver",
     .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tOrlinChannelInterfacePrimitive,"
                         "nOSTRA100::tOrlinChannelInterfaceSettings>",
     .flashAccessor = "nOSTRA100::tOrlinFlashAccessor",
     .accessoryAllowance = 750,
     .firmware = {.key = "PXIe-R845"},
     .timebase = kTimebase,
     .calibration = {.manager = "nOSTRA100::tOrlinCalibrationManager",
                     .setupCode = calibrationStep::setUpOrlin,
                     .adjustCode = calibrationStep::adjustOrlin,
                     .temperatureSensor = eTemperatureSensor::onBus},
     .teds = {.supervisor = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tOrlinChannelInterfacePrimitive,"
                            "nOSTRA100::tTEDSSettings>",
              .manager = "nOSTRA100::tChannelInterfaceTEDSRuntimeManager"},
     .connector = {.inputs = kInputs, .counters = kCounters, .accessories = kAccessories, .pins = kPins<kTbR845>},
     .input = {{.converterCount = 8,
                .resolution = 24,
                .packedBits = 24,
                .triggerBits = 24,
                .hardwareTimedSinglePoint = true,
                .timingExpert = "nOSTRAX100::tPXIe_QV_DSATimingExpert",
                .timingSupervisor = "nOSTRA100::tOrlinDSATimingEngineSupervisor",
                .immediateSupervisor = "nOSTRA100::tDSATimingEngineImmediateTransferSupervisor<"
                                       "nOSTRAP100::tOrlinDSATimingEnginePrimitive>",
                .frontEnd = {.maximum = 0.1,
                             .minimum = -0.1,
                             .ranges = list<tRange>(kRanges).first<1>(),
                             .terminals = kTerminals,
                             .bridge = kBridge,
                             .excitation = {{.defaultVoltage = &excitation::volts2_5,
                                             .allowed =
                                                 list<const tTaggedPhysicalValue*>(kBridgeExcitations).first<10>()}}}}},
     .dsa = {{.maximumRate = kR845Rate, .minimumRate = 1}}});

// Copies the first record and changes three things: both ranges instead of one, the rules that go
// with the volts range, and the highest rate. Any other edit to kR845 therefore reaches this model
// as well.
constexpr tDeviceCaps kR846 = modelRecord("PXIe-R846", product::pxieR846, [] {
  auto caps = kR845;
  caps.input->frontEnd.ranges = kRanges;
  caps.input->frontEnd.rules = kVoltageRules;
  caps.dsa->maximumRate = kR846Rate;
  return caps;
}());

// A static object, so both records are handed over without a call from elsewhere.
static const tListed listed{kR845, kR846};
}  // namespace nOSTRALP100
