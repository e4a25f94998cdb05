#pragma once
// Conversions between narrow and wide text.
#include "foundation/statusProxy.h"

Wide widenString(std::string_view text);              // each byte as it is: 0xE9 becomes 0x00E9
Wide numbered(std::u16string_view name, u64 number);  // "CH" and 3: "CH3"
char* formatDecimal(char* buffer, u64 value);         // at most 20 digits and a terminator, whose place it returns

namespace nString {
// With the code page of the system; text that is not valid is an error.
Wide multiByteToWideString(std::string_view text, tStatusProxy status);
std::string wideToMultiByteString(std::u16string_view text, tStatusProxy status);
// Unit by unit. Widening extends the sign: 0xE9 becomes 0xFFE9. New code takes widenString.
Wide narrowToWideString(std::string_view text);
std::string wideToNarrowString(std::u16string_view text);

// The same into a buffer, without a terminator. They return the number of units written, without a buffer the number
// that is needed.
u64 multiByteToWide(std::string_view text, std::span<char16_t> buffer, tStatusProxy status);
u64 wideToMultiByte(std::u16string_view text, std::span<char> buffer, tStatusProxy status);
u64 narrowToWide(std::string_view text, std::span<char16_t> buffer, tStatusProxy status);
u64 wideToNarrow(std::u16string_view text, std::span<char> buffer, tStatusProxy status);
}  // namespace nString
