/*
 * Sends the converters the message that ties their reference to ground or frees it, once the
 * attribute is committed and the channels allow it.
 */
#include "families/sarnix/groundReference.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tGroundDACReferenceCommittalStrategy";

void tGroundDACReferenceCommittalStrategy::check(u32 wanted, const tError& place, Status& status) const {
  if (!wanted || isAllowed) return;
  raise(status, place, property(report::attribute, attribute::groundReference),
        property(report::value, attribute::groundReference, 1),
        property(report::attribute, attribute::allowGroundReference),
        property(report::value, attribute::allowGroundReference, 0));
}

u32 tGroundDACReferenceCommittalStrategy::commit(iAttribute& changed, Status& status) {
  auto* wanted = dynamic_cast<tAttribute<u32>*>(&changed);
  if (!wanted || wanted->id != attribute::groundReference || status.isFatal()) return 0;
  if (!context->isRuntimeReady(status)) raise(status, {code::groundReferenceNotNow, kSource});
  const u32 isGrounded = read(*wanted, status);
  check(isGrounded, {code::groundReferenceNotAllowed, kSource}, status);
  if (status.isFatal()) return 1;
  // Channels that share this object cause one message, not one each. committed starts empty, so
  // when grounding is allowed even a first 0 is sent.
  if (!isAllowed || committed == isGrounded) return 0;
  const u32 message = isGrounded ? kRuntimeMsgGroundReferenceOn : kRuntimeMsgGroundReferenceOff;
  context->control({recordID, message}, nullptr, nullptr, status);
  if (status.isFatal()) return 1;
  // Noted after the message has succeeded, so a failed one is sent again at the next commit.
  committed = isGrounded;
  return 0;
}
}  // namespace nOSTRAX100
