// What the PXIe-R573 and R574 can do: two vibration inputs and two outputs; those of the R574 also generate
// functions.
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
// The order counts for the outputs: voltage must stay first, as the R573 takes just the first
// usage of this list and the R574 takes both.
constexpr u8 kOutputUsages[] = {usage::outputVoltage, usage::outputFunction}, kInternalUsages[] = {usage::voltage};
// The expert is given as text and found by its registered name, so a misspelt one still compiles.
constexpr auto kInputs = connectorInputs<2>({.terminals = kDifferentialOrPseudo,
                                             .usages = kVibrationUsages,
                                             .expert = "nOSTRAX100::tPXIe_R573AIDeviceExpert",
                                             .couplings = 3});
// Both models have the same two outputs, ao0 with number 0 and ao1 with number 1, and the same
// expert. Only the usages differ, so they are the parameter. The list refers to an array that must
// live as long as the result, which is why the usages are constants of the namespace.
constexpr auto outputs(list<u8> usages) {
  return channels({{u"ao0", 0}, {u"ao1", 1}}, {.kind = tChannelCaps::output,
                                               .terminals = kDifferentialOrPseudo,
                                               .usages = usages,
                                               .expert = "nOSTRAX100::tPXIe_R573AODeviceExpert"});
}
// first<1>() leaves outputVoltage alone for the plain outputs, while the others also get
// outputFunction.
constexpr auto kOutputs = outputs(list<u8>(kOutputUsages).first<1>()), kFunctionOutputs = outputs(kOutputUsages);

