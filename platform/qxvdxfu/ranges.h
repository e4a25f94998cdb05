#pragma once
// Valid values of attributes. A range holds nothing: the record beside it, data of the component, says all.
#include "platform/qxvdxfu/attributes.h"

namespace nQXMEL200 {
template <class T>
struct iRange {
  virtual ~iRange() = default;
  // Replaces the value by the one that comes into force. An error leaves it alone.
  virtual void coerce(T& value, i32 id, const void* record, Status&) const = 0;
};

template <class T>  // i32, u32, u64, f64, const char16_t*
struct tDiscreteRangeFlyweight {
  const T* values = nullptr;
  u32 count = 0, p = 0;
  u32 a = 0;  // f64 alone, takes values between the listed ones: 1 the next one down, 2 the next one up
  u32 b = 0;
};
template <class T>  // u32, u64, f64
struct tContinuousRangeFlyweight {
  T low{}, high{};  // both valid
  u32 a = 0, b = 0;
};
template <class T>  // f64
struct tIntervalRangeFlyweight {
  T low{}, high{}, step{};  // takes any value between the ends and rounds it to the next step
  u32 a = 0, b = 0;
};

// One constant instance for each record type, never by the record's address: records go when the component is unloaded.
struct tRangeFactory {
  static const iRange<i32>* getRangeInstancePtr(const tDiscreteRangeFlyweight<i32>&, Status&);
  static const iRange<u32>* getRangeInstancePtr(const tDiscreteRangeFlyweight<u32>&, Status&);
  static const iRange<u64>* getRangeInstancePtr(const tDiscreteRangeFlyweight<u64>&, Status&);
  static const iRange<f64>* getRangeInstancePtr(const tDiscreteRangeFlyweight<f64>&, Status&);
  static const iRange<Name>* getRangeInstancePtr(const tDiscreteRangeFlyweight<const char16_t*>&, Status&);
  static const iRange<u32>* getRangeInstancePtr(const tContinuousRangeFlyweight<u32>&, Status&);
  static const iRange<u64>* getRangeInstancePtr(const tContinuousRangeFlyweight<u64>&, Status&);
  static const iRange<f64>* getRangeInstancePtr(const tContinuousRangeFlyweight<f64>&, Status&);
  static const iRange<f64>* getRangeInstancePtr(const tIntervalRangeFlyweight<f64>&, Status&);
};
}  // namespace nQXMEL200
