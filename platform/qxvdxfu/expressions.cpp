#include "platform/qxvdxfu/expressions.h"

#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/numbers.h"

namespace nQXMSEL200 {
bool tDataSpecification::readCode(const tRawScan& scan, i32& code) const {
  const std::byte* sample = find(scan);
  if (sample) code = load(sample, dataType);
  return sample != nullptr;
}

bool tDataSpecification::writeCode(i32 code, const tRawScan& scan) const {
  std::byte* sample = find(scan);
  if (sample) store(sample, dataType, code);
  return sample != nullptr;
}

f64 tInputDataSpecification::evaluate(const tRawScan& scan) const {
  i32 code = 0;
  return readCode(scan, code) ? code : std::numeric_limits<f64>::quiet_NaN();
}

void tInputPolynomialScaleExpression::setScalingValues(const std::vector<f64>& lowestFirst, Status& status) {
  if (status.isNotFatal()) coefficients = lowestFirst;
}
f64 tInputPolynomialScaleExpression::evaluate(const tRawScan& scan) const {
  return coefficients.empty() ? 0 : nQXMSAI100::evaluatePolynomial(coefficients, input->evaluate(scan));
}

void tOutputLimitVerifyingExpression::write(f64 value, tRawScan& scan, Status& status) const {
  if (status.isFatal()) return;
  constexpr f64 tolerance = 1e-7;  // a limit that went through a scale and back
  if (!(value >= low - tolerance && value <= high + tolerance))
    return raise(status, {code::valueOutOfRange}, item(report::requestedValue, value), item(report::upperBound, high),
                 item(report::lowerBound, low));
  output->write(std::min(std::max(value, coercedLow), coercedHigh), scan, status);
}

void tOutputDataSpecification::write(f64 value, tRawScan& scan, Status& status) const {
  if (status.isFatal()) return;
  const f64 rounded = std::clamp(std::round(value), f64{INT32_MIN}, f64{INT32_MAX});
  if (std::isnan(rounded)) return raise(status, {code::valueOutOfRange}, item(report::requestedValue, value));
  if (!writeCode(static_cast<i32>(rounded), scan)) status.mergeCode(code::notFound);
}
}  // namespace nQXMSEL200