// Signals inside the module, in the order of their numbers. Both channels have the same numbers.
constexpr wtext kSignals[] = {
    u"InternalReadBackAo0_ADC_Rate",
    u"InternalReadBackAo1_ADC_Rate",
    u"InternalAo0Stream_DAC_Rate",
    u"InternalAo1Stream_DAC_Rate",
    u"Channel0InternalHarmonic1VecI_ADC_Rate",
    u"Channel0InternalHarmonic1VecQ_ADC_Rate",
    u"Channel0InternalHarmonic2VecI_ADC_Rate",
    u"Channel0InternalHarmonic2VecQ_ADC_Rate",
    u"Channel0InternalHarmonic3VecI_ADC_Rate",
    u"Channel0InternalHarmonic3VecQ_ADC_Rate",
    u"Channel0InternalHarmonic4VecI_ADC_Rate",
    u"Channel0InternalHarmonic4VecQ_ADC_Rate",
    u"Channel0InternalHarmonic5VecI_ADC_Rate",
    u"Channel0InternalHarmonic5VecQ_ADC_Rate",
    u"Channel0InternalHarmonic6VecI_ADC_Rate",
    u"Channel0InternalHarmonic6VecQ_ADC_Rate",
    u"Channel0InternalHarmonic7VecI_ADC_Rate",
    u"Channel0InternalHarmonic7VecQ_ADC_Rate",
    u"Channel0InternalPidControl1VecI_ADC_Rate",
    u"Channel0InternalPidControl1VecQ_ADC_Rate",
    u"Channel0InternalPidControl2VecI_ADC_Rate",
    u"Channel0InternalPidControl2VecQ_ADC_Rate",
    u"Channel0InternalPidControl3VecI_ADC_Rate",
    u"Channel0InternalPidControl3VecQ_ADC_Rate",
    u"Channel0InternalPidControl4VecI_ADC_Rate",
    u"Channel0InternalPidControl4VecQ_ADC_Rate",
    u"Channel0InternalPidControl5VecI_ADC_Rate",
    u"Channel0InternalPidControl5VecQ_ADC_Rate",
    u"Channel0InternalPidControl6VecI_ADC_Rate",
    u"Channel0InternalPidControl6VecQ_ADC_Rate",
    u"Channel0InternalPidControl7VecI_ADC_Rate",
    u"Channel0InternalPidControl7VecQ_ADC_Rate",
    u"Channel0InternalComputeInput_ADC_Rate",
    u"Channel0InternalPidControl1VecI_DAC_Rate",
    u"Channel0InternalPidControl1VecQ_DAC_Rate",
    u"Channel0InternalPidControl2VecI_DAC_Rate",
    u"Channel0InternalPidControl2VecQ_DAC_Rate",
    u"Channel0InternalPidControl3VecI_DAC_Rate",
    u"Channel0InternalPidControl3VecQ_DAC_Rate",
    u"Channel0InternalPidControl4VecI_DAC_Rate",
    u"Channel0InternalPidControl4VecQ_DAC_Rate",
    u"Channel0InternalPidControl5VecI_DAC_Rate",
    u"Channel0InternalPidControl5VecQ_DAC_Rate",
    u"Channel0InternalPidControl6VecI_DAC_Rate",
    u"Channel0InternalPidControl6VecQ_DAC_Rate",
    u"Channel0InternalPidControl7VecI_DAC_Rate",
    u"Channel0InternalPidControl7VecQ_DAC_Rate",
    u"Channel0InternalDDS1VecI_DAC_Rate",
    u"Channel0InternalDDS1VecQ_DAC_Rate",
    u"Channel0InternalDDS2VecI_DAC_Rate",
    u"Channel0InternalDDS2VecQ_DAC_Rate",
    u"Channel0InternalDDS3VecI_DAC_Rate",
    u"Channel0InternalDDS3VecQ_DAC_Rate",
    u"Channel0InternalDDS4VecI_DAC_Rate",
    u"Channel0InternalDDS4VecQ_DAC_Rate",
    u"Channel0InternalDDS5VecI_DAC_Rate",
    u"Channel0InternalDDS5VecQ_DAC_Rate",
    u"Channel0InternalDDS6VecI_DAC_Rate",
    u"Channel0InternalDDS6VecQ_DAC_Rate",
    u"Channel0InternalDDS7VecI_DAC_Rate",
    u"Channel0InternalDDS7VecQ_DAC_Rate",
    u"Channel1InternalHarmonic1VecI_ADC_Rate",
    u"Channel1InternalHarmonic1VecQ_ADC_Rate",
    u"Channel1InternalHarmonic2VecI_ADC_Rate",
    u"Channel1InternalHarmonic2VecQ_ADC_Rate",
    u"Channel1InternalHarmonic3VecI_ADC_Rate",
    u"Channel1InternalHarmonic3VecQ_ADC_Rate",
    u"Channel1InternalHarmonic4VecI_ADC_Rate",
    u"Channel1InternalHarmonic4VecQ_ADC_Rate",
    u"Channel1InternalHarmonic5VecI_ADC_Rate",
    u"Channel1InternalHarmonic5VecQ_ADC_Rate",
    u"Channel1InternalHarmonic6VecI_ADC_Rate",
    u"Channel1InternalHarmonic6VecQ_ADC_Rate",
    u"Channel1InternalHarmonic7VecI_ADC_Rate",
    u"Channel1InternalHarmonic7VecQ_ADC_Rate",
    u"Channel1InternalPidControl1VecI_ADC_Rate",
    u"Channel1InternalPidControl1VecQ_ADC_Rate",
    u"Channel1InternalPidControl2VecI_ADC_Rate",
    u"Channel1InternalPidControl2VecQ_ADC_Rate",
    u"Channel1InternalPidControl3VecI_ADC_Rate",
    u"Channel1InternalPidControl3VecQ_ADC_Rate",
    u"Channel1InternalPidControl4VecI_ADC_Rate",
    u"Channel1InternalPidControl4VecQ_ADC_Rate",
    u"Channel1InternalPidControl5VecI_ADC_Rate",
    u"Channel1InternalPidControl5VecQ_ADC_Rate",
    u"Channel1InternalPidControl6VecI_ADC_Rate",
    u"Channel1InternalPidControl6VecQ_ADC_Rate",
    u"Channel1InternalPidControl7VecI_ADC_Rate",
    u"Channel1InternalPidControl7VecQ_ADC_Rate",
    u"Channel1InternalComputeInput_ADC_Rate",
    u"Channel1InternalPidControl1VecI_DAC_Rate",
    u"Channel1InternalPidControl1VecQ_DAC_Rate",
    u"Channel1InternalPidControl2VecI_DAC_Rate",
    u"Channel1InternalPidControl2VecQ_DAC_Rate",
    u"Channel1InternalPidControl3VecI_DAC_Rate",
    u"Channel1InternalPidControl3VecQ_DAC_Rate",
    u"Channel1InternalPidControl4VecI_DAC_Rate",
    u"Channel1InternalPidControl4VecQ_DAC_Rate",
    u"Channel1InternalPidControl5VecI_DAC_Rate",
    u"Channel1InternalPidControl5VecQ_DAC_Rate",
    u"Channel1InternalPidControl6VecI_DAC_Rate",
    u"Channel1InternalPidControl6VecQ_DAC_Rate",
    u"Channel1InternalPidControl7VecI_DAC_Rate",
    u"Channel1InternalPidControl7VecQ_DAC_Rate",
    u"Channel1InternalDDS1VecI_DAC_Rate",
    u"Channel1InternalDDS1VecQ_DAC_Rate",
    u"Channel1InternalDDS2VecI_DAC_Rate",
    u"Channel1InternalDDS2VecQ_DAC_Rate",
    u"Channel1InternalDDS3VecI_DAC_Rate",
    u"Channel1InternalDDS3VecQ_DAC_Rate",
    u"Channel1InternalDDS4VecI_DAC_Rate",
    u"Channel1InternalDDS4VecQ_DAC_Rate",
    u"Channel1InternalDDS5VecI_DAC_Rate",
    u"Channel1InternalDDS5VecQ_DAC_Rate",
    u"Channel1InternalDDS6VecI_DAC_Rate",
    u"Channel1InternalDDS6VecQ_DAC_Rate",
    u"Channel1InternalDDS7VecI_DAC_Rate",
    u"Channel1InternalDDS7VecQ_DAC_Rate",
};
// Pairs each name with its hardware number at compile time. The number is worked out from the
// place in kSignals, so a name inserted, removed or moved there shifts the numbers of those behind
// it.
constexpr auto kInternals = [] {
  // The list is 4 common signals followed by 57 for each channel, 118 in all. The 57 are 14
  // harmonic, 14 control and 1 compute input at the ADC rate, then 14 control and 14 DDS at the
  // DAC rate. The gap falls between the two rates, at the first control signal of the DAC rate.
  // Changing the list means changing these constants too.
  constexpr u32 perChannel = 57, common = 4, gap = 33;  // no signal has the numbers 33 to 35
  std::array<tChannelCaps, std::size(kSignals)> result;
  for (u32 i = 0; i < result.size(); ++i) {
    // Folds the second channel onto the first. Channel1InternalHarmonic1VecI is entry 61 and gets
    // position 4, just like its counterpart of channel 0 at entry 4.
    const u32 position = i < common + perChannel ? i : i - perChannel;
    // The name comes from the entry and the number from the position, so the two channels differ
    // in name only. Position 32 keeps its number, 33 becomes 36 and the last one, 60, becomes 63.
    result[i] = {.name = kSignals[i],
                 .origin = 2,
                 .terminals = kDifferential,
                 .usages = kInternalUsages,
                 .expert = "nOSTRAX100::tPXIe_R573InternalDeviceExpert",
                 .hardware = position < gap ? position : position + 3};
  }
  return result;
}();

