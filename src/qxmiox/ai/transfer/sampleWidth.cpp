/*
 * Works out how many bytes a sample takes as the module sends it and how many samples a channel
 * fit its buffer.
 */
#include "qxmiox/ai/transfer/sampleWidth.h"

#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
u32 isPacked(iPXIe_QVScanlist* scanlist) {
  Status dropped;
  const tPXIe_QVScanlistAttributeAccessor<u32> packed(scanlist, attribute::packedSamples, dropped);
  return packed.getValue(dropped) != 0;
}

u32 getSampleWidth(const nOSTRALP100::tAICaps& caps, u32 packed) {
  if (!packed) return caps.sampleWidth;
  // Rounds up to whole bytes: 18 bits take (18 + 7) / 8 = 3.
  return caps.packedWidth ? caps.packedWidth : (caps.resolution + 7) / 8;
}

u64 getOnboardBufferSize(const nOSTRALP100::tAICaps& caps, iPXIe_QVScanlist& scanlist) {
  // An empty scanlist counts as one channel, which avoids a division by zero.
  return caps.bufferBytes / (getSampleWidth(caps, isPacked(&scanlist)) * std::max(scanlist.getNumberOfChannels(), 1u));
}
}  // namespace nOSTRAX100
