#pragma once
// What a strategy makes of a module by the name of its model.
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRAX100 {
using nOSTRALP100::eSyncClass;
constexpr bool takesSampleClock(eSyncClass syncClass) { return syncClass >= eSyncClass::sampled; }

struct tModelText {  // somewhere in the name of a module that another driver serves
  std::u16string_view text;
  eSyncClass syncClass;
};
eSyncClass classify(std::u16string_view model, std::span<const tModelText> others);
}  // namespace nOSTRAX100
