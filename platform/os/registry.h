#pragma once
// The registry, a tree in memory.
#include "platform/types.h"

namespace os {
inline constexpr i32 fileNotFound = 2, accessDenied = 5, moreData = 234, noMoreItems = 259;
inline constexpr u32 keyQueryValue = 0x1, keyRead = 0x20019, wow64_32Key = 0x200;  // access words
inline constexpr u32 regSZ = 1, regDWORD = 4;

class tRegistryKey {  // below HKEY_LOCAL_MACHINE; closes itself; results are Windows error numbers
 public:
  i32 open(std::u16string_view path, u32 access);  // 0 or 2
  // 0, 2 or 234; size: offered, then needed
  i32 query(std::u16string_view name, u32& type, void* data, u32& size) const;
  i32 enumerate(u32 index, Wide& subkey) const;  // 0 or 259
  void close() { node.clear(); }
  explicit operator bool() const { return !node.empty(); }  // open
 private:
  Wide node;  // folded path; empty: not open
};

namespace registry {  // for installation and tests
void set(std::u16string_view path, std::u16string_view name, u32 value);
void set(std::u16string_view path, std::u16string_view name, std::u16string_view text);
void erase(std::u16string_view path);            // with everything below it
void fail(std::u16string_view path, i32 error);  // what open answers from now on; 0 = normal
}  // namespace registry
}  // namespace os
