#pragma once
// The way of moving input samples that the task's settings ask for.
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
enum class eDataTransfer : u8 { dma, onDemand, singlePoint };

eDataTransfer chooseDataTransfer(iPXIe_QVTimingExpertAccessor& timing, iPXIe_QVScanlist* scanlist,
                                 tAttribute<u64>& bufferSize, Status& status);
}  // namespace nOSTRAX100
