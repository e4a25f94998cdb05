// What the PXIe-R872 can do: 20 resistances or resistance thermometers.
#include "qxmiorlp/record.h"

#include "families/tesk/ranges.h"

namespace nOSTRALP100 {
namespace {
constexpr u8 kUsages[] = {usage::resistanceThermometer, usage::resistance};
// The expert string must equal the name under which experts.cpp registers the device expert.
constexpr auto kInputs = connectorInputs<20>(
    {.terminals = kDifferential, .usages = kUsages, .expert = "nOSTRAX100::tPXIe_QVTeskDeviceExpert"});
// The only current on offer, 900 microamperes, is the 0.0009 A of the range tables.
constexpr const tTaggedPhysicalValue* kExcitations[] = {&excitation::microamperes900};
// Nine rows from slow to fast, as many as there are delays in kFirstDelays and entries allowed by
// converterEntry. A change in their number concerns all three places. The first code, 12, is also
// the initial timingMode in the settings.
constexpr tADCMode kModes[] = {{12, 90909090, 88735718}, {13, 55555555, 55542384}, {14, 43478260, 41675718},
                               {15, 8403361, 8395718},   {16, 7042253, 7009051},   {17, 2857142, 2849051},
                               {18, 1470588, 1462384},   {19, 510204, 509051},     {20, 249376, 249051}};
constexpr text kAccessories[] = {"PXIe QV 20-chan RTD"};
}  // namespace

// Ties the family together mostly by name: driver, settings, calibration manager and timing expert
// are strings that must match registered classes, and the compiler can't check them. The 20 inputs
// share 5 converters, four inputs each. The calibrator relies on the same 5 when it refuses two
// inputs of one converter, so both numbers must change together.
constexpr tDeviceCaps kR872 = modelRecord(
    "PXIe-R872", product::pxieR872,
    {.syncClass = eSyncClass::resistance,
     .driver = "nOSTRA100::tTeskDriver",
     .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tTeskChannelInterfacePrimitive,"
                         "nOSTRA100::tTeskChannelInterfaceSettings>",
     .flashAccessor = "nOSTRA100::tPXIe_QVBaseFlashAccessor",
     .accessoryAllowance = 750,
     .timebase = kDividedTimebase,
     .calibration = {.manager = "nOSTRA100::tTeskCalibrationManager",
                     .adjustCode = calibrationStep::adjustTesk,
                     .temperatureSensor = eTemperatureSensor::onBus},
     .connector = {.inputs = kInputs,
                   .counters = kCountersAndFrequencyOutput,
                   .accessories = kAccessories,
                   .pins = kPins<kTbR872>},
     .input = sampleClocked(
         {.converterCount = 5,
          .resolution = 24,
          .minimumPeriod = 1000000,
          .minimumSharedPeriod = 1000000,
          .modes = kModes,
          .bufferBytes = 4088,
          .updateRate = true,
          .timingExpert = "nOSTRAX100::tPXIe_QVTeskTimingExpert",
          .frontEnd = {.maximum = 0,
                       .minimum = 0,
                       .ranges = kResistanceRanges,
                       .resistance = {{.maximum = kHighestResistance, .minimum = 0, .maskA = 0x1C, .maskB = 0x1C}},
                       .excitation = {{.defaultCurrent = &excitation::microamperes900, .allowed = kExcitations}}}})});

// Nothing here refers to this object again. Building it when the program loads is its whole use.
static const tListed listed{kR872};
}  // namespace nOSTRALP100
