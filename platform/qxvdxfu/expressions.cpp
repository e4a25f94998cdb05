#include "platform/qxvdxfu/expressions.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nQXMSEL200 {
namespace {
static_assert(std::endian::native == std::endian::little, "samples are copied as they lie in the scan");

struct tSampleFormat {
  u32 dataType, width;  // bytes
  i32 low, high;
};
constexpr tSampleFormat kFormats[]{
    {kSigned32, 4, INT32_MIN, INT32_MAX},
    {kSigned16, 2, INT16_MIN, INT16_MAX},
    {kPackedSigned24, 3, -0x800000, 0x7FFFFF},
    {kUnsigned16, 2, 0, UINT16_MAX},
};
constexpr tSampleFormat kUnknown{0, 0, 0, 0};

constexpr const tSampleFormat& formatOf(u32 dataType) {
  for (const tSampleFormat& format : kFormats)
    if (format.dataType == dataType) return format;
  return kUnknown;
}
}  // namespace

std::span<std::byte> tRawScan::getBytes(u32 streamPrimitiveID) const {
  for (const tStream& stream : streams)
    if (stream.primitiveID == streamPrimitiveID) return stream.bytes;
  return {};
}

u32 tDataSpecification::getWidth() const { return formatOf(dataType).width; }

std::byte* tDataSpecification::find(const tRawScan& scan, u32 width) const {
  const std::span<std::byte> bytes = scan.getBytes(stream);
  return width && u64{byteOffset} + width <= bytes.size() ? bytes.data() + byteOffset : nullptr;
}

bool tDataSpecification::readCode(const tRawScan& scan, i32& code) const {
  const tSampleFormat& format = formatOf(dataType);
  const std::byte* sample = find(scan, format.width);
  if (!sample) return false;
  u32 raw = 0;
  std::memcpy(&raw, sample, format.width);
  const u32 unused = 32 - 8 * format.width;
  code = format.low < 0 ? static_cast<i32>(raw << unused) >> unused : static_cast<i32>(raw);
  return true;
}

bool tDataSpecification::writeCode(i32 code, const tRawScan& scan) const {
  const tSampleFormat& format = formatOf(dataType);
  std::byte* sample = find(scan, format.width);
  if (!sample) return false;
  code = std::clamp(code, format.low, format.high);
  std::memcpy(sample, &code, format.width);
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
  if (coefficients.empty()) return 0;
  const f64 x = input->evaluate(scan);
  f64 value = 0;
  for (auto c = coefficients.rbegin(); c != coefficients.rend(); ++c) value = value * x + *c;
  return value;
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
