/*
 * Keeps the speed settings of scanned channels alike and fills a channel's entry in the device
 * record. A channel either copies mode and entry from a lead channel or is compared with it by
 * checkSpeed, which works on what the user asked for and not on the values in force.
 */
#include "qxmiox/ai/scanning/scanningChannelExpert.h"

namespace nOSTRAX100 {
void tScanningChannelExpert::registerAttributes(Status& status) {
  map.registerAttributes(status, rangeInitializer, converterMode, converterEntry, coupling, attribute6392);
}

void tScanningChannelExpert::copySharedAttributes(iPXIe_QVChannelExpertAccessor& lead, Status& status) {
  tPXIe_QV_AIBaseChannelExpert::copySharedAttributes(lead, status);
  copyFrom(lead, status, converterMode, converterEntry);
}

void tScanningChannelExpert::checkSpeed(iPXIe_QVChannelExpertAccessor& lead, bool isAutomaticSlowest, Status& status) {
  const auto* leadMode = castAttribute<tAttribute<i32>>(lead.getAttribute(converterMode.id, status), status);
  const auto* leadEntry = castAttribute<tAttribute<u32>>(lead.getAttribute(converterEntry.id, status), status);
  if (status.isFatal()) return;
  const auto& input = *caps->input;
  const u32 slowest = input.getEntryNumber(input.findLargestEntry(status), status);
  const u32 fastest = input.getEntryNumber(input.findSmallestEntry(status), status);
  // Reduces mode and entry to one entry number, so that longestConversion equals a custom mode
  // that names the slowest entry. Numbers start at 1, which leaves 0 for an automatic choice that
  // counts as a wish of its own.
  const auto find = [=](i32 mode, u32 entry) {
    if (mode == value::custom) return entry;
    if (mode == value::shortestConversion) return fastest;
    return mode == value::longestConversion || isAutomaticSlowest ? slowest : 0;
  };
  if (find(leadMode->desired, leadEntry->desired) == find(converterMode.desired, converterEntry.desired)) return;
  // Equal modes can differ in speed only if both are custom, so naming the entry is enough here.
  if (!isAutomaticSlowest && leadMode->desired == converterMode.desired) {
    return raise(status, {code::settingsDiffer}, attributeItems(converterEntry.id, converterEntry.desired));
  }
  const auto addEntry = [this](Description& description, Status& own) {
    // The entry has a meaning in custom mode alone, so other modes are reported without it.
    if (converterMode.desired != value::custom) return;
    relatedItems(converterEntry.id, converterEntry.desired)(description, own);
  };
  raise(status, {code::settingsDiffer}, header(report::header304),
        relatedItems(converterMode.id, converterMode.desired), addEntry);
}

void tScanningChannelExpert::fillEntry(nOSTRA100::tChannelInterfaceEntry& entry, Status& status) {
  commit(status);
  const nOSTRALP100::tRange* range = getRange(status);
  if (status.isFatal()) return;
  entry = {.channel = static_cast<u8>(getChannelNumber(status)),
           .terminalMode = static_cast<i32>(terminal.getTerminalModeCode(status)),
           .range = range->interval};
}
}  // namespace nOSTRAX100
