// Registers of the timing chip, as its bus sees them.
#include <gtest/gtest.h>

#include "platform/names.h"
#include "qxtolk3/registerBlocks.h"
#include "qxtolk3/tAI.h"
#include "qxtolk3/tAO.h"

using namespace nQXTOLK3100;

namespace {
struct tBus : nQXTOLK3R100::iRegisterBus {  // notes every access and answers all reads with one value
  std::string log;
  u32 answer = 0;
  i32 error = 0;

  // The narrow reads log the whole answer and cut only the result: with an answer of 0x1234, read8
  // logs 1234 and returns 0x34.
  u8 read8(u32 address, Status& s) override { return static_cast<u8>(note("r8", address, answer, s)); }
  u16 read16(u32 address, Status& s) override { return static_cast<u16>(note("r16", address, answer, s)); }
  u32 read32(u32 address, Status& s) override { return note("r32", address, answer, s); }
  void write32(u32 address, u32 value, Status& s) override { note("w32", address, value, s); }

 private:
  // Entries are hexadecimal and end in a space, so that several accesses join into one string. The
  // longest, such as "w32 FFFFFFFF=FFFFFFFF ", has 22 characters and fits the buffer.
  u32 note(const char* access, u32 address, u32 value, Status& status) {
    char text[40];
    std::snprintf(text, sizeof text, "%s %X=%X ", access, address, value);
    log += text;
    // An error set by a test reaches the caller's status on every access, yet the access is still
    // logged and a read still returns its value.
    status.mergeCode(error);
    return value;
  }
};

// The bus and the status come first because members are constructed in this order and the two
// register maps receive their addresses.
struct tChip {
  tBus bus;
  Status status;
  tAI ai{&bus, &status};
  tAO ao{&bus, &status};
};

// The defaults describe an operation that succeeds without touching the bus. The status is a
// parameter of its own, apart from the one in the chip, so that the same case can also run with a
// null pointer or a failed status.
struct tCase {
  const char* name;
  u32 (*act)(tChip&, Status*);
  u32 result = 0;
  i32 code = 0;
  const char* log = "";
};
// A register's operation as a case: the result of a write is 0.
#define WRITE(...) [](tChip& c, [[maybe_unused]] Status* s) { return c.__VA_ARGS__, 0u; }
// The explicit return type lets the lambda convert to the function pointer in tCase, whatever
// integer type the operation returns. For the same reason the lambda captures nothing.
#define READ(...) [](tChip& c, [[maybe_unused]] Status* s) -> u32 { return c.__VA_ARGS__; }

// Field numbers are not bit numbers: field 12 of the second interrupt register is bit 22, hence
// 400000 in the log. Reads work on the answer 0x9C, binary 1001 1100, whose bits 2 to 4 give the 7
// of the status field. A refused operation leaves the log empty, because the check comes before
// the bus access. A refused read still returns a value: all ones in the width of the register for
// an unknown field, 0xDEADBEEF where the register cannot be read.
const tCase cases[]{
    {"strobe", WRITE(ai.timer[tInTimer::tCommand_Register].writeField(18, 1, s)), 0, 0, "w32 40=40000 "},
    {"strobe of 0", WRITE(ai.timer[tInTimer::tCommand_Register].writeField(18, 0, s)), 0, 0, "w32 40=0 "},
    {"strobe too large", WRITE(ai.timer[tInTimer::tCommand_Register].writeField(18, 2, s)), 0, code::valueTooLarge},
    {"strobe of unused bits", WRITE(ai.timer[tInTimer::tCommand_Register].writeField(5, 1, s)), 0,
     code::selectorOutOfRange},
    {"strobe past the end", WRITE(ai.timer[tInTimer::tCommand_Register].writeField(29, 1, s)), 0,
     code::selectorOutOfRange},
    {"strobe of the whole register", WRITE(ai.timer[tInTimer::tCommand_Register].writeField(0, 0xDEAD, s)), 0, 0,
     "w32 40=DEAD "},
    {"strobe of the last interrupt", WRITE(ai.timer[tInTimer::tInterrupt2_Register].writeField(12, 1, s)), 0, 0,
     "w32 70=400000 "},
    {"output strobe", WRITE(ao.timer[tOutTimer::tInterrupt2_Register].writeField(21, 1, s)), 0, 0, "w32 9C=20000000 "},
    {"a strobe cannot be read", READ(ai.timer[tInTimer::tCommand_Register].getField(1, s)), 0xDEADBEEF,
     code::registerNotReadable},
    {"a strobe has no soft copy", WRITE(ai.timer[tInTimer::tCommand_Register].setField(1, 1, s)), 0,
     code::registerNotWritable},
    {"sample to a DAC", WRITE(ao[tAO::tAO_Direct_Data_t + 3].writeField(0, 0xFFFF8000, s)), 0, 0, "w32 C=FFFF8000 "},
    {"sample to a second field", WRITE(ao[tAO::tAO_Direct_Data_t + 3].writeField(2, 1, s)), 0,
     code::selectorOutOfRange},
    {"sample read back", READ(ao[tAO::tAO_DacShadow_t + 3].readField(0, s)), 0x9C, 0, "r32 C=9C "},
    {"byte read", READ(ao[tAO::tAO_Serial_Status_Register].readField(4, s)), 1, 0, "r8 68=9C "},
    {"word read", READ(ai[tAI::tAI_FIFO_Data_Register16].readField(1, s)), 0x9C, 0, "r16 8=9C "},
    {"field of a status", READ(ai.timer[tInTimer::tStatus_2_Register].readField(3, s)), 7, 0, "r32 44=9C "},
    {"unused bits of a status", READ(ai.timer[tInTimer::tStatus_2_Register].readField(2, s)), 0xFFFFFFFF,
     code::selectorOutOfRange},
    {"no access", READ(ai[tAI::tAI_ADC_Configuration_Register].readField(2, s)), 6},
    {"reset value", READ(ao[tAO::tAO_DAC_Config_Register].getField(5, s)), 1},
    {"unknown field of 16 bits", READ(ai[tAI::tAI_ADC_Configuration_Register].getField(1, s)), 0xFFFF,
     code::selectorOutOfRange},
    {"16 bits", WRITE(ai[tAI::tAI_Serial_Control_Register].setField(0, 0xFFFF, s))},
    {"17 bits", WRITE(ai[tAI::tAI_Serial_Control_Register].setField(0, 0x10000, s)), 0, code::valueTooLarge},
    {"flush without hardware", WRITE(ai.timer[tInTimer::tMode_1_Register].flush(s, 1)), 0, code::registerNotWritable},
    {"refresh without hardware", WRITE(ai.timer[tInTimer::tMode_1_Register].refresh(s)), 0, code::registerNotReadable},
    {"no way at all", READ(ai[tAI::tAI_ProgFIFO_Flag_Register].readField(0, s)), 0xDEADBEEF, code::registerNotReadable},
    {"array element", READ(ai[tAI::tAI_Static_Control_i_t + 5].getAddress()), 0x25},
    {"register behind an array", READ(ao[tAO::tAO_Config_Bank_t + 7].getAddress()), 0x53},
};
}  // namespace

