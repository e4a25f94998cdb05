// Attributes of a task: of its channels, and of the timing of its devices.
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/task/measurementTask.h"

namespace nQXMSAI100 {
using namespace nQXMEL200;
using nQXMAS100::iMultiDeviceTimingExpert;

namespace {
// The cast holds only if the task really is a tMeasurementTask. The vector comes back empty on
// failure, so callers must look at the status before they index it.
std::vector<const tChannel*> findChannels(tTask& task, const std::vector<Name>& names, Status& status) {
  auto channels = static_cast<tMeasurementTask&>(task).findUserChannels(names, status);
  if (channels.empty()) raise(status, {code::noChannels});
  return channels;
}

// A null attribute is reported with its id and doesn't enter the list, provided that the raised
// code is fatal.
void add(iAttribute* attribute, i32 id, AttributeList& list, Status& status) {
  if (!attribute) raise(status, {code::attributeNotAvailable}, property(report::attribute, id));
  if (status.isNotFatal()) list.push_back(attribute);
}

// One device answers itself. Several have a strategy that knows which of them matters.
void getTimingAttributes(tTask& task, const std::vector<Name>& names, i32 id, AttributeList& list, Status& status,
                         const auto& askSeveral) {
  list.clear();
  // Remembers that this id was asked for, with an empty value, and leaves a value that is already
  // there alone. keepTiming and shareTiming walk this map, so it decides which timing settings
  // reach a device that joins later.
  static_cast<tMeasurementTask&>(task).timing.try_emplace(id);
  // Called for its checks; the result is dropped. A wrong name or a task without channels fails
  // here, before a device is asked.
  findChannels(task, names, status);
  std::vector<iTimingExpert*> devices;
  task.getTimingExperts(devices, status);
  if (status.isFatal()) return;
  if (devices.size() == 1) {
    // getTimingExperts adds one entry per device, even a null one, so a count of 1 doesn't prove
    // that there is an expert.
    if (!devices[0]) return raise(status, {code::noTimingExpert});
    return add(devices[0]->getAttribute(id, status), id, list, status);
  }
  auto* several = interfaceOf<iMultiDeviceTimingExpert>(task, status);
  // The call below dereferences the pointer, so this code has to be fatal to keep a null from
  // getting there.
  if (!several) status.mergeCode(code::wrongClass);
  Wide context;
  // The callers test this string: if it is empty, they take the strategy's method without a
  // context.
  cpVectorToStringWc({names.begin(), names.end()}, context, status);
  if (status.isNotFatal()) askSeveral(*several, context);
}
}  // namespace

void getChannelAttributeList(tTask& task, i32 id, const std::vector<Name>& names, AttributeList& list, Status& status) {
  list.clear();
  for (const tChannel* channel : findChannels(task, names, status))
    if (status.isNotFatal()) add(channel->expert.getAttribute(id, status), id, list, status);
  // All or nothing: if the third of four channels fails, the two attributes found before it go as
  // well.
  if (status.isFatal()) list.clear();
}
// Fills the list as above, then goes through the channels again for their transactions. Channels
// without that interface are skipped, so the two lists may differ in length and can't be matched
// by index.
void getChannelAttributeList(tTask& task, i32 id, const std::vector<Name>& names, AttributeList& list,
                             Transactions& transactions, Status& status) {
  getChannelAttributeList(task, id, names, list, status);
  transactions.clear();
  for (const tChannel* channel : findChannels(task, names, status)) {
    auto* provider = channel->expert.getInterfaceOrAskProvider(nQXORB100::classOf<iAttributeTransaction>(), status);
    if (auto* transaction = dynamic_cast<iAttributeTransaction*>(provider)) transactions.push_back(transaction);
  }
}
// Stops beginning at the first failure, whereas the end below goes through the whole list, with a
// separate status per transaction.
void beginAttributeTransaction(Transactions& transactions, i32 id, Status& status) {
  for (auto* transaction : transactions)
    if (status.isNotFatal()) transaction->beginTransaction(id, status);
}
void endAttributeTransaction(Transactions& transactions, i32 id, Status& status) {
  for (auto* transaction : transactions)
    withOwnStatus(status, [&](Status& own) { transaction->endTransaction(id, own); });
}
void getChannelAttributeErrorContext(tTask& task, i32, const std::vector<Name>& names, u32 index, Wide& channelName,
                                     Status& status) {
  const auto channels = findChannels(task, names, status);
  // The index counts in the order of the names, or of all user channels if there are none. With
  // two names, 1 is the second and 2 is out of range.
  if (index >= channels.size()) status.mergeCode(code::selectorOutOfRange);
  if (status.isNotFatal()) channelName = channels[index]->name;
}

void getTimingAttributePtrList(tTask& task, const std::vector<Name>& names, i32 id, AttributeList& list,
                               Status& status) {
  // Here the strategy fills the list itself, so its entries don't pass through add and its check
  // for null.
  getTimingAttributes(task, names, id, list, status, [&](iMultiDeviceTimingExpert& several, const Wide& context) {
    context.empty() ? several.getTimingAttributePtrList(id, list, status)
                    : several.getTimingAttributePtrListWithContext(id, context, list, status);
  });
}
void getClockMasterTimingAttributePtrList(tTask& task, const std::vector<Name>& names, i32 id, AttributeList& list,
                                          Status& status) {
  // One attribute at most comes from several devices, and a null one becomes an error in add.
  getTimingAttributes(task, names, id, list, status, [&](iMultiDeviceTimingExpert& several, const Wide& context) {
    add(context.empty() ? several.getClockMasterTimingAttribute(id, status)
                        : several.getClockMasterTimingAttributeWithContext(id, context, status),
        id, list, status);
  });
}
void getTriggerMasterTimingAttributePtrList(tTask& task, const std::vector<Name>& names, i32 id, AttributeList& list,
                                            Status& status) {
  // keepTiming reads the user's values through this path, without names.
  getTimingAttributes(task, names, id, list, status, [&](iMultiDeviceTimingExpert& several, const Wide& context) {
    add(context.empty() ? several.getTriggerMasterTimingAttribute(id, status)
                        : several.getTriggerMasterTimingAttributeWithContext(id, context, status),
        id, list, status);
  });
}

void verifyAttributes(tTask& task, Status& status) { task.verify(status); }
void setAttributeStateNotVerified(tTask& task, Status& status) {
  static_cast<tMeasurementTask&>(task).setNotVerified(status);
}
}  // namespace nQXMSAI100
