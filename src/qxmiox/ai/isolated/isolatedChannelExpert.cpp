/*
 * Scales the samples of a channel by a calibration polynomial and fills the channel's entry in the
 * device record. Control meets in scaleSample: it fetches the coefficients for the range in force,
 * hands them to the expression for the samples and keeps them in scalingCoefficients. scaleForward
 * and scaleReverse call it first and then read that attribute, so they do not rely on an earlier
 * scaling. A device without a calibration data retriever is scaled linearly.
 */
#include "qxmiox/ai/isolated/isolatedChannelExpert.h"

#include "platform/qxvdxfu/numbers.h"
#include "qxmiox/ai/channel/calibrationDataRetriever.h"

namespace nOSTRAX100 {
using nQXMSAI100::calculateReversePolyCoeff, nQXMSAI100::evaluatePolynomial;

constexpr u32 kPolynomial = 1;  // of the four in the calibration data
constexpr u32 kFitPoints = 256;

void tIsolatedChannelExpert::registerAttributes(Status& status) {
  lowpass.initialize(map, *caps, status);
  map.registerAttributes(status, rangeInitializer, autoZeroMode, coupling, attribute6392);
  ranges(map, status);
}

void tIsolatedChannelExpert::update(Status& status) { interval->validate(status); }

u32 tIsolatedChannelExpert::getAccessoryId(Status& status) {
  const nOSTRALP100::tTerminal* signal = terminal.resolveTerminal(status);
  // A signal on a terminal other than aipos and aineg needs no accessory. If nothing resolves, the
  // base class decides.
  const bool isInside = signal && signal->positive != node::aipos && signal->positive != node::aineg;
  return isInside ? 0 : tPXIe_QV_AIBaseChannelExpert::getAccessoryId(status);
}

void tIsolatedChannelExpert::scaleSample(Status& status) {
  auto* retriever = device->getCalibrationDataRetriever();
  if (!retriever) return scaleLinearly(interval->getCodeWeight(), interval->getCodeOffset(), status);
  const nOSTRALP100::tRange* range = getRange(status);
  if (status.isFatal()) return;
  std::vector<f64> coefficients;
  retriever->getScalingCoefficients(coefficients, range->interval, kPolynomial, getPhysicalName(), status);
  if (status.isFatal()) return;
  polynomial.setInputPtr(&sample);
  polynomial.setScalingValues(coefficients, status);
  scalingCoefficients.setValue(coefficients, status);
  expression = &polynomial;
}

f64 tIsolatedChannelExpert::scaleForward(f64 value, u32, u32, u32*, Status& status) {
  scaleSample(status);
  return status.isFatal() ? value : evaluatePolynomial(read(scalingCoefficients, status), value);
}

f64 tIsolatedChannelExpert::scaleReverse(f64 value, u32, u32, u32*, Status& status) {
  scaleSample(status);
  if (status.isFatal()) return value;
  const std::vector<f64>& forward = read(scalingCoefficients, status);
  const u32 count = static_cast<u32>(forward.size());
  // Half the span of the signed codes. With a resolution of 24 bits it is 8388608, and the inverse
  // is fitted from 8388607 down to -8388608. Four forward coefficients give an inverse of order
  // three.
  const f64 codes = std::ldexp(1, static_cast<int>(caps->input->resolution) - 1);
  std::vector<f64> inverse;
  calculateReversePolyCoeff(forward, count, codes - 1, -codes, kFitPoints, count - 1, inverse, status);
  return evaluatePolynomial(inverse, value);
}

void tIsolatedChannelExpert::fillChannelConfigEntry(nOSTRA100::tChannelInterfaceEntry& entry, Status& status) {
  obeyAccessory(getAccessoryId(status), status);
  if (status.isNotFatal()) commit(status);
  lowpass.commit(status);
  // The entry is replaced as a whole, and after a failure it keeps the values it came with.
  if (const nOSTRALP100::tRange* range = getRange(status); status.isNotFatal()) {
    entry = {.channel = static_cast<u8>(getChannelNumber(status)),
             .terminalMode = static_cast<i32>(terminal.getTerminalModeCode(status)),
             .range = range->interval,
             .lowpass = static_cast<u8>(lowpass.getSetting())};
  }
}
}  // namespace nOSTRAX100
