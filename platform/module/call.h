#pragma once
// One command or message as its receiver sees it: what came in is taken in order, the reply is built in order.
#include <cstring>

#include "platform/names.h"

namespace modules {
struct tCall {
  std::span<const std::byte> input;
  std::vector<std::byte> reply;  // sent only without an error
  i32 code = 0;

  explicit operator bool() const { return code >= 0; }
  void fail(i32 error) {
    if (code >= 0) code = error;
  }
  std::span<const std::byte> takeBytes(u32 count) {  // too few: empty and an error
    if (count > input.size()) fail(code::internalInconsistency);
    if (code < 0) return {};
    const auto taken = input.first(count);
    input = input.subspan(count);
    return taken;
  }
  template <class T>
  T take() {
    T value{};
    const auto bytes = takeBytes(sizeof value);
    if (!bytes.empty()) std::memcpy(&value, bytes.data(), sizeof value);
    return value;
  }
  std::span<std::byte> partOf(std::vector<std::byte>& memory, u32 address, u32 count) {  // beyond its end: likewise
    if (address > memory.size() || count > memory.size() - address) fail(code::outsideTable);
    return code < 0 ? std::span<std::byte>() : std::span(memory).subspan(address, count);
  }
  void putBytes(std::span<const std::byte> bytes) { reply.insert(reply.end(), bytes.begin(), bytes.end()); }
  template <class... T>
  void put(T... values) {
    (putBytes(std::as_bytes(std::span(&values, 1))), ...);
  }
};
}  // namespace modules
