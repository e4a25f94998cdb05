// Settings records and parameter blocks as bytes.
#include <gtest/gtest.h>

#include "platform/qxmxdfu/calibration.h"
#include "platform/qxmxdfu/exchange.h"
#include "tests/platform/qxmxdfu/recorder.h"

namespace {
TEST(Records, PassThroughTheirStreamForm) {
  const Guid first = Guid::parse("11"), second = Guid::parse("22");
  tRecord record;
  record.name = "ai";
  record.resources = {{second, "AIMappedIO", 3}, {{}, "", 0, 2}, {first, "PLL", 1}};
  record.setRuntimePrimitiveID(7);

  Status status;
  const auto snapshot = takeSnapshot(record, status);
  EXPECT_EQ(snapshot.primitiveID, 7u);
  EXPECT_EQ(snapshot.devices, (std::vector{second, first}));  // in stream order, zero ones left out

  tRecord copy;
  nQXORB100::tArrayObjectReader reader(snapshot.fields);
  copy.readExternal(reader, status.code);
  EXPECT_EQ(copy, record);
  EXPECT_EQ(copy.getRuntimePrimitiveID(), 7u);
  EXPECT_EQ(reader.bytesLeft(), 0u);
  EXPECT_EQ(status.code, 0);

  nQXORB100::tArrayObjectReader cut(std::span(snapshot.fields).first(snapshot.fields.size() - 4));
  copy.readExternal(cut, status.code);
  EXPECT_EQ(status.code, code::endOfData);
  nQXORB100::tArrayObjectReader damaged(std::span(snapshot.fields).subspan(6));  // a name longer than the stream
  status.clear();
  copy.readExternal(damaged, status.code);
  EXPECT_LT(status.code, 0);
}

TEST(Blocks, HaveOnePositionForEachDirection) {
  i32 code = 0;
  nQXMRL100::tFixedSizeControlParameterBlock block(6);
  block.writeU32(0x01020304, code);
  EXPECT_EQ(block.getBufferPtr(code)[0], std::byte{4});
  block.writeU32(5, code);
  EXPECT_EQ(std::exchange(code, 0), code::outsideTable);
  EXPECT_EQ(block.readU32(code), 0x01020304u);
  EXPECT_EQ(block.readU16(code), 0u);  // nobody wrote it, not even the write that did not fit
  EXPECT_EQ(code, 0);
  EXPECT_EQ(block.readU8(code), 0u);
  EXPECT_EQ(std::exchange(code, 0), code::endOfData);

  std::array<std::byte, 4> buffer{};
  nQXMRL100::tFixedSizeControlParameterBlock over(buffer.data(), buffer.size());
  over.writeU16(0x0102, code);
  EXPECT_EQ(buffer[0], std::byte{2});

  nQXMRL100::tGrowableControlParameterBlock growing;
  growing.writeWideString(u"Dev1", code);
  growing.writeF64(2.5, code);
  EXPECT_EQ(growing.getSize(), 20u);
  EXPECT_EQ(growing.readWideString(code), u"Dev1");
  EXPECT_EQ(growing.readF64(code), 2.5);
  EXPECT_EQ(code, 0);
}

TEST(Blocks, CarryNumbersThereAndBack) {
  Status status;
  const auto half = [](Block* input, Block* output, Status& s) {
    output->writeU16(static_cast<u16>(input->readU32(s.code) / 2), s.code);
  };
  const auto [answer, unwritten] = exchange<u16, u32>(half, status, u32{10});
  EXPECT_EQ(answer, 5);
  EXPECT_EQ(unwritten, 0u);
  EXPECT_EQ(status.code, 0);
  exchange([](Block* input, Block* output, Status&) { EXPECT_TRUE(!input && !output); }, status);
}

TEST(CalibrationContext, TellsMissingValuesFromWrongOnes) {
  nQXCAL110::tCalibrationContext context;
  Status status;
  context.setF64(calibrationKey::referenceValue, 2.5, status);
  context.setF64(calibrationKey::referenceValue, 5.0, status);
  context.setU32(calibrationKey::timebaseDone, 1, status);
  EXPECT_EQ(context.getF64(calibrationKey::referenceValue, status), 5.0);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(context.getI32(calibrationKey::timebaseDone, status), 0);  // u32 is another type
  EXPECT_EQ(status.code, code::wrongClass);
  EXPECT_EQ(context.getI32(calibrationKey::step, status), -1);
  EXPECT_EQ(status.code, code::wrongClass);
  status.clear();
  EXPECT_EQ(context.getChannelListString(status), u"");
  EXPECT_EQ(status.code, code::internalInconsistency);
  EXPECT_EQ(status.getFile(), "tCalibrationContext");
}
}  // namespace
