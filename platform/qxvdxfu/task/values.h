#pragma once
// Numeric attributes of experts, whatever their type.
#include "platform/qxvdxfu/experts.h"

namespace nQXMSAI100 {
// The value in force; `otherwise` when there is no such number.
inline f64 numberOf(const nQXMEL200::iAttribute* attribute, f64 otherwise) {
  using nQXMEL200::tAttribute;
  if (const auto* a = dynamic_cast<const tAttribute<i32>*>(attribute)) return a->coerced;
  if (const auto* a = dynamic_cast<const tAttribute<f64>*>(attribute)) return a->coerced;
  if (const auto* a = dynamic_cast<const tAttribute<u32>*>(attribute)) return a->coerced;
  if (const auto* a = dynamic_cast<const tAttribute<u64>*>(attribute)) return static_cast<f64>(a->coerced);
  return otherwise;
}
inline f64 numberOf(nQXMEL200::iAttributeProvider* attributes, i32 id, f64 otherwise) {
  Status none;
  return attributes ? numberOf(attributes->getAttribute(id, none), otherwise) : otherwise;
}
}  // namespace nQXMSAI100
