// Samples on their way between raw scans and the caller's buffer.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "platform/names.h"
#include "platform/qxvdxfu/streams.h"

using namespace nQXMSEL200;

namespace {
// Takes samples through the expressions that lie between raw bytes and scaled values, then through
// the strategies that arrange whole columns in a caller's buffer. An expression chain ends in a
// specification, which names stream, byte offset and data type. Input is evaluated from that leaf
// upwards, while output is checked, scaled and written down to it. The scaling tests use scalers
// with predictable values, so that each place in the buffer shows its channel and scan.
struct tScan {  // one stream with the given bytes
  std::vector<std::byte> bytes;
  tRawScan raw;
  explicit tScan(std::initializer_list<u8> values) {
    for (const u8 value : values) bytes.push_back(std::byte{value});
    // The stream refers to the bytes in place, so it is set after the last push_back, which may
    // move them.
    raw.streams = {{7, bytes}};
  }
};
// The default stream 7 is the one that tScan provides.
template <class T>
T specification(u32 byteOffset, u32 dataType, u32 stream = 7) {
  T leaf;
  leaf.setStream(stream), leaf.setByteOffset(byteOffset), leaf.setDataType(dataType);
  return leaf;
}
f64 evaluate(const iInputExpression& expression, const tScan& scan) {
  f64 sample = 0;
  expression.evaluate(scan.raw, {&sample, 1});
  return sample;
}
}  // namespace

TEST(Samples, DataTypes) {
  const tScan scan{0xFF, 0xFF, 0xFE, 0xFF, 0x7F};
  // The bytes are little-endian. Three of them from offset 0 make 0xFEFFFF, which is -65537 in 24
  // bits. Four from offset 2 would run past the end, and like an unknown type or an absent stream
  // that gives NaN.
  const struct {
    u32 byteOffset, dataType, stream;
    f64 value;
  } cases[]{
      {0, kUnsigned16, 7, 65535},
      {0, kSigned16, 7, -1},
      {1, kSigned32, 7, 0x7FFFFEFF},
      {0, kPackedSigned24, 7, -65537},
      {2, kPackedSigned24, 7, 0x7FFFFE},
      {2, kSigned32, 7, NAN},
      {0, 5, 7, NAN},
      {0, kSigned16, 8, NAN},
  };
  for (const auto& [byteOffset, dataType, stream, value] : cases) {
    const f64 got = evaluate(specification<tInputDataSpecification>(byteOffset, dataType, stream), scan);
    // NaN differs from itself, so it needs a test of its own.
    EXPECT_TRUE(got == value || (std::isnan(got) && std::isnan(value)))
        << got << " for " << value << " of type " << dataType;
  }
}

TEST(Samples, InputExpressions) {
  // As 16-bit codes these are 0x4000, or 16384, and 2.
  const tScan scan{0x00, 0x40, 0x02, 0x00};
  const auto code = specification<tInputDataSpecification>(0, kSigned16);
  const auto hidden = specification<tInputDataSpecification>(2, kSigned16);
  tInputLinearScaleExpression volts;
  volts.setInputPtr(&code), volts.setScalingValues(20.0 / 65534, 0);
  EXPECT_DOUBLE_EQ(evaluate(volts, scan), 16384 * 20.0 / 65534);
  tInputPolynomialScaleExpression polynomial;
  Status status;
  polynomial.setInputPtr(&hidden);
  // Without coefficients the polynomial yields 0.
  EXPECT_EQ(evaluate(polynomial, scan), 0);
  polynomial.setScalingValues({1, 2, 3}, status);
  // 1 + 2 * 2 + 3 * 4 = 17, and the difference below takes the raw 2 off again.
  EXPECT_EQ(evaluate(polynomial, scan), 17);
  tInputSubtractExpression difference;
  difference.setMinuendPtr(&polynomial), difference.setSubtrahendPtr(&hidden);
  EXPECT_EQ(evaluate(difference, scan), 15);
  EXPECT_EQ(difference.source().getByteOffset(), 2u);
}

