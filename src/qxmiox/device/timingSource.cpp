#include "qxmiox/device/timingSource.h"

namespace nOSTRAX100 {
u32 updateTimingSource(nOSTRA100::tChannelSettingsTail& tail, const tTimingSources& sources,
                       iPXIe_QVTimingExpertAccessor& timing, Status& status) {
  const i32 source = readAttribute<i32>(timing.getAttributeByID(attribute::timingSource, status), status);
  const u32 parameter = readAttribute<u32>(timing.getAttributeByID(attribute::timingSourceParameter, status), status);
  if (status.isFatal()) return 0;

  const auto known =
      std::find_if(sources.codes.begin(), sources.codes.end(), [=](auto& c) { return c.source == source; });
  const bool isKnown = known != sources.codes.end();
  const auto before = std::pair(tail.timingSource, tail.timingSourceParameter);
  tail.timingSource = isKnown ? known->code : 0;
  tail.timingSourceParameter = isKnown ? parameter : 0xFFFFFFFF;
  if (!isKnown && sources.refusesOthers) raise(status, {code::internalInconsistency, "timingSourceUtils", 87});
  return before != std::pair(tail.timingSource, tail.timingSourceParameter);
}
}  // namespace nOSTRAX100
