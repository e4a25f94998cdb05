#pragma once
// Move the samples of one channel between the caller's buffer and raw scans. The two data words of a block are the
// address of the first raw scan and the number of scans.
#include "platform/qxvdxfu/streams.h"

namespace nQXMSAI100 {
class tInputScaler : public nQXMSRL100::iScaler {
 public:
  tInputScaler(const nQXMSEL200::iInputExpression& expression, f64 excitation)
      : expression(expression), excitation(excitation) {}
  u32 scale(void* column, u32 rowStride, u64 firstScan, u64 scans, u32, void*, u32 format, Status&) override;
  u32 getWidth() const { return expression.source().getWidth(); }

 private:
  const nQXMSEL200::iInputExpression& expression;
  const f64 excitation;  // in volts; ends up in the unit of the channel. 1: none
};
class tOutputScaler : public nQXMSRL100::iScaler {
 public:
  explicit tOutputScaler(const nQXMSEL200::iOutputExpression& expression) : expression(expression) {}
  u32 scale(void* column, u32 rowStride, u64 firstScan, u64 scans, u32, void*, u32 format, Status&) override;
  u32 getWidth() const { return expression.target().getWidth(); }

 private:
  const nQXMSEL200::iOutputExpression& expression;
};
// Hands scans that were read to a strategy, in blocks that stay in the processor's cache for all channels.
void scaleScans(nQXMSRL100::tScalingStrategy&, u64 firstSample, nQXMSEL200::tRawScan first, u64 scans, Status&);
}  // namespace nQXMSAI100
