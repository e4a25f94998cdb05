// What the PXIe-R814 to R817 can do: 32 voltages or currents behind digital filters.
#include "qxmiorlp/record.h"

#include "families/lumik/ranges.h"

namespace nOSTRALP100 {
namespace {
constexpr text kExpert = "nOSTRAX100::tLumikDeviceExpert";
constexpr u8 kUsages[] = {usage::voltage, usage::current, usage::thermocouple}, kVoltageUsages[] = {usage::voltage},
             kColdJunctionUsages[] = {usage::builtInThermometer, usage::thermistor};
constexpr u8 kTerminals[] = {terminalIndex::differential, terminalIndex::nonReferencedSingleEnded},
             kColdJunctionTerminals[] = {terminalIndex::nonReferencedSingleEnded};
// The count of 32 has to equal converterCount in the record below.
constexpr auto kInputs = connectorInputs<32>({.terminals = kTerminals, .usages = kUsages, .expert = kExpert});
constexpr auto kHighVoltageInputs =
    connectorInputs<32>({.terminals = kDifferential, .usages = kVoltageUsages, .expert = kExpert});
// The cold junction sensor. Its hardware number 274 lies beyond the inputs 0 to 31, and the timing
// expert relies on that: it takes channels from 32 up out of the engine's main list and makes room
// for them in the first list. The name is the one the channel ranges give as the cold junction
// channel.
constexpr tChannelCaps kInternals[] = {{.name = u"_cjtemp",
                                        .origin = 1,
                                        .terminals = kColdJunctionTerminals,
                                        .usages = kColdJunctionUsages,
                                        .expert = kExpert,
                                        .hardware = 274}};

constexpr text kAccessories[] = {"PXIe QV 32-chan filtered AI", "PXIe QV 32-chan AI Current"};
constexpr text kHighVoltageAccessories[] = {"PXIe QV 32-chan filtered AI 42V"};

// Works on a copy, so a finished record can serve as the base of another one and stay as it is.
constexpr tDeviceCaps withCodes(tDeviceCaps caps, u32 setup, u32 adjust) {
  caps.calibration.setupCode = setup;
  caps.calibration.adjustCode = adjust;
  return caps;
}
// The dsa part must already hold a value, as it does in kR814 and in what is copied from it.
constexpr tDeviceCaps withRate(tDeviceCaps caps, double maximum) {
  caps.dsa->maximumRate = maximum;
  return caps;
}
}  // namespace

// The base of the family. The R815 and R816 copy this record and the R817 copies the R816, so a
// change here reaches the other three unless they replace the field. The rate of 5000 also stands
// in the slow timing ranges.
constexpr tDeviceCaps kR814 = modelRecord(
    "PXIe-R814", product::pxieR814,
    {.syncClass = eSyncClass::filtered,
     .driver = "nOSTRA100::tLumikDriver",
     .channelInterface = "nOSTRA100::tLumikChannelInterfaceSupervisor",
     .flashAccessor = "nOSTRA100::tLumikFlashAccessor",
     .accessoryAllowance = 1000,
     .firmware = {.key = "PXIe-R814", .vcxo = true},
     .timebase = kEngineTimebase,
     .calibration = {.manager = "nOSTRA100::tLumikCalibrationManager",
                     .loader = "nOSTRA100::tLumikCalibrationLoader",
                     .setupCode = calibrationStep::setUpR814,
                     .adjustCode = calibrationStep::adjustR814,
                     .temperatureSensor = eTemperatureSensor::behindEngine},
     .connector = {.inputs = kInputs, .internals = kInternals, .accessories = kAccessories, .pins = kPins<kTbR814>},
     .input = {{.converterCount = 32,
                .resolution = 24,
                .triggerBits = 24,
                .hardwareTimedSinglePoint = true,
                .timingExpert = "nOSTRAX100::tLumikResamplingDSATimingExpert",
                .timingSupervisor = "nOSTRA100::tLumikDSATimingEngineSupervisor",
                .immediateSupervisor = "nOSTRA100::tDSATimingEngineImmediateTransferSupervisor<"
                                       "nOSTRAP100::tLumikDSATimingEnginePrimitive>",
                .frontEnd = {.ranges = kVoltageRanges,
                             .current = kLumikCurrent,
                             .digitalCutoffs = kLumikCutoffs,
                             .designedFilters = true}}},
     .dsa = {{.maximumRate = 5000,
              .minimumRate = 1,
              .input = {8388608, 1, 0},
              .minimumDelay = 8,
              .names = &nOSTRAX100::kFourEngines}}});

// Differs from the R814 in its calibration steps and its rate. The 51200 must agree with the fast
// timing ranges.
constexpr tDeviceCaps kR815 =
    modelRecord("PXIe-R815", product::pxieR815,
                withRate(withCodes(kR814, calibrationStep::setUpR815, calibrationStep::adjustR815), 51200));

// A lambda called on the spot lets several nested fields change while the record stays a
// compile-time constant. This model measures voltages only, so the cold junction and the current
// limits have to go along with the inputs that used them.
constexpr tDeviceCaps kR816 = modelRecord("PXIe-R816", product::pxieR816, [] {
  auto caps = withCodes(kR814, calibrationStep::setUpR816, calibrationStep::adjustR816);
  caps.connector.inputs = kHighVoltageInputs;
  caps.connector.internals = {};
  caps.connector.accessories = kHighVoltageAccessories;
  // The array decays to a pointer to its single element, so these become 42 and -42. With a second
  // range added, the first would still set the limits.
  caps.input->frontEnd.maximum = kHighVoltageRanges->interval.high.toDouble();
  caps.input->frontEnd.minimum = kHighVoltageRanges->interval.low.toDouble();
  caps.input->frontEnd.ranges = kHighVoltageRanges;
  caps.input->frontEnd.current.reset();
  return caps;
}());

// Starts from the R816 and so keeps the 42 V inputs. The codes of the R816 are replaced too,
// otherwise this model would run the calibration steps of its sibling.
constexpr tDeviceCaps kR817 =
    modelRecord("PXIe-R817", product::pxieR817,
                withRate(withCodes(kR816, calibrationStep::setUpR817, calibrationStep::adjustR817), 51200));

static const tListed listed{kR814, kR815, kR816, kR817};
}  // namespace nOSTRALP100
