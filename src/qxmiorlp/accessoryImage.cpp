/*
 * Decodes the memory image of an accessory into header fields, channel scalings and calibration
 * configurations. parseAccessoryEEPROM() copies the bytes, checks the header and follows a chain
 * of blocks, each with its own checksum. Configurations are only located then and decoded at the
 * first request, from the copy. Two signals run side by side: the valid flag says whether the
 * image makes sense, while the status carries errors, and some malformed content clears the flag
 * without raising anything.
 */
#include "qxmiorlp/accessoryImage.h"

#include <algorithm>
#include <cstring>

#include "foundation/folding.h"
#include "foundation/text.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/channelLists.h"

namespace nOSTRA100 {
namespace {
constexpr char kSource[] = "tAccEEPROMDataRetriever";

// All offsets and lengths in the image are words of 16 bits.
constexpr u32 kLargestBlock = 1024, kCrcSize = sizeof(u16);
constexpr u32 kMostBlocks = 99;
// The first offset lies in the header, the other two count from the start of a block, which has
// its length at 0 and its type at 2.
constexpr u32 kFirstBlock = 4, kNextBlock = 4, kPayload = 6;
constexpr u16 kNewestFormat = 1;

constexpr std::array<u16, 256> kCrcTable = [] {
  std::array<u16, 256> table{};
  for (u32 i = 0; i < table.size(); ++i) {
    // Bits shifted beyond the sixteenth stay in the wider variable and are cut off by the cast.
    // For i = 1 the set bit reaches 0x8000 after seven shifts, and the eighth gives 0x8005.
    u32 crc = i << 8;
    for (int bit = 0; bit < 8; ++bit) crc = (crc << 1) ^ (crc & 0x8000 ? 0x8005 : 0);
    table[i] = static_cast<u16>(crc);
  }
  return table;
}();

class tBitReader {  // most significant bit first
 public:
  tBitReader(std::span<const std::byte> bytes, u32 bits) : bytes(bytes), bits(bits) {}
  bool isAtEnd() const { return position == bits; }
  u32 read(u32 count, Status& status) {
    u32 value = 0;
    for (; count > 0 && status.isNotFatal(); --count) {
      if (isAtEnd()) {
        raise(status, {code::accessoryFormatInvalid, "tBitReader"});
        return 0;
      }
      // The first bits read end up highest: from the byte 0xB0, reading 3 bits gives 5 and 2 more
      // give 2. A failed read returns 0, which callers use as a harmless count.
      value = value << 1 | (std::to_integer<u32>(bytes[position / 8]) >> (7 - position % 8) & 1);
      ++position;
    }
    return value;
  }

