/*
 * Sets and reads task attributes through lists of attribute pointers. A setter gives each entry to
 * setUserValue, gathers the bits of what changed and reports them to the task through markChanged.
 * A getter has the task verified, collects the list and lets getCommonValue reduce it to a single
 * value. The timeout setters work on one attribute of the reader or writer and remember the last
 * number there.
 */
#include "foundation/taskAttributes.h"

#include <algorithm>
#include <optional>

#include "foundation/errorContext.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nQXMSAI100 {
using nQXMEL200::iAttribute;

namespace {
constexpr std::string_view kSource = "genericAttributes";

template <class T>
u32 setUserValue(iAttribute* found, const T& value, Status& status) {  // -> changed
  auto* a = dynamic_cast<nQXMEL200::tAttribute<T>*>(found);
  // A null entry ends up here like one of another type. The next check keeps it from being
  // dereferenced, which relies on wrongClass being an error.
  if (!a) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return 0;
  // A running task refuses new values, but not the one that it has.
  const bool isInForce = a->valueState == nQXMEL200::kUser && a->desired == value && !a->committal && !a->observer;
  // An attribute whose user value is already 5.0 returns 0 for another 5.0. If it has a committal
  // or an observer, or the 5.0 did not come from the user, the value is passed on again.
  return isInForce ? 0 : a->setValueAndCommit(nQXMEL200::kUser, value, status);
}

void markChanged(tTask& task, u32 changed, Status& status) {  // what was set before an error counts, too
  // Bits from several attributes are joined with or, so 0 means that none changed, and the task is
  // then left as it is.
  if (changed) withOwnStatus(status, [&](Status& own) { setAttributeStateNotVerified(task, own); });
}
}  // namespace

