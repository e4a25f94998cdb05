#pragma once
// Bridge modules keep constants for each of their excitations, which are numbered from the lowest voltage.
#include "foundation/numbers.h"
#include "qxmiorlp/record.h"

namespace nOSTRA100 {
inline constexpr auto kBridgeVoltages = std::span(nOSTRALP100::kBridgeExcitations).first<10>();

inline u32 findBridgeVoltage(f64 volts, const tError& refusal, Status& status) {  // its number
  const auto found = std::ranges::find_if(
      kBridgeVoltages, [=](const tTaggedPhysicalValue* one) { return near(one->value.toDouble(), volts, 1e-7); });
  if (found == kBridgeVoltages.end()) raise(status, refusal);
  return status.isFatal() ? 0 : static_cast<u32>(found - kBridgeVoltages.begin());
}
}  // namespace nOSTRA100
