/*
 * Runs chains of scale nodes over a block of samples, in place. An input node first lets the node
 * below fill the caller's buffer, then transforms it; an output node works on the buffer and
 * passes it down until the last node stores codes in the scans. A refused sample cuts the span
 * short, so only those before it go on.
 */
#include "platform/qxvdxfu/expressions.h"

#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/numbers.h"

namespace nQXMSEL200 {
void tInputPolynomialScaleExpression::setScalingValues(const std::vector<f64>& lowestFirst, Status& status) {
  if (status.isNotFatal()) coefficients = lowestFirst;
}
void tInputPolynomialScaleExpression::evaluate(const tRawScan& first, std::span<f64> samples) const {
  input->evaluate(first, samples);
  for (f64& sample : samples) sample = nQXMSAI100::evaluatePolynomial(coefficients, sample);
}

void tInputSubtractExpression::evaluate(const tRawScan& first, std::span<f64> samples) const {
  // The subtrahend needs a buffer of its own, as samples already holds the minuend.
  std::vector<f64> hidden(samples.size());
  minuend->evaluate(first, samples);
  subtrahend->evaluate(first, hidden);
  std::ranges::transform(samples, hidden, samples.begin(), std::minus<>());
}

void tOutputLimitVerifyingExpression::write(std::span<f64> samples, const tRawScan& first, Status& status) const {
  if (status.isFatal()) return;
  constexpr f64 tolerance = 1e-7;  // a limit that went through a scale and back
  const auto isAccepted = [&](f64 value) { return value >= low - tolerance && value <= high + tolerance; };
  const auto refused = std::ranges::find_if_not(samples, isAccepted);
  const std::span accepted(samples.begin(), refused);
  for (f64& value : accepted) value = std::min(std::max(value, coercedLow), coercedHigh);
  // Comes before the error is raised, since nothing would be stored once the status is fatal.
  output->write(accepted, first, status);
  if (refused != samples.end())
    raise(status, {code::valueOutOfRange}, item(report::requestedValue, *refused), item(report::upperBound, high),
          item(report::lowerBound, low));
}

void tOutputDataSpecification::write(std::span<f64> samples, const tRawScan& first, Status& status) const {
  if (status.isFatal()) return;
  // A NaN would pass through the clamp below and has no i32 value, so the span ends before it.
  const auto refused = std::ranges::find_if(samples, [](f64 value) { return std::isnan(value); });
  const std::span accepted(samples.begin(), refused);
  // Keeps the later cast to i32 defined: 3e9 becomes 2147483647, which a signed 16-bit sample then
  // stores as 32767.
  for (f64& value : accepted) value = std::clamp(std::round(value), f64{INT32_MIN}, f64{INT32_MAX});
  if (!writeCodes(first, accepted.size(), accepted.data())) return void(status.mergeCode(code::notFound));
  if (refused != samples.end()) raise(status, {code::valueOutOfRange}, item(report::requestedValue, *refused));
}
}  // namespace nQXMSEL200
