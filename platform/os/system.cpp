#include "platform/os/system.h"

#include <pthread.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <optional>
#include <system_error>
#include <thread>

namespace os {
struct tThread {
  std::thread thread;
  i32 priority = 0;
};

tThread* beginThread(u32 (*entry)(void*), void* argument, u32& id) {
  static std::atomic<u32> lastID = 0;
  auto handle = std::make_unique<tThread>();
  try {
    handle->thread = std::thread([entry, argument] { entry(argument); });
  } catch (const std::system_error&) {
    return nullptr;
  }
  id = ++lastID;
  return handle.release();
}
i32 getThreadPriority(const tThread* thread) { return thread->priority; }
bool setThreadPriority(tThread* thread, i32 priority) {
  if (priority != -15 && priority != 15 && (priority < -2 || priority > 2)) return false;
  thread->priority = priority;
  return true;
}
void nameThread(tThread* thread, const char* name) {
  constexpr std::size_t longest = 15;
  if (thread->thread.joinable()) {
    pthread_setname_np(thread->thread.native_handle(), std::string(name).substr(0, longest).c_str());
  }
}
void waitForThread(tThread* thread) {
  if (thread->thread.joinable()) thread->thread.join();
}
void closeThread(tThread* thread) {
  if (thread->thread.joinable()) thread->thread.detach();
  delete thread;
}

namespace {
thread_local u32 error = 0;

std::optional<Wide> decode(std::string_view text) {
  Wide result;
  for (std::size_t at = 0; at < text.size();) {
    const auto lead = static_cast<u8>(text[at++]);
    const int more = lead < 0x80 ? 0 : std::countl_one(lead) - 1;
    if (lead >= 0x80 && (more < 1 || more > 3)) return {};
    u32 point = lead & (0x7Fu >> (more ? more + 1 : 0));
    for (int i = 0; i < more; ++i, ++at) {
      if (at == text.size() || (static_cast<u8>(text[at]) & 0xC0) != 0x80) return {};
      point = point << 6 | (static_cast<u8>(text[at]) & 0x3F);
    }
    constexpr u32 smallest[] = {0, 0x80, 0x800, 0x10000};
    if (point < smallest[more] || point > 0x10FFFF || (point >= 0xD800 && point < 0xE000)) return {};
    if (point < 0x10000) {
      result += static_cast<char16_t>(point);
    } else {
      result += static_cast<char16_t>(0xD7C0 + (point >> 10));
      result += static_cast<char16_t>(0xDC00 + (point & 0x3FF));
    }
  }
  return result;
}

std::optional<std::string> encode(std::u16string_view text) {
  std::string result;
  for (std::size_t at = 0; at < text.size(); ++at) {
    u32 point = text[at];
    if (point >= 0xD800 && point < 0xE000) {
      if (point >= 0xDC00 || at + 1 == text.size() || (text[at + 1] & 0xFC00) != 0xDC00) return {};
      point = 0x10000 + ((point - 0xD800) << 10) + (text[++at] - 0xDC00u);
    }
    const int more = point < 0x80 ? 0 : point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    constexpr u8 marks[] = {0, 0xC0, 0xE0, 0xF0};
    result += static_cast<char>(marks[more] | point >> (6 * more));
    for (int i = more; i-- > 0;) result += static_cast<char>(0x80 | (point >> (6 * i) & 0x3F));
  }
  return result;
}

template <class Text>
i32 deliver(const std::optional<Text>& text, typename Text::value_type* buffer, i32 size) {
  error = !text ? noUnicodeTranslation : 0;
  if (!text) return 0;
  const i32 needed = static_cast<i32>(text->size());
  if (!buffer && size == 0) return needed;
  if (size < needed) {
    error = insufficientBuffer;
    return 0;
  }
  std::copy(text->begin(), text->end(), buffer);
  return needed;
}
}  // namespace

Wide folded(std::u16string_view text) {
  Wide result(text);
  for (char16_t& unit : result) {
    if (unit >= u'A' && unit <= u'Z') unit = static_cast<char16_t>(unit + (u'a' - u'A'));
  }
  return result;
}

i32 multiByteToWide(std::string_view text, char16_t* buffer, i32 units) { return deliver(decode(text), buffer, units); }
i32 wideToMultiByte(std::u16string_view text, char* buffer, i32 bytes) { return deliver(encode(text), buffer, bytes); }
u32 lastError() { return error; }

std::FILE* openForReading(std::u16string_view path) {
  std::optional<std::string> name = encode(path);
  if (!name) return nullptr;
  std::replace(name->begin(), name->end(), '\\', '/');
  return std::fopen(name->c_str(), "rb");
}

std::string hostName() {
  char name[256] = "";
  return gethostname(name, sizeof name - 1) == 0 ? name : "";
}

void debugOutput(const char* text) { std::fputs(text, stderr); }
}  // namespace os
