#include "platform/qxvdxfu/task/scalers.h"

namespace nQXMSAI100 {
using nQXMSEL200::tRawScan;

namespace {
// Hands every scan of a block to `work`, with its row of the column.
template <class T>
u32 forEachScan(void* column, u32 rowStride, u64 firstScan, u64 scans, const auto& work) {
  auto& scan = *reinterpret_cast<tRawScan*>(firstScan);
  auto* row = static_cast<std::byte*>(column);
  u64 done = 0;
  for (; done < scans && work(*reinterpret_cast<T*>(row), scan); ++done, row += rowStride) scan.advance(1);
  scan.advance(-static_cast<i64>(done));
  return static_cast<u32>(done);
}
}  // namespace

u32 tInputScaler::scale(void* column, u32 rowStride, u64 firstScan, u64 scans, u32, void*, u32 format, Status& status) {
  if (status.isFatal()) return 0;
  const auto copyCode = [&](auto& sample, const tRawScan& scan) {
    i32 code = 0;
    expression.source().readCode(scan, code);
    sample = static_cast<std::remove_reference_t<decltype(sample)>>(code);
    return true;
  };
  if (format == nQXMSRL100::kCodes16) return forEachScan<i16>(column, rowStride, firstScan, scans, copyCode);
  if (format == nQXMSRL100::kCodes32) return forEachScan<i32>(column, rowStride, firstScan, scans, copyCode);
  return forEachScan<f64>(column, rowStride, firstScan, scans, [&](f64& sample, const tRawScan& scan) {
    sample = expression.evaluate(scan) / excitation;
    return true;
  });
}

u32 tOutputScaler::scale(void* column, u32 rowStride, u64 firstScan, u64 scans, u32, void*, u32 format,
                         Status& status) {
  if (status.isFatal()) return 0;
  const auto copyCode = [&](auto code, tRawScan& scan) { return expression.target().writeCode(code, scan); };
  if (format == nQXMSRL100::kCodes16) return forEachScan<const i16>(column, rowStride, firstScan, scans, copyCode);
  if (format == nQXMSRL100::kCodes32) return forEachScan<const i32>(column, rowStride, firstScan, scans, copyCode);
  return forEachScan<const f64>(column, rowStride, firstScan, scans, [&](f64 sample, tRawScan& scan) {
    expression.write(sample, scan, status);
    return status.isNotFatal();
  });
}
}  // namespace nQXMSAI100
