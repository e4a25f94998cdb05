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
  void advance(u64 scans) {  // the scans of a stream lie back to back
    for (auto& [id, bytes] : streams) bytes = {bytes.data() + scans * bytes.size(), bytes.size()};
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

  // The scans lie back to back, their codes `step` places apart.
  template <class T>
  void readCodes(const tRawScan& first, u64 scans, T* codes, u64 step = 1) const {  // 0 or NaN when the scans lack them
    const auto take = [=](u64 i, auto code) { codes[i * step] = static_cast<T>(code); };
    if (const std::byte* sample = find(first))
      return load(sample, dataType, scans, first.getBytes(stream).size(), take);
    for (u64 i = 0; i < scans; ++i) take(i, std::numeric_limits<T>::quiet_NaN());
  }
  template <class T>
  bool writeCodes(const tRawScan& first, u64 scans, const T* codes, u64 step = 1) const {  // saturates; false: no place
    std::byte* sample = find(first);
    const u64 distance = first.getBytes(stream).size();
    for (u64 i = 0; sample && i < scans; ++i) store(sample + i * distance, dataType, static_cast<i32>(codes[i * step]));
    return sample != nullptr;
  }

 private:
  std::byte* find(const tRawScan& scan) const {
    const std::span<std::byte> bytes = scan.getBytes(stream);
    const u32 width = getWidth();
    return width && u64{byteOffset} + width <= bytes.size() ? bytes.data() + byteOffset : nullptr;
  }
  u32 stream = 0xFFFFFFFF, byteOffset = 0, dataType = 0;
};

inline void applyLine(f64 slope, f64 offset, std::span<f64> samples) {
  for (f64& sample : samples) sample = slope * sample + offset;
}

class tInputDataSpecification;
class tOutputDataSpecification;
struct iInputExpression {
  virtual ~iInputExpression() = default;
  virtual void evaluate(const tRawScan& first, std::span<f64> samples) const = 0;  // of scans that lie back to back
  virtual const tInputDataSpecification& source() const = 0;
};
struct iOutputExpression {
  virtual ~iOutputExpression() = default;
  // Changes the samples. One that is refused ends the work; those before it are in their scans.
  virtual void write(std::span<f64> samples, const tRawScan& first, Status&) const = 0;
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
  void evaluate(const tRawScan& first, std::span<f64> samples) const override {  // the unscaled codes
    readCodes(first, samples.size(), samples.data());
  }
  const tInputDataSpecification& source() const override { return *this; }
};
class tInputLinearScaleExpression : public iInputExpression {  // M x input + B
 public:
  void setInputPtr(const iInputExpression* value) { input = value; }
  void setScalingValues(f64 M, f64 B) { slope = M, offset = B; }
  void evaluate(const tRawScan& first, std::span<f64> samples) const override {
    input->evaluate(first, samples);
    applyLine(slope, offset, samples);
  }
  const tInputDataSpecification& source() const override { return input->source(); }

 private:
  const iInputExpression* input = nullptr;
  f64 slope = 1, offset = 0;
};
class tInputPolynomialScaleExpression : public iInputExpression {
 public:
  void setInputPtr(const iInputExpression* value) { input = value; }
  void setScalingValues(const std::vector<f64>& lowestFirst, Status&);
  void evaluate(const tRawScan& first, std::span<f64> samples) const override;  // without coefficients 0
  const tInputDataSpecification& source() const override { return input->source(); }

 private:
  const iInputExpression* input = nullptr;
  std::vector<f64> coefficients;
};
class tInputSubtractExpression : public iInputExpression {  // takes away what a hidden channel reads in the same scan
 public:
  void setMinuendPtr(const iInputExpression* value) { minuend = value; }
  void setSubtrahendPtr(const iInputExpression* value) { subtrahend = value; }
  void evaluate(const tRawScan& first, std::span<f64> samples) const override;
  const tInputDataSpecification& source() const override { return minuend->source(); }

 private:
  const iInputExpression *minuend = nullptr, *subtrahend = nullptr;
};

class tOutputLimitVerifyingExpression : public iOutputExpression {  // refuses what is outside the scaled limits
 public:
  void setScaledLimits(f64 min, f64 max) { low = min, high = max; }
  void setCoercedScaledLimits(f64 min, f64 top) { coercedLow = min, coercedHigh = top; }  // what the hardware reaches
  void setOutputPtr(const iOutputExpression* value) { output = value; }
  void write(std::span<f64> samples, const tRawScan& first, Status&) const override;
  const tOutputDataSpecification& target() const override { return output->target(); }

 private:
  const iOutputExpression* output = nullptr;
  f64 low = 0, high = 0, coercedLow = 0, coercedHigh = 0;
};
class tOutputLinearScaleExpression : public iOutputExpression {
 public:
  void setScalingValues(f64 slopeValue, f64 offsetValue) { slope = slopeValue, offset = offsetValue; }
  void setOutputPtr(const iOutputExpression* value) { output = value; }
  void write(std::span<f64> samples, const tRawScan& first, Status& status) const override {
    applyLine(slope, offset, samples);
    output->write(samples, first, status);
  }
  const tOutputDataSpecification& target() const override { return output->target(); }

 private:
  const iOutputExpression* output = nullptr;
  f64 slope = 1, offset = 0;
};
class tOutputDataSpecification : public iOutputExpression, public tDataSpecification {
 public:
  void write(std::span<f64> samples, const tRawScan& first, Status&) const override;  // rounds halves away from zero
  const tOutputDataSpecification& target() const override { return *this; }
};
}  // namespace nQXMSEL200
