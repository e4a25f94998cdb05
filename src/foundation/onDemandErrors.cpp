#include "foundation/onDemandErrors.h"

#include "foundation/reportItems.h"

namespace {
const auto kOnDemandTiming = relatedItems(attribute::sampleTimingType, value::onDemand);
const auto kOnDemandTransfer = relatedItems(attribute::inputTransferMechanism, value::onDemandTransfer);
}  // namespace

void reportOnDemandTransferUnsupported(i32 mechanism, Status& status) {
  raise(status, {code::mechanismNotOnDemand, "statusUtils", 29},
        relatedItems(attribute::inputTransferMechanism, mechanism));
}

void reportOnDemandTransferConflict(i32 mechanism, Status& status) {
  raise(status, {code::mechanismWithOnDemand, "statusUtils", 47}, header(report::header304), kOnDemandTiming, newline,
        relatedItems(attribute::inputTransferMechanism, mechanism));
}

void reportOnDemandValueConflict(u64 samplesPerChannel, Status& status) {
  raise(status, {code::bufferWithOnDemand, "statusUtils", 65}, header(report::header304),
        relatedItems(attribute::inputBufferSize, samplesPerChannel), newline, kOnDemandTransfer);
}

void reportOnDemandInvalidValue(i32 waitMode, bool hasChipWaitMode, Status& status) {
  std::vector<i32> allowed{value::poll, value::yield};
  if (hasChipWaitMode) allowed.push_back(value::chipWait);
  raise(status, {code::waitModeNotAllowed, "statusUtils", 109},
        property(report::relatedAttribute, attribute::inputWaitMode),
        valueItem(report::requestedValue, attribute::inputWaitMode, waitMode),
        valueItem(report::supportedValues, attribute::inputWaitMode, allowed), newline, kOnDemandTiming, newline,
        kOnDemandTransfer, newline, relatedItems(attribute::inputBufferSize, u64{0}));
}

void reportOnDemandConflictingAttributes(i32 waitMode, Status& status) {
  raise(status, {code::waitModeNotAllowed, "statusUtils", 117}, conflictItems(attribute::inputMemoryMapped, 1),
        conflictItems(attribute::inputWaitMode, waitMode));
}
