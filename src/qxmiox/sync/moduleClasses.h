#pragma once
// What a strategy makes of a module by the name of its model. The host may have modules that another driver serves.
#include <algorithm>

#include "foundation/folding.h"

namespace nOSTRAX100 {
enum class eModuleClass : u8 {
  unknown,
  resampling,    // with no rule of its own
  oversampling,  // PXIe-R845 and R846
  bridge,        // PXIe-R594 and R595
  isolated,      // PXIe-R814 to R817
  olderSound,    // PXI-R576 to R578
  vibration,     // R535 to R539
  // These take a sample clock, but no sync pulse.
  sampled,
  thermocouple,  // PXIe-R869
  resistance     // PXIe-R872
};
constexpr bool takesSampleClock(eModuleClass moduleClass) { return moduleClass >= eModuleClass::sampled; }

struct tModelText {  // somewhere in the name
  std::u16string_view text;
  eModuleClass moduleClass;
};
inline eModuleClass classify(std::u16string_view model, std::span<const tModelText> texts) {  // the first that fits
  const auto found =
      std::ranges::find_if(texts, [=](const tModelText& row) { return findFoldedWide(model, row.text) >= 0; });
  return found == texts.end() ? eModuleClass::unknown : found->moduleClass;
}
}  // namespace nOSTRAX100
