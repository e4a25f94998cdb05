#pragma once
// The log, package events and version numbers.
#include "platform/types.h"

[[gnu::format(printf, 5, 6)]] void _palLogEvent(const char* component, const char* prefix, i32 severity,
                                                const char* text, const char* format,
                                                ...);  // severity 10 error, 40 information
using tLogSink = std::function<void(std::string_view component, i32 severity, std::string_view line)>;
void setLogSink(tLogSink sink);  // line = prefix + text + formatted text; default sink: standard error

void pkgModulePackageEventLog(u32 event, const char* file, const char* build, const char* module,
                              i32 (*callback)(u32 stage));  // one log line; never calls back

struct tSSVersion {
  u32 value = 0;
  std::string toString() const;  // four decimal numbers, highest byte first: 0x1530C0A3 is "21.48.192.163"
};
