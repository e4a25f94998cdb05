#include "platform/qxvdxfu/attributes.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/experts.h"
#include "platform/qxvdxfu/ranges.h"

namespace nQXMEL200 {
void tAttributeBase::_invokeRetrievalStrategy(Status& status) {
  if (retrieval && status.isNotFatal()) retrieval->retrieve(*this, status);
}

u32 tAttributeBase::_invokeCommittalStrategy(Status& status) {
  if (!committal || status.isFatal()) return 0;
  // Strategies talk to the runtime. Before it is ready the next commit brings the value in force.
  if (owner && !owner->isRuntimeReady(status)) return status.isNotFatal();
  return committal->commit(*this, status);
}

void tAttributeBase::setStatusAndDescription(i32 code, Status& status) const {
  raise(status, {code}, property(report::attribute, id));
}

bool tAttributeBase::isRefused(Status& status) const {
  if (!committal && owner && owner->isLocked(status)) setStatusAndDescription(code::attributeLocked, status);
  return status.isFatal();
}

template <class T, class S>
void tAttribute<T, S>::initializeValues(const T& value, Status& status) {
  if (status.isFatal()) return;
  valueState = kDefault, verified = 0;
  defaultValue = desired = coerced = value;
}

template <class T, class S>
bool tAttribute<T, S>::setValue(u32 state, const T& value, Status& status) {
  if (status.isFatal() || isRefused(status)) return false;
  if (value == desired && state == valueState) return false;
  T accepted = value;
  if (range) range->coerce(accepted, id, rangeRecord, status);
  if (status.isFatal()) return false;
  T wanted = value;  // `value` may be a part of this attribute
  valueState = state, verified = 0;
  desired = std::move(wanted), coerced = std::move(accepted);
  return true;
}

template <class T, class S>
u32 tAttribute<T, S>::setValueAndCommit(u32 state, const T& value, Status& status) {
  if (!committal && !observer) return setValue(state, value, status);
  if (status.isFatal()) return 0;
  tAttributeObservable<T, S> before(*this);  // observers compare the two as observable attributes
  u32 changed = setValue(state, value, status);
  if (observer && status.isNotFatal()) observer->attributeChanged(before, *this, status);
  if (committal && status.isNotFatal()) changed = _invokeCommittalStrategy(status);
  if (status.isNotFatal()) return changed;
  restore(before);
  return 0;
}

template <class T, class S>
void tAttribute<T, S>::restore(const tAttribute& before) {
  valueState = before.valueState, verified = before.verified;
  desired = before.desired, coerced = before.coerced;
}

template <class T, class S>
bool tAttribute<T, S>::setValue(const T& value, Status& status) {
  if (status.isFatal() || value == coerced) return false;
  coerced = value;
  return true;
}

template <class T, class S>
void tAttribute<T, S>::resetToDefault(Status& status) {
  if (status.isFatal() || isRefused(status)) return;
  const tAttribute before(*this);
  valueState = kDefault, verified = 0;
  desired = coerced = defaultValue;
  _invokeCommittalStrategy(status);
  if (status.isFatal()) restore(before);
}

template <class T, class S>
void tAttribute<T, S>::restoreDesired(Status& status) {
  T accepted = desired;
  Status known;  // since the value was set
  if (range) range->coerce(accepted, id, rangeRecord, known);
  if (setValue(accepted, status)) verified = 0;
}

template <class T, class S>
void tAttribute<T, S>::importUserDesiredValue(nQXORB100::iObjectReader& reader, Status& status) {
  T value{};
  read(reader, value, status.code);
  setValue(kUser, value, status);
}

template <class T, class S>
void tAttribute<T, S>::exportUserDesiredValue(nQXORB100::iObjectWriter& writer, Status& status) const {
  if (valueState == kUser) write(writer, std::tie(id, desired), status.code);
}

template class tAttribute<i32>;
template class tAttribute<u32>;
template class tAttribute<u64>;
template class tAttribute<f64>;
template class tAttribute<Name>;
template class tAttribute<Name, tChannelNameAttributeSerializationStrategy>;
template class tAttribute<std::vector<f64>>;
template class tAttribute<std::vector<Name>>;
}  // namespace nQXMEL200
