#include "qxmiorlp/deviceCaps.h"

#include <algorithm>

#include "platform/qxmdbgu/errors.h"
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
std::vector<const tDeviceCaps*>& listed() {
  static std::vector<const tDeviceCaps*> all;
  return all;
}

const tDeviceCaps* find(const auto& field, const auto& wanted, Status& status) {
  if (status.isFatal()) return nullptr;
  for (const tDeviceCaps* caps : listed())
    if (caps->*field == wanted) return caps;
  raise(status, {code::unknownModel, "tCapsList", 63});
  return nullptr;
}

template <class Order>
const tADCMode* findBest(list<tADCMode> modes, u32 limit, Order isBetter, Status& status) {
  if (status.isFatal()) return nullptr;
  const tADCMode* best = nullptr;
  for (const tADCMode& mode : modes)
    if (mode.conversionTicks <= limit && (!best || isBetter(mode.conversionTicks, best->conversionTicks))) best = &mode;
  if (!best) raise(status, {code::noConverterEntry, "tAI_ADCCaps"});
  return best;
}
}  // namespace

void tListed::add(const tDeviceCaps& caps) { listed().push_back(&caps); }
list<const tDeviceCaps*> tCapsList::all() { return listed(); }

const tDeviceCaps* tCapsList::findCapsByName(text model, Status& status) {
  return find(&tDeviceCaps::model, model, status);
}

const tDeviceCaps* tCapsList::findCapsByProductID(u32 productID, Status& status) {
  return find(&tDeviceCaps::productID, productID, status);
}

const tCalRange* tCalRanges::findRange(list<tCalRange> ranges, const tInterval& interval, Status& status) {
  if (status.isFatal()) return nullptr;
  if (ranges.empty()) raise(status, {code::notFound, "tCalRanges"});
  const auto found =
      std::ranges::find_if(ranges, [&](const tCalRange& range) { return isEqual(range.interval, interval, status); });
  return found == ranges.end() ? nullptr : &*found;
}

bool tAccessoryCapsList::isAccessorySupported(const tDeviceCaps* caps, text name, Status& status) {
  if (status.isFatal()) return false;
  if (!caps) {
    raise(status, {code::notFound, "tAccessoryCapsList"});
    return false;
  }
  const list<text> accepted = caps->connector.accessories;
  if (accepted.empty()) return false;
  return name.empty() || name == kUnknownAccessory || name == kUnsupportedAccessory ||
         std::ranges::find(accepted, name) != accepted.end();
}

const tADCMode* tAICaps::findEntryAtOrBelow(u32 ticks, Status& status) const {
  return findBest(modes, ticks, std::greater(), status);
}
const tADCMode* tAICaps::findLargestEntry(Status& status) const {
  return findBest(modes, kNone, std::greater(), status);
}
const tADCMode* tAICaps::findSmallestEntry(Status& status) const { return findBest(modes, kNone, std::less(), status); }

const tADCMode* tAICaps::getEntryByNumber(u32 number, Status& status) const {
  if (status.isFatal()) return nullptr;
  if (number > 0 && number <= modes.size()) return &modes[number - 1];
  raise(status, {code::noConverterEntry, "tAI_ADCCaps"});
  return nullptr;
}

u32 tAICaps::getEntryNumber(const tADCMode* mode, const Status& status) const {
  if (status.isFatal()) return 0;
  u32 number = 1;
  for (const tADCMode& each : modes) {
    if (&each == mode) break;
    ++number;
  }
  return number;
}
}  // namespace nOSTRALP100
