/*
 * Measures how long a 10 kHz tone takes through each output and stores that delay as the output's
 * phase constant in the given areas. Each output is recorded through its internal read-back signal
 * by an input task that lives for one pass of the loop. A delay outside the expected window raises
 * an error, which ends the loop.
 */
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
}  // namespace

void calibrateR573OutputDelays(nQXMRL120::tDriverProxy& device, const nOSTRALP100::tDeviceCaps& caps,
                               tPXIe_R573CalibrationLoader& loader, const Wide& deviceName, std::span<const u32> areas,
                               Status& status) {
  if (status.isFatal()) return;
  // Declared ahead of the loop so that the outputs go to zero on every later way out, after the
  // input task of the last pass is gone.
  AtExit rest(status, [&](Status& own) { driveOutputsToZero(device, deviceName, own); });
  // The window scales with the converter's rate: at 1 MHz it would be 95 to 133.5 microseconds.
  constexpr f64 shortest = 95, longest = 124.2 * 1.075;  // samples of the converter
  const f64 rate = getConverterRate(caps.dsa->output);
  for (u32 i = 0; i < caps.connector.outputs.size() && status.isNotFatal(); ++i) {
    // One character holds the number, so this form of name serves outputs 0 to 9.
    const Wide readBack = u"InternalReadBackAo" + Wide(1, static_cast<char16_t>(u'0' + i)) + u"_ADC_Rate";
    tInternalTask input;
    AtExit end(status, [&](Status& own) { input.destroy(own); });
    // 1218750 samples at this rate make a record of 4.8 seconds.
    input.create(device,
                 {.channels = deviceName + u"/" + readBack,
                  .terminals = value::differential,
                  .rate = 253906.25,
                  .samples = 1218750},
                 status);
    input.setChannel<Name>(attribute::inputSource, u"_external_channel", status);
    input.setChannel(12753, u32{1}, status);
    const tToneOutput output{.channel = deviceName + u"/" + Wide(caps.connector.outputs[i].name)};
    const f64 delay = measureToneDelay(device, *caps.dsa, kTone, output, input, status);
    if (!(1 / rate * shortest <= delay && delay <= 1 / rate * longest)) {
      raise(status, {code::internalInconsistency});
    }
    for (const u32 area : areas) loader.setPhaseOffsetConstant(area, i, delay, status);
  }
}
}  // namespace nOSTRA100
