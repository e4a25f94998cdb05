#pragma once
// The limits that a channel may have, made from the input ranges in the record of its module.
#include "qxmiorlp/frontEndCaps.h"
#include "ranges/rows.h"

namespace ranges {
template <const auto& terminals>  // of an input's sources
inline constexpr auto namesOf = [] {
  std::array<const char16_t*, std::size(terminals)> names{};
  std::ranges::transform(terminals, names.begin(), [](const auto& terminal) { return terminal.name.data(); });
  return names;
}();

template <const auto& inputs>  // ascending, in the unit of the ranges
inline constexpr auto upperEnds = [] {
  std::array<f64, std::size(inputs)> ends{};
  std::ranges::transform(inputs, ends.begin(), [](const auto& range) { return range.interval.high.toDouble(); });
  std::ranges::sort(ends);
  return ends;
}();
template <const auto& inputs>  // descending
inline constexpr auto lowerEnds = [] {
  std::array<f64, std::size(inputs)> ends{};
  std::ranges::transform(inputs, ends.begin(), [](const auto& range) { return range.interval.low.toDouble(); });
  std::ranges::sort(ends, std::greater());
  return ends;
}();
template <const auto& inputs>
inline constexpr f64 highest = upperEnds<inputs>.back();
template <const auto& inputs>
inline constexpr f64 lowest = lowerEnds<inputs>.back();

template <const auto& inputs>  // limits that belong to no range become those of the next wider one
inline constexpr tRow listedLimits[] = {
    {inputRangeHigh, highest<inputs>, orNextAboveIn(upperEnds<inputs>)},
    {inputRangeLow, lowest<inputs>, orNextBelowIn(lowerEnds<inputs>)},
    {deviceRangeLow, oneOf<lowest<inputs>>},
    {deviceRangeHigh, oneOf<highest<inputs>>},
};
template <const auto& inputs>  // any limits inside the widest range
inline constexpr tRow freeLimits[] = {
    {inputRangeHigh, highest<inputs>, between(lowest<inputs>, highest<inputs>, 0, 1)},
    {inputRangeLow, lowest<inputs>, between(lowest<inputs>, highest<inputs>)},
    {deviceRangeLow, oneOf<lowest<inputs>>},
    {deviceRangeHigh, oneOf<highest<inputs>>},
};
}  // namespace ranges
