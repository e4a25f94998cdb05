#include "platform/qxorbu/stream.h"

#include <algorithm>

namespace nQXORB100 {
namespace {
void arrange(std::span<std::byte> bytes, std::endian order) {  // between the host's order and the stream's
  if (order != std::endian::native) std::reverse(bytes.begin(), bytes.end());
}
template <class T>
void writeNumber(iObjectWriter& out, T value, std::endian order, i32& code) {
  if (code < 0) return;
  auto bytes = std::bit_cast<std::array<std::byte, sizeof(T)>>(value);
  arrange(bytes, order);
  out.writeBytes(bytes, code);
}
template <class T>
T readNumber(iObjectReader& in, std::endian order, i32& code) {
  if (code < 0) return T{};
  std::array<std::byte, sizeof(T)> bytes{};
  i32 own = 0;
  in.readBytes(bytes, own);
  if (own < 0 || code == 0) code = own;
  if (own != 0) return T{};  // a number that was cut is no number
  arrange(bytes, order);
  return std::bit_cast<T>(bytes);
}
template <class Text>
void writeText(iObjectWriter& out, Text text, std::endian order, i32& code) {
  if (code >= 0 && text.size() > 0xFFFFFFFF) code = code::countTooLarge;
  out.writeU32(static_cast<u32>(text.size()), code);
  if constexpr (sizeof(typename Text::value_type) == 1) {
    if (code >= 0) out.writeBytes(std::as_bytes(std::span(text)), code);
  } else {
    for (const auto unit : text) writeNumber(out, unit, order, code);
  }
}
template <class Text>
Text readText(iObjectReader& in, std::endian order, i32& code) {
  if (code < 0) return {};
  i32 own = 0;
  const u32 count = in.readU32(own);
  if (own == 0 && count > in.bytesLeft()) own = code::outOfMemory;  // a damaged count
  Text text;
  if (own == 0) {
    text.resize(count);
    in.readBytes(std::as_writable_bytes(std::span(text)), own);
    if constexpr (sizeof(typename Text::value_type) > 1) {
      for (auto& unit : text) arrange(std::as_writable_bytes(std::span(&unit, 1)), order);
    }
  }
  if (own < 0 || code == 0) code = own;
  return own < 0 ? Text{} : text;
}
}  // namespace

tGUID tGUID::parse(std::string_view text) {
  tGUID result;
  std::size_t digits = 0;
  for (const char c : text) {
    const auto digit = std::string_view("0123456789abcdef").find(static_cast<char>(c | 0x20));
    if (digit == std::string_view::npos || digits == 32) continue;
    result.bytes[digits / 2] = static_cast<u8>(result.bytes[digits / 2] << 4 | digit);
    ++digits;
  }
  return result;
}
void tGUID::writeExternal(iObjectWriter& writer, i32& code) const {
  if (code >= 0) writer.writeGUID(*this, code);
}
void tGUID::readExternal(iObjectReader& reader, i32& code) {
  if (code < 0) return;
  bytes = {};
  reader.readBytes(std::as_writable_bytes(std::span(bytes)), code);
}

void iObjectWriter::writeString(std::string_view value, i32& code) { writeText(*this, value, order, code); }
void iObjectWriter::writeWideString(std::u16string_view value, i32& code) { writeText(*this, value, order, code); }
void iObjectWriter::writeU8(u8 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeI8(i8 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeU16(u16 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeI16(i16 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeU32(u32 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeI32(i32 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeU64(u64 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeI64(i64 value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeF32(float value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeF64(double value, i32& code) { writeNumber(*this, value, order, code); }
void iObjectWriter::writeGUID(const tGUID& value, i32& code) {
  if (code >= 0) writeBytes(std::as_bytes(std::span(value.bytes)), code);
}

std::string iObjectReader::readString(i32& code) { return readText<std::string>(*this, order, code); }
Wide iObjectReader::readWideString(i32& code) { return readText<Wide>(*this, order, code); }
u8 iObjectReader::readU8(i32& code) { return readNumber<u8>(*this, order, code); }
i8 iObjectReader::readI8(i32& code) { return readNumber<i8>(*this, order, code); }
u16 iObjectReader::readU16(i32& code) { return readNumber<u16>(*this, order, code); }
i16 iObjectReader::readI16(i32& code) { return readNumber<i16>(*this, order, code); }
u32 iObjectReader::readU32(i32& code) { return readNumber<u32>(*this, order, code); }
i32 iObjectReader::readI32(i32& code) { return readNumber<i32>(*this, order, code); }
u64 iObjectReader::readU64(i32& code) { return readNumber<u64>(*this, order, code); }
i64 iObjectReader::readI64(i32& code) { return readNumber<i64>(*this, order, code); }
float iObjectReader::readF32(i32& code) { return readNumber<float>(*this, order, code); }
double iObjectReader::readF64(i32& code) { return readNumber<double>(*this, order, code); }

void tArrayObjectWriter::writeBytes(std::span<const std::byte> given, i32& code) {
  if (code >= 0) bytes.insert(bytes.end(), given.begin(), given.end());
}
void tArrayObjectReader::readBytes(std::span<std::byte> wanted, i32& code) {
  if (code < 0) return;
  const std::size_t count = std::min(wanted.size(), bytes.size());
  std::copy_n(bytes.begin(), count, wanted.begin());
  bytes = bytes.subspan(count);
  if (count < wanted.size() && code == 0) code = code::endOfData;
}
}  // namespace nQXORB100
