#pragma once
// Valid values of attributes.
#include "platform/qxvdxfu/attributes.h"

namespace nQXMEL200 {
template <class T>
struct iRange {
  virtual ~iRange() = default;
  virtual void coerce(T& value, i32 id, const void* record, Status&) const = 0;
};  // holds nothing: the record says all
template <class T>
struct tContinuousRange : iRange<T> {};  // rangeRecord is a tContinuousRangeFlyweight<T> read its bounds
template <class T>
struct tDiscreteRange : iRange<T> {};  // rangeRecord is a tDiscreteRangeFlyweight<T> reads its last value
template <class T>
struct tDiscreteRangeFlyweight {
  const T* values;
  u32 count, p, a, b;
};  // T: i32, u32, u64, f64, const char16_t*
template <class T>
struct tContinuousRangeFlyweight {
  T low, high;
  u32 a, b;
};  // T: u32, u64, f64; both ends valid
template <class T>
struct tIntervalRangeFlyweight {
  T low, high, step;
  u32 a, b;
};
struct tRangeFactory {  // one overload a record type
  static const iRange<i32>* getRangeInstancePtr(const tDiscreteRangeFlyweight<i32>&, Status&);
  static const iRange<Name>* getRangeInstancePtr(const tDiscreteRangeFlyweight<const char16_t*>&,
                                                 Status&);  // and so on
};
}  // namespace nQXMEL200