// Each case runs three times on a new chip, since a soft copy changed by one run would alter what
// the next one writes.
TEST(Registers, EachOperationHasItsAccessAndItsRefusal) {
  for (const tCase& one : cases) {
    SCOPED_TRACE(one.name);
    tChip chip;
    chip.bus.answer = 0x9C;
    EXPECT_EQ(one.act(chip, &chip.status), one.result);
    EXPECT_EQ(chip.status.code, one.code);
    EXPECT_EQ(chip.bus.log, one.log);

    tChip silent;  // without a status the same happens, and nobody is told
    silent.bus.answer = 0x9C;
    EXPECT_EQ(one.act(silent, nullptr), one.result);
    EXPECT_EQ(silent.bus.log, one.log);

    // An error that is already in the status blocks the operation before the bus and is not
    // replaced, even in the cases that would report a code of their own. The result is not
    // compared here.
    tChip failed;
    failed.status.mergeCode(-1);
    one.act(failed, &failed.status);
    EXPECT_EQ(failed.status.code, -1);
    EXPECT_EQ(failed.bus.log, "");
  }
}

TEST(Registers, ASoftCopyIsWrittenWhenItChangedOrWhenForced) {
  tChip chip;
  Status* s = &chip.status;
  tRegister& bypass = chip.ai[tAI::tAI_Config_FIFO_Bypass_Register];
  // Taking the log also empties it, so each expectation sees just the accesses since the previous
  // call.
  const auto log = [&] { return std::exchange(chip.bus.log, ""); };

  bypass.flush(s);  // the hardware does not know the first value
  EXPECT_EQ(log(), "w32 0=0 ");
  bypass.flush(s);
  EXPECT_EQ(log(), "");
  // Two changes of the soft copy lead to a single write. Field 25 is bit 31 and field 3 is bit 2,
  // together 0x80000004.
  bypass.setField(25, 1, s);
  bypass.setField(3, 1, s);
  bypass.flush(s);
  EXPECT_EQ(log(), "w32 0=80000004 ");
  // Writing the value that the field already has does not reach the bus; the last argument of 1
  // forces the write.
  bypass.writeField(25, 1, s);
  EXPECT_EQ(log(), "");
  bypass.writeField(25, 1, s, 1);
  EXPECT_EQ(log(), "w32 0=80000004 ");

  // A write that fails must leave the soft copy marked as changed. Otherwise the next flush would
  // find nothing to do and the hardware would keep the old value.
  bypass.setField(25, 0, s);
  chip.bus.error = -7;
  bypass.flush(s);
  EXPECT_EQ(chip.status.code, -7);
  // Both have to be reset before the second attempt: a failed status would block the flush, and
  // the bus would report the error again. The call of log then drops the entry of the failed
  // write.
  chip.status.clear();
  chip.bus.error = 0;
  log();
  bypass.flush(s);  // tried again
  EXPECT_EQ(log(), "w32 0=4 ");

  // Element 15 of the array lies at 15 * 4 = 0x3C, just as element 3 lies at 0xC in the cases
  // above.
  chip.ao[tAO::tAO_Direct_Data_t + 15].writeWord(5, chip.status);
  EXPECT_EQ(log(), "w32 3C=5 ");
}

