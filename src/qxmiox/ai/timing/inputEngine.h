#pragma once
// What the timing experts of all inputs tell their engines alike.
#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
inline constexpr u32 kSinglePointChannelWord = 4;  // of the engine's record

inline bool isAnalogTrigger(i32 type) { return type == value::analogEdge || type == value::analogWindow; }

// Samples of a timed task that come without a data stream: the engine is started and stopped in its place.
inline bool isMovedByEngine(bool isSinglePoint, iPXIe_QVScanlist* scanlist, Status& status) {
  if (isSinglePoint) return true;
  const tPXIe_QVScanlistAttributeAccessor<i32> mechanism(scanlist, attribute::inputTransferMechanism, status);
  return mechanism.getValue(status) == value::onDemandTransfer;
}
}  // namespace nOSTRAX100
