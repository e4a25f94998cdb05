/*
 * Indexes the attributes of one expert by id and runs the operations that concern them together:
 * restore, mark and export. initialize has to come first, because registration takes the owner and
 * the export order from it. The map keeps plain pointers, so the attributes must outlive it.
 */
#include "qxmiox/attributes.h"

#include <algorithm>

namespace nOSTRAX100 {
void tMIOAttributeMap::initialize(iTaskFacade* given, std::span<const i32> exportOrder) {
  owner = given;
  // Copies no ids: the list behind the span must stay alive as long as the map.
  order = exportOrder;
  own.clear();
  attributes.clear();
  attributes.reserve(order.size());
}

void tMIOAttributeMap::registerAttribute(tAttributeBase& a, Status& status) {
  if (status.isFatal()) return;
  a.owner = owner;
  // For a duplicate id, emplace keeps the attribute registered first and the newcomer is reported,
  // not stored.
  if (!attributes.emplace(a.id, &a).second) {
    return raise(status, {code::internalInconsistency, "tMIOAttributeMap", 86});
  }
  if (std::find(order.begin(), order.end(), a.id) == order.end()) own.push_back(&a);
}

void tMIOAttributeMap::restoreDesired(Status& status) {
  for (const auto& [id, a] : attributes) {
    if (!a->retrieval) a->restoreDesired(status);
  }
}

void tMIOAttributeMap::markAllAttributesModified(Status& status) {
  if (status.isFatal()) return;
  for (const auto& [id, a] : attributes) a->verified = 1;
}

void tMIOAttributeMap::exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) const {
  for (const i32 id : order) {
    if (status.isFatal()) return;
    // The shared order may name ids that this expert never registered; they are skipped without an
    // error.
    if (const auto found = attributes.find(id); found != attributes.end()) {
      found->second->exportUserDesiredValue(target, status);
    }
  }
  for (const tAttributeBase* a : own) {
    if (status.isFatal()) return;
    a->exportUserDesiredValue(target, status);
  }
}

iAttribute* tMIOAttributeMap::getAttribute(i32 id, Status& status) {
  const auto found = attributes.find(id);
  return status.isFatal() || found == attributes.end() ? nullptr : found->second;
}
}  // namespace nOSTRAX100
