/*
 * Checks the value of an attribute against a record of valid values and puts the value that comes
 * into force in its place. The factory chooses a shared range object by the type of the record
 * alone, and coerce casts the untyped record pointer back to that type, so the two must stay
 * paired as the factory pairs them. A value that fits nowhere goes unchanged to one of the refuse
 * overloads, which report the attribute, the request and either the limits or the list.
 */
#include "platform/qxvdxfu/ranges.h"

#include <algorithm>
#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nQXMEL200 {
namespace {
enum : u32 { kNextDown = 1, kNextUp = 2 };  // word a of a discrete record

template <class T>
struct tRecordValue {  // what a record lists, told apart from what the attribute holds
  using type = T;
};
template <>
struct tRecordValue<Name> {
  using type = const char16_t*;
};

// The closure holds the value by reference and must not outlive it; the refuse overloads build it
// right in the call to raise.
auto requested(i32 id, const auto& value) {
  return [&value, id](Description& d, Status& s) {
    using T = std::decay_t<decltype(value)>;
    if constexpr (std::is_same_v<T, i32>)
      property(report::requestedValue, id, value)(d, s);
    else if constexpr (std::is_same_v<T, Name>)
      item(report::requestedValue, Wide(value))(d, s);
    else
      item(report::requestedValue, value)(d, s);
  };
}

template <class T>
void refuse(const T& value, i32 id, T low, T high, Status& status) {
  raise(status, {code::valueOutOfRange}, property(report::attribute, id), requested(id, value),
        item(report::upperBound, high), item(report::lowerBound, low));
}

template <class T, class V>
void refuse(const T& value, i32 id, std::span<const V> allowed, Status& status) {
  // The element type decides the form of the report: each i32 is paired with the attribute's id,
  // names are wrapped, other numbers are copied as they are.
  const auto list = [&](Description& d, Status& s) {
    if constexpr (std::is_same_v<V, i32>) {
      std::vector<nQXMDBG100::tPropertyValue> values;
      for (const i32 one : allowed) values.push_back({id, one});
      item(report::supportedValues, values)(d, s);
    } else if constexpr (std::is_same_v<V, const char16_t*>) {
      item(report::allowedNames, std::vector<Wide>(allowed.begin(), allowed.end()))(d, s);
    } else {
      item(report::allowedValues, std::vector<V>(allowed.begin(), allowed.end()))(d, s);
    }
  };
  raise(status, {code::valueOutOfRange}, property(report::attribute, id), requested(id, value), list);
}

// The tolerance is relative to the smaller magnitude, so 0.1 + 0.2 counts as 0.3, while 0 matches
// nothing but 0.
bool isSame(f64 a, f64 b) { return std::abs(a - b) <= 1e-12 * std::min(std::abs(a), std::abs(b)); }

// The listed value that stands for the given one; null: none does.
const f64* choose(f64 value, std::span<const f64> allowed, u32 direction) {
  // The list may be in any order. With 1, 2 and 5 listed, 3 becomes 5 going up and 2 going down;
  // without a direction, or for 6 going up, the answer is null.
  const f64* best = nullptr;
  for (const f64& one : allowed) {
    // A match wins over a neighbour found earlier in the loop, whatever the direction.
    if (isSame(one, value)) return &one;
    if (direction == kNextUp && one > value && (!best || one < *best)) best = &one;
    if (direction == kNextDown && one < value && (!best || one > *best)) best = &one;
  }
  return best;
}

template <class T>
struct tDiscreteRange : iRange<T> {
  void coerce(T& value, i32 id, const void* record, Status& status) const override {
    if (status.isFatal()) return;
    using V = typename tRecordValue<T>::type;
    const auto& discrete = *static_cast<const tDiscreteRangeFlyweight<V>*>(record);
    const std::span<const V> allowed(discrete.values, discrete.count);
    if constexpr (std::is_same_v<T, f64>) {
      // Takes over the listed value even on a match, so a small rounding difference does not stay
      // in the attribute.
      if (const f64* chosen = choose(value, allowed, discrete.a)) return void(value = *chosen);
    } else {
      // Types other than f64 must equal a listed value and are never changed; an empty list
      // refuses everything.
      if (std::any_of(allowed.begin(), allowed.end(), [&](const V& one) { return value == one; })) return;
    }
    refuse(value, id, allowed, status);
  }
};

template <class T>
struct tContinuousRange : iRange<T> {
  void coerce(T& value, i32 id, const void* record, Status& status) const override {
    if (status.isFatal()) return;
    const auto& [low, high, a, b] = *static_cast<const tContinuousRangeFlyweight<T>*>(record);
    if (!(value >= low && value <= high)) refuse(value, id, low, high, status);  // a NaN is nowhere inside
  }
};

struct tIntervalRange : iRange<f64> {
  void coerce(f64& value, i32 id, const void* record, Status& status) const override {
    if (status.isFatal()) return;
    const auto& [low, high, step, a, b] = *static_cast<const tIntervalRangeFlyweight<f64>*>(record);
    // Written as a negated test so that a NaN is refused too, before it reaches the arithmetic.
    if (!(value >= low && value <= high)) return refuse(value, id, low, high, status);
    // Steps count from low and halves go up, so step must not be 0. With low 0, high 10 and step
    // 4, 5 becomes 4, while 10 would round to 12 and is held at 10.
    value = std::min(high, low + std::floor((value - low) / step + 0.5) * step);
  }
};

template <class R>
const R* instance() {
  // One object for each range type, made on first use; it refers to no record, so the pointer
  // stays good after a record is gone.
  static const R range;
  return &range;
}
}  // namespace

// Here and in the overloads below the record only selects the overload; its contents are not read.
const iRange<i32>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<i32>&, Status&) {
  return instance<tDiscreteRange<i32>>();
}
const iRange<u32>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<u32>&, Status&) {
  return instance<tDiscreteRange<u32>>();
}
const iRange<u64>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<u64>&, Status&) {
  return instance<tDiscreteRange<u64>>();
}
const iRange<f64>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<f64>&, Status&) {
  return instance<tDiscreteRange<f64>>();
}
// The record lists character pointers, but the range works on the Name that the attribute holds.
const iRange<Name>* tRangeFactory::getRangeInstancePtr(const tDiscreteRangeFlyweight<const char16_t*>&, Status&) {
  return instance<tDiscreteRange<Name>>();
}
const iRange<u32>* tRangeFactory::getRangeInstancePtr(const tContinuousRangeFlyweight<u32>&, Status&) {
  return instance<tContinuousRange<u32>>();
}
const iRange<u64>* tRangeFactory::getRangeInstancePtr(const tContinuousRangeFlyweight<u64>&, Status&) {
  return instance<tContinuousRange<u64>>();
}
const iRange<f64>* tRangeFactory::getRangeInstancePtr(const tContinuousRangeFlyweight<f64>&, Status&) {
  return instance<tContinuousRange<f64>>();
}
const iRange<f64>* tRangeFactory::getRangeInstancePtr(const tIntervalRangeFlyweight<f64>&, Status&) {
  return instance<tIntervalRange>();
}
}  // namespace nQXMEL200