template <class T>
void setChannelAttribute(tTask& task, i32 id, const T& value, Status& status, const std::vector<Name>& channels) {
  AttributeList attributes;
  Transactions transactions;
  getChannelAttributeList(task, id, channels, attributes, transactions, status);
  beginAttributeTransaction(transactions, id, status);
  // This copy keeps errors of single values away from endAttributeTransaction, which sees only how
  // the list and the begin went. The merge at the end brings both together, and the first error
  // stays.
  Status ending = status;
  u32 changed = 0;
  // The loop ends at the first failure. If the second of three attributes fails, the first has
  // been set, its bits are in changed, and the third is not tried.
  for (u32 i = 0; i < attributes.size() && status.isNotFatal(); ++i) {
    changed |= setUserValue(attributes[i], value, status);
    if (status.isNotFatal()) continue;
    Wide channel;
    // The status already holds the error, so the lookup of the channel gets one of its own, and a
    // failure there cannot interfere. The index i finds the channel because id and channels are
    // those that produced the list.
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
  // There is no early exit: after an error setUserValue returns 0 without setting anything, so the
  // remaining entries pass through unchanged.
  for (iAttribute* a : attributes) changed |= setUserValue(a, value, status);
  markChanged(task, changed, status);
}

// The first value is the reference for the others: with 10, 10 and 20 the third raises the given
// difference. An empty list is an error as well, not a default value.
template <class T>
T getCommonValue(const AttributeList& attributes, const tError& difference, i32 id, Status& status) {
  std::optional<T> common;
  for (iAttribute* found : attributes) {
    auto* a = dynamic_cast<nQXMEL200::tAttribute<T>*>(found);
    if (!a) status.mergeCode(code::wrongClass);
    // The coerced value is read only after this call has gone through without an error.
    if (a && status.isNotFatal()) a->_invokeRetrievalStrategy(status);
    if (status.isFatal()) return {};
    if (common && !(a->coerced == *common)) raise(status, difference, property(report::attribute, id));
    if (!common) common = a->coerced;
  }
  if (!common) raise(status, {code::notFound});
  // An empty optional must not be dereferenced. The status check covers that case, as notFound was
  // raised just before.
  return status.isFatal() ? T() : *common;
}

template <class T>
T getChannelAttribute(tTask& task, i32 id, Status& status, const std::vector<Name>& channels) {
  AttributeList attributes;
  // The setters leave the attributes marked as not verified, so verification has to come before
  // the values are read.
  if (status.isNotFatal()) verifyAttributes(task, status);
  getChannelAttributeList(task, id, channels, attributes, status);
  // The error depends on how many channels the caller named, not on how many attributes were
  // found.
  const tError difference = channels.empty()       ? tError{code::valuesDifferOnAllChannels, kSource, 200}
                            : channels.size() == 1 ? tError{code::valueOfChannelDiffers, kSource, 206}
                                                   : tError{code::valuesDifferOnChannels, kSource, 212};
  return getCommonValue<T>(attributes, difference, id, status);
}

template <class T>
T getTimingAttribute(tTask& task, i32 id, Status& status) {
  AttributeList attributes;
  if (status.isNotFatal()) verifyAttributes(task, status);
  const std::vector<Name> everyChannel;
  // The id alone picks the master that is asked. The empty list of channels places no restriction
  // by name.
  isTriggerMasterTimingAttribute(id)
      ? getTriggerMasterTimingAttributePtrList(task, everyChannel, id, attributes, status)
      : getClockMasterTimingAttributePtrList(task, everyChannel, id, attributes, status);
  return getCommonValue<T>(attributes, {code::timingValuesDiffer, kSource, 1463}, id, status);
}

namespace {
void setTimeout(tTask& task, auto* transfer, i32 id, f64 seconds, std::string_view place, Status& status) {
  // This must come before the comparison, which reads through the pointer.
  if (!transfer) raise(status, {code::noReaderOrWriter, "tTask", 48});
  if (status.isFatal() || seconds == transfer->cachedTimeout) return;
  iAttribute* timeout = transfer->getAttribute(id, status);
  if (!timeout) return raise(status, {code::attributeNotAvailable, place, 44}, property(report::attribute, id));
  markChanged(task, setUserValue(timeout, seconds, status), status);
  // The number is remembered only after success, so a failed timeout is tried again on the next
  // call with the same value. An equal number otherwise returns above without looking up the
  // attribute.
  if (status.isNotFatal()) transfer->cachedTimeout = seconds;
}
}  // namespace
void setReadTimeout(tTask& task, f64 seconds, Status& status) {
  setTimeout(task, task.getReader(), attribute::readTimeout, seconds, "read", status);
}
void setWriteTimeout(tTask& task, f64 seconds, Status& status) {
  setTimeout(task, task.getWriter(), attribute::writeTimeout, seconds, "write", status);
}

// Both ends of a range belong to it, and a single id is a range with equal ends. So 4965 and 4966
// give true, while 4967 lies between two ranges and gives false. An id missing here is read from
// the master of the clock.
bool isTriggerMasterTimingAttribute(i32 id) {
  constexpr struct {
    i32 first, last;
  } ranges[] = {
      {4960, 4960},   {4962, 4962},   {4965, 4966},   {4968, 4969},   {4976, 4977},   {4979, 4982},   {4985, 4985},
      {4992, 4993},   {4996, 4996},   {4998, 4998},   {5000, 5000},   {5010, 5011},   {5013, 5016},   {5120, 5124},
      {5127, 5127},   {5136, 5137},   {5140, 5141},   {5143, 5143},   {5145, 5145},   {5153, 5156},   {5158, 5161},
      {5168, 5168},   {5172, 5172},   {5175, 5176},   {5189, 5189},   {5192, 5193},   {5201, 5201},   {5635, 5635},
      {5653, 5654},   {5966, 5966},   {6229, 6235},   {6344, 6344},   {6394, 6394},   {6396, 6396},   {6400, 6400},
      {6415, 6415},   {6457, 6458},   {6487, 6490},   {6518, 6523},   {8559, 8560},   {8582, 8584},   {8642, 8643},
      {8739, 8753},   {8755, 8760},   {8827, 8842},   {8850, 8850},   {8887, 8889},   {8924, 8929},   {8948, 8952},
      {10915, 10923}, {11969, 11970}, {11991, 11995}, {12001, 12025}, {12031, 12035}, {12062, 12064}, {12159, 12160},
      {12342, 12342}, {12570, 12586}, {12589, 12590}, {12592, 12592}, {12594, 12595}, {12597, 12597}, {12618, 12618}};
  return std::ranges::any_of(ranges, [=](const auto& range) { return range.first <= id && id <= range.last; });
}

// The header only declares the templates, so a type without a line here fails to link. A
// std::vector<f64> can be read from channels, but neither set nor read as a timing attribute.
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
template f64 getChannelAttribute(tTask&, i32, Status&, const std::vector<Name>&);
template i32 getChannelAttribute(tTask&, i32, Status&, const std::vector<Name>&);
template u32 getChannelAttribute(tTask&, i32, Status&, const std::vector<Name>&);
template u64 getChannelAttribute(tTask&, i32, Status&, const std::vector<Name>&);
template Name getChannelAttribute(tTask&, i32, Status&, const std::vector<Name>&);
template std::vector<f64> getChannelAttribute(tTask&, i32, Status&, const std::vector<Name>&);
template f64 getTimingAttribute(tTask&, i32, Status&);
template i32 getTimingAttribute(tTask&, i32, Status&);
template u32 getTimingAttribute(tTask&, i32, Status&);
template u64 getTimingAttribute(tTask&, i32, Status&);
template Name getTimingAttribute(tTask&, i32, Status&);
}  // namespace nQXMSAI100
