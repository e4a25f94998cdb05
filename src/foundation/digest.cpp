#include "foundation/digest.h"

#include <algorithm>

namespace {
constexpr std::size_t kBlock = 64;
constexpr std::array<u32, 64> kRound{
    0x428A2F98, 0x71374491, 0xB5C0FBCF, 0xE9B5DBA5, 0x3956C25B, 0x59F111F1, 0x923F82A4, 0xAB1C5ED5,
    0xD807AA98, 0x12835B01, 0x243185BE, 0x550C7DC3, 0x72BE5D74, 0x80DEB1FE, 0x9BDC06A7, 0xC19BF174,
    0xE49B69C1, 0xEFBE4786, 0x0FC19DC6, 0x240CA1CC, 0x2DE92C6F, 0x4A7484AA, 0x5CB0A9DC, 0x76F988DA,
    0x983E5152, 0xA831C66D, 0xB00327C8, 0xBF597FC7, 0xC6E00BF3, 0xD5A79147, 0x06CA6351, 0x14292967,
    0x27B70A85, 0x2E1B2138, 0x4D2C6DFC, 0x53380D13, 0x650A7354, 0x766A0ABB, 0x81C2C92E, 0x92722C85,
    0xA2BFE8A1, 0xA81A664B, 0xC24B8B70, 0xC76C51A3, 0xD192E819, 0xD6990624, 0xF40E3585, 0x106AA070,
    0x19A4C116, 0x1E376C08, 0x2748774C, 0x34B0BCB5, 0x391C0CB3, 0x4ED8AA4A, 0x5B9CCA4F, 0x682E6FF3,
    0x748F82EE, 0x78A5636F, 0x84C87814, 0x8CC70208, 0x90BEFFFA, 0xA4506CEB, 0xBEF9A3F7, 0xC67178F2};

void storeBigEndian(auto value, std::byte* to) {
  for (std::size_t i = sizeof(value); i-- > 0; value >>= 8) to[i] = static_cast<std::byte>(value);
}
}  // namespace

void tSHA256::update(std::span<const std::byte> bytes) {
  const std::size_t used = length % kBlock;
  length += bytes.size();
  if (used > 0) {
    const std::size_t taken = std::min(kBlock - used, bytes.size());
    std::copy_n(bytes.begin(), taken, waiting.begin() + used);
    if (used + taken < kBlock) return;
    transform(waiting);
    bytes = bytes.subspan(taken);
  }
  for (; bytes.size() >= kBlock; bytes = bytes.subspan(kBlock)) transform(bytes.first(kBlock));
  std::copy(bytes.begin(), bytes.end(), waiting.begin());
}

tDigest tSHA256::finish() {
  std::array<std::byte, kBlock + 8> padding{std::byte{0x80}};
  const std::size_t zeros = (kBlock + 55 - length % kBlock) % kBlock;  // up to 8 bytes before the end of a block
  storeBigEndian(length * 8, padding.data() + 1 + zeros);
  update(std::span(padding).first(1 + zeros + 8));
  tDigest digest;
  for (std::size_t i = 0; i < hash.size(); ++i) storeBigEndian(hash[i], digest.data() + 4 * i);
  return digest;
}

void tSHA256::transform(std::span<const std::byte> block) {
  std::array<u32, 64> w;
  for (std::size_t i = 0; i < 16; ++i) {
    w[i] = 0;
    for (std::size_t j = 0; j < 4; ++j) w[i] = w[i] << 8 | std::to_integer<u32>(block[4 * i + j]);
  }
  for (std::size_t i = 16; i < 64; ++i) {
    const u32 s0 = std::rotr(w[i - 15], 7) ^ std::rotr(w[i - 15], 18) ^ w[i - 15] >> 3;
    const u32 s1 = std::rotr(w[i - 2], 17) ^ std::rotr(w[i - 2], 19) ^ w[i - 2] >> 10;
    w[i] = w[i - 16] + s0 + w[i - 7] + s1;
  }
  auto [a, b, c, d, e, f, g, h] = hash;
  for (std::size_t i = 0; i < 64; ++i) {
    const u32 s1 = std::rotr(e, 6) ^ std::rotr(e, 11) ^ std::rotr(e, 25);
    const u32 t1 = h + s1 + ((e & f) ^ (~e & g)) + kRound[i] + w[i];
    const u32 s0 = std::rotr(a, 2) ^ std::rotr(a, 13) ^ std::rotr(a, 22);
    const u32 t2 = s0 + ((a & b) ^ (a & c) ^ (b & c));
    h = g;
    g = f;
    f = e;
    e = d + t1;
    d = c;
    c = b;
    b = a;
    a = t1 + t2;
  }
  const std::array<u32, 8> worked{a, b, c, d, e, f, g, h};
  for (std::size_t i = 0; i < hash.size(); ++i) hash[i] += worked[i];
}

std::string toBase64(const tDigest& digest) {
  constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  std::string text;
  u32 bits = 0;
  int count = 0;  // of the lowest bits that are not written yet
  for (const std::byte byte : digest) {
    bits = bits << 8 | std::to_integer<u32>(byte);
    for (count += 8; count >= 6; count -= 6) text += letters[bits >> (count - 6) & 63];
  }
  text += letters[bits << (6 - count) & 63];  // 32 bytes leave 4 bits
  return text + '=';
}
