#pragma once
// Terminals, streams and scale expressions.
#include "platform/qxpalu/time.h"
#include "platform/qxvdxfu/experts.h"

namespace nQXMSEL200 {
struct iStreamFlavor {};  // input or output; nothing else is asked of it
struct tStreamFlavorFactory {
  static iStreamFlavor* createInputStreamFlavor(Status&);
  static iStreamFlavor* createOutputStreamFlavor(Status&);
  static void destroyStreamFlavor(iStreamFlavor*&, Status&);
};
class tTerminal {  // one stream of a device
 public:
  explicit tTerminal(u32 = 1);
  void setPrimitiveID(u32);
  void setStreamFlavor(iStreamFlavor*);
  void setEnvironment(const Env&);
  void setRawDataWidth(u32 bytesPerScan);
  void setMaskingEnabled(u32);
  u32 getPrimitiveID() const;  // and getters for the other four
};
struct iTerminalProviderExpert : virtual Object {
  virtual void addTerminals(nQXMEL200::iItemAdder<const tTerminal*>&, u32& flag,
                            Status&) = 0;  // flag starts at 0; the platform ignores it
};
struct iStreamWithProperties {
  virtual ~iStreamWithProperties() = default;
  virtual u32 getPrimitiveID(Status&) = 0;
};
struct iStreamProvider : virtual Object {
  virtual void addStreams(nQXMEL200::iItemAdder<const iStreamWithProperties*>&, u32& flag, Status&) = 0;
};
u64 getDefaultContinuousBufferSize(f64 rate);  // max(1000, ceil(rate))

struct tRawScan {
  std::span<std::byte> getBytes(u32 streamPrimitiveID) const;
};  // the current scan of each stream; empty: no such stream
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
  virtual const iInputExpression* getInputExpressions(u32& count, Status&) = 0;
};
struct iOutputProviderExpert : virtual Object {
  virtual const iOutputExpression* getOutputExpressions(u32& count, Status&) = 0;
};

class tInputDataSpecification : public iInputExpression {  // leaf
 public:
  void setStream(u32 primitiveID);
  void setByteOffset(u32);
  void setDataType(u32);
};  // called in this order; a getter for each
class tInputLinearScaleExpression : public iInputExpression {
 public:
  void setInputPtr(const iInputExpression*);
  void setScalingValues(f64 M, f64 B);
  f64 getM() const;
  f64 getB() const;
};
class tInputPolynomialScaleExpression : public iInputExpression {
 public:
  void setInputPtr(const iInputExpression*);
  void setScalingValues(const std::vector<f64>& lowestFirst, Status&);
};
class tInputSubtractExpression : public iInputExpression {
 public:
  void setMinuendPtr(const iInputExpression*);
  void setSubtrahendPtr(const iInputExpression*);
};

class tOutputLimitVerifyingExpression : public iOutputExpression {
 public:
  void setScaledLimits(f64 min, f64 max);
  void setCoercedScaledLimits(f64 min, f64 top);
  void setOutputPtr(const iOutputExpression*);
};
class tOutputLinearScaleExpression : public iOutputExpression {
 public:
  void setScalingValues(f64 slope, f64 offset);
  void setOutputPtr(const iOutputExpression*);
};
class tOutputDataSpecification : public iOutputExpression {
 public:
  void setStream(u32 primitiveID);
  void setByteOffset(u32);
  void setDataType(u32);
};  // the same
}  // namespace nQXMSEL200

namespace nQXMSRL100 {
struct iTimingSink {
  virtual ~iTimingSink() = default;
  virtual void setStartTime(Time128) = 0;
  virtual void setInterval(Time128) = 0;
};
struct iInputStream {
  virtual ~iInputStream() = default;

  virtual u32 read(u32 scans, u32 timeoutMs, void* buffer, u32 bufferBytes, iTimingSink*,
                   Status&) = 0;  // -> whole scans read
  virtual u32 secondOperation(Status&) = 0;
};
struct iOutputStream {
  virtual ~iOutputStream() = default;

  virtual u32 write(u32 scans, u32 unused, const i16* samples, u64 unused2,
                    Status&) = 0;  // samples: raw scans; -> scans written
  virtual u32 secondOperation(Status&) = 0;
};
struct iInputStreamPrimitiveSupervisor : virtual nQXMRL100::iPrimitiveSupervisor {
  virtual iInputStream* getInputStream() = 0;
};
struct iOutputStreamPrimitiveSupervisor : virtual nQXMRL100::iPrimitiveSupervisor {
  virtual iOutputStream* getOutputStream() = 0;
};

struct iScaler {
  virtual ~iScaler() = default;
  // one a channel; made by reader and writer
  virtual u32 scale(void* column, u32 rowStride, u64 dataA, u64 dataB, u32 zero, void* passThrough, u32 format,
                    Status&) = 0;
};  // -> samples moved
class tScalingStrategy {
 public:
  explicit tScalingStrategy(u32 scaledDataFormat);  // 2 f64 in units, 5 16-bit codes, 6 32-bit codes
  u32 getScaledDataFormat() const;
  void setChannelIDVtr(const std::vector<u32>&);
  void setScalerVtr(const std::vector<iScaler*>&);
  virtual u32 scale(u64 firstSample, u64 dataA, u64 dataB, Status&) = 0;
  virtual void endScaling(u64 samplesPerChannel, Status&) = 0;
  void setMask(u32);  // never used
 protected:
  std::vector<u32> channelIDs;
  std::vector<iScaler*> scalers;
  void* passThrough;
};
template <class T>
class tInterleavedInputScalingStrategy;  // short, long (i16, i32)
template <class T>
class tNoninterleavedInputScalingStrategy;  // double: channel p's samples from p x samplesPerChannel on
}  // namespace nQXMSRL100
