/*
 * Accepts the configured wire count only if the module supports it for resistance, and otherwise
 * reports the counts that it does support. initialize must have succeeded first, as validation
 * dereferences the capabilities it stores.
 */
#include "qxmiox/ai/channel/resistanceSubExpert.h"

#include "foundation/reportItems.h"

namespace nOSTRAX100 {
void tAIResistanceSubExpert::initialize(tMIOAttributeMap& map, const nOSTRALP100::tDeviceCaps& caps, Status& status) {
  if (!caps.input || !caps.input->frontEnd.resistance) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  resistance = &*caps.input->frontEnd.resistance;
  map.registerAttribute(configuration, status);
}

void tAIResistanceSubExpert::validateResistanceConfiguration(i32& wires, Status& status) {
  std::vector<i32> supported;
  for (const i32 count : {2, 3, 4})
    if (resistance->isSupported(count, usage::resistance, status)) supported.push_back(count);
  // A failed query may leave the list incomplete, so the wish is not judged against it.
  if (status.isFatal()) return;
  const i32 wanted = configuration.desired;
  if (std::find(supported.begin(), supported.end(), wanted) == supported.end()) {
    return raise(status, {code::valueOutOfRange, "tAIResistanceSubExpert", 107},
                 discreteRangeItems(configuration.id, wanted, supported));
  }
  wires = wanted;
}
}  // namespace nOSTRAX100
