#pragma once
// Text that compares without letter case.
#include "platform/qxmxdfu/runtime.h"

namespace nQXVDXS100 {
int compareFolded(std::u16string_view, std::u16string_view);  // full case folding , 0 = equal
size_t findFolded(std::u16string_view text, std::u16string_view part, size_t from);
template <class C>
class tCaseInsensitiveBasicString : public std::basic_string<C> {
 public:
  using std::basic_string<C>::basic_string;
  tCaseInsensitiveBasicString() = default;
  tCaseInsensitiveBasicString(std::basic_string<C> text) : std::basic_string<C>(std::move(text)) {}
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
using Record = nQXMRL100::iPrimitiveSettings;
using Env = nQXMRL100::tEnvironmentID;
using Op = nQXMRL100::tControlOperation;  // {primitiveID, action}
