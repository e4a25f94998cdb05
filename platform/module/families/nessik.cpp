// Nessik: charge and vibration inputs, PXIe-R594 and R595.
#include <algorithm>

#include "platform/module/channelRecord.h"
#include "platform/module/module.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R594", product::pxieR594, 31, 23, 6, 0},
                             {"PXIe-R595", product::pxieR595, 31, 23, 6, 0}};
constexpr tClassRow supervisors[] = {
    {"tNessikDSATimingEngineSupervisor", eRole::timing},
    {"tNessikChannelInterfaceSupervisor", eRole::channels},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tNessikDSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr tFill constants[] = {
    {28, 0, 1, u16_, list<vcxoMiddle>},
    {62, 8, 24, u32_, list<10745807, 8539603, 8514437, 10703864>},
    {254, 8, 6, f64_, list<1.0>},
};

// The constants also make up for what each range and the way past the resampling engine take from a signal.
tCoding coding(const tModule& module, const tScanChannel& channel) {
  constexpr std::pair<double, double> gains[] = {{0.05, 10745807}, {0.1, 8539603}, {0.5, 8514437}, {1, 10703864}};
  constexpr double volts = 10, coulombs = 20e-9;  // the widest ranges
  constexpr double fastestResampled = 1.25e6;     // samples a second
  const double high = channel.setting(attribute::inputRangeHigh, volts);
  const double part = high / (high > coulombs * 1.01 ? volts : coulombs);
  const auto gain = std::ranges::find_if(gains, [=](const auto& range) { return part < range.first * 1.01; });
  const bool isTimed = channel.setting(attribute::sampleTimingType, value::onDemand) != value::onDemand;
  const bool isFast = isTimed && channel.setting(attribute::sampleClockRate, 0) > fastestResampled + 1;
  tCoding coding = usualCoding(module, channel);
  if (gain != std::end(gains)) coding.weight *= gain->second / unity23 * (isFast ? 1.25 : 1);
  return coding;
}

constexpr tFamily family{.models = models,
                         .supervisors = supervisors,
                         .external = {302, constants},
                         .sensorStep = 0.25,
                         .inputWords = {.record = "NessikChannelInterface",
                                        .size = 14,
                                        .gain = 11,
                                        .offset = 12,
                                        .step = 128,
                                        .before = skip<tResampledChannels, std::vector<tFilterWords>>,
                                        .coupling = 10},
                         .filters = {.converterRate = 1.25e6,
                                     .outerTaps = 91,
                                     .innerTaps = 43,
                                     .directRate = 2e7,
                                     .directDelay = 8.5e-7 - 30 * 1e-8},
                         .coding = coding};
const tListed listed(family);
}  // namespace
}  // namespace modules
