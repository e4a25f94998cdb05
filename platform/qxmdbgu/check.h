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
void trace(const tCheck& where, std::string_view text);  // prefix, text and end of line of tTrace in one call
}  // namespace nQXMDBG100
