#pragma once
// Report items that come in groups, as arguments of raise(). A value of type i32 belongs to an enumeration of the
// attribute, unless it is negative.
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

template <class T>
auto valueItem(i32 key, i32 attribute, const T& value) {
  if constexpr (std::is_same_v<T, i32>) {
    return [=](Description& description, Status& status) {
      if (value < 0) return item(key, static_cast<u32>(value))(description, status);
      property(key, attribute, value)(description, status);
    };
  } else if constexpr (std::is_same_v<T, std::vector<i32>>) {
    std::vector<nQXMDBG100::tPropertyValue> values;
    for (const i32 one : value) values.push_back({attribute, one});
    return item(key, values);
  } else if constexpr (std::is_convertible_v<T, std::u16string_view>) {
    return item(key, Wide(std::u16string_view(value)));
  } else {
    return item(key, value);
  }
}

template <class... Items>
auto grouped(const Items&... items) {
  return [items...](Description& description, Status& status) { (items(description, status), ...); };
}

template <class T>
auto attributeItems(i32 attribute, const T& value) {
  return grouped(property(report::attribute, attribute), valueItem(report::value, attribute, value));
}
template <class T>
auto conflictItems(i32 attribute, const T& value) {  // one for each attribute in the conflict
  return grouped(property(report::attribute, attribute), valueItem(report::conflictingValue, attribute, value));
}
template <class T>
auto relatedItems(i32 attribute, const T& value) {  // a line of its own
  return grouped(property(report::relatedAttribute, attribute), valueItem(report::value, attribute, value));
}
template <class T>
auto discreteRangeItems(i32 attribute, const T& requested, const std::vector<T>& allowed) {
  return grouped(property(report::attribute, attribute), valueItem(report::requestedValue, attribute, requested),
                 valueItem(report::allowedValues, attribute, allowed));
}
template <class T>
auto continuousRangeItems(i32 attribute, const T& requested, const T& lower, const T& upper) {
  return grouped(property(report::attribute, attribute), valueItem(report::requestedValue, attribute, requested),
                 valueItem(report::upperBound, attribute, upper), valueItem(report::lowerBound, attribute, lower));
}
