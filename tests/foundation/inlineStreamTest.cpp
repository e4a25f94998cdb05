#include <gtest/gtest.h>

#include "foundation/inlineStream.h"

using nOSTRA100::nQXAPAL000::tDataReader, nOSTRA100::nQXAPAL000::tDataWriter;

TEST(InlineStream, KeepsValuesAndOrder) {
  Status status;
  tDataWriter writer;
  writer.write(u16{0x1234}, status);
  writer.write(1.0, status);
  writer.write(std::string("ab"), status);
  writer.write(Wide(u"\u20AC"), status);
  const auto bytes = writer.getBytes();
  ASSERT_EQ(bytes.size(), 2u + 8 + 10 + 10);
  EXPECT_EQ(bytes[0], std::byte{0x12});
  EXPECT_EQ(bytes[2], std::byte{0x3F});
  EXPECT_EQ(bytes[17], std::byte{2});
  tDataReader reader(bytes);
  EXPECT_EQ(reader.read<u16>(status), 0x1234);
  EXPECT_EQ(reader.read<double>(status), 1.0);
  EXPECT_EQ(reader.read<std::string>(status), "ab");
  EXPECT_EQ(reader.read<Wide>(status), u"\u20AC");
  EXPECT_EQ(status.code, 0);
}

TEST(InlineStream, EndsWithACode) {
  std::array<std::byte, 14> bytes{};
  bytes[7] = std::byte{5};  // five units of two bytes, six bytes of them there
  bytes[13] = std::byte{1};
  tStatus status;
  EXPECT_EQ(tDataReader(bytes).read<Wide>(status), Wide({0, 0, 1, 0, 0}));
  EXPECT_EQ(status.code, 52012);
  EXPECT_EQ(status.line, 143u);
  EXPECT_EQ(tDataReader(bytes).read<u8>(status), 0);  // nothing more with this status

  bytes[0] = std::byte{0xFF};
  status.clear();
  EXPECT_EQ(tDataReader(bytes).read<std::string>(status), "");
  EXPECT_EQ(status.code, -52000);
}
