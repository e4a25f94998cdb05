// The memory of an accessory, as its maker wrote it.
#include "qxmiorlp/accessoryImage.h"

#include <gtest/gtest.h>

#include <random>

#include "tests/qxmior/accessories/images.h"

namespace {
using namespace nOSTRA100;
using modules::accessoryImage, modules::tAccessoryBlock;
// Reading past the end of the image or asking for an entry that is not there ends with this code.
constexpr i32 outOfRange = code::internalInconsistency;

// Parses in its constructor and keeps the status, so a test can compare validity and code
// together. Both are needed: a damaged image can be refused without an error, and a valid one can
// still carry an error about a part of it.
struct tParsed : tAccEEPROMDataRetriever {
  explicit tParsed(const Bytes& image) { parseAccessoryEEPROM(image, status); }
  explicit tParsed(const std::vector<tAccessoryBlock>& blocks)
      : tParsed(accessoryImage(1, accessory::tbR869, 5, "TB", "family", blocks)) {}
  std::pair<bool, i32> outcome() const { return {isValid(), status.code}; }
  Status status;
};
using tOutcome = std::pair<bool, i32>;

// Writes each value with its highest bit first and fills the last byte with zeros; the count in
// front tells how many bits are meant. For example {6, 2}, {6, 11} gives the bits 000010 001011,
// so a count of 12 and the bytes 0x08 and 0xB0.
Bytes bits(std::initializer_list<std::pair<u32, u32>> fields) {  // {width, value}: u16 count, then the bits
  std::vector<bool> stream;
  for (const auto& [width, value] : fields) {
    // Runs from width - 1 down to 0; the test before the decrement keeps the unsigned counter from
    // going below zero in the body.
    for (u32 i = width; i-- > 0;) stream.push_back(value >> i & 1);
  }
  Bytes bytes = bytesOf(static_cast<u16>(stream.size()));
  for (std::size_t i = 0; i < stream.size(); ++i) {
    if (i % 8 == 0) bytes.push_back({});
    if (stream[i]) bytes.back() |= std::byte(0x80 >> i % 8);
  }
  return bytes;
}
// The length goes into one byte and no zero follows, so the text can have at most 255 characters.
Bytes shortText(std::string_view text) {
  Bytes bytes = bytesOf(static_cast<u8>(text.size()));
  for (const char unit : text) bytes.push_back(std::byte(unit));
  return bytes;
}
// The count is given apart from the records and is not checked against them.
tAccessoryBlock configurations(u8 count, const Bytes& records) {
  return {accessoryBlock::calibrationConfigurations, bytesOf(count) + records};
}

TEST(AccessoryMemory, ChecksumsMatchThoseOfTheMaker) {
  const std::string_view digits = "123456789";
  // No data gives 0xFFFF. The digits are the customary sample for comparing checksums.
  EXPECT_EQ(computeAccessoryCrc16({}), 0xFFFF);
  EXPECT_EQ(computeAccessoryCrc16(std::as_bytes(std::span(digits))), 0x52AC);
}

TEST(AccessoryMemory, TellsWhoItIs) {
  Bytes image =
      accessoryImage(7, accessory::tbR814, 0x12345678, std::string_view("TB\0x", 4), "PXIe QV 32-chan filtered AI");
  // Offset 22 holds the module requirement and 24 the wish to notify the driver. Both belong to
  // the header, so its checksum has to be made anew by seal or the image would be refused.
  patch(image, 22, u16{3});
  patch(image, 24, u8{1});
  seal(image, 0);
  const tParsed parsed(image);
  EXPECT_EQ(parsed.outcome(), tOutcome(true, 0));
  EXPECT_EQ(parsed.vendorID, 7);
  EXPECT_EQ(parsed.productID, accessory::tbR814);
  EXPECT_EQ(parsed.identificationNumber, 0x12345678u);
  EXPECT_EQ(parsed.moduleRequirement, 3);
  EXPECT_TRUE(parsed.notifiesDriver);
  // The name was stored with four characters, but it ends at the zero among them.
  EXPECT_EQ(parsed.accessoryName, "TB");
  EXPECT_EQ(parsed.moduleFamily, "PXIe QV 32-chan filtered AI");
}

TEST(AccessoryMemory, RefusesDamagedImages) {
  const std::vector<tAccessoryBlock> blocks{{accessoryBlock::connectionCounter, Bytes(5 + 6)},
                                            scalingList(1, linear(0, 2, -1, 1))};
  const Bytes sound = accessoryImage(1, accessory::tbR869, 5, "TB", "family", blocks);
  // A block has its length at offset 0 and the place of the next block at offset 4. The header
  // does the same, so the chain starts with the word at 4 and leads to the counter and then to the
  // scaling.
  const u16 counter = wordAt(sound, 4), scaling = wordAt(sound, counter + 4u);
  // Damage that is followed by seal gets past the checksum and reaches the check that the case is
  // about; without seal it may be the checksum that refuses. The expected outcomes keep apart a
  // plain refusal, a refusal with an error, and a header that stays valid although its name runs
  // past the end.
  const struct {
    const char* name;
    std::function<void(Bytes&)> damage;
    tOutcome expected;
  } cases[] = {
      {"none", [](Bytes&) {}, {true, 0}},
      {"header too short", [](Bytes& i) { patch(i, 0, u16{1}); }, {false, 0}},
      {"header too long", [](Bytes& i) { patch(i, 0, u16{1025}); }, {false, 0}},
      {"header beyond the end", [](Bytes& i) { patch(i, 0, u16{1024}); }, {false, outOfRange}},
      {"checksum of the header", [](Bytes& i) { patch(i, 16, u8{1}); }, {false, 0}},
      {"checksum of a block", [&](Bytes& i) { patch(i, counter + 7u, u8{1}); }, {false, 0}},
      {"unknown block, beyond the end",
       [&](Bytes& i) { patch(i, scaling + 2u, u16{0x6364}), patch(i, scaling, u16{1024}); },
       {false, 0}},
      {"next block beyond the end",
       [&](Bytes& i) { patch(i, scaling + 4u, u16{1022}), seal(i, scaling); },
       {false, outOfRange}},
      {"blocks in a circle",
       [&](Bytes& i) { patch(i, scaling + 4u, counter), seal(i, scaling); },
       {false, code::accessoryFormatInvalid}},
      {"more entries than there are",
       [&](Bytes& i) { patch(i, scaling + 6u, u16{65535}), seal(i, scaling); },
       {false, outOfRange}},
      {"name longer than the image", [](Bytes& i) { patch(i, 25, u16{1000}), seal(i, 0); }, {true, outOfRange}},
      {"newer format", [](Bytes& i) { patch(i, 14, u16{2}), seal(i, 0); }, {false, code::accessoryDataInvalid}},
      {"empty", [](Bytes& i) { i.clear(); }, {false, outOfRange}},
      {"one byte", [](Bytes& i) { i.resize(1); }, {false, outOfRange}},
  };
  for (const auto& test : cases) {
    // Each case starts from a fresh copy, so no damage adds to another.
    Bytes image = sound;
    test.damage(image);
    EXPECT_EQ(tParsed(image).outcome(), test.expected) << test.name;
  }
}

// The limit holds for both versions, but the counter is read only with version 1. With 100 blocks
// it has a value although the image is refused, since blocks are taken in while the chain is
// followed.
TEST(AccessoryMemory, FollowsAtMost99Blocks) {
  for (const u32 count : {99u, 100u}) {
    for (const u16 version : {u16{0}, u16{1}}) {
      SCOPED_TRACE(testing::Message() << count << ' ' << version);
      const std::vector<tAccessoryBlock> blocks(count, {accessoryBlock::connectionCounter, {}});
      Bytes image = accessoryImage(1, 2, 3, "", "", blocks);
      patch(image, 14, version);
      seal(image, 0);
      const tParsed parsed(image);
      EXPECT_EQ(parsed.outcome(), count == 99 ? tOutcome(true, 0) : tOutcome(false, code::accessoryFormatInvalid));
      EXPECT_EQ(parsed.connectionCounter.has_value(), version == 1);
    }
  }
}

// The forward list holds the coefficients from the constant upwards. Channel 0 is y = 1 - 2x,
// which turned round is x = 0.5 - 0.5y; channel 1 has the same numbers with the two directions
// exchanged. The falling slope makes both inverted. The cold junction map sends channel 0 to entry
// 5 and channel 1 to entry 4; the index counts from entry 4, the first sensor, hence 1 and 0.
TEST(AccessoryMemory, ReadsTheScalingOfEachChannel) {
  const Bytes sensor = bytesOf(u8{2}, u8{0}, u8{3}, 1.f, 2.f, 3.f, 4.f);
  // Kind 3 comes out as kind 0, and a count of -7 gives empty lists without an error.
  const Bytes unscaled = bytesOf(u8{3}, u8{0}, u8{0}), negative = bytesOf(u8{4}, u8{0}, i8{-7});
  tParsed parsed(std::vector{
      scalingList(6, linear(1, -2, -10, 10) + linear(1, -2, 0, 0, 1) + unscaled + negative + sensor + sensor),
      {accessoryBlock::coldJunctionMap, bytesOf(u16{2}, u8{5}, u8{4})}});
  ASSERT_EQ(parsed.outcome(), tOutcome(true, 0));
  using List = std::vector<f64>;
  const struct {
    u32 kind;
    List forward, reverse;
    bool isInverted, hasColdJunction;
    u8 coldJunction;
  } expected[] = {{1, {1, -2}, {0.5, -0.5}, true, true, 1},
                  {1, {0.5, -0.5}, {1, -2}, true, true, 0},
                  {0, {}, {}, false, false, 0},
                  {4, {}, {}, false, false, 0},
                  {2, {1, 2, 3, 4}, {}, false, false, 0},
                  {2, {1, 2, 3, 4}, {}, false, false, 0}};
  for (u32 i = 0; i < std::size(expected); ++i) {
    SCOPED_TRACE(i);
    auto* entry = parsed.getCoefficientEntry(i, parsed.status);
    ASSERT_TRUE(entry);
    // The lists are compared only after this call, which works them out from the parsed entry.
    entry->computeScalingLists(parsed.status);
    EXPECT_EQ(parsed.status.code, 0);
    EXPECT_EQ(entry->kind, expected[i].kind);
    EXPECT_EQ(entry->forward, expected[i].forward);
    EXPECT_EQ(entry->reverse, expected[i].reverse);
    EXPECT_EQ(entry->isInverted, expected[i].isInverted);
    EXPECT_EQ(entry->hasColdJunction, expected[i].hasColdJunction);
    EXPECT_EQ(entry->coldJunctionIndex, expected[i].coldJunction);
  }
  EXPECT_EQ(parsed.getCoefficientEntry(0, parsed.status)->maximum, 10);
  // There are six entries, so 6 is the first index past them and gives null with an error.
  EXPECT_EQ(parsed.getCoefficientEntry(6, parsed.status), nullptr);
  EXPECT_EQ(parsed.status.code, outOfRange);
}

// Some entries are refused while the image is parsed, others only when the lists are computed, so
// each case has an outcome for both. A slope of 0 parses well but cannot be turned round. After a
// failure neither list may be half filled.
TEST(AccessoryMemory, RefusesScalingsThatMakeNoSense) {
  const struct {
    Bytes entry;
    tOutcome parsed;
    i32 computed;
  } cases[] = {
      {bytesOf(u8{1}, u8{0}, u8{2}, 0.f, 1.f, 2.f), {false, 0}, outOfRange},
      {bytesOf(u8{2}, u8{1}, u8{3}, 0.f, 1.f, 2.f, 3.f), {false, 0}, outOfRange},
      {linear(1, 0, 0, 0), {true, 0}, code::dataFormatInvalid},  // no way back
      {linear(1, 1, 0, 0, 2), {true, 0}, code::accessoryFormatInvalid},
      {bytesOf(u8{3}, u8{0}, u8{1}, 0.f, 1.f), {true, 0}, code::accessoryFormatInvalid},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    tParsed parsed(std::vector{scalingList(1, test.entry)});
    EXPECT_EQ(parsed.outcome(), test.parsed);
    if (auto* entry = parsed.getCoefficientEntry(0, parsed.status)) {
      entry->computeScalingLists(parsed.status);
      EXPECT_TRUE(entry->forward.empty() && entry->reverse.empty());
    }
    EXPECT_EQ(parsed.status.code, test.computed);
  }
  const tAccessoryBlock map{accessoryBlock::coldJunctionMap, bytesOf(u16{1}, u8{0})};
  EXPECT_EQ(tParsed(std::vector{map, scalingList(2, linear(0, 1, 0, 0) + linear(0, 1, 0, 0))}).outcome(),
            tOutcome(false, outOfRange));
}

TEST(AccessoryMemory, DecodesConfigurations) {
  // The first six bits of a step are its kind. Kind 0 goes on with two elements, 11 and 12, a
  // pattern of 4 bits, the ratio 2 and then the pattern itself. Kind 1 has one element, 63, and a
  // single bit; kind 2 stands alone; kind 3 carries 200 in eight bits. That makes four steps.
  const Bytes steps = bits({{6, 0},
                            {6, 2},
                            {6, 11},
                            {6, 12},
                            {6, 4},
                            {6, 2},
                            {4, 0b1011},  // pattern with ratio
                            {6, 1},
                            {6, 1},
                            {6, 63},
                            {1, 1},
                            {6, 2},
                            {6, 3},
                            {8, 200}});
  tParsed parsed(std::vector{configurations(
      3, shortText("default") + bytesOf(u8{4}) + bits({{6, 2}}) + shortText("list") + bytesOf(u8{1}) +
             shortText("ai0:1,ai7") + steps + shortText("range") + bytesOf(u8{2}) + shortText("ai4:7") + bits({}))});
  const auto* data = parsed.getCalAccessoryData(parsed.status);
  ASSERT_EQ(parsed.outcome(), tOutcome(true, 0));
  ASSERT_EQ(data->size(), 3u);
  const auto& [byDefault, list, range] = std::tie((*data)[0], (*data)[1], (*data)[2]);
  EXPECT_EQ(byDefault.name, u"default");
  EXPECT_TRUE(byDefault.flags & byDefault.isCounted);
  EXPECT_EQ(byDefault.steps.at(0).kind, 2);
  // With flag 1 the text is a list and its ranges are spread out, so "ai0:1,ai7" gives three
  // channels. With flag 2 the range stays one name and only its four channels are counted.
  EXPECT_EQ(list.channels, (std::vector<Wide>{u"ai0", u"ai1", u"ai7"}));
  ASSERT_EQ(list.steps.size(), 4u);
  EXPECT_EQ(list.steps[0].elements, (std::vector<u8>{11, 12}));
  EXPECT_EQ(list.steps[0].ratioDivisor, 2u);
  EXPECT_EQ(list.steps[0].pattern, (std::vector<u32>{1, 0, 1, 1}));
  EXPECT_EQ(list.steps[1].elements, (std::vector<u8>{63}));
  EXPECT_EQ(list.steps[3].value, 200u);
  EXPECT_EQ(range.channels, std::vector<Wide>{u"ai4:7"});
  EXPECT_EQ(range.channelCount, 4u);
  // Channels are found whatever their case. The range ai4:7 does not contain AI1, and the default
  // entry names no channels.
  EXPECT_EQ(collectMatchingEntryNames(*data, u"AI1"), std::vector<Wide>{u"list"});
}

TEST(AccessoryMemory, RefusesDamagedConfigurations) {
  const auto record = [](u8 flags, const Bytes& steps) { return shortText("x") + bytesOf(flags) + steps; };
  // An unknown step does not cost the records behind it, as the count of bits tells where each one
  // ends: both entries stay. An unknown mode does end the list, so only the entry before it
  // remains. A ratio has to divide the length of the pattern: 3 by 2 leaves a rest, and 0 cannot
  // divide at all.
  const struct {
    const char* name;
    u8 count;
    Bytes records;
    tOutcome expected;
    std::size_t entries;
  } cases[] = {
      {"bits end within a step", 1, record(0, bits({{5, 1}})), {true, code::accessoryFormatInvalid}, 0},
      {"more bits than bytes", 1, record(0, bytesOf(u16{65535})), {false, outOfRange}, 0},
      {"unknown step", 2, record(0, bits({{6, 2}, {6, 4}, {6, 2}})) + record(0, bits({{6, 2}})), {false, 0}, 2},
      {"ratio that leaves a rest", 1, record(0, bits({{6, 0}, {6, 1}, {6, 9}, {6, 3}, {6, 2}, {6, 2}})), {false, 0}, 1},
      {"ratio by nothing", 1, record(0, bits({{6, 0}, {6, 1}, {6, 9}, {6, 3}, {6, 0}, {6, 2}})), {false, 0}, 1},
      {"unknown mode", 2, record(0, bits({})) + record(3, bits({})), {false, 0}, 1},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.name);
    tParsed parsed(std::vector{configurations(test.count, test.records)});
    const auto* data = parsed.getCalAccessoryData(parsed.status);
    EXPECT_EQ(parsed.outcome(), test.expected);
    // Where the block gives no configurations the pointer may be null, which counts as none.
    EXPECT_EQ(data ? data->size() : 0, test.entries);
  }
}

