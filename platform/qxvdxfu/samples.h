/*
 * Translates between integer codes and their bytes in raw scans. Loading hands each code to a
 * callback, storing saturates it to the data type, and both copy bytes so that a sample may lie at
 * any address. An unknown data type has width 0 and moves nothing, so callers that must notice it
 * check the width first.
 */
#pragma once
// Codes as they lie in the scans of a stream.
#include <algorithm>
#include <cstring>
#include <limits>

#include "platform/types.h"

namespace nQXMSEL200 {
enum : u32 { kUnsigned16 = 3, kSigned16 = 4, kSigned32 = 6, kPackedSigned24 = 10 };  // data types, little-endian
static_assert(std::endian::native == std::endian::little, "samples are copied as they are");

constexpr u32 widthOf(u32 dataType) {  // bytes; 0: unknown data type
  switch (dataType) {
    case kUnsigned16:
    case kSigned16:
      return 2;
    case kPackedSigned24:
      return 3;
    case kSigned32:
      return 4;
  }
  return 0;
}

template <class T>
T loadAs(const std::byte* sample) {
  T value;
  std::memcpy(&value, sample, sizeof value);
  return value;
}
// Hands over the codes of `count` samples, `distance` bytes apart, with their positions.
inline void load(const std::byte* sample, u32 dataType, std::size_t count, std::size_t distance, const auto& take) {
  // The data type is decided once for the whole block, not for each sample.
  const auto loadAll = [&](const auto& codeAt) {
    for (std::size_t i = 0; i < count; ++i) take(i, codeAt(sample + i * distance));
  };
  switch (dataType) {
    case kUnsigned16:
      return loadAll(loadAs<u16>);
    case kSigned16:
      return loadAll(loadAs<i16>);
    case kPackedSigned24:
      // The upper byte is signed and carries the sign: FF FF FF gives 65535 | -65536, which is -1.
      // No fourth byte is read, as it may belong to another sample.
      return loadAll([](const std::byte* low) { return loadAs<u16>(low) | loadAs<i8>(low + 2) * 0x10000; });
    case kSigned32:
      return loadAll(loadAs<i32>);
  }
}
inline i32 load(const std::byte* sample, u32 dataType) {
  // Stays 0 when the data type is unknown, because the callback is then not called.
  i32 code = 0;
  load(sample, dataType, 1, 0, [&](std::size_t, i32 found) { code = found; });
  return code;
}

template <class T, std::size_t width = sizeof(T)>
void storeAs(std::byte* sample, i32 code, std::size_t count, std::size_t distance,
             i32 low = std::numeric_limits<T>::min(), i32 high = std::numeric_limits<T>::max()) {
  // Clamping comes before the narrowing cast, which would wrap: -5 becomes 0 as u16, and 40000
  // becomes 32767 as i16.
  const T value = static_cast<T>(std::clamp(code, low, high));
  for (std::size_t i = 0; i < count; ++i) std::memcpy(sample + i * distance, &value, width);
}
// Saturates; into `count` samples, `distance` bytes apart.
inline void store(std::byte* sample, u32 dataType, i32 code, std::size_t count = 1, std::size_t distance = 0) {
  switch (dataType) {
    case kUnsigned16:
      return storeAs<u16>(sample, code, count, distance);
    case kSigned16:
      return storeAs<i16>(sample, code, count, distance);
    case kPackedSigned24:
      // Writes the three low bytes of an i32; within these limits the dropped byte only repeats
      // the sign.
      return storeAs<i32, 3>(sample, code, count, distance, -0x800000, 0x7FFFFF);
    case kSigned32:
      return storeAs<i32>(sample, code, count, distance);
  }
}
}  // namespace nQXMSEL200
