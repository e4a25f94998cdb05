#include "platform/qxvdxfu/expressions.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/numbers.h"

namespace nQXMSEL200 {
namespace {
static_assert(std::endian::native == std::endian::little, "samples are copied as they lie in the scan");

template <class T>
i32 load(const std::byte* sample) {
  T value;
  std::memcpy(&value, sample, sizeof value);
  return value;
}
template <class T, size_t width = sizeof(T)>
void store(std::byte* sample, i32 code, i32 low = std::numeric_limits<T>::min(),
           i32 high = std::numeric_limits<T>::max()) {
  const T value = static_cast<T>(std::clamp(code, low, high));
  std::memcpy(sample, &value, width);
}
}  // namespace

bool tDataSpecification::readCode(const tRawScan& scan, i32& code) const {
  const std::byte* sample = find(scan);
  if (!sample) return false;
  switch (dataType) {
    case kUnsigned16:
      code = load<u16>(sample);
      break;
    case kSigned16:
      code = load<i16>(sample);
      break;
    case kSigned32:
      code = load<i32>(sample);
      break;
    case kPackedSigned24:
      code = load<u16>(sample) | load<i8>(sample + 2) * 0x10000;
      break;
  }
  return true;
}

bool tDataSpecification::writeCode(i32 code, const tRawScan& scan) const {
  std::byte* sample = find(scan);
  if (!sample) return false;
  switch (dataType) {
    case kUnsigned16:
      store<u16>(sample, code);
      break;
    case kSigned16:
      store<i16>(sample, code);
      break;
    case kSigned32:
      store<i32>(sample, code);
      break;
    case kPackedSigned24:
      store<i32, 3>(sample, code, -0x800000, 0x7FFFFF);
      break;
  }
  return true;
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