// Damages a sound image at random, 40000 times, and uses all that was parsed. The loop itself
// checks no result; it is enough that each round comes to its end.
TEST(AccessoryMemory, SurvivesAnything) {
  const std::vector<tAccessoryBlock> blocks{
      {accessoryBlock::connectionCounter, Bytes(5 + 12)},
      scalingList(3, linear(1, 2, -3, 4) + linear(1, 2, 3, 4, 1) + bytesOf(u8{2}, u8{0}, u8{3}, 1.f, 2.f, 3.f, 4.f)),
      {accessoryBlock::coldJunctionMap, bytesOf(u16{2}, u8{2}, u8{2})},
      configurations(2, shortText("a") + bytesOf(u8{1}) + shortText("ai0:3") +
                            bits({{6, 0}, {6, 2}, {6, 1}, {6, 2}, {6, 2}, {6, 1}, {4, 5}, {6, 3}, {8, 9}}) +
                            shortText("b") + bytesOf(u8{0}) + bits({{6, 2}}))};
  const Bytes sound = accessoryImage(1, accessory::tbR869, 5, "TB", "family", blocks);
  // Follows the chain from the header until a next of 0. The places are taken from the sound
  // image, so they stay right when the copy has its links damaged.
  std::vector<std::size_t> starts{0};
  while (const u16 next = wordAt(sound, starts.back() + 4)) starts.push_back(next);
  // The end of the last block, so the damage falls on bytes that are in use and not on the empty
  // rest.
  const std::size_t used = starts.back() + wordAt(sound, starts.back());

  // The fixed seed makes a failing round come again in the next run.
  std::mt19937 random(8);
  const auto below = [&](std::size_t limit) { return random() % limit; };
  u32 parsedWell = 0;
  for (u32 round = 0; round < 40000; ++round) {
    Bytes image = sound;
    for (std::size_t i = 1 + below(6); i > 0; --i) {
      const std::size_t at = below(used);
      // Two times out of three a whole byte is replaced, else a single bit is flipped, which keeps
      // values close to the sound ones.
      image[at] = below(3) ? std::byte(random()) : image[at] ^ std::byte(1u << below(8));
    }
    for (const std::size_t block : starts) {  // else the checksums would keep everything out
      // The length may have been damaged itself, so it is read again and has to lie within the
      // image before seal relies on it.
      if (const u32 length = wordAt(image, block); length >= 2 && block + length <= image.size()) seal(image, block);
    }
    // One round in twenty also cuts the image short, after sealing, so lengths and links point
    // past its end.
    if (below(20) == 0) image.resize(below(image.size()));
    tParsed parsed(image);
    Status status;
    const auto* data = parsed.getCalAccessoryData(status);
    parsedWell += parsed.isValid() && data;
    // There is no count to ask for; the first index past the entries gives null and ends the loop.
    // Each entry has its own status, so an error in one does not spoil the next.
    for (u32 i = 0;; ++i) {
      Status own;
      auto* entry = parsed.getCoefficientEntry(i, own);
      if (!entry) break;
      entry->computeScalingLists(own);
    }
  }
  // If no round parsed well, the loop would have tried little more than the refusals.
  EXPECT_GT(parsedWell, 0u);
}
}  // namespace