 private:
  std::span<const std::byte> bytes;
  u32 bits, position = 0;
};
}  // namespace

// A zero byte follows every byte of the data.
u16 computeAccessoryCrc16(std::span<const std::byte> bytes) {
  // Empty input returns this start value.
  u16 crc = 0xFFFF;
  for (const std::byte byte : bytes) {
    for (const u8 step : {std::to_integer<u8>(byte), u8{0}}) {
      crc = static_cast<u16>(kCrcTable[(crc >> 8) ^ step] ^ (crc << 8));
    }
  }
  return crc;
}

void tAccChannelScaling::computeScalingLists(Status& status) {
  if (status.isFatal() || isComputed) return;
  const std::vector<f64> given(coefficients.begin(), coefficients.end());
  if (kind == linear && !given.empty()) {
    // A slope of 0 has no inverse and would divide by zero below.
    if (given.size() != 2 || given[1] == 0) return raise(status, {code::dataFormatInvalid, kSource});
    if (direction > 1) return raise(status, {code::accessoryFormatInvalid, kSource});
    // Solves y = a + b * x for x: {10, 2} becomes {-5, 0.5}. Direction 1 means that the stored
    // pair is already the inverse, so the two lists trade places.
    const std::vector<f64> inverse{-given[0] / given[1], 1 / given[1]};
    forward = direction == 0 ? given : inverse;
    reverse = direction == 0 ? inverse : given;
    isInverted = given[1] < 0;
  } else if (kind == polynomial && !given.empty()) {
    if (given.size() != 4 && given.size() != 5) return raise(status, {code::dataFormatInvalid, kSource});
    forward = given;
  } else if (kind != none && !given.empty()) {
    return raise(status, {code::accessoryFormatInvalid, kSource});
  }
  // Reached only without an error, so a refused entry is examined again at the next call.
  isComputed = true;
}

std::vector<Wide> collectMatchingEntryNames(const tCalAccessoryData& data, const Wide& channel) {
  std::vector<Wide> names;
  for (const tCalAccessoryConfiguration& entry : data) {
    const auto isWanted = [&](const Wide& name) { return compareFoldedWide(name, channel) == 0; };
    // An entry is named once however many of its channels match. One with a channel range holds
    // the range as a single text, so only that same text matches it.
    if (std::ranges::any_of(entry.channels, isWanted)) names.push_back(entry.name);
  }
  return names;
}

template <class T>
T tAccEEPROMDataRetriever::read(u32 offset, Status& status) {
  // No accessory uses the last bytes of its memory for a longer number.
  const u64 end = u64{offset} + (sizeof(T) > 1 ? sizeof(T) : 0);
  T value{};
  // The comparison is strict: in an image of 100 bytes a u16 can start at 97 but not at 98, while
  // a single byte can still be read at 99.
  if (end < image.size()) {
    std::memcpy(&value, image.data() + offset, sizeof value);
  } else {
    valid = false;
    raise(status, {code::internalInconsistency, kSource});
  }
  return value;
}

template <class T>
std::string tAccEEPROMDataRetriever::readText(u32& cursor, Status& status) {
  const u32 length = read<T>(cursor, status), start = cursor + sizeof(T);
  if (start + length > image.size()) raise(status, {code::internalInconsistency, kSource});
  if (status.isFatal()) return {};
  // The cursor passes the full stored length, even if the text returned ends earlier at a zero
  // byte; the next field starts after the padding.
  cursor = start + length;
  const std::string text(reinterpret_cast<const char*>(image.data()) + start, length);
  return text.substr(0, text.find('\0'));
}

bool tAccEEPROMDataRetriever::isBlockValid(u32 offset, Status& status) {
  const u32 length = read<u16>(offset, status);
  // The lower limit keeps the subtraction below from wrapping.
  if (length < kCrcSize || length > kLargestBlock) valid = false;
  if (status.isFatal() || !valid) return false;
  // The length includes the checksum: a block of 20 bytes at 100 has it at 118, computed over 100
  // to 117.
  const u32 end = offset + length - kCrcSize;
  const u16 stored = read<u16>(end, status);
  if (valid) valid = stored == computeAccessoryCrc16(std::span(image).subspan(offset, end - offset));
  return valid;
}

void tAccEEPROMDataRetriever::parseAccessoryEEPROM(std::span<const std::byte> bytes, Status& status) {
  *this = {};
  if (status.isFatal()) return;
  image.assign(bytes.begin(), bytes.end());
  // Set before any check, because the checks only ever clear it.
  valid = true;
  parseHeader(status);
  if (!valid || status.isFatal()) return;
  u32 blocks = 0;
  for (u32 block = read<u16>(kFirstBlock, status); block != 0 && status.isNotFatal();
       block = read<u16>(block + kNextBlock, status)) {
    // Blocks of an older format are walked but not decoded.
    if (formatVersion == kNewestFormat) parseBlock(block, status);
    if (!valid) return;
    // A chain that loops back would never reach the closing 0. 99 blocks pass, the hundredth
    // raises the error.
    if (++blocks > kMostBlocks) {
      valid = false;
      return raise(status, {code::accessoryFormatInvalid, kSource});
    }
  }
}

void tAccEEPROMDataRetriever::parseHeader(Status& status) {
  if (!isBlockValid(0, status)) return;
  vendorID = read<u16>(6, status);
  productID = read<u16>(8, status);
  formatVersion = read<u16>(14, status);
  identificationNumber = read<u32>(16, status);
  moduleRequirement = read<u16>(22, status);
  notifiesDriver = read<u8>(24, status) != 0;
  u32 cursor = 25;
  accessoryName = readText<u16>(cursor, status);
  moduleFamily = readText<u16>(cursor, status);
  if (status.isFatal() || formatVersion <= kNewestFormat) return;
  valid = false;
  raise(status, {code::accessoryDataInvalid, kSource});
}

void tAccEEPROMDataRetriever::parseBlock(u32 offset, Status& status) {
  switch (read<u16>(offset + 2, status)) {
    case accessoryBlock::connectionCounter:
      if (isBlockValid(offset, status)) connectionCounter = offset;
      return;
    case accessoryBlock::scalingList:
      return parseScalingList(offset, status);
    case accessoryBlock::coldJunctionMap:
      return parseColdJunctionMap(offset, status);
    case accessoryBlock::calibrationConfigurations:
      // The first configuration block counts, whereas a later connection counter or scaling list
      // replaces the earlier one. A damaged duplicate still makes the image invalid.
      if (isBlockValid(offset, status) && configurationBlock == 0) configurationBlock = offset;
      return;
    default:
      valid = false;
  }
}

void tAccEEPROMDataRetriever::parseScalingList(u32 block, Status& status) {
  if (!isBlockValid(block, status)) return;
  const u32 count = read<u16>(block + kPayload, status);
  scalings.clear();
  channelEntries = 0;
  u32 cursor = block + kPayload + sizeof(u16);
  while (scalings.size() < count && valid && status.isNotFatal()) {
    tAccChannelScaling entry;
    entry.kind = read<u8>(cursor, status);
    entry.direction = read<u8>(cursor + 1, status);
    const i32 highest = static_cast<i8>(read<u8>(cursor + 2, status));
    cursor += 3;
    // Fixes the entry sizes: a polynomial has 3 + 4 * 4 = 19 bytes, a linear entry 3 + 2 * 4 + 2 *
    // 4 = 19 with its limits.
    if ((entry.kind == entry.polynomial && (entry.direction != 0 || highest != 3)) ||
        (entry.kind == entry.linear && highest != 1)) {
      valid = false;
      return;
    }
    if (entry.kind != entry.polynomial) ++channelEntries;
    if (highest == 0) entry.kind = entry.none;
    const auto take = [&] {
      const u32 bits = read<u32>(cursor, status);
      cursor += sizeof bits;
      return std::bit_cast<f32>(bits);
    };
    if (entry.kind != entry.none) {
      for (i32 i = 0; i <= highest; ++i) entry.coefficients.push_back(take());
    }
    if (entry.kind == entry.linear) {
      entry.minimum = take();
      entry.maximum = take();
    }
    if (valid) scalings.push_back(std::move(entry));
  }
}

void tAccEEPROMDataRetriever::parseColdJunctionMap(u32 block, Status& status) {
  if (!isBlockValid(block, status)) return;
  const u32 count = read<u16>(block + kPayload, status);
  // Compared with the scalings read so far, so the scaling list has to come earlier in the chain.
  if (count >= scalings.size()) {
    valid = false;
    return raise(status, {code::internalInconsistency, kSource});
  }
  for (u32 i = 0; i < count; ++i) {
    const u8 sensor = read<u8>(block + kPayload + sizeof(u16) + i, status);  // its place in the whole list
    scalings[i].hasColdJunction = true;
    // Turns the place in the whole list into one among the sensors: with 32 channel entries, 34
    // becomes 2.
    scalings[i].coldJunctionIndex = static_cast<u8>(sensor - channelEntries);
  }
}

tAccChannelScaling* tAccEEPROMDataRetriever::getCoefficientEntry(u32 index, Status& status) {
  if (status.isFatal()) return nullptr;
  if (index < scalings.size()) return &scalings[index];
  raise(status, {code::internalInconsistency, kSource});
  return nullptr;
}

const tCalAccessoryData* tAccEEPROMDataRetriever::getCalAccessoryData(Status& status) {
  if (status.isFatal()) return nullptr;
  if (!configurations && configurationBlock != 0) {
    // Decoded into a local first, so that a failure keeps nothing and the next call tries again.
    // Without a configuration block the result is null and no error.
    tCalAccessoryData decoded = decodeConfigurations(status);
    if (status.isFatal()) return nullptr;
    configurations = std::move(decoded);
  }
  return configurations ? &*configurations : nullptr;
}

tCalAccessoryData tAccEEPROMDataRetriever::decodeConfigurations(Status& status) {
  tCalAccessoryData data;
  u32 cursor = configurationBlock + kPayload;
  const u32 count = read<u8>(cursor++, status);
  while (data.size() < count && status.isNotFatal()) {
    tCalAccessoryConfiguration entry;
    entry.name = nString::narrowToWideString(readText<u8>(cursor, status));
    entry.flags = read<u8>(cursor++, status);
    const u32 mode = entry.flags & entry.modeMask;
    if (mode == entry.modeMask) {
      valid = false;
      return data;
    }
    if (mode != 0) {
      const Wide channels = nString::narrowToWideString(readText<u8>(cursor, status));
      nQXMSAI100::parseColonSyntaxStringToVectorW(channels, entry.channels, status);
      entry.channelCount = static_cast<u32>(entry.channels.size());
      // The parsed list was needed for the count only; the range itself is kept as written.
      if (mode == entry.channelRange) entry.channels = {channels};
    }
    const u32 bits = read<u16>(cursor, status);
    cursor += sizeof(u16);
    entry.steps = decodeSteps(cursor, bits, status);
    // Steps are packed in bits but end on a whole byte: 13 bits take 2 bytes.
    cursor += (bits + 7) / 8;
    data.push_back(std::move(entry));
  }
  return data;
}

std::vector<tCalAccessoryStep> tAccEEPROMDataRetriever::decodeSteps(u32 offset, u32 bits, Status& status) {
  enum eKind { patternWithRatio, pattern, marker, value, unknown };
  const u32 size = (bits + 7) / 8;
  if (offset + size > image.size()) {
    valid = false;
    raise(status, {code::internalInconsistency, kSource});
  }
  if (status.isFatal()) return {};
  tBitReader stream({image.data() + offset, size}, bits);
  std::vector<tCalAccessoryStep> steps;
  while (!stream.isAtEnd() && status.isNotFatal()) {
    tCalAccessoryStep step;
    step.kind = static_cast<i32>(stream.read(6, status));
    if (step.kind >= unknown) {
      valid = false;
      return steps;
    }
    if (step.kind == patternWithRatio || step.kind == pattern) {
      step.elements.resize(stream.read(6, status));
      for (u8& element : step.elements) element = static_cast<u8>(stream.read(6, status));
      std::size_t length = step.elements.size();
      if (step.kind == patternWithRatio) {
        const u32 factor = stream.read(6, status);
        step.ratioDivisor = stream.read(6, status);
        const bool isDivisible = step.ratioDivisor != 0 && factor % step.ratioDivisor == 0;
        if (!isDivisible && status.isNotFatal()) valid = false;
        // 3 elements with factor 4 and divisor 2 give 6 pattern bits. A divisor of 0 is caught
        // before the remainder is taken.
        length = isDivisible ? length * (factor / step.ratioDivisor) : 0;
      }
      step.pattern.resize(length);
      for (u32& bit : step.pattern) bit = stream.read(1, status);
    }
    if (step.kind == value) step.value = stream.read(8, status);
    steps.push_back(std::move(step));
  }
  return steps;
}
}  // namespace nOSTRA100
