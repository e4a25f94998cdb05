// The host may have modules that another driver serves: those are known by their names alone.
#include "qxmiox/sync/moduleClasses.h"

#include <algorithm>

#include "foundation/folding.h"
#include "foundation/text.h"

namespace nOSTRAX100 {
eSyncClass classify(std::u16string_view model, std::span<const tModelText> others) {
  const auto isNamed = [=](std::u16string_view text) { return findFoldedWide(model, text) >= 0; };
  for (const nOSTRALP100::tDeviceCaps* caps : nOSTRALP100::tCapsList::all()) {
    if (isNamed(widenString(caps->model))) return caps->syncClass;
  }
  const auto found = std::ranges::find_if(others, [=](const tModelText& row) { return isNamed(row.text); });
  return found == others.end() ? eSyncClass::unknown : found->syncClass;
}
}  // namespace nOSTRAX100
