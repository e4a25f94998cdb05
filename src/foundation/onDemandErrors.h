#pragma once
// Errors of on-demand tasks whose attributes ask for buffered data transfer.
#include "platform/qxmdbgu/status.h"

void reportOnDemandTransferUnsupported(i32 mechanism, Status& status);
void reportOnDemandTransferConflict(i32 mechanism, Status& status);
void reportOnDemandValueConflict(u64 samplesPerChannel, Status& status);
void reportOnDemandInvalidValue(i32 waitMode, bool hasChipWaitMode, Status& status);
void reportOnDemandConflictingAttributes(i32 waitMode, Status& status);
