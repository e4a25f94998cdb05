#pragma once
// Text from a format and its values, and its way to the user when something is wrong.
#include <stdexcept>

#include "platform/types.h"

template <class... Values>
std::string text(const char* format, Values... values) {
  std::array<char, 200> buffer{};
  std::snprintf(buffer.data(), buffer.size(), format, values...);
  return buffer.data();
}
inline void require(bool isTrue, const std::string& otherwise) {
  if (!isTrue) throw std::runtime_error(otherwise);
}
