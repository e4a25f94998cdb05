#include "foundation/taskAttributes.h"

#include "foundation/errorContext.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nQXMSAI100 {
using nQXMEL200::iAttribute;

namespace {
template <class T>
u32 setUserValue(iAttribute* found, const T& value, Status& status) {  // -> changed
  auto* a = dynamic_cast<nQXMEL200::tAttribute<T>*>(found);
  if (!a) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return 0;
  // A running task refuses new values, but not the one that it has.
  const bool isInForce = a->valueState == nQXMEL200::kUser && a->desired == value && !a->committal && !a->observer;
  return isInForce ? 0 : a->setValueAndCommit(nQXMEL200::kUser, value, status);
}

void markChanged(tTask& task, u32 changed, Status& status) {  // what was set before an error counts, too
  if (changed) withOwnStatus(status, [&](Status& own) { setAttributeStateNotVerified(task, own); });
}
}  // namespace

template <class T>
void setChannelAttribute(tTask& task, i32 id, const T& value, Status& status, const std::vector<Name>& channels) {
  AttributeList attributes;
  Transactions transactions;
  getChannelAttributeList(task, id, channels, attributes, transactions, status);
  beginAttributeTransaction(transactions, id, status);
  Status ending = status;
  u32 changed = 0;
  for (u32 i = 0; i < attributes.size() && status.isNotFatal(); ++i) {
    changed |= setUserValue(attributes[i], value, status);
    if (status.isNotFatal()) continue;
    Wide channel;
    Status dropped;
    getChannelAttributeErrorContext(task, id, channels, i, channel, dropped);
    addErrorContextToStatus(status, channel);
  }
  markChanged(task, changed, status);
  endAttributeTransaction(transactions, id, ending);
  status.merge(ending);
}

template <class T>
void setTimingAttribute(tTask& task, i32 id, const T& value, Status& status) {
  AttributeList attributes;
  getTimingAttributePtrList(task, {}, id, attributes, status);
  u32 changed = 0;
  for (iAttribute* a : attributes) changed |= setUserValue(a, value, status);
  markChanged(task, changed, status);
}

void setReadTimeout(tTask& task, f64 seconds, Status& status) {
  tReader* reader = task.getReader();
  if (!reader) raise(status, {code::noReaderOrWriter, "read"});
  if (status.isFatal() || seconds == reader->cachedTimeout) return;
  iAttribute* timeout = reader->getAttribute(attribute::readTimeout, status);
  if (!timeout) {
    return raise(status, {code::attributeNotAvailable, "read"}, property(report::attribute, attribute::readTimeout));
  }
  markChanged(task, setUserValue(timeout, seconds, status), status);
  if (status.isNotFatal()) reader->cachedTimeout = seconds;
}

template void setChannelAttribute(tTask&, i32, const f64&, Status&, const std::vector<Name>&);
template void setChannelAttribute(tTask&, i32, const i32&, Status&, const std::vector<Name>&);
template void setChannelAttribute(tTask&, i32, const u32&, Status&, const std::vector<Name>&);
template void setChannelAttribute(tTask&, i32, const u64&, Status&, const std::vector<Name>&);
template void setChannelAttribute(tTask&, i32, const Name&, Status&, const std::vector<Name>&);
template void setTimingAttribute(tTask&, i32, const f64&, Status&);
template void setTimingAttribute(tTask&, i32, const i32&, Status&);
template void setTimingAttribute(tTask&, i32, const u32&, Status&);
template void setTimingAttribute(tTask&, i32, const u64&, Status&);
template void setTimingAttribute(tTask&, i32, const Name&, Status&);
}  // namespace nQXMSAI100
