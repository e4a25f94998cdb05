/*
 * Copies bytes into and out of a command's buffer, moving the write or read position on by the
 * count copied.
 */
#include "platform/qxmxdfu/block.h"

#include <algorithm>

#include "platform/names.h"

namespace nQXMRL100 {
void tDelegatingControlParameterBlock::writeBytes(std::span<const std::byte> given, i32& code) {
  if (code < 0) return;
  // With 8 bytes and writeAt 6, a write of 4 exceeds the 2 left. A fixed block then fails without
  // writing a part.
  if (given.size() > bytes.size() - writeAt) {
    if (!grows) {
      code = code::outsideTable;
      return;
    }
    own.resize(writeAt + given.size());
    // Resizing may move the buffer, so the span is set again; pointers from getBufferPtr are stale
    // after that.
    bytes = own;
  }
  std::ranges::copy(given, bytes.begin() + static_cast<std::ptrdiff_t>(writeAt));
  writeAt += given.size();
}

void tDelegatingControlParameterBlock::readBytes(std::span<std::byte> wanted, i32& code) {
  if (code < 0) return;
  const std::size_t count = std::min(wanted.size(), bytesLeft());
  std::ranges::copy(bytes.subspan(readAt, count), wanted.begin());
  readAt += count;
  // A short read delivers what is left, and a warning already in code is kept.
  if (count < wanted.size() && code == 0) code = code::endOfData;
}
}  // namespace nQXMRL100
