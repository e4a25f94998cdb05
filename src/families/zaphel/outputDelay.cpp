#include "families/zaphel/outputDelay.h"

#include "families/zaphel/readBack.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/rounding.h"
#include "qxmior/cal/toneDelay.h"
#include "qxmiorlp/deviceCaps.h"
#include "registration/dsaTimebase.h"

namespace nOSTRA100 {
void calibrateZaphelOutputDelays(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                                 tZaphelCalibrationLoader& loader, const Wide& deviceName, std::span<const u32> areas,
                                 Status& status) {
  constexpr f64 recordLength = 1.4;  // seconds
  const auto& [tuningWord, divisor, fixedDelay] = caps.dsa->output;
  const f64 outputRate = tuningWord / dsaTimebase::wordsPerHertz / divisor, inputRate = 3 * outputRate;
  tInternalTask input, output;
  AtExit endInput(status, [&](Status& own) { input.destroy(own); });
  AtExit endOutput(status, [&](Status& own) { output.destroy(own); });
  input.create(device,
               {.channels = deviceName + u"/_calADC",
                .terminals = value::differential,
                .rate = inputRate,
                .samples = roundTo<u32>(recordLength * inputRate)},
               status);
  input.setTiming(attribute::startTriggerType, value::digitalEdge, status);
  input.setTiming(attribute::startTriggerEdge, value::rising, status);
  forEachOutputRange(caps, status, [&](u32 channel, i32 terminals, const nOSTRALP100::tRange& range) {
    const tToneDelay tone{.frequency = 22000,
                          .amplitude = getCalibrationLevel(range.code),
                          .silence = 0.2,
                          .length = 1.8,
                          .phaseStart = 0.3,
                          .phaseLength = 1,
                          .correctionSamples = 8192};
    const Name name(caps.connector.outputs[channel].name);
    output.create(device,
                  {.channels = deviceName + u"/" + name,
                   .channelType = value::analogOutput,
                   .terminals = terminals,
                   .rate = caps.dsa->maximumRate,
                   .samples = roundTo<u32>(tone.length * outputRate)},
                  status);
    output.setOutputRange(range.interval.high.toDouble(), 12526, status);
    output.setChannel(attribute::bypassResampler, u32{1}, status);
    input.setChannel<Name>(attribute::inputSource, u"_" + name + u"_vs_" + name + u"neg", status);
    input.setTiming(attribute::startTriggerSource, name, status);
    const f64 delay = measureToneDelay(tone, input, output, outputRate, status);
    if (!(delay <= caps.output->maximumPhaseOffset)) raise(status, {code::internalInconsistency});
    for (const u32 area : areas) {
      loader.setPhaseOffsetConstant(area, channel, terminals, range.code, delay, status);
    }
  });
  output.destroy(status);
  driveOutputsToZero(device, deviceName, status);
}
}  // namespace nOSTRA100
