/*
 * Converts texts between 8-bit and 16-bit units, either through the operating system or unit by
 * unit. One template serves both directions of the system's conversion, with a constant that
 * supplies the function and the error places. Without a buffer the functions that take one return
 * the size needed, and the string versions build on this by measuring first and filling
 * afterwards.
 */
#include "foundation/text.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "platform/names.h"
#include "platform/os/system.h"

namespace {
template <class From, class To>
struct tConversion {
  // A result of 0 or less counts as failure, with the reason in os::lastError. A null buffer with
  // 0 units asks for the size.
  i32 (*convert)(std::basic_string_view<From> text, To* buffer, i32 units);
  i32 failure;
  u32 lengthLine, emptyLine, smallLine, failureLine;  // the places that errors name
};
constexpr tConversion<char, char16_t> kToWide{os::multiByteToWide, code::narrowToWideFailed, 1707, 1723, 1735, 1739};
constexpr tConversion<char16_t, char> kToMultiByte{
    os::wideToMultiByte, code::wideToNarrowFailed, 1762, 1778, 1791, 1795};

template <class From, class To>
u64 convert(const tConversion<From, To>& way, std::basic_string_view<From> text, std::span<To> buffer,
            tStatusProxy status) {
  constexpr u64 limit = std::numeric_limits<i32>::max();
  const auto fail = [&](i32 code, u32 line) { status.raise(code, "nString", line); };
  if (status.isFatal()) return 0;
  // The sizes go to the system as i32, and a larger one would not survive the cast.
  if (text.size() > limit || buffer.size() > limit) return fail(code::lengthTooLarge, way.lengthLine), 0;
  // The system's result of 0 would count as a failure, so an empty text has to leave before the
  // call. It fits an empty buffer, too.
  if (text.empty()) return 0;
  // With 0 units the system would take this for a question about the size and report success with
  // nothing written.
  if (buffer.data() && buffer.empty()) return fail(code::bufferTooSmall, way.emptyLine), 0;
  const i32 units = way.convert(text, buffer.data(), static_cast<i32>(buffer.size()));
  if (units > 0) return static_cast<u64>(units);
  // The result equals that of a buffer filled exactly, so only the status tells that the text did
  // not fit.
  if (os::lastError() == os::insufficientBuffer) return fail(code::bufferTooSmall, way.smallLine), buffer.size();
  return fail(way.failure, way.failureLine), 0;
}

template <class From, class To>
std::basic_string<To> converted(const tConversion<From, To>& way, std::basic_string_view<From> text,
                                tStatusProxy status) {
  // After an error the measured size is 0 and the second call is skipped. If the second call
  // fails, the string keeps its measured length, so callers must look at the status.
  std::basic_string<To> result(convert(way, text, std::span<To>{}, status), To{});
  if (!result.empty()) convert(way, text, std::span<To>(result), status);
  return result;
}

// The sign is extended: byte 0xE9 becomes 0xFFE9 here, but 0x00E9 in widenString. lowByte turns
// both back into 0xE9.
constexpr auto widenWithSign = [](char byte) { return static_cast<char16_t>(static_cast<i8>(byte)); };
constexpr auto lowByte = [](char16_t unit) { return static_cast<char>(unit); };

template <class From, class To>
u64 copyUnits(std::basic_string_view<From> text, std::span<To> buffer, auto unit, tStatusProxy status) {
  if (status.isFatal()) return 0;
  if (!buffer.data()) return text.size();
  const std::size_t count = std::min(text.size(), buffer.size());
  std::transform(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(count), buffer.begin(), unit);
  // Five units into a buffer of three copy three, raise the error and return 3. No terminator is
  // added.
  if (count < text.size()) status.raise(code::bufferTooSmall, "nString", 2348);
  return count;
}
}  // namespace

Wide widenString(std::string_view text) {
  Wide result(text.size(), u'\0');
  std::transform(text.begin(), text.end(), result.begin(), [](char byte) { return static_cast<u8>(byte); });
  return result;
}
Wide numbered(std::u16string_view name, u64 number) { return Wide(name) + widenString(std::to_string(number)); }

char* formatDecimal(char* buffer, u64 value) {
  // digits10 is 19 for u64, and the largest value has 20 digits, so the buffer needs 21 chars with
  // the terminator. The result points at that terminator, where more text can be appended.
  char* end = std::to_chars(buffer, buffer + std::numeric_limits<u64>::digits10 + 1, value).ptr;
  *end = '\0';
  return end;
}

namespace nString {
Wide multiByteToWideString(std::string_view text, tStatusProxy status) { return converted(kToWide, text, status); }
std::string wideToMultiByteString(std::u16string_view text, tStatusProxy status) {
  return converted(kToMultiByte, text, status);
}
Wide narrowToWideString(std::string_view text) {
  Wide result(text.size(), u'\0');
  std::transform(text.begin(), text.end(), result.begin(), widenWithSign);
  return result;
}
std::string wideToNarrowString(std::u16string_view text) {
  std::string result(text.size(), '\0');
  std::transform(text.begin(), text.end(), result.begin(), lowByte);
  return result;
}

u64 multiByteToWide(std::string_view text, std::span<char16_t> buffer, tStatusProxy status) {
  return convert(kToWide, text, buffer, status);
}
u64 wideToMultiByte(std::u16string_view text, std::span<char> buffer, tStatusProxy status) {
  return convert(kToMultiByte, text, buffer, status);
}
u64 narrowToWide(std::string_view text, std::span<char16_t> buffer, tStatusProxy status) {
  return copyUnits(text, buffer, widenWithSign, status);
}
u64 wideToNarrow(std::u16string_view text, std::span<char> buffer, tStatusProxy status) {
  return copyUnits(text, buffer, lowByte, status);
}
}  // namespace nString
