#include "families/zaphel/readBack.h"

#include <numeric>

#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
using nOSTRALP100::tChannelCaps, nOSTRALP100::tRange;

f64 getCalibrationLevel(u32 rangeCode) {
  constexpr f64 levels[] = {8.9125, 1.26, 0.126};
  return levels[rangeCode - 1];
}

void createOutputs(tInternalTask& outputs, nQXMRL120::tDriverProxy& device, const Wide& channels, i32 terminals,
                   const tRange& range, Status& status) {
  outputs.create(
      device,
      {.channels = channels, .channelType = value::analogOutput, .terminals = terminals, .rate = 10000, .samples = 2},
      status);
  outputs.setChannel(attribute::bypassCalibration, u32{1}, status);
  outputs.setOutputRange(range.interval.high.toDouble(), value::idleAtLastLevel, status);
}
void driveLevel(tInternalTask& outputs, f64 volts, Status& status) {
  outputs.write(std::vector<f64>(2 * outputs.getChannelCount(), volts), status);
}

void createConverter(tInternalTask& converter, nQXMRL120::tDriverProxy& device, const Wide& deviceName,
                     Status& status) {
  converter.create(
      device,
      {.channels = deviceName + u"/_calADC", .terminals = value::differential, .rate = 100000, .samples = 11000},
      status);
}
f64 readBack(tInternalTask& converter, const Name& signal, Status& status) {
  constexpr u32 settling = 1000, samples = 10000;
  constexpr f64 timeout = 10;  // seconds
  converter.setChannel(attribute::inputSource, signal, status);
  const std::vector<f64> record = converter.read(settling + samples, timeout, status);
  return status.isFatal() ? 0 : std::accumulate(record.begin() + settling, record.end(), 0.0) / samples;
}
tReadBack readBackOutput(tInternalTask& converter, u32 output, Status& status) {
  constexpr const char16_t* signals[][2] = {{u"_ao0_vs_ao0neg", u"_ao0neg_vs_ao0"},
                                            {u"_ao1_vs_ao1neg", u"_ao1neg_vs_ao1"}};
  const f64 positive = readBack(converter, signals[output][0], status);
  return {positive, readBack(converter, signals[output][1], status)};
}

void forEachOutputRange(const nOSTRALP100::tDeviceCaps& caps, Status& status, const tOutputStep& step) {
  for (const tChannelCaps& output : caps.connector.outputs) {
    for (const u8 index : output.terminals) {
      const i32 terminals = nOSTRALP100::tConnectorCaps::getTerminalConfiguration(index, status);
      for (const tRange& range : caps.output->ranges) {
        if (status.isNotFatal()) step(output.hardware, terminals, range);
      }
    }
  }
}
}  // namespace nOSTRA100
