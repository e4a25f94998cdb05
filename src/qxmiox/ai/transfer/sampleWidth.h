#pragma once
// Samples as the module sends them: each in a whole word or, when the task asks for it, packed.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
u32 isPacked(iPXIe_QVScanlist* scanlist);                          // 0 for channels that know no packed samples
u32 getSampleWidth(const nOSTRALP100::tAICaps& caps, u32 packed);  // bytes
u64 getOnboardBufferSize(const nOSTRALP100::tAICaps& caps, iPXIe_QVScanlist& scanlist);  // samples a channel
}  // namespace nOSTRAX100