TEST(Registers, AFailedStatusIsReadAsAllOnes) {
  tChip chip;
  Status failed;
  failed.mergeCode(-1);
  tRegister& divider = chip.ai.timer[tInTimer::tDIV_Save_Register];
  // With a failed status the refresh skips the bus and fills the soft copy with ones. Read through
  // a good status, the copy has the 16 bits of the register; read through the failed one, the
  // result is 32 ones whatever the width.
  divider.refresh(&failed);
  EXPECT_EQ(divider.getField(0, &chip.status), 0xFFFFu);
  EXPECT_EQ(divider.getField(0, &failed), 0xFFFFFFFFu);
  EXPECT_EQ(chip.bus.log, "");
}

TEST(Registers, FieldsLieWhereTheChipHasThem) {
  using tMasks = std::vector<u32>;
  // The index of a mask is the field number. Entry 0 is the whole register, and a mask of 0 stands
  // for a number that no field uses. The descriptor is held by value because the temporary chips
  // are gone after this declaration.
  const struct {
    tFieldDescriptor fields;
    tMasks masks;
  } layouts[]{
      {tChip().ao.timer[tOutTimer::tCommand_1_Register].getDescriptor(),
       {0xFFFFFFFF, 0x1,      0x0,      0x10,      0x20,      0x40,      0x80,    0x100,
        0x200,      0x0,      0x1000,   0x0,       0x4000,    0x8000,    0x10000, 0x0,
        0x200000,   0x400000, 0x800000, 0x1000000, 0x2000000, 0x4000000, 0x0,     0x20000000}},
      {tChip().ao.timer[tOutTimer::tPersonal_Register].getDescriptor(),
       {0xFFFF, 0x0, 0x20, 0x0, 0x400, 0x0, 0x3000, 0x0, 0x8000}},
      {tDI[7], {0xFFFFFFFF, 0x1, 0x2, 0x0, 0x10, 0x20, 0x40, 0x80}},
      {tDO[9], {0xFFFFFFFF, 0x0, 0x100, 0x200, 0xFC00, 0x10000, 0x20000, 0xFC0000, 0x0, 0x2000000, 0xFC000000}},
      {tGenericTimer[2], {0xFFFFFFFF, 0x7}},
      {tPellanConfigPort[1], {0xFFFFFFFF, 0x1, 0x0, 0x10000}},
      {tCounter[7], {0xFFFF, 0x1, 0x7E, 0x1F80, 0x2000, 0x4000, 0x8000}},
      {tStreamCircuitRegMap[10], {0xFFFFFFFF, 0x3, 0x0, 0x100, 0x0, 0x30000000, 0x0, 0x80000000}},
      {tTriggers[20], {0xFFFFFFFF, 0x0, 0x3F00, 0x1FC000, 0xFE00000, 0x70000000, 0x80000000}},
      {tBrdServices[29], {0xFF, 0x1, 0x2, 0x4, 0xF8}},
  };
  for (const auto& one : layouts) {
    SCOPED_TRACE(one.fields.file);
    Status status;
    for (u32 field = 0; field < one.masks.size(); ++field) {
      EXPECT_EQ(one.fields.getFieldMask(field, &status), one.masks[field]);
      // The shift follows from the mask: 0x1F80 has seven zeros at its low end, so its field is
      // shifted by 7. An unused field needs the special case, since countr_zero of 0 would give 32
      // where the descriptor answers 0.
      EXPECT_EQ(one.fields.getFieldShift(field, &status), one.masks[field] ? std::countr_zero(one.masks[field]) : 0);
    }
    EXPECT_EQ(status.code, 0);
    // The first number behind the table is refused with all ones, whereas an unused number inside
    // it is no error. The null status comes first to show that the result alone tells of the
    // refusal; the error then names the file of the descriptor.
    const u32 end = static_cast<u32>(one.masks.size());
    EXPECT_EQ(one.fields.getFieldMask(end, nullptr), 0xFFFFFFFFu);
    EXPECT_EQ(one.fields.getFieldShift(end, &status), 0xFFFFFFFFu);
    EXPECT_EQ(status.code, code::selectorOutOfRange);
    EXPECT_EQ(status.getFile(), one.fields.file);
  }
}
