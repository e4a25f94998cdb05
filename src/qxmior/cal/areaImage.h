#pragma once
// The bytes of a calibration area and the constants at fixed places in it, all little-endian.
#include <algorithm>
#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
static_assert(std::endian::native == std::endian::little);

struct AreaImage {
  std::vector<std::byte> bytes = {};  // none: nobody knows the constants, and each access is an error
  u32 layoutSize = 0;                 // bytes that the family knows
  bool isWhole = false;               // has whatever follows them in the area, too

  static constexpr u32 kStamps = 12;  // bytes of the date and the temperature at its begin

  // All bits of erased flash are set. The stamps may have been written since.
  bool isErased() const {
    const auto constants = std::span(bytes).subspan(std::min<std::size_t>(kStamps, bytes.size()));
    return !constants.empty() && std::ranges::count(constants, std::byte{0xFF}) == std::ssize(constants);
  }

  // Both also work on an errored status. A value that reaches past the end is an error: only the bytes before the end
  // are read or written, and the others read as 0.
  template <class T>
  T read(u32 offset, Status& status) const {
    std::array<std::byte, sizeof(T)> value{};
    std::ranges::copy(find(std::span(bytes), offset, sizeof(T), status), value.begin());
    return std::bit_cast<T>(value);
  }
  template <class T>
  void write(u32 offset, T value, Status& status) {
    const auto place = find(std::span(bytes), offset, sizeof(T), status);
    std::copy_n(std::as_bytes(std::span(&value, 1)).begin(), place.size(), place.begin());
  }

 private:
  static auto find(auto all, std::size_t offset, std::size_t size, Status& status) {
    if (all.empty()) raise(status, {code::internalInconsistency});
    const auto rest = all.subspan(std::min(offset, all.size()));
    if (rest.size() < size) raise(status, {code::outsideTable});
    return rest.first(std::min(size, rest.size()));
  }
};

struct Axis {  // one index of a constant: channel, range ...
  u32 stride = 0, count = 0;
  i32 outside = code::selectorOutOfRange;  // the error for an index that is not below the count
  u32 line = 0;                            // its place; 0: the one of the constant
};

template <auto value>
inline constexpr decltype(value) same[] = {value};  // as nominal constant of all places

// A constant or a grid of them. A family describes its areas with a table of these.
template <class T, std::size_t N = 0>
struct Field {
  u32 base = 0;
  std::array<Axis, N> axes = {};
  // The place that errors name: by default that of the table.
  u32 getLine = std::source_location::current().line(), setLine = std::source_location::current().line();
  std::string_view file = sourceName(std::source_location::current().file_name());
  // What stands in for a constant that was erased and not calibrated since, or is damaged so that it is no number: one
  // for each index of the last axis, or the same for all. Offsets in whole codes need none, since erased ones are -1.
  std::span<const T> nominal = {};
  bool isWarned = true;  // whoever gets a nominal one

  // After an error, also one of their own, nothing is read or written and the result is 0.
  T get(const AreaImage& image, const std::array<u32, N>& at, Status& status) const {
    const u32 offset = find(at, getLine, status);
    const T value = status.isFatal() ? T{} : image.read<T>(offset, status);
    const bool isLost =
        std::is_floating_point_v<T> ? !std::isfinite(static_cast<f64>(value)) : value == static_cast<T>(-1);
    if (nominal.empty() || !isLost) return value;
    if (isWarned) raise(status, {code::coefficientReplaced});
    return getNominal(at);
  }
  void set(AreaImage& image, const std::array<u32, N>& at, T value, Status& status) const {
    const u32 offset = find(at, setLine, status);
    if (status.isNotFatal()) image.write(offset, value, status);
  }
  T getNominal(const std::array<u32, N>& at) const {
    return nominal.empty() ? T{} : nominal[at.back() % nominal.size()];
  }
  void reset(AreaImage& image, Status& status) const {  // to the nominal constants
    u32 count = 1;
    for (const Axis& axis : axes) count *= axis.count;
    for (u32 place = 0; place < count; ++place) {
      std::array<u32, N> at;
      u32 rest = place;
      for (std::size_t i = 0; i < N; rest /= axes[i++].count) at[i] = rest % axes[i].count;
      set(image, at, getNominal(at), status);
    }
  }
  u32 find(const std::array<u32, N>& at, u32 line, Status& status) const {  // its offset
    u32 offset = base;
    auto index = at.begin();
    for (const Axis& axis : axes) {
      if (*index >= axis.count) raise(status, {axis.outside, file, axis.line ? axis.line : line});
      offset += *index++ * axis.stride;
    }
    return offset;
  }
};
}  // namespace nOSTRA100
