#include "qxmiox/device/flaggedChannels.h"

#include "platform/qxmxdfu/exchange.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSA_AIDeviceExpert";

void tFlaggedChannels::add(std::span<const tCondition> conditions) {
  for (const tCondition& condition : conditions) entries.push_back(std::make_unique<tEntry>(condition));
}

void tFlaggedChannels::registerAttributes(tMIOAttributeMap& map, Status& status) {
  for (const auto& entry : entries) {
    entry->flag.retrieval = entry->list.retrieval = entry->reasons.retrieval = this;
    if (entry->condition.flag) map.registerAttribute(entry->flag, status);
    map.registerAttribute(entry->list, status);
    if (entry->condition.reasons) map.registerAttribute(entry->reasons, status);
  }
}

void tFlaggedChannels::bind(iTaskFacade& task, u32 id, iPXIe_QVScanlist& channels) {
  context = &task;
  recordID = id;
  scanlist = &channels;
}

void tFlaggedChannels::retrieve(iAttribute& attribute, Status& status) {
  if (status.isFatal()) return;
  for (const auto& entry : entries) {
    if (&attribute == &entry->flag || (&attribute == &entry->list && !entry->condition.flag)) {
      return query(*entry, status);
    }
    if (&attribute != &entry->list && &attribute != &entry->reasons) continue;
    if (!entry->isRead) {
      entry->list.setValue({}, status);
      return raise(status, {code::flagNotRead, kSource});
    }
    if (entry->condition.isReadOnce) entry->isRead = false;
    return;
  }
  raise(status, {code::internalInconsistency, kSource});
}

void tFlaggedChannels::query(tEntry& entry, Status& status) {
  const tCondition& condition = entry.condition;
  checkQuery(condition, status);
  if (status.isFatal()) return;
  const u32 words = condition.hasWordPerChannel ? scanlist->getNumberOfChannels() : 1;
  nQXMRL100::tFixedSizeControlParameterBlock reply(words * sizeof(u32));
  const auto send = [&](Block* in, Block*, Status& own) {
    context->control({recordID, condition.message}, in, &reply, own);
  };
  const u32 id = condition.flag ? condition.flag : condition.list;
  condition.sendsID ? exchange<>(send, status, id) : exchange<>(send, status);
  const u32 answer = filterAnswer(condition, reply.readU32(status.code));

  std::vector<u32> numbers;
  std::vector<Wide> names;
  std::vector<Name> flagged, reasons;
  scanlist->getChannelNumbers(numbers, status);
  scanlist->getChannelNames(names, status);
  if (status.isFatal()) {
    entry.isRead = entry.isRead && condition.outlivesError;
    return;
  }
  for (u32 i = 0; i < names.size(); ++i) {
    if (!condition.isFlagged(answer, numbers[i])) continue;
    flagged.push_back(names[i]);
    if (condition.getReason) reasons.push_back(condition.getReason(answer, numbers[i]));
  }
  entry.flag.setValue(condition.sendsID && !condition.keepsNames ? answer != 0 : !flagged.empty(), status);
  if (!flagged.empty() || !condition.keepsNames) entry.list.setValue(flagged, status);
  if (condition.reasons) entry.reasons.setValue(reasons, status);
  entry.isRead = true;
}
}  // namespace nOSTRAX100
