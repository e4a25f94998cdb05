/*
 * Builds accessory memories as plain byte vectors. Block contents are put together from raw
 * values, and a finished image can be changed in place, after which its block must be sealed again
 * unless a wrong checksum is wanted. Offsets are not checked and have to lie within the image.
 */
#pragma once
// Accessory memories for tests.
#include <cstring>

#include "platform/module/accessories.h"
#include "platform/names.h"
#include "qxmiorlp/accessoryCatalogue.h"

using Bytes = std::vector<std::byte>;

// The type of each argument sets its width, with no padding between values: a u8 followed by an
// f32 gives 5 bytes.
template <class... T>
Bytes bytesOf(const T&... values) {
  Bytes bytes;
  const auto add = [&](const auto& value) {
    const auto* first = reinterpret_cast<const std::byte*>(&value);
    bytes.insert(bytes.end(), first, first + sizeof value);
  };
  (add(values), ...);
  return bytes;
}
inline Bytes operator+(Bytes a, const Bytes& b) {
  a.insert(a.end(), b.begin(), b.end());
  return a;
}

template <class T>
void patch(Bytes& image, std::size_t at, T value) {
  std::memcpy(image.data() + at, &value, sizeof value);
}
inline u16 wordAt(const Bytes& image, std::size_t at) {
  u16 word;
  std::memcpy(&word, image.data() + at, sizeof word);
  return word;
}
inline void seal(Bytes& image, std::size_t block) {  // makes the checksum right again
  // The block's first word counts the two checksum bytes too: with 34 there, 32 bytes are summed
  // and the result goes to offset 32.
  const std::size_t end = wordAt(image, block) - 2u;
  patch(image, block + end, modules::accessoryCRC(std::span(image).subspan(block, end)));
}

inline Bytes linear(f32 offset, f32 slope, f32 minimum, f32 maximum, u8 direction = 0) {
  return bytesOf(u8{1}, direction, u8{1}, offset, slope, minimum, maximum);
}
inline modules::tAccessoryBlock scalingList(u16 count, const Bytes& entries) {
  return {accessoryBlock::scalingList, bytesOf(count) + entries};
}

// One place of a connection counter; a damaged one does not count.
inline Bytes slot(u32 count, u16 damage = 0) {
  const Bytes bytes = bytesOf(count);
  return bytes + bytesOf(static_cast<u16>(modules::accessoryCRC(bytes) ^ damage));
}
inline modules::tAccessoryBlock counterBlock(u32 limit, const std::vector<Bytes>& slots) {
  Bytes content = bytesOf(limit, static_cast<u8>(slots.size()));
  for (const Bytes& one : slots) content = content + one;
  return {accessoryBlock::connectionCounter, content};
}
