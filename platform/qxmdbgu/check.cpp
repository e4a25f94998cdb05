#include "platform/qxmdbgu/check.h"

#include <atomic>

#include "platform/os/system.h"
#include "platform/qxpalu/log.h"

namespace nQXMDBG100 {
namespace {
std::atomic<bool> enabled = true;
constexpr i32 information = 40;

std::string_view lastOf(std::string_view text, std::size_t count) {
  return text.size() > count ? text.substr(text.size() - count) : text;
}
}  // namespace

bool evalCheck(const tCheck&) { return enabled; }
void setChecksEnabled(bool value) { enabled = value; }
void notificationAction(const tCheck& check, const char* expression) {
  _palLogEvent(check.component, "", information, check.level, ": %s (%s, line %u)", expression, check.file, check.line);
}
void continuationAction(const tCheck& check) {
  _palLogEvent(check.component, "", information, check.level, ": going on (%s, line %u)", check.file, check.line);
}

std::string tracePrefix(const tCheck& where) {
  std::array<char, 64> prefix{};
  const std::string component(lastOf(where.component, 10)), file(lastOf(where.file, 32));
  std::snprintf(prefix.data(), prefix.size(), "[%10s|%32s|%04u] ", component.c_str(), file.c_str(), where.line % 10000);
  return prefix.data();
}
void trace(const tCheck& where, std::string_view text) {
  os::debugOutput((tracePrefix(where) + std::string(text) + "\n").c_str());
}
}  // namespace nQXMDBG100
