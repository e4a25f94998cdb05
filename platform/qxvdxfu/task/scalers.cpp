/*
 * Converts samples between raw stream scans and the caller's buffer, as 16-bit codes, 32-bit codes
 * or scaled values. scaleScans cuts a read into blocks and passes the address of the first raw
 * scan as an integer, which the scale methods cast back, so that scan must live until the call
 * returns.
 */
#include "platform/qxvdxfu/task/scalers.h"

namespace nQXMSAI100 {
using namespace nQXMSRL100;
using nQXMSEL200::tRawScan;

void scaleScans(tScalingStrategy& strategy, u64 firstSample, tRawScan first, u64 scans, Status& status) {
  constexpr u64 block = 128;
  // 300 scans make blocks of 128, 128 and 44. The scan is a copy, so advancing it doesn't move the
  // caller's.
  for (u64 done = 0; done < scans; done += block, first.advance(block))
    strategy.scale(firstSample + done, reinterpret_cast<u64>(&first), std::min(block, scans - done), status);
}

u32 tInputScaler::scale(void* column, u32 rowStride, u64 firstScan, u64 scans, u32, void*, u32 format, Status& status) {
  if (status.isFatal()) return 0;
  const auto& first = *reinterpret_cast<const tRawScan*>(firstScan);
  const auto& source = expression.source();
  if (format == kCodes16) source.readCodes(first, scans, static_cast<i16*>(column), rowStride / sizeof(i16));
  if (format == kCodes32) source.readCodes(first, scans, static_cast<i32*>(column), rowStride / sizeof(i32));
  if (format == kScaled) {
    const std::span samples(static_cast<f64*>(column), scans);
    expression.evaluate(first, samples);
    // 0.005 V measured at an excitation of 2.5 V become 0.002 V/V.
    if (excitation != 1)
      for (f64& sample : samples) sample /= excitation;
  }
  return static_cast<u32>(scans);
}

u32 tOutputScaler::scale(void* column, u32 rowStride, u64 firstScan, u64 scans, u32, void*, u32 format,
                         Status& status) {
  if (status.isFatal()) return 0;
  const auto& first = *reinterpret_cast<const tRawScan*>(firstScan);
  const auto& target = expression.target();
  if (format == kCodes16) target.writeCodes(first, scans, static_cast<const i16*>(column), rowStride / sizeof(i16));
  if (format == kCodes32) target.writeCodes(first, scans, static_cast<const i32*>(column), rowStride / sizeof(i32));
  if (format == kScaled) {
    const auto* samples = static_cast<const f64*>(column);
    // The copy keeps the caller's samples as they are, whatever the expression does with its
    // buffer.
    std::vector<f64> own(samples, samples + scans);
    expression.write(own, first, status);
  }
  return status.isFatal() ? 0 : static_cast<u32>(scans);
}
}  // namespace nQXMSAI100
