/*
 * Lets the scaler of each listed channel move its column of one block, in list order, until a
 * status is fatal.
 */
#include "platform/qxvdxfu/scaling.h"

#include "platform/names.h"

namespace nQXMSRL100 {
u32 tScalingStrategy::scaleColumns(std::byte* first, u64 columnStride, u32 rowStride, u64 dataA, u64 dataB,
                                   Status& status) {
  u32 moved = 0;
  for (const u32 channel : channelIDs) {
    if (channel >= scalers.size()) status.mergeCode(code::internalInconsistency);
    if (status.isFatal()) return 0;
    moved = scalers[channel]->scale(first, rowStride, dataA, dataB, 0, passThrough, format, status);
    first += columnStride;
  }
  // The count of the last channel; 0 without channels.
  return moved;
}
}  // namespace nQXMSRL100
