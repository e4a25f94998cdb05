// What the PXIe-R838 can do: outputs for voltage or current.
#include "qxmiorlp/record.h"

#include "families/sarnix/ranges.h"

namespace nOSTRALP100 {
namespace {
constexpr u8 kUsages[] = {usage::outputVoltage, usage::outputCurrent};
// Pairs the physical names with the channel numbers 0 to 7. The expert is named by a string, which
// the compiler cannot check, so renaming the class means a change here too.
constexpr auto kOutputs =
    channels({{u"ao0", 0}, {u"ao1", 1}, {u"ao2", 2}, {u"ao3", 3}, {u"ao4", 4}, {u"ao5", 5}, {u"ao6", 6}, {u"ao7", 7}},
             {.kind = tChannelCaps::output,
              .terminals = kDifferential,
              .usages = kUsages,
              .expert = "nOSTRAX100::tAORefactorDeviceExpert"});
// The reference sub-expert turns a reference into the range from minus to plus that voltage. With
// 16 as the sole entry, a voltage output gets -16 to 16 even if the task's limits are narrower.
constexpr double kReferences[] = {kHighestVoltage};
constexpr text kAccessories[] = {"PXIe QV 8-chan analog output"};
// Has to match the name in the registrations of the timing expert letter for letter.
constexpr text kTimingExpert = "nOSTRAX100::tTOLK3AORefactorTimingExpert";
// Copies the shared capabilities and clears one flag. The lambda is called on the spot because a
// constexpr object cannot be altered after its initialization.
constexpr tTimebaseCaps kTimebase = [] {
  auto timebase = kDividedTimebase;
  timebase.chipReferenceClock = false;
  return timebase;
}();
}  // namespace

// The timing expert computes with several of these numbers. The sample width of 2 bytes caps a
// finite sample count at UINT64_MAX / 2, and the smallest divisor bounds the sample clock. The
// rate divisor sets the recommended rate to the master timebase / 400, which for 100 MHz would be
// 250000.
constexpr tDeviceCaps kR838 =
    modelRecord("PXIe-R838", product::pxieR838,
                {.driver = "nOSTRA100::tSarnixDriver",
                 .flashAccessor = "nOSTRA100::tPXIe_QVBaseFlashAccessor",
                 .accessoryAllowance = 750,
                 .firmware = {.interfaceNumber = 0},
                 .timebase = kTimebase,
                 .calibration = {.manager = "nOSTRA100::tSarnixCalibrationManager",
                                 .loader = "nOSTRA100::tSarnixCalibrationLoader",
                                 .inputRetriever = {},
                                 .outputRetriever = "nOSTRA100::tSarnixCalibrationLoader",
                                 .setupCode = calibrationStep::outputLevel,
                                 .adjustCode = calibrationStep::adjustWithMeasuredLevel,
                                 .temperatureSensor = eTemperatureSensor::onBus},
                 .connector = {.outputs = kOutputs, .counters = kCounters, .accessories = kAccessories},
                 .output = {{.resolution = 16,
                             .sampleWidth = 2,
                             .bufferSamples = 8191,
                             .voltageMaximum = kHighestVoltage,
                             .voltageMinimum = -kHighestVoltage,
                             .currentMaximum = 0.02,
                             .currentMinimum = -0.02,
                             .references = kReferences,
                             .pauseTrigger = true,
                             .smallestDivisor = 2,
                             .rateDivisor = 400,
                             .timingExpert = kTimingExpert,
                             .engineSupervisor = "nOSTRA100::tOutputTimingControllerSupervisor",
                             .powerUpExpert = "nOSTRAX100::tPXIe_QV_AOProgPowerUpDeviceExpert",
                             .classes = {.dac = "nOSTRA100::tSarnixDACSupervisor",
                                         .memoryMapped = "nOSTRA100::tTOLK3AOMemoryMappedSupervisor",
                                         .singlePoint = "nOSTRA100::tOutputHWTSPControllerSupervisor",
                                         .mappedSinglePoint = "nOSTRA100::tOutputUserHWTSPControllerSupervisor<"
                                                              "nOSTRAP100::tTOLK3AO_HWTSPControllerPrimitive>",
                                         .immediate = "nOSTRA100::tAOImmedTransferSupervisor",
                                         .immediateFactory = "nOSTRA100::tAOImmedTransferPrimitiveFactory",
                                         .fifo = "nOSTRA100::tOutputFIFOTransferSupervisor",
                                         .timing = kTimingExpert}}}});

// Constructed during static initialization from the finished record. The record itself has
// internal linkage, so this object is what carries it out of the file.
static const tListed listed{kR838};
}  // namespace nOSTRALP100
