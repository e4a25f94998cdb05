#pragma once
// SHA-256 and the Base64 text of its result.
#include "platform/types.h"

using tDigest = std::array<std::byte, 32>;

class tSHA256 {
 public:
  void update(std::span<const std::byte> bytes);
  tDigest finish();  // call it once

 private:
  void transform(std::span<const std::byte> block);
  std::array<u32, 8> hash{0x6A09E667, 0xBB67AE85, 0x3C6EF372, 0xA54FF53A,
                          0x510E527F, 0x9B05688C, 0x1F83D9AB, 0x5BE0CD19};
  u64 length = 0;                     // bytes so far
  std::array<std::byte, 64> waiting;  // the first length % 64 of them wait for a whole block
};

std::string toBase64(const tDigest& digest);
