#include "families/zaphel/outputDelay.h"

#include "families/zaphel/readBack.h"
#include "foundation/atExit.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/rounding.h"
#include "qxmior/cal/toneDelay.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
void calibrateZaphelOutputDelays(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                                 tZaphelCalibrationLoader& loader, const Wide& deviceName, std::span<const u32> areas,
                                 Status& status) {
  if (status.isFatal()) return;
  AtExit rest(status, [&](Status& own) { driveOutputsToZero(device, deviceName, own); });
  constexpr f64 recordLength = 1.4;  // seconds
  const f64 inputRate = 3 * getConverterRate(caps.dsa->output);
  tInternalTask input;
  AtExit end(status, [&](Status& own) { input.destroy(own); });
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
    input.setChannel<Name>(attribute::inputSource, u"_" + name + u"_vs_" + name + u"neg", status);
    input.setTiming(attribute::startTriggerSource, name, status);
    const tToneOutput output{
        .channel = deviceName + u"/" + name, .terminals = terminals, .range = range.interval.high.toDouble()};
    const f64 delay = measureToneDelay(device, *caps.dsa, tone, output, input, status);
    if (!(delay <= caps.output->maximumPhaseOffset)) raise(status, {code::internalInconsistency});
    for (const u32 area : areas) {
      loader.setPhaseOffsetConstant(area, channel, terminals, range.code, delay, status);
    }
  });
}
}  // namespace nOSTRA100
