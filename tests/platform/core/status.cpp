// The status and the report that an error carries.
#include <gtest/gtest.h>

#include "platform/qxmdbgu/errors.h"

namespace {
// Turns a value into bytes by its own writeExternal, for the tests that read a status back from a
// stream. The tests around it follow an error from raising through merging, copying and streaming
// to its text. They also feed the readers with cut or senseless bytes, which must end in a code.
std::vector<std::byte> bytesOf(const auto& value, i32& code) {
  std::vector<std::byte> bytes;
  nQXORB100::tArrayObjectWriter writer(bytes);
  value.writeExternal(writer, code);
  return bytes;
}

TEST(Status, TheFirstErrorStays) {
  // An error replaces 0 or a warning, while a warning replaces only 0: 5 then -6 gives -6, but -5
  // then 6 stays -5.
  const struct {
    i32 before, added, after;
  } cases[] = {{0, 0, 0},   {0, 5, 5},   {0, -5, -5}, {5, 0, 5},   {5, 6, 5},
               {5, -6, -6}, {-5, 0, -5}, {-5, 6, -5}, {-5, -6, -5}};
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.before << " then " << c.added);
    Status status, other;
    status.mergeCode(c.before);
    other.raise(c.added, "place", 7);
    // The outcome differs from the code before exactly where the added status was taken over. Its
    // place comes along only then; mergeCode alone leaves no file.
    EXPECT_EQ(status.merge(other), c.after != c.before);
    EXPECT_EQ(status.code, c.after);
    EXPECT_EQ(status.getFile(), c.after != c.before ? "place" : "");
  }
}

TEST(Status, CleanUpRunsOnAFailedStatusAndKeepsIt) {
  Status status;
  raise(status, {-1, "first", 1});
  bool ran = false;
  // The clean-up gets a status that starts at 0, although the outer one has failed. Its own error
  // -2 does not displace the first one.
  withOwnStatus(status, [&](Status& own) {
    ran = own.code == 0;
    raise(own, {-2, "second", 2});
  });
  EXPECT_TRUE(ran);
  EXPECT_EQ(status.code, -1);
  EXPECT_EQ(status.getFile(), "first");
}

TEST(Status, AnErrorCarriesItsItemsThroughCopiesAndStreams) {
  Status status;
  const Guid device = Guid::parse("{00112233-4455-6677-8899-aabbccddeeff}");
  // The items are of different types, so that each has to keep its type on the way. The last one,
  // 2 to the power of 40, would not fit into 32 bits.
  raise(status, {code::valueOutOfRange, "here", 42}, header(304), property(43, attribute::inputMaximum), newline,
        item(36, 2.5), item(42, Wide(u"ai0")), item(1, device), item(19, std::vector<double>{1, 2}),
        property(83, attribute::sampleTimingType, value::sampleClock), item(7, u64{1} << 40));
  // The bytes are made from the copy, so the text further down proves copying and streaming at
  // once.
  const Status copy = status;
  i32 code = 0;
  const std::vector<std::byte> bytes = bytesOf(copy, code);
  nQXORB100::tArrayObjectReader reader(bytes);
  Status back;
  back.readExternal(reader, code);

  EXPECT_EQ(code, 0);
  EXPECT_EQ(back.code, code::valueOutOfRange);
  EXPECT_EQ(back.getComponent(), "dedoza");
  EXPECT_EQ(back.getLine(), 42u);
  std::array<char, 400> text{};
  back.toString(text.data(), text.size());
  EXPECT_STREQ(text.data(),
               "-200077 (dedoza, here, line 42)\n(304)\n[43] 6109\n\n[36] 2.5\n[42] ai0\n"
               "[1] {00112233-4455-6677-8899-aabbccddeeff}\n[19] 1, 2\n[83] 10388\n[7] 1099511627776\n");
  // Seven characters and the terminator fill the 8 bytes, so the text ends right behind the code.
  std::array<char, 8> cut{};
  back.toString(cut.data(), cut.size());
  EXPECT_STREQ(cut.data(), "-200077");

  // Whatever is missing or damaged must end in a code, never in a broken status.
  for (std::size_t length = 0; length < bytes.size(); ++length) {
    nQXORB100::tArrayObjectReader shortReader({bytes.data(), length});
    i32 shortCode = 0;
    Status damaged;
    damaged.readExternal(shortReader, shortCode);
    EXPECT_NE(shortCode, 0) << length;
  }
}

TEST(Streams, CountsAreNotBelieved) {
  // Read as a count, these bytes ask for far more elements than the stream holds. The list ends up
  // empty, whereas the string keeps its old three characters.
  std::vector<std::byte> bytes(12, std::byte{0xFF});
  const auto readAs = [&](auto value, i32& code) {
    nQXORB100::tArrayObjectReader reader(bytes);
    read(reader, value, code);
    return value.size();
  };
  i32 listCode = 0, textCode = 0;
  EXPECT_EQ(readAs(std::vector<u32>(3), listCode), 0u);
  EXPECT_EQ(readAs(std::string("old"), textCode), 3u);
  EXPECT_EQ(listCode, code::outOfMemory);
  EXPECT_EQ(textCode, code::outOfMemory);

  // Big-endian: a count of 2, then one whole unit, 'a'. The second unit is missing and is read as
  // 0, which explains the result of two units along with endOfData.
  bytes.assign({std::byte{0}, std::byte{0}, std::byte{0}, std::byte{2}, std::byte{0}, std::byte{'a'}});
  nQXORB100::tArrayObjectReader reader(bytes);
  i32 code = 0;
  EXPECT_EQ(reader.readWideString(code), Wide(u"a\0", 2));
  EXPECT_EQ(code, code::endOfData);

  bytes.assign(3, std::byte{1});  // a cut number is 0, so a cut count makes no list
  code = 0;
  EXPECT_EQ(readAs(std::vector<u32>(3), code), 0u);
  EXPECT_EQ(code, code::endOfData);
}
}  // namespace