TEST(Samples, OutputExpressions) {
  tScan scan{0, 0, 0, 0};
  const auto code = specification<tOutputDataSpecification>(2, kSigned16);
  tOutputLinearScaleExpression scale;  // +-16 V in 16 bits, with the gain error of the amplifier
  scale.setScalingValues(65536 / 32.0 / 1.0437956204379566, 0), scale.setOutputPtr(&code);
  tOutputLimitVerifyingExpression limit;
  // The first pair decides what is refused, the second what an accepted value is clamped to.
  // Values pass from limit through scale to code.
  limit.setScaledLimits(-10, 10), limit.setCoercedScaledLimits(-10, 9.5), limit.setOutputPtr(&scale);
  const auto written = [&](f64 value, Status& status) {
    limit.write({&value, 1}, scan.raw, status);
    i32 result = 0;
    code.readCodes(scan.raw, 1, &result);
    return result;
  };
  Status status;
  // The factor is about 1962.07, and 2.5 times that is 4905.2.
  EXPECT_EQ(written(2.5, status), 4905);
  const i32 top = written(9.5, status);
  EXPECT_EQ(written(10 + 1e-8, status), top);  // within the tolerance, then clamped
  EXPECT_EQ(status.code, 0);
  for (const f64 refused : {10.001, -11.0, static_cast<f64>(NAN)}) {
    SCOPED_TRACE(refused);
    Status own;
    // A refused value leaves the scan untouched, so the code written before is read back.
    EXPECT_EQ(written(refused, own), top);
    EXPECT_EQ(own.code, code::valueOutOfRange);
  }
  f64 huge = 1e12;
  // Written straight to the leaf, without limits, a value too large for 16 bits saturates instead
  // of wrapping.
  code.write({&huge, 1}, scan.raw, status);
  i32 saturated = 0;
  code.readCodes(scan.raw, 1, &saturated);
  EXPECT_EQ(saturated, 32767);
}

TEST(Samples, WrittenUntilOneIsRefused) {
  const auto code = specification<tOutputDataSpecification>(0, kSigned16);
  tOutputLimitVerifyingExpression limit;
  limit.setScaledLimits(-10, 10), limit.setCoercedScaledLimits(-10, 10), limit.setOutputPtr(&code);
  const struct {
    const iOutputExpression& head;
    f64 refused;
  } cases[]{{limit, 11}, {code, NAN}};
  for (const auto& [head, refused] : cases) {
    SCOPED_TRACE(refused);
    i16 codes[5]{};
    // The raw scan describes the first code only. Later samples go to the places that follow in
    // memory, so the buffer has to hold them all.
    const tRawScan first{{{7, std::as_writable_bytes(std::span(codes)).first(sizeof(i16))}}};
    f64 samples[]{1, 2, refused, 4, 12};
    Status status;
    head.write(samples, first, status);
    // The valid 4 is not written either, since writing stops at the first refused sample.
    EXPECT_TRUE(std::ranges::equal(codes, std::array<i16, 5>{1, 2}));
    EXPECT_EQ(status.code, code::valueOutOfRange);
  }
}

namespace {
struct tCopier
    : nQXMSRL100::iScaler {  // scan k of channel c holds 10 c + k; dataA is the first scan, dataB their number
  u32 channel = 0;
  u32 scale(void* column, u32 rowStride, u64 first, u64 count, u32, void*, u32 format, Status&) override {
    for (u64 k = 0; k < count; ++k) {
      // rowStride counts bytes, which lets one scaler fill both interleaved and separate columns.
      void* place = static_cast<std::byte*>(column) + k * rowStride;
      const u64 value = 10 * channel + first + k;
      if (format == nQXMSRL100::kScaled) *static_cast<f64*>(place) = static_cast<f64>(value);
      if (format == nQXMSRL100::kCodes16) *static_cast<i16*>(place) = static_cast<i16>(value);
    }
    return static_cast<u32>(count);
  }
};
void readTwoBlocks(nQXMSRL100::tScalingStrategy& strategy, u64 last) {  // two of scans 0 and 1, then the rest
  Status status;
  tCopier first, second;
  second.channel = 1;
  // The order of the IDs sets the order in the buffer, so the values of the second scaler come
  // first.
  strategy.setScalerVtr({&first, &second}), strategy.setChannelIDVtr({1, 0});
  // The result counts scans, so it is 2 although two channels are filled.
  EXPECT_EQ(strategy.scale(0, 0, 2, status), 2u);
  EXPECT_EQ(strategy.scale(2, 2, last - 2, status), last - 2);
  strategy.endScaling(last, status);
  EXPECT_EQ(status.code, 0);
}
}  // namespace

TEST(Scaling, Interleaved) {
  i16 codes[6] = {};
  nQXMSRL100::tInterleavedInputScalingStrategy<i16> strategy(codes);
  readTwoBlocks(strategy, 3);
  EXPECT_TRUE(std::ranges::equal(codes, std::array<i16, 6>{10, 0, 11, 1, 12, 2}));
}

TEST(Scaling, ChannelAfterChannelAndAShortRead) {
  f64 values[8] = {};
  // There is room for four values per channel but only three scans arrive. After endScaling the
  // second channel has to begin at index 3, right behind the first, and not at index 4.
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(values, 4);
  readTwoBlocks(strategy, 3);
  EXPECT_TRUE(std::ranges::equal(std::span(values).first(6), std::array<f64, 6>{10, 11, 12, 0, 1, 2}));
}
