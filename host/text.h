#pragma once
// Text from a format and its values or from another encoding, and its way to the user when something is wrong.
#include <stdexcept>

#include "platform/os/system.h"

template <class... Values>
std::string text(const char* format, Values... values) {
  std::array<char, 200> buffer{};
  std::snprintf(buffer.data(), buffer.size(), format, values...);
  return buffer.data();
}
inline std::string narrow(const Wide& wide) {
  std::string text(3 * wide.size(), '\0');
  text.resize(static_cast<std::size_t>(os::wideToMultiByte(wide, text.data(), static_cast<i32>(text.size()))));
  return text;
}
inline Wide wide(std::string_view narrow) {
  Wide text(narrow.size(), u'\0');
  text.resize(static_cast<std::size_t>(os::multiByteToWide(narrow, text.data(), static_cast<i32>(text.size()))));
  return text;
}
inline void require(bool isTrue, const std::string& otherwise) {
  if (!isTrue) throw std::runtime_error(otherwise);
}
