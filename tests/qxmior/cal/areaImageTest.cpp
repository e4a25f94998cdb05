// Constants in the image of a calibration area.
#include <gtest/gtest.h>

#include "qxmior/cal/areaImage.h"

namespace nOSTRA100 {
namespace {
// Byte i holds i + 1, so a value read back shows where it came from: the four bytes at offset 6
// are 7, 8, 9 and 10.
AreaImage imageOf(std::size_t size) {
  AreaImage image;
  for (std::size_t i = 0; i < size; ++i) image.bytes.push_back(static_cast<std::byte>(i + 1));
  return image;
}

TEST(AreaImage, KeepsToItsEnd) {
  AreaImage image = imageOf(10);
  Status status;
  EXPECT_EQ(image.read<u32>(6, status), 0x0A090807u);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(image.read<u32>(8, status), 0x0A09u);  // what there is
  EXPECT_EQ(status.code, code::outsideTable);
  EXPECT_EQ(image.read<u16>(0, status), 0x0201);  // an earlier error is no obstacle
  // The first offset past the end, the next one, and one where adding the size of 8 in 32 bits
  // would wrap round to 7.
  for (const u32 offset : {10u, 11u, 0xFFFFFFFFu}) {
    SCOPED_TRACE(offset);
    status.clear();
    EXPECT_EQ(image.read<f64>(offset, status), 0);
    EXPECT_EQ(status.code, code::outsideTable);
  }
  status.clear();
  // Only offsets 7 to 9 exist, so three of the eight bytes are written and the image does not
  // grow. Byte 6 keeps its 7.
  image.write<u64>(7, 0x1111111111111111, status);
  EXPECT_EQ(status.code, code::outsideTable);
  EXPECT_EQ(image.read<u32>(6, status), 0x11111107u);
  EXPECT_EQ(image.bytes.size(), 10u);
  EXPECT_EQ(AreaImage().read<u8>(0, status), 0);
}

constexpr u16 kNominal[] = {0x1111, 0x2222};  // of the second index
// A grid of two by two with strides of 4 and 2 bytes: element {1, 1} lies at 2 + 4 + 2 = 8, and
// the whole covers bytes 2 to 9. The second axis reports its own code.
constexpr Field<u16, 2> field{.base = 2,
                              .axes = {{{4, 2}, {2, 2, code::outsideTable}}},
                              .getLine = 11,
                              .setLine = 22,
                              .file = "tFamilyLoader",
                              .nominal = kNominal};

TEST(Field, StaysInItsGrid) {
  AreaImage image = imageOf(12);
  Status status;
  field.set(image, {1, 1}, 0xABCD, status);
  EXPECT_EQ(image.read<u16>(8, status), 0xABCD);
  EXPECT_EQ(field.get(image, {1, 1}, status), 0xABCD);
  EXPECT_EQ(status.code, 0);

  const auto before = image.bytes;
  field.set(image, {2, 0}, 1, status);
  EXPECT_EQ(status.code, code::selectorOutOfRange);
  // The line given for set, not the 11 given for get.
  EXPECT_EQ(status.getLine(), 22u);
  EXPECT_EQ(status.getFile(), "tFamilyLoader");
  EXPECT_EQ(field.get(image, {0, 0}, status), 0);  // after an error nothing is read ...
  field.set(image, {0, 0}, 1, status);             // ... or written
  field.reset(image, status);
  EXPECT_EQ(image.bytes, before);
  status.clear();
  EXPECT_EQ(field.get(image, {0, 2}, status), 0);
  EXPECT_EQ(status.code, code::outsideTable);

  status.clear();
  field.reset(image, status);
  // The nominal values repeat for each first index, and the bytes on both sides of the grid stay
  // as they were.
  EXPECT_EQ(image.read<u64>(2, status), 0x2222111122221111u);
  EXPECT_EQ(image.read<u16>(0, status), 0x0201);
  EXPECT_EQ(image.read<u16>(10, status), 0x0C0B);
}

TEST(Field, IsNominalWhereItWasErased) {
  AreaImage image{.bytes = std::vector(10, std::byte{0xFF})};
  Status status;
  // One bit away from the erased pattern 0xFFFF, so it counts as a real value.
  field.set(image, {1, 1}, 0xFFFE, status);
  EXPECT_EQ(field.get(image, {1, 1}, status), 0xFFFE);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(field.get(image, {0, 1}, status), kNominal[1]);
  EXPECT_EQ(status.code, code::coefficientReplaced);
  // Without nominal values there is nothing to put in place of the erased pattern, and no code is
  // set.
  EXPECT_EQ((Field<i32>{.base = 2}.get(image, {}, status = {})), -1);  // as it is
  EXPECT_EQ(status.code, 0);
}
}  // namespace
}  // namespace nOSTRA100
