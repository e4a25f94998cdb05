#include "platform/qxvdxfu/statusDescription.h"

namespace nQXMSTS100 {
void tGenericStatusDescription::set(u32 usage, const Wide& text, Status& status) {
  constexpr u32 textType = 0;
  if (status.isFatal()) return;
  addReportItem(static_cast<i32>(usage), nQXMDBG100::tIntrinsicTypeReportable<Wide>(text, status), status);
  usages.emplace_back(usage, textType);
}
}  // namespace nQXMSTS100
