#pragma once
// The words in which the tables are written.
#include <algorithm>
#include <cfloat>
#include <limits>

#include "platform/names.h"
#include "ranges/table.h"

namespace ranges {
using namespace attribute;
using namespace value;
using namespace nQXMEL200;

inline constexpr f64 infinity = std::numeric_limits<f64>::infinity();
inline constexpr tNameList names;

template <auto first, decltype(first)... more>
inline constexpr decltype(first) listed[]{first, more...};
template <auto first, decltype(first)... more>
inline constexpr tDiscreteRangeFlyweight<decltype(first)> oneOf{listed<first, more...>, 1 + sizeof...(more)};
constexpr tDiscreteRangeFlyweight<f64> orNextAboveIn(std::span<const f64> values) {  // a value between two listed ones
  return {values.data(), static_cast<u32>(values.size()), 0, 2, 1};                  // becomes the next one up, or down
}
constexpr tDiscreteRangeFlyweight<f64> orNextBelowIn(std::span<const f64> values) {
  return {values.data(), static_cast<u32>(values.size()), 0, 1, 2};
}
template <f64... values>
inline constexpr auto orNextAbove = orNextAboveIn(listed<values...>);
template <f64... values>
inline constexpr auto orNextBelow = orNextBelowIn(listed<values...>);
template <f64... values>
inline constexpr tDiscreteRangeFlyweight<f64> to12Digits{listed<values...>, sizeof...(values), 12};
template <std::size_t count>
constexpr tDiscreteRangeFlyweight<f64> oneOfNumbers(const f64 (&numbers)[count]) {
  return {numbers, count};
}
template <std::size_t count>
constexpr tDiscreteRangeFlyweight<const char16_t*> oneOfNames(const char16_t* const (&names)[count]) {
  return {names, count};
}
template <std::size_t count>
constexpr tDiscreteRangeFlyweight<const char16_t*> oneOfNames(const std::array<const char16_t*, count>& names) {
  return {names.data(), count};
}
inline constexpr auto flag = oneOf<0u, 1u>;

template <class T>  // a and b: side words for the host
constexpr tContinuousRangeFlyweight<T> between(T low, T high, u32 a = 0, u32 b = 0) {
  return {low, high, a, b};
}
template <class T>
constexpr tContinuousRangeFlyweight<T> atLeast(T low) {
  using limits = std::numeric_limits<T>;
  return {low, limits::has_infinity ? limits::infinity() : limits::max()};
}
inline constexpr tContinuousRangeFlyweight<f64> any = between(-DBL_MAX, DBL_MAX);
constexpr tIntervalRangeFlyweight<f64> steps(f64 low, f64 high, f64 step, u32 a = 0, u32 b = 0) {
  return {low, high, step, a, b};
}

constexpr tRow guarded(tRow row) {  // last in its table: the observer reads and writes other attributes of the expert
  row.isGuarded = true;
  return row;
}

constexpr auto join(const auto&... runs) {
  std::array<tRow, (sizeof(runs) + ...) / sizeof(tRow)> all;
  auto end = all.begin();
  ((end = std::copy(std::begin(runs), std::end(runs), end)), ...);
  return all;
}

// The digital filter of a terminal: five attributes with consecutive ids.
struct tFilterDefaults {
  tDiscreteRangeFlyweight<u32> flag;  // first and last attribute
  const char16_t* timebase = u"";
  f64 rate = 0;
  tContinuousRangeFlyweight<f64> rates = any;
};
template <std::size_t count>
constexpr auto filterLines(const tFilterDefaults& line, const i32 (&firstIds)[count]) {
  std::array<tRow, 5 * count> rows;
  auto row = rows.begin();
  for (i32 id : firstIds) {
    *row++ = {id, 0u, line.flag};
    *row++ = {id + 1, 0.0, any};
    *row++ = {id + 2, line.timebase};
    *row++ = {id + 3, line.rate, line.rates};
    *row++ = {id + 4, 0u, line.flag};
  }
  return rows;
}
}  // namespace ranges
