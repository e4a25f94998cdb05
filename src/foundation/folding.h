#pragma once
// Names match without regard to letter case. The host has the folding tables, so that both sides agree on them.
#include "platform/qxvdxfu/strings.h"

inline i32 compareFoldedWide(std::u16string_view a, std::u16string_view b) {  // -1, 0 or 1
  return nQXVDXS100::compareFolded(a, b);
}
inline i64 findFoldedWide(std::u16string_view text, std::u16string_view pattern, std::size_t start = 0) {  // or -1
  return static_cast<i64>(nQXVDXS100::findFolded(text, pattern, start));
}
