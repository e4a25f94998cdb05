#include "families/r573/outputDelay.h"

#include "foundation/atExit.h"
#include "qxmior/cal/toneDelay.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
constexpr tToneDelay kTone{.frequency = 10000,
                           .amplitude = 8.91,
                           .silence = 0.239,
                           .length = 5.3,
                           .phaseStart = 0.478,
                           .phaseLength = 4,
                           .correction = 0.00013243076923076923 - 2.084731e-06,
                           .correctionSamples = 1};

f64 measureDelay(nQXMRL120::tDriverProxy& device, f64 taskRate, const Wide& readBack, const Wide& channel,
                 f64 converterRate, Status& status) {
  tInternalTask input, output;
  AtExit endInput(status, [&](Status& own) { input.destroy(own); });
  AtExit endOutput(status, [&](Status& own) { output.destroy(own); });
  input.create(device, {.channels = readBack, .terminals = value::differential, .rate = 253906.25, .samples = 1218750},
               status);
  input.setChannel<Name>(attribute::inputSource, u"_external_channel", status);
  input.setChannel(12753, u32{1}, status);
  output.create(device,
                {.channels = channel,
                 .channelType = value::analogOutput,
                 .terminals = value::differential,
                 .rate = taskRate,
                 .samples = static_cast<u64>(kTone.length * converterRate + 0.5)},
                status);
  output.setOutputRange(10, 12526, status);
  output.setChannel(attribute::bypassResampler, u32{1}, status);
  return measureToneDelay(kTone, input, output, converterRate, status);
}
}  // namespace

void calibrateR573OutputDelays(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                               tPXIe_R573CalibrationLoader& loader, const Wide& deviceName, std::span<const u32> areas,
                               Status& status) {
  constexpr f64 shortest = 95, longest = 124.2 * 1.075;  // samples of the converter
  const auto& [tuningWord, divisor, fixedDelay] = caps.dsa->output;
  const f64 rate = tuningWord / 42.94967296 / divisor;
  for (u32 i = 0; i < caps.connector.outputs.size() && status.isNotFatal(); ++i) {
    const nOSTRALP100::tChannelCaps& output = caps.connector.outputs[i];
    const Wide readBack = deviceName + u"/InternalReadBackAo" + static_cast<char16_t>(u'0' + i) + u"_ADC_Rate";
    const f64 delay =
        measureDelay(device, caps.dsa->maximumRate, readBack, deviceName + u"/" + Wide(output.name), rate, status);
    if (!(1 / rate * shortest <= delay && delay <= 1 / rate * longest)) {
      raise(status, {code::internalInconsistency});
    }
    for (const u32 area : areas) loader.setPhaseOffsetConstant(area, i, delay, status);
  }
  driveOutputsToZero(device, deviceName, status);
}
}  // namespace nOSTRA100
