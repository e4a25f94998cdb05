#pragma once
// Values in plain memory: most significant byte first, no gaps, texts behind a 64-bit count. Read and write take
// numbers, std::string and Wide.
#include <algorithm>

#include "foundation/statusProxy.h"
#include "platform/names.h"

namespace nOSTRA100::nQXAPAL000 {
template <class T>
concept isText = requires {
  typename T::value_type;
};

class tDataReader {
 public:
  explicit tDataReader(std::span<const std::byte> bytes) : left(bytes) {}

  template <class T>
  T read(tStatusProxy status) {
    if constexpr (isText<T>) {
      const u64 count = read<u64>(status);
      if (!canRead(status)) return {};
      if (count > left.size()) {  // a damaged count
        status.raise(code::containerCannotGrow, "stlStatus", 34);
        return {};
      }
      T text(count, {});
      for (auto& unit : text) unit = read<typename T::value_type>(status);
      return text;
    } else {
      if (!canRead(status)) return {};
      if (left.size() < sizeof(T)) {  // a number that is cut is used up, too
        left = {};
        status.raise(code::endOfInlineData, "tArrayReader", 143);
        return {};
      }
      std::array<std::byte, sizeof(T)> bytes;
      std::copy_n(left.begin(), sizeof(T), bytes.begin());
      left = left.subspan(sizeof(T));
      if constexpr (std::endian::native == std::endian::little) std::reverse(bytes.begin(), bytes.end());
      return std::bit_cast<T>(bytes);
    }
  }

 private:
  static bool canRead(tStatusProxy status) { return status.isNotFatal() && status.getCode() != code::endOfInlineData; }
  std::span<const std::byte> left;
};

class tDataWriter {
 public:
  template <class T>
  void write(const T& value, tStatusProxy status) {
    if (status.isFatal()) return;
    if constexpr (isText<T>) {
      write(u64{value.size()}, status);
      for (const auto unit : value) write(unit, status);
    } else {
      auto raw = std::bit_cast<std::array<std::byte, sizeof(T)>>(value);
      if constexpr (std::endian::native == std::endian::little) std::reverse(raw.begin(), raw.end());
      bytes.insert(bytes.end(), raw.begin(), raw.end());
    }
  }
  std::span<const std::byte> getBytes() const { return bytes; }

 private:
  std::vector<std::byte> bytes;
};
}  // namespace nOSTRA100::nQXAPAL000
