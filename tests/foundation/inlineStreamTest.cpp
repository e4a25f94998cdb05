// Values that travel through streams in memory.
#include <gtest/gtest.h>

#include "foundation/inlineStream.h"
#include "foundation/streamFlyweights.h"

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
  EXPECT_EQ(status.code, code::endOfInlineData);
  EXPECT_EQ(status.line, 143u);
  EXPECT_EQ(tDataReader(bytes).read<u8>(status), 0);  // nothing more with this status

  bytes[0] = std::byte{0xFF};
  status.clear();
  EXPECT_EQ(tDataReader(bytes).read<std::string>(status), "");
  EXPECT_EQ(status.code, code::containerCannotGrow);
}

TEST(Flyweights, ReachEachKindOfStream) {
  using namespace nOSTRA100::nQXQuillet000::nInternal;
  const tStreamValue values[]{std::string("ab"), Wide(u"\u20AC"), u8{1}, i16{-2}, u32{3}, i64{-4}, f32{0.5}, 1.0};
  Status status;
  std::vector<std::byte> bytes;
  nQXORB100::tArrayObjectWriter objectWriter(bytes);
  Writer* dataWriter = &objectWriter;
  tDataWriter inlineWriter;
  for (const tStreamValue& value : values) {
    kDataWriter.write(dataWriter, value, status);
    kInlineWriter.write(&inlineWriter, value, status);
    kNullWriter.write(nullptr, value, status);
  }
  nQXORB100::tArrayObjectReader objectReader(bytes);
  Reader* dataReader = &objectReader;
  tDataReader inlineReader(inlineWriter.getBytes());
  const auto readsBack = [&](const iDataReaderRefFlyweight& flyweight, void* reader) {
    for (const tStreamValue& value : values) {
      tStreamValue read = std::visit([](auto held) { return tStreamValue(decltype(held){}); }, value);
      flyweight.read(reader, read, status);
      if (read != value) return false;
    }
    return status.code == 0;
  };
  EXPECT_TRUE(readsBack(kDataReader, dataReader));
  EXPECT_TRUE(readsBack(kInlineReader, &inlineReader));

  tStreamValue text = std::string("old"), missing = u32{7};
  kNullReader.read(nullptr, text, status);
  EXPECT_EQ(text, tStreamValue(std::string("old")));
  kNullReader.read(nullptr, missing, status);
  EXPECT_EQ(missing, tStreamValue(u32{0}));
  missing = u32{7};
  kDataReader.read(dataReader, missing, status);  // only the code comes back
  EXPECT_EQ(missing, tStreamValue(u32{0}));
  EXPECT_EQ(status.code, code::endOfData);
  EXPECT_EQ(status.getComponent(), "");
  status.clear();
  kInlineReader.read(&inlineReader, missing, status);
  EXPECT_EQ(status.code, code::endOfInlineData);
  EXPECT_EQ(status.getFile(), "tArrayReader");
}