// From the smallest range to the largest, each limit given as a number and a power of ten: 316 and
// -3 make 0.316 V. The number after it runs the other way, from 3 for the smallest range to 0 for
// 10 V. The upper limit of the range in use also sets the full scale of a generated tone.
constexpr tRange kOutputRanges[] = {{plusMinus(316, -3, unit::volts), 3, 65535},
                                    {plusMinus(1, 0, unit::volts), 2, 65535},
                                    {plusMinus(3160, -3, unit::volts), 1, 65535},
                                    {plusMinus(10, 0, unit::volts), 0, 65535}};
}  // namespace

// The record that the other code reads to learn about the model. Classes are named by text, and
// neighbouring literals join without a space, so a template name split over two lines must match
// its registered name exactly once joined. Some numbers are tied to the output timing expert:
// maximumRate is the end of its last delay band, and firstOutputEngine is what it subtracts to get
// an engine index. The R574 is copied from this record, so a change here reaches both models.
constexpr tDeviceCaps kR573 = modelRecord(
    "PXIe-R573", product::pxieR573,
    {.syncClass = eSyncClass::resampling,
     .driver = "nOSTRA100::tPXIe_R573Driver",
     .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tPXIe_R573AIChannelConfigPrimitive,"
                         "nOSTRA100::tPXIe_R573AIChannelConfigSettings>",
     .flashAccessor = "nOSTRA100::tPXIe_R573FlashAccessor",
     .attribute9020 = 2,
     .firmware = {.key = "PXIe-R573", .vcxo = true},
     .timebase = kEngineTimebase,
     .calibration = {.manager = "nOSTRA100::tPXIe_R573CalibrationManager",
                     .loader = "nOSTRA100::tPXIe_R573CalibrationLoader",
                     .adjustCode = calibrationStep::adjustR573,
                     .intervalMonths = 24,
                     .temperatureSensor = eTemperatureSensor::behindEngine,
                     .self = true},
     .teds = kEngineTEDS,
     .connector = {.inputs = kInputs, .internals = kInternals, .outputs = kOutputs},
     .input = {{.converterCount = 2,
                .resolution = 27,
                .triggerBits = 25,
                .gain = true,
                .timingExpert = "nOSTRAX100::tResamplingDSA_AITimingExpert",
                .timingSupervisor = "nOSTRA100::tPXIe_R573DSATimingEngineSupervisor",
                .singlePointSupervisor = {},
                .immediateSupervisor = "nOSTRA100::tDSATimingEngineImmediateTransferSupervisor<"
                                       "nOSTRAP100::tPXIe_R573DSATimingEnginePrimitive>",
                .frontEnd = {.maximum = kVibrationMaximum,
                             .minimum = -kVibrationMaximum,
                             .ranges = kVibrationRanges,
                             .terminals = kVibrationTerminals,
                             .excitation = kVibrationExcitation}}},
     .output = resampledOutput(kOutputRanges, "nOSTRAX100::tPXIe_R573AOTimingExpert",
                               "nOSTRA100::tPXIe_R573DSATimingEngineSupervisor"),
     .dsa = {{.maximumRate = 250000.00023283,
              .minimumRate = 100,
              .input = {436207616, 40, 0},
              .output = {436207616, 15, 0},
              .minimumDelay = 8,
              .firstOutputEngine = 2,
              .names = &nOSTRAX100::kFourEngines}}});

// Everything not set below is the same as for the R573, including rates, ranges, calibration and
// inputs. The name and product passed here take the place of those in the copy.
constexpr tDeviceCaps kR574 = modelRecord("PXIe-R574", product::pxieR574, [] {
  // A copy that can be changed, as auto drops the const of kR573. The lambda lets this happen
  // while the record remains a compile-time constant.
  auto caps = kR573;
  caps.syncClass = eSyncClass::unknown;
  // Goes together with the flag below. This line offers the function usage on the connector, and
  // the flag makes the channel expert register the function attributes and apply the table that
  // permits functionGenerator. One without the other would offer a usage whose settings are
  // missing, or settings for a usage that is not offered.
  caps.connector.outputs = kFunctionOutputs;
  caps.output->functionGenerator = true;
  return caps;
}());

// Constructed when the program starts, with both records. A further model needs its record named
// here too.
static const tListed listed{kR573, kR574};
}  // namespace nOSTRALP100
