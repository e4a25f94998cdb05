#pragma once
// Threads, text conversion, files and names.
#include "platform/types.h"

namespace os {
struct tThread;                                                      // the thread handle
tThread* beginThread(u32 (*entry)(void*), void* argument, u32& id);  // null when refused
i32 getThreadPriority(const tThread* thread);                        // 0 = normal
bool setThreadPriority(tThread* thread, i32 priority);               // kept only; -15, -2 to 2 and 15 accepted
void nameThread(tThread* thread, const char* name);
void waitForThread(tThread* thread);  // no time-out
void closeThread(tThread* thread);    // does not wait; the thread may still run

Wide folded(std::u16string_view text);  // without letter case, as paths and names in the registry compare
inline constexpr u32 insufficientBuffer = 122, noUnicodeTranslation = 1113;
i32 multiByteToWide(std::string_view text, char16_t* buffer, i32 units);  // 0 = failed
i32 wideToMultiByte(std::u16string_view text, char* buffer, i32 bytes);   // 0 = failed
u32 lastError();                                                          // of the two above, for the calling thread

std::FILE* openForReading(std::u16string_view path);  // "rb"; null when it cannot be opened
std::string hostName();
void debugOutput(const char* text);  // standard error
}  // namespace os
