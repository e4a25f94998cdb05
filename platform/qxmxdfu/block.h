#pragma once
// Parameter blocks of commands.
#include "platform/qxmdbgu/status.h"

namespace nQXMRL100 {
class tDelegatingControlParameterBlock : public nQXORB100::iObjectWriter, public nQXORB100::iObjectReader {
 public:  // little-endian, no gaps, texts as u32 count and units
  void writeBytes(std::span<const std::byte> bytes, i32& code) override;
  void readBytes(std::span<std::byte> bytes, i32& code) override;
  std::size_t bytesLeft() const override;
  std::byte* getBufferPtr(i32& code);
  u32 getSize() const;

 protected:
  tDelegatingControlParameterBlock() : iObjectWriter(std::endian::little), iObjectReader(std::endian::little) {}
};
class tFixedSizeControlParameterBlock : public tDelegatingControlParameterBlock {
 public:
  explicit tFixedSizeControlParameterBlock(u32 size);       // own buffer, all zero
  tFixedSizeControlParameterBlock(void* buffer, u32 size);  // over the caller's buffer
};
class tGrowableControlParameterBlock : public tDelegatingControlParameterBlock {};  // grows as it is written
}  // namespace nQXMRL100
using Block = nQXMRL100::tDelegatingControlParameterBlock;
