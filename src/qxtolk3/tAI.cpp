/*
 * Describes the registers of two register maps as compile-time tables and hands each table to a
 * tRegisterMap base. timerRows belongs to tInTimer and ownRows to tAI; a row ties an enumerator of
 * the class's eRegister to its field widths and, where given, to access, address, reset value and
 * element count. A tAI owns its tInTimer, and both work over the same bus and report through the
 * same status. The enum in the header and the rows here have to change together.
 */
#include "qxtolk3/tAI.h"

namespace nQXTOLK3100 {
namespace {
using enum tInTimer::eRegister;
using enum tAI::eRegister;

// The widths in .fields follow one another inside the register, and a negative entry takes up its
// magnitude: for tCommand_Register the magnitudes add up to 32. A list may stop short, as in
// tReset_Register with 5 of 16 bits. One address can serve two rows of different access: writing
// 0x00 reaches tCommand_Register, reading it gives tStatus_1_Register. The rows stand in the order
// of the enum.
constexpr tRegisterRow timerRows[]{
    {.id = tCommand_Register,
     .fields = {32, {1, 1, 1, 1, -1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -2, 1, 1, 1, -1, 1, -2, 1, 1, 1, -3, 1, 1, 1}},
     .access = eAccess::write,
     .address = 0x00,
     .hasSoftCopy = false},
    {.id = tStatus_1_Register,
     .fields = {32, {-1, 1, -2, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
     .access = eAccess::read,
     .address = 0x00,
     .reset = 0},
    {.id = tMode_1_Register, .fields = {32, {1, 1, 1, -1, 3, 1, 1, 1, 1, -1, 1, 1, 1, -1, 1, 1, -2, 1, -1, 5, -4, 1}}},
    {.id = tStatus_2_Register,
     .fields = {32, {1, -1, 3, -3, 2, -2, 2, -1, 1}},
     .access = eAccess::read,
     .address = 0x04,
     .reset = 0},
    {.id = tMode_2_Register, .fields = {32, {-5, 1, -1, 1, -1, 1, 1, -6, 1, 1, 1, 2, 2, 1, -2, 1, -1, 1, 1}}},
    {.id = tSI_Save_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x08, .reset = 0},
    {.id = tSC_Save_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x0C, .reset = 0},
    {.id = tSI_Load_A_Register, .fields = {32, {32}}},
    {.id = tSI2_Save_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x10, .reset = 0},
    {.id = tSI_Load_B_Register, .fields = {32, {32}}},
    {.id = tDIV_Save_Register, .fields = {16, {16}}, .access = eAccess::read, .address = 0x14, .reset = 0},
    {.id = tSC_Load_A_Register, .fields = {32, {32}}},
    {.id = tSC_Load_B_Register, .fields = {32, {32}}},
    {.id = tSC_PreWaitCntRegister, .fields = {32, {32}}, .access = eAccess::read, .address = 0x18, .reset = 0},
    {.id = tSI2_Load_A_Register, .fields = {32, {32}}},
    {.id = tSI2_Load_B_Register, .fields = {32, {32}}},
    {.id = tDIV_Load_A_Register, .fields = {16, {16}}},
    {.id = tPersonal_Register, .fields = {16, {1, -4, 1, -2, 1, 2, -3, 2}}, .reset = 0},
    {.id = tInterrupt1_Register,
     .fields = {32, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -12, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
     .access = eAccess::write,
     .address = 0x2C,
     .hasSoftCopy = false},
    {.id = tInterrupt2_Register,
     .fields = {32, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -12, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
     .access = eAccess::write,
     .address = 0x30,
     .hasSoftCopy = false},
    {.id = tStatusPushingEnable_Register, .fields = {32, {2, 2, 2, 2, 2, 2, 2, 2, 2, 2}}},
    {.id = tReset_Register, .fields = {16, {1, 1, 1, 1, 1}}, .hasSoftCopy = false},
};
// A table that isComplete rejects stops the build, so the mistakes it detects never reach a
// running program.
static_assert(isComplete(timerRows));

// tAI_FIFO_Data_Register and tAI_FIFO_Data_Register16 read the same address 0x08 in two widths, so
// they need separate ids. tAI_Static_Control_i_t is one row for 8 registers, which is why the enum
// jumps after it. The reset value 0x0303 of tAI_Serial_Clock_Counter_Register puts 3 into both of
// its 8-bit fields.
constexpr tRegisterRow ownRows[]{
    {.id = tAI_Config_FIFO_Bypass_Register,
     .fields = {32, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -8, 1}},
     .access = eAccess::write,
     .address = 0x00},
    {.id = tAI_Config_FIFO_Status_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x00, .reset = 0},
    {.id = tAI_Config_Polarity_Register, .fields = {32, {3, -1, 3, -1, 1, -3, 3, -2, 3, 4, -1, 3, -1, 2}}, .reset = 0},
    {.id = tAI_Data_FIFO_Status_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x04, .reset = 0},
    {.id = tAI_FIFO_Data_Register,
     .fields = {32, {32}},
     .access = eAccess::read,
     .address = 0x08,
     .hasSoftCopy = false},
    {.id = tAI_FIFO_Data_Register16,
     .fields = {16, {16}},
     .access = eAccess::read,
     .address = 0x08,
     .hasSoftCopy = false},
    {.id = tAI_Serial_Clock_Protocol_Register, .fields = {32, {29, -1, 1, 1}}, .reset = 0},
    {.id = tAI_Serial_CS_Protocol_Register, .fields = {32, {29, 1, 1, 1}}, .reset = 0},
    {.id = tAI_Serial_Data_Input_Protocol_Register, .fields = {32, {29}}, .reset = 0},
    {.id = tAI_Serial_Control_Register, .fields = {16, {-1, 1, 1, 1, 1, 1, 1, 1, 5, -1, 1}}, .reset = 0},
    {.id = tAI_Serial_Conversion_Count_Register, .fields = {16, {16}}, .reset = 0},
    {.id = tAI_Serial_Clock_Counter_Register, .fields = {16, {8, 8}}, .reset = 0x0303},
    {.id = tAI_ADC_Configuration_Register, .fields = {16, {-1, 3, 1, 2, -1, 1, -2, 1, 1}}, .reset = 0x000C},
    {.id = tAI_ProgFIFO_Flag_Register, .fields = {16, {12}}, .hasSoftCopy = false},
    {.id = tAI_Config_FIFO_Data_Register, .fields = {16, {4, 2, 3, 3, 1, 1, 1}}},
    {.id = tAI_Static_Control_i_t, .fields = {8, {1}}, .address = 0x20, .elements = 8},
    {.id = tAI_Data_Mode_Register, .fields = {32, {4, -3, 1, 1}}},
    {.id = tAI_Trigger_Select_Register, .fields = {32, {6, 1, 1, 6, 1, 1, 6, -1, 1, 6, -1, 1}}},
    {.id = tAI_Trigger_Select_Register2, .fields = {32, {-16, 6, 1, 1}}},
    {.id = tAI_End_of_Convert_Register, .fields = {32, {32}}, .reset = 0},
};
static_assert(isComplete(ownRows));
}  // namespace

// The timer's addresses start again at 0x00, and the offset 0x40 keeps them apart from those of
// tAI: tInterrupt1_Register at 0x2C ends up at 0x6C.
tInTimer::tInTimer(nQXTOLK3R100::iRegisterBus* bus, Status* status)
    : tRegisterMap("tInTimer", timerRows, bus, 0x40, status) {}

// The base is built before the timer member, so status has already been through the tAI map when
// the timer gets it.
tAI::tAI(nQXTOLK3R100::iRegisterBus* bus, Status* status)
    : tRegisterMap("tAI", ownRows, bus, 0, status), timer(bus, status) {}
}  // namespace nQXTOLK3100
