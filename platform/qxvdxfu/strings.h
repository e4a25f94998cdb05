#pragma once
// Text that keeps its letters and compares without letter case.
#include "platform/qxmdbgu/status.h"

namespace nQXVDXS100 {
// Full case folding, one code unit at a time; no allocation. Negative, 0 or positive, as the folded texts order.
int compareFolded(std::u16string_view, std::u16string_view);
// Position of the first match that starts on a unit of the text; npos when there is none or the part is empty.
size_t findFolded(std::u16string_view text, std::u16string_view part, size_t from);
// Writes the folding of one unit and answers its length, 1 to 3.
u32 foldCodeUnit(char16_t unit, char16_t (&folded)[3]);

template <class C>
class tCaseInsensitiveBasicString : public std::basic_string<C> {
 public:
  using std::basic_string<C>::basic_string;
  tCaseInsensitiveBasicString() = default;
  tCaseInsensitiveBasicString(std::basic_string<C> text) : std::basic_string<C>(std::move(text)) {}

  // Templates, so that a literal, a view or a plain string on the other side is compared by folding, too.
  friend bool operator==(const tCaseInsensitiveBasicString& a,
                         const std::convertible_to<std::basic_string_view<C>> auto& b) {
    return compareFolded(a, b) == 0;
  }
  friend auto operator<=>(const tCaseInsensitiveBasicString& a,
                          const std::convertible_to<std::basic_string_view<C>> auto& b) {
    return compareFolded(a, b) <=> 0;
  }
};
}  // namespace nQXVDXS100

using Name = nQXVDXS100::tCaseInsensitiveBasicString<char16_t>;

template <>
inline constexpr auto nQXORB100::wire<Name> = nQXORB100::wire<Wide>;
