#include "foundation/channelIndex.h"

#include "platform/names.h"

u32 getDenseChannelIndex(u32 hardwareChannel, Status& status) {
  if (status.isFatal()) return 0;
  if (hardwareChannel < 64 && hardwareChannel % 16 < 8) return hardwareChannel / 16 * 8 + hardwareChannel % 8;
  status.raise(code::internalInconsistency, "channelNameUtils", 32);
  return 0;
}
