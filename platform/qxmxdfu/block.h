#pragma once
// Parameter blocks of commands.
#include "platform/qxmdbgu/status.h"

namespace nQXMRL100 {
// Little-endian, no gaps, texts as u32 count and units. Writing and reading have a position each, so the receiver reads
// what the sender wrote and the sender reads the reply from its beginning.
class tDelegatingControlParameterBlock : public nQXORB100::iObjectWriter, public nQXORB100::iObjectReader {
 public:
  tDelegatingControlParameterBlock(const tDelegatingControlParameterBlock&) = delete;
  void writeBytes(std::span<const std::byte> given, i32& code) override;
  void readBytes(std::span<std::byte> wanted, i32& code) override;
  std::size_t bytesLeft() const override { return bytes.size() - readAt; }
  std::byte* getBufferPtr(i32& code) { return code < 0 ? nullptr : bytes.data(); }
  u32 getSize() const { return static_cast<u32>(bytes.size()); }

 protected:
  tDelegatingControlParameterBlock(std::vector<std::byte> buffer, bool grows)
      : iObjectWriter(std::endian::little),
        iObjectReader(std::endian::little),
        own(std::move(buffer)),
        bytes(own),
        grows(grows) {}
  explicit tDelegatingControlParameterBlock(std::span<std::byte> buffer)
      : iObjectWriter(std::endian::little), iObjectReader(std::endian::little), bytes(buffer) {}

 private:
  std::vector<std::byte> own;
  std::span<std::byte> bytes;  // own or the caller's
  std::size_t writeAt = 0, readAt = 0;
  bool grows = false;
};
class tFixedSizeControlParameterBlock : public tDelegatingControlParameterBlock {
 public:
  explicit tFixedSizeControlParameterBlock(u32 size)  // own buffer, all zero
      : tDelegatingControlParameterBlock(std::vector<std::byte>(size), false) {}
  tFixedSizeControlParameterBlock(void* buffer, u32 size)  // over the caller's buffer
      : tDelegatingControlParameterBlock(std::span(static_cast<std::byte*>(buffer), size)) {}
};
class tGrowableControlParameterBlock : public tDelegatingControlParameterBlock {  // grows as it is written
 public:
  tGrowableControlParameterBlock() : tDelegatingControlParameterBlock({}, true) {}
};
}  // namespace nQXMRL100
using Block = nQXMRL100::tDelegatingControlParameterBlock;
