// What the PXIe-R594 and R595 can do: six voltages or charges at up to 20 MS/s.
#include "qxmiorlp/record.h"

#include "families/nessik/ranges.h"

namespace nOSTRALP100 {
namespace {
constexpr text kExpert = "nOSTRAX100::tNessikDeviceExpert";
// Every entry but plain voltage turns up again in the excitation rules below, so a usage added
// here needs a decision there as well.
constexpr u8 kUsages[] = {usage::voltage, usage::voltageWithExcitation, 14, usage::accelerometer, 18, 20, 24,
                          usage::charge,  usage::otherCharge,           13},
             kVoltageUsages[] = {usage::voltage};
constexpr auto kInputs =
    connectorInputs<6>({.terminals = kDifferentialOrPseudo, .usages = kUsages, .expert = kExpert, .couplings = 3});
// The same six inputs as above, restricted to plain voltage.
constexpr auto kVoltageInputs = connectorInputs<6>(
    {.terminals = kDifferentialOrPseudo, .usages = kVoltageUsages, .expert = kExpert, .couplings = 3});

// The digital cutoff is that of the ready-made filter design of the digital filter expert.
constexpr double kCutoffs[] = {30000}, kDigitalCutoffs[] = {2000000};

// The rules below point to these same objects, the three currents and the two voltages; none has
// no rule.
constexpr const tTaggedPhysicalValue* kExcitations[] = {&excitation::none,           &excitation::milliamperes4,
                                                        &excitation::milliamperes10, &excitation::milliamperes20,
                                                        &excitation::volts10,        &excitation::volts25};
// Builds, at compile time, one rule for each usage and each excitation it goes without. The two
// charge usages are in both lists and so get five rules each, while voltageWithExcitation is
// paired with the currents alone.
constexpr auto kExcitationRules = [] {
  constexpr u32 withoutCurrent[] = {usage::charge, usage::otherCharge, usage::voltageWithExcitation, 13},
                withoutVoltage[] = {usage::charge, usage::otherCharge, 14, usage::accelerometer, 18, 20, 24};
  // The factors 3 and 2 are the lengths of the inner lists below: 4 * 3 + 7 * 2 = 26 rules. A
  // longer inner list with an old factor would run past the end, which the compiler rejects in a
  // constant; a shorter one would leave rules unfilled.
  std::array<tExcitationRule, std::size(withoutCurrent) * 3 + std::size(withoutVoltage) * 2> rules;
  size_t next = 0;
  for (const u32 usage : withoutCurrent)
    for (const auto* current : {&excitation::milliamperes4, &excitation::milliamperes10, &excitation::milliamperes20})
      rules[next++] = {tExcitationRule::usage, current, usage};
  for (const u32 usage : withoutVoltage)
    for (const auto* voltage : {&excitation::volts10, &excitation::volts25})
      rules[next++] = {tExcitationRule::usage, voltage, usage};
  return rules;
}();
constexpr text kAccessories[] = {"DSA 6-chan High BW AI"};
}  // namespace

// The classes are given as strings, so each has to match the name under which the class is
// registered, as with the flash accessor and the timing expert. The charge limits of 20e-9 equal
// the widest charge range. The maximum rate equals the 20 MHz timebase of the fast mode, which is
// one period for each sample.
constexpr tDeviceCaps kR594 =
    modelRecord("PXIe-R594", product::pxieR594,
                {.syncClass = eSyncClass::broadband,
                 .driver = "nOSTRA100::tNessikDriver",
                 .channelInterface = "nOSTRA100::tNessikChannelInterfaceSupervisor",
                 .flashAccessor = "nOSTRA100::tNessikFlashAccessor",
                 .accessoryAllowance = 1500,
                 .firmware = {.key = "PXIe-R594", .vcxo = true},
                 .timebase = kEngineTimebase,
                 .calibration = {.manager = "nOSTRA100::tNessikCalibrationManager",
                                 .loader = "nOSTRA100::tNessikCalibrationLoader",
                                 .setupCode = calibrationStep::setUpNessik,
                                 .adjustCode = calibrationStep::adjustInput,
                                 .intervalMonths = 24,
                                 .temperatureSensor = eTemperatureSensor::behindEngine},
                 .teds = kEngineTEDS,
                 .connector = {.inputs = kInputs, .accessories = kAccessories},
                 .input = {{.converterCount = 6,
                            .resolution = 31,
                            .packedBits = 23,
                            .triggerBits = 24,
                            .timingExpert = "nOSTRAX100::tNessikResamplingDSATimingExpert",
                            .timingSupervisor = "nOSTRA100::tNessikDSATimingEngineSupervisor",
                            .immediateSupervisor = "nOSTRA100::tDSATimingEngineImmediateTransferSupervisor<"
                                                   "nOSTRAP100::tNessikDSATimingEnginePrimitive>",
                            .frontEnd = {.ranges = kNessikRanges,
                                         .cutoffs = kCutoffs,
                                         .charge = {{.maximum = 20e-9, .minimum = -20e-9}},
                                         .excitation = {{.defaultCurrent = &excitation::milliamperes4,
                                                         .defaultVoltage = &excitation::none,
                                                         .allowed = kExcitations,
                                                         .rules = kExcitationRules}},
                                         .excitedUnit = unit::volts,
                                         .digitalCutoffs = kDigitalCutoffs}}},
                 .dsa = {{.maximumRate = 20000000,
                          .minimumRate = 100,
                          .input = {268435456, 5, 0},
                          .minimumDelay = 15,
                          .names = &nOSTRAX100::kThreeEngines}}});

// Copies the R594 record and takes away what this model lacks, so a change to the R594 reaches the
// R595 unless it is undone here. Driver, calibration, accessories and rates stay the same.
constexpr tDeviceCaps kR595 = modelRecord("PXIe-R595", product::pxieR595, [] {  // voltage alone
  auto caps = kR594;
  caps.teds = {};
  caps.connector.inputs = kVoltageInputs;
  tFrontEndCaps& frontEnd = caps.input->frontEnd;
  // Cuts the list after the voltages, which depends on their being the first four entries of
  // kNessikRanges.
  frontEnd.ranges = frontEnd.ranges.first<4>();
  // Removes the analog cutoffs alone; the digital ones stay, so the filter for high rates is still
  // described.
  frontEnd.cutoffs = {};
  // The input calibrator looks at this field and refuses to select charge when it is empty.
  frontEnd.charge.reset();
  frontEnd.excitation.reset();
  return caps;
}());

static const tListed listed{kR594, kR595};
}  // namespace nOSTRALP100
