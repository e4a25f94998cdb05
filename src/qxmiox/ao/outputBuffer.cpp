#include "qxmiox/ao/outputBuffer.h"

#include <algorithm>

#include "foundation/reportItems.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tAORefactorDeviceExpert";
constexpr u64 kDefaultSize = 1000, kLeastOnboardSize = 2;  // samples a channel

void tOutputBuffer::initialize(tMIOAttributeMap& map, const nOSTRALP100::tAOCaps& output, Status& status) {
  caps = &output;
  map.registerAttributes(status, size, onboardSize, regenerationMode, waitMode, sleepTime);
}

void tOutputBuffer::update(Status& status) {
  const i32 mode = read(regenerationMode, status);
  if (mode != value::keepRegeneration) mayRegenerate = mode == value::allowRegeneration;
}

void tOutputBuffer::settle(const tOutputRequest& request, Status& status) {
  // A size that nobody asked for is left over from an earlier commit, or belongs to a task that was buffered then.
  const bool isUnbuffered = request.timingType == value::onDemand || request.isSinglePoint();
  if (!isSet(size) || (isUnbuffered && !isUserSet(size) && !request.isMechanismSet)) size.resetToDefault(status);
  settleOnboardSize(request.channels, status);
  if (request.isOnlyOnboard && !request.isSinglePoint() && size.coerced > onboardSize.coerced) {
    raise(status, errors.exceedsMemory, item(report::availableSamples, onboardSize.coerced * request.channels),
          item(report::neededSamples, size.coerced * request.channels));
  }
  if (!size.coerced && !isUserSet(size) && request.isDMA && !request.isSinglePoint())
    size.setValue(request.isOnlyOnboard ? std::min(kDefaultSize, onboardSize.coerced) : kDefaultSize, status);
  if (size.coerced > 0xFFFFFFFF / request.channels) raise(status, errors.size);
}

void tOutputBuffer::settleOnboardSize(u32 channels, Status& status) {
  const u64 share = caps->bufferSamples / channels;
  if (!isUserSet(onboardSize)) return void(onboardSize.setValue(share, status));
  if (onboardSize.desired >= kLeastOnboardSize && onboardSize.desired <= share) return;
  raise(status, errors.onboardSize,
        continuousRangeItems(onboardSize.id, onboardSize.desired, kLeastOnboardSize, share));
}

void tOutputBuffer::refuseWaitMode(const tOutputRequest& request, Status& status) {
  if (!isSet(waitMode)) return;
  raise(status, {code::waitModeNeedsBuffer, kSource, 1699}, conflictItems(waitMode.id, waitMode.coerced),
        conflictItems(attribute::sampleTimingType, request.timingType),
        conflictItems(attribute::sampleMode, request.sampleMode), conflictItems(size.id, size.coerced),
        conflictItems(attribute::inputTransferMechanism, request.getMechanism()));  // by the id that inputs use
}

i32 tOutputBuffer::getRequestCondition(u32 channels) const {
  // The memory on board may have a place more than all channels can fill alike.
  const bool isShared = !isUserSet(onboardSize);
  const u64 all = onboardSize.coerced + (isShared && caps->bufferSamples % channels);
  const u64 half = std::max<u64>(onboardSize.coerced / 2, 1) + (isShared && caps->bufferSamples / 2 % channels);
  if (mayRegenerate || size.coerced >= all) return value::whileNotFull;
  return size.coerced > half ? value::whenHalfEmpty : value::whenEmpty;
}
}  // namespace nOSTRAX100
