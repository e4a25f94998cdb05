// R573: sound and vibration inputs and outputs, PXIe-R573 and R574.
#include <cmath>

#include "platform/module/channelRecord.h"
#include "platform/module/terminals.h"

namespace modules {
namespace {
using enum eValue;
constexpr tModel models[] = {{"PXIe-R573", product::pxieR573, 27, 0, 2, 2},
                             {"PXIe-R574", product::pxieR574, 27, 0, 2, 2}};
constexpr tClassRow supervisors[] = {
    {"tPXIe_R573DSATimingEngineSupervisor", eRole::timing},
    {"tChannelInterfaceSupervisor<nOSTRAP100::tPXIe_R573AIChannelConfigPrimitive,"
     "nOSTRA100::tPXIe_R573AIChannelConfigSettings>",
     eRole::channels},
    {"tPXIe_R573AOChannelInterfaceSupervisor", eRole::channels},
    {"tPXIe_R573InternalStreamSupervisor", eRole::record},
    {"tDSATimingEngineImmediateTransferSupervisor<nOSTRAP100::tPXIe_R573DSATimingEnginePrimitive>", eRole::transfer,
     eStream::input},
};
constexpr double modeStep = 8.9836e-05, modeZero = -0.435;  // volts; common mode of an output by its code
constexpr tFill constants[] = {
    {12, 0, 1, u32_, list<24>},        {24, 0, 1, f32_, list<5.0>},         {28, 0, 1, u16_, list<vcxoMiddle>},
    {30, 0, 1, f64_, list<1e7>},       {38, 12, 24, u32_, list<unity23>},   {326, 12, 8, u32_, list<unity23>},
    {438, 12, 8, u32_, list<unity23>}, {422, 112, 2, f32_, list<modeStep>}, {426, 112, 2, f32_, list<modeZero>},
    {430, 112, 2, f64_, list<1.6e-4>},
};

tCoding coding(const tModule& module, const tScanChannel& channel) {
  if (isInput(channel)) return usualCoding(module, channel);
  return {std::ldexp(spanOf(channel, attribute::inputMaximum, attribute::inputMinimum), -24)};
}

constexpr u32 innerStream = 100;  // from here on count the sources of its signals

void keepCommonModes(tModule& module, std::span<const std::byte> fields) {
  nQXORB100::tArrayObjectReader reader(fields);
  std::vector<std::array<u32, 9>> outputs;
  i32 code = 0;
  skip<tResampledChannels>(reader, code);
  read(reader, outputs, code);
  for (const auto& output : outputs)
    module.signals.commonModes[numbered(u"ao", output[0])] = modeZero + modeStep * output[8];
}

void configured(tModule& module, std::string_view supervisor, std::span<const std::byte> fields) {
  if (supervisor.ends_with("tPXIe_R573AOChannelInterfaceSupervisor")) keepCommonModes(module, fields);
  if (!supervisor.ends_with("tPXIe_R573InternalStreamSupervisor")) return;
  u32 place = innerStream;
  for (const tInnerSignal& signal : readInnerStream(fields)) module.signals.sources[place++] = signal.signal;
}

// The first inner signals read the outputs back.
tVoltage connection(const tTerminals& terminals, const tScanChannel& channel) {
  if (isInput(channel)) return terminals.selected(channel);
  constexpr double latency = 30e-6;
  const u32 signal = sourceOf(terminals.module, innerStream + positionOf(channel));
  return signal < 2 ? shifted(terminals.output(numbered(u"ao", signal)), -latency) : tVoltage{};
}

constexpr tFamily family{
    .models = models,
    .supervisors = supervisors,
    .external = {550, constants},
    .self = {550, constants},
    .sensorStep = 0.25,
    .dacRate = 10156250.0 / 15,
    .firstOutputEngine = 2,
    .weightFactor = 1.25,
    .inputWords = {.record = "R573AIChannelConfig", .size = 11, .gain = 9, .offset = 10, .source = 3, .coupling = 4},
    .outputWords =
        {.record = "R573AOChannelInterface", .size = 9, .gain = 5, .offset = 6, .isOffsetFirst = true, .step = 32},
    .filters = {.converterRate = 10156250.0 / 40, .outerTaps = 195, .innerTaps = 39},
    .coding = coding,
    .connection = connection,
    .configured = configured};
const tListed listed(family);
}  // namespace
}  // namespace modules
