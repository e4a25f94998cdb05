#pragma once
// Run-time checks and trace.
#include "platform/types.h"

namespace nQXMDBG100 {
struct tCheck {
  const char* level;  // "warning"
  const char* component;
  u32 version;
  const char* file;
  u32 line;
};
bool evalCheck(const tCheck& check);  // true unless switched off
void setChecksEnabled(bool enabled);
void notificationAction(const tCheck& check, const char* expression);
void continuationAction(const tCheck& check);
std::string tracePrefix(const tCheck& where);            // "[component|file|line] ", in columns
void trace(const tCheck& where, std::string_view text);  // one line of the host's trace
}  // namespace nQXMDBG100
