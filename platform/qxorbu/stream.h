#pragma once
// Identifiers, streams and cloning.
#include "platform/qxorbu/object.h"

namespace nQXORB100 {
class iObjectWriter;
class iObjectReader;

struct tGUID {  // a plain value, all zero by default; not a tObject
  std::array<u8, 16> bytes{};
  auto operator<=>(const tGUID&) const = default;
  static tGUID parse(std::string_view text);  // 32 hex digits in text order, braces and dashes skipped
  bool isZero() const { return *this == tGUID{}; }
  void writeExternal(iObjectWriter& writer, i32& code) const;  // exactly 16 bytes, by writeGUID
  void readExternal(iObjectReader& reader, i32& code);
};

class iObjectWriter {  // a stream overrides writeBytes alone; the typed operations call it
 public:
  explicit iObjectWriter(std::endian order = std::endian::big) : order(order) {}
  virtual ~iObjectWriter() = default;
  virtual void writeBytes(std::span<const std::byte> bytes, i32& code) = 0;
  void writeString(std::string_view value, i32& code);
  void writeWideString(std::u16string_view value, i32& code);
  void writeU8(u8 value, i32& code);
  void writeI8(i8 value, i32& code);
  void writeU16(u16 value, i32& code);
  void writeI16(i16 value, i32& code);
  void writeU32(u32 value, i32& code);
  void writeI32(i32 value, i32& code);
  void writeU64(u64 value, i32& code);
  void writeI64(i64 value, i32& code);
  void writeF32(float value, i32& code);
  void writeF64(double value, i32& code);
  virtual void writeGUID(const tGUID& value, i32& code);  // its 16 bytes; tRecordSnapshot listens here
 private:
  std::endian order;
};

class iObjectReader {  // a stream overrides readBytes and, when it knows its end, bytesLeft
 public:
  explicit iObjectReader(std::endian order = std::endian::big) : order(order) {}
  virtual ~iObjectReader() = default;
  virtual void readBytes(std::span<std::byte> bytes, i32& code) = 0;  // the caller has set them to 0
  virtual std::size_t bytesLeft() const { return SIZE_MAX; }          // bound for counts read from a stream
  std::string readString(i32& code);
  Wide readWideString(i32& code);
  u8 readU8(i32& code);
  i8 readI8(i32& code);
  u16 readU16(i32& code);
  i16 readI16(i32& code);
  u32 readU32(i32& code);
  i32 readI32(i32& code);
  u64 readU64(i32& code);
  i64 readI64(i32& code);
  float readF32(i32& code);
  double readF64(i32& code);

 private:
  std::endian order;
};

class iCloneable : public virtual tObject {
 public:
  virtual std::unique_ptr<iCloneable> clone(i32& code) const = 0;
};
class iExternalizable : public virtual tObject {
 public:
  virtual void writeExternal(iObjectWriter& writer, i32& code) const = 0;
  virtual void readExternal(iObjectReader& reader, i32& code) = 0;
};
class iCloneableExternalizable : public virtual iCloneable, public virtual iExternalizable {};
}  // namespace nQXORB100

namespace nQXMXRPCServer100 {
class iNetworkVersion : public virtual nQXORB100::tObject {
 public:
  virtual void queryVersion1(u32& version, i32& code) = 0;
  virtual void queryVersion2(u32& version, i32& code) = 0;
  virtual void getProductString(std::string& product, i32& code) = 0;
};
}  // namespace nQXMXRPCServer100

namespace nQXORB100 {
class tArrayObjectWriter : public iObjectWriter {  // over a growing list of bytes
 public:
  explicit tArrayObjectWriter(std::vector<std::byte>& bytes, std::endian order = std::endian::big)
      : iObjectWriter(order), bytes(bytes) {}
  void writeBytes(std::span<const std::byte> given, i32& code) override;

 private:
  std::vector<std::byte>& bytes;
};

class tArrayObjectReader : public iObjectReader {
 public:
  explicit tArrayObjectReader(std::span<const std::byte> bytes, std::endian order = std::endian::big)
      : iObjectReader(order), bytes(bytes) {}
  void readBytes(std::span<std::byte> wanted, i32& code) override;
  std::size_t bytesLeft() const override { return bytes.size(); }

 private:
  std::span<const std::byte> bytes;  // what is left
};
}  // namespace nQXORB100
