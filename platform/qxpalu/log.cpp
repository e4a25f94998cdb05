#include "platform/qxpalu/log.h"

#include <cstdarg>

namespace {
struct tSink {
  std::mutex guard;
  tLogSink write;
};
tSink& sink() {
  static tSink& current = *new tSink;  // components log until they are gone
  return current;
}
constexpr i32 information = 40;
}  // namespace

void setLogSink(tLogSink given) {
  std::lock_guard lock(sink().guard);
  sink().write = std::move(given);
}

void _palLogEvent(const char* component, const char* prefix, i32 severity, const char* text, const char* format, ...) {
  std::array<char, 1024> formatted{};
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(formatted.data(), formatted.size(), format, arguments);
  va_end(arguments);
  const std::string line = std::string(prefix) + text + formatted.data();

  tLogSink write;
  {
    std::lock_guard lock(sink().guard);
    write = sink().write;
  }
  if (write) return write(component, severity, line);
  std::fprintf(stderr, "%s: %s%s", component, line.c_str(), line.ends_with('\n') ? "" : "\n");
}

void pkgModulePackageEventLog(u32 event, const char* file, const char* build, const char* module, i32 (*)(u32)) {
  _palLogEvent(module, "", information, "package event", " %u of %s (%s)", event, file, build);
}

std::string tSSVersion::toString() const {
  std::string text;
  for (int shift = 24; shift >= 0; shift -= 8) text += std::to_string(value >> shift & 0xFF) + (shift ? "." : "");
  return text;
}
