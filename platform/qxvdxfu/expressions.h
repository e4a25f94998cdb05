#pragma once
// Scale expressions: how the samples of a channel come out of raw scans and go into them. Experts own the nodes.
#include "platform/qxmdbgu/status.h"
#include "platform/qxvdxfu/samples.h"

namespace nQXMSEL200 {
struct tRawScan {  // the current scan of each stream of a task; there are few
  struct tStream {
    u32 primitiveID;
    std::span<std::byte> bytes;
  };
  std::vector<tStream> streams;
  std::span<std::byte> getBytes(u32 streamPrimitiveID) const {  // empty: no such stream
    for (const tStream& stream : streams)
      if (stream.primitiveID == streamPrimitiveID) return stream.bytes;
    return {};
  }
  void advance(i64 scans) {  // the scans of a stream lie back to back
    for (auto& [id, bytes] : streams) bytes = {bytes.data() + scans * std::ssize(bytes), bytes.size()};
  }
};

class tDataSpecification {  // where a sample lies in the scan of its stream
 public:
  void setStream(u32 primitiveID) { stream = primitiveID; }
  void setByteOffset(u32 value) { byteOffset = value; }
  void setDataType(u32 value) { dataType = value; }
  u32 getStream() const { return stream; }
  u32 getByteOffset() const { return byteOffset; }
  u32 getDataType() const { return dataType; }
  u32 getWidth() const { return widthOf(dataType); }  // bytes; 0: unknown data type

  bool readCode(const tRawScan&, i32& code) const;  // false: the scan has no such sample
  bool writeCode(i32 code, const tRawScan&) const;  // saturates

 private:
  std::byte* find(const tRawScan& scan) const {
    const std::span<std::byte> bytes = scan.getBytes(stream);
    const u32 width = getWidth();
    return width && u64{byteOffset} + width <= bytes.size() ? bytes.data() + byteOffset : nullptr;
  }
  u32 stream = 0xFFFFFFFF, byteOffset = 0, dataType = 0;
};

class tInputDataSpecification;
class tOutputDataSpecification;
struct iInputExpression {
  virtual ~iInputExpression() = default;
  virtual f64 evaluate(const tRawScan&) const = 0;
  virtual const tInputDataSpecification& source() const = 0;
};
struct iOutputExpression {
  virtual ~iOutputExpression() = default;
  virtual void write(f64, tRawScan&, Status&) const = 0;
  virtual const tOutputDataSpecification& target() const = 0;
};
struct iInputProviderExpert : virtual Object {
  virtual const iInputExpression* getInputExpressions(u32& count, Status&) = 0;  // the head; null before a commit
};
struct iOutputProviderExpert : virtual Object {
  virtual const iOutputExpression* getOutputExpressions(u32& count, Status&) = 0;
};

class tInputDataSpecification : public iInputExpression, public tDataSpecification {
 public:
  f64 evaluate(const tRawScan&) const override;  // the unscaled code; NaN when the scan lacks it
  const tInputDataSpecification& source() const override { return *this; }
};
class tInputLinearScaleExpression : public iInputExpression {  // M x input + B
 public:
  void setInputPtr(const iInputExpression* value) { input = value; }
  void setScalingValues(f64 M, f64 B) { slope = M, offset = B; }
  f64 evaluate(const tRawScan& scan) const override { return slope * input->evaluate(scan) + offset; }
  const tInputDataSpecification& source() const override { return input->source(); }

 private:
  const iInputExpression* input = nullptr;
  f64 slope = 1, offset = 0;
};
class tInputPolynomialScaleExpression : public iInputExpression {
 public:
  void setInputPtr(const iInputExpression* value) { input = value; }
  void setScalingValues(const std::vector<f64>& lowestFirst, Status&);
  f64 evaluate(const tRawScan&) const override;  // without coefficients 0
  const tInputDataSpecification& source() const override { return input->source(); }

 private:
  const iInputExpression* input = nullptr;
  std::vector<f64> coefficients;
};
class tInputSubtractExpression : public iInputExpression {  // takes away what a hidden channel reads in the same scan
 public:
  void setMinuendPtr(const iInputExpression* value) { minuend = value; }
  void setSubtrahendPtr(const iInputExpression* value) { subtrahend = value; }
  f64 evaluate(const tRawScan& scan) const override { return minuend->evaluate(scan) - subtrahend->evaluate(scan); }
  const tInputDataSpecification& source() const override { return minuend->source(); }

 private:
  const iInputExpression *minuend = nullptr, *subtrahend = nullptr;
};

class tOutputLimitVerifyingExpression : public iOutputExpression {  // refuses what is outside the scaled limits
 public:
  void setScaledLimits(f64 min, f64 max) { low = min, high = max; }
  void setCoercedScaledLimits(f64 min, f64 top) { coercedLow = min, coercedHigh = top; }  // what the hardware reaches
  void setOutputPtr(const iOutputExpression* value) { output = value; }
  void write(f64, tRawScan&, Status&) const override;
  const tOutputDataSpecification& target() const override { return output->target(); }

 private:
  const iOutputExpression* output = nullptr;
  f64 low = 0, high = 0, coercedLow = 0, coercedHigh = 0;
};
class tOutputLinearScaleExpression : public iOutputExpression {
 public:
  void setScalingValues(f64 slopeValue, f64 offsetValue) { slope = slopeValue, offset = offsetValue; }
  void setOutputPtr(const iOutputExpression* value) { output = value; }
  void write(f64 value, tRawScan& scan, Status& status) const override {
    output->write(slope * value + offset, scan, status);
  }
  const tOutputDataSpecification& target() const override { return output->target(); }

 private:
  const iOutputExpression* output = nullptr;
  f64 slope = 1, offset = 0;
};
class tOutputDataSpecification : public iOutputExpression, public tDataSpecification {
 public:
  void write(f64, tRawScan&, Status&) const override;  // rounds halves away from zero
  const tOutputDataSpecification& target() const override { return *this; }
};
}  // namespace nQXMSEL200
