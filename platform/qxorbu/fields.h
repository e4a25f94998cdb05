#pragma once
// One function writes any value and one reads it: a number, a text, an object with a stream form of its own, a list
// or a struct that names its `fields` in stream order. Types match exactly: a bool or an enumeration does not compile
// because nothing tells its width on the wire.
#include "platform/qxorbu/stream.h"

using Writer = nQXORB100::iObjectWriter;
using Reader = nQXORB100::iObjectReader;

namespace nQXORB100 {
template <class T>
inline constexpr int wire = 0;  // the two stream operations of a type
template <>
inline constexpr auto wire<u8> = std::pair{&Writer::writeU8, &Reader::readU8};
template <>
inline constexpr auto wire<i8> = std::pair{&Writer::writeI8, &Reader::readI8};
template <>
inline constexpr auto wire<u16> = std::pair{&Writer::writeU16, &Reader::readU16};
template <>
inline constexpr auto wire<i16> = std::pair{&Writer::writeI16, &Reader::readI16};
template <>
inline constexpr auto wire<u32> = std::pair{&Writer::writeU32, &Reader::readU32};
template <>
inline constexpr auto wire<i32> = std::pair{&Writer::writeI32, &Reader::readI32};
template <>
inline constexpr auto wire<u64> = std::pair{&Writer::writeU64, &Reader::readU64};
template <>
inline constexpr auto wire<i64> = std::pair{&Writer::writeI64, &Reader::readI64};
template <>
inline constexpr auto wire<f32> = std::pair{&Writer::writeF32, &Reader::readF32};
template <>
inline constexpr auto wire<f64> = std::pair{&Writer::writeF64, &Reader::readF64};
template <>
inline constexpr auto wire<std::string> = std::pair{&Writer::writeString, &Reader::readString};
template <>
inline constexpr auto wire<Wide> = std::pair{&Writer::writeWideString, &Reader::readWideString};

template <class... F>
void write(Writer& out, const std::tuple<F&...>& fields, i32& code) {
  std::apply([&](auto&... field) { (write(out, field, code), ...); }, fields);
}
template <class... F>
void read(Reader& in, const std::tuple<F&...>& fields, i32& code) {
  std::apply([&](auto&... field) { (read(in, field, code), ...); }, fields);
}

template <class T>
void write(Writer& out, const T& value, i32& code) {
  if constexpr (requires { T::fields(value); }) {
    write(out, T::fields(value), code);
  } else if constexpr (requires { wire<T>.first; }) {
    (out.*wire<T>.first)(value, code);
  } else if constexpr (requires { value.writeExternal(out, code); }) {
    value.writeExternal(out, code);
  } else {
    if constexpr (requires { value.capacity(); }) {  // a std::array has no count
      if (value.size() > 0xFFFFFFFF && code >= 0) code = code::countTooLarge;
      if (code < 0) return;
      write(out, static_cast<u32>(value.size()), code);
    }
    for (const auto& element : value) write(out, element, code);
  }
}

template <class T>
void read(Reader& in, T& value, i32& code) {
  if constexpr (requires { T::fields(value); }) {
    read(in, T::fields(value), code);
  } else if constexpr (requires { wire<T>.second; }) {
    T got = (in.*wire<T>.second)(code);
    if (code >= 0) value = std::move(got);  // after an error the old value stays
  } else if constexpr (requires { value.readExternal(in, code); }) {
    value.readExternal(in, code);
  } else {
    if constexpr (requires { value.capacity(); }) {
      if (code < 0) return;
      value.clear();
      const u32 count = in.readU32(code);
      if (code >= 0 && count > in.bytesLeft()) code = code::outOfMemory;  // a damaged count
      if (code < 0) return;
      value.assign(count, {});
    }
    for (auto& element : value) read(in, element, code);
  }
}
}  // namespace nQXORB100
