/*
 * Describes the output side's registers as two compile-time tables and passes each to a
 * tRegisterMap base. timerRows serves tOutTimer and ownRows serves tAO, which owns the timer and
 * gives it the same bus and status that it received itself. The enumerators of both classes are
 * brought into one scope here, so a name may not occur in both enums.
 */
#include "qxtolk3/tAO.h"

namespace nQXTOLK3100 {
namespace {
using enum tOutTimer::eRegister;
using enum tAO::eRegister;

// tInterrupt1_Register and tInterrupt2_Register differ only in id and address, so a change to the
// field list of one has to be weighed for the other. Both switch the soft copy off, while
// tStatusPushingEnable_Register, also write access, leaves that setting at its default. The load
// and save registers are single fields of 32 bits.
constexpr tRegisterRow timerRows[]{
    {.id = tCommand_1_Register,
     .fields = {32, {1, -3, 1, 1, 1, 1, 1, 1, -2, 1, -1, 1, 1, 1, -4, 1, 1, 1, 1, 1, 1, -2, 1}},
     .access = eAccess::write,
     .address = 0x00,
     .hasSoftCopy = false},
    {.id = tStatus_1_Register,
     .fields = {32, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -1, 1, -3, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
     .access = eAccess::read,
     .address = 0x00,
     .reset = 0},
    {.id = tUI_Load_A_Register, .fields = {32, {32}}},
    {.id = tUI_Save_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x04, .reset = 0},
    {.id = tUI_Load_B_Register, .fields = {32, {32}}},
    {.id = tUC_Load_A_Register, .fields = {32, {32}}},
    {.id = tUC_Save_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x0C, .reset = 0},
    {.id = tUC_Load_B_Register, .fields = {32, {32}}},
    {.id = tBC_Load_A_Register, .fields = {32, {32}}},
    {.id = tBC_Save_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x14, .reset = 0},
    {.id = tBC_Load_B_Register, .fields = {32, {32}}},
    {.id = tMode_1_Register, .fields = {32, {1, 1, 1, 1, 3, 1, -2, 1, 1, 1, 1, 2, 1, 1, -1, 1, -2, 5, 2}}},
    {.id = tMode_2_Register, .fields = {32, {-2, 1, 1, -3, 2, -8, 1, 1, 1, 1, 1, 1, -3, 1, 1, -1, 1, 1}}},
    {.id = tPersonal_Register, .fields = {16, {-5, 1, -4, 1, -1, 2, -1, 1}}, .reset = 0},
    {.id = tOutput_Control_Register, .fields = {16, {1, -7, 8}}},
    {.id = tInterrupt1_Register,
     .fields = {32, {1, 1, 1, -2, 1, 1, -1, 1, 1, -6, 1, -2, 1, 1, -2, 1, 1, 1, 1, -2, 1}},
     .access = eAccess::write,
     .address = 0x28,
     .hasSoftCopy = false},
    {.id = tInterrupt2_Register,
     .fields = {32, {1, 1, 1, -2, 1, 1, -1, 1, 1, -6, 1, -2, 1, 1, -2, 1, 1, 1, 1, -2, 1}},
     .access = eAccess::write,
     .address = 0x2C,
     .hasSoftCopy = false},
    {.id = tStatusPushingEnable_Register,
     .fields = {32, {2, 2, 2, -4, 2, 2, -2, 2, 2}},
     .access = eAccess::write,
     .address = 0x30},
    {.id = tReset_Register, .fields = {16, {1, 1, 1, 1}}, .hasSoftCopy = false},
};
static_assert(isComplete(timerRows));

// tAO_DacShadow_t and tAO_Direct_Data_t both start at 0x00, the first for reading with 8 elements,
// the second for writing with 16. Each tAO_Serial_Data_Structure row holds eight pairs of a 3-bit
// and a 1-bit field, 8 * 4 = 32 bits. In tAO_Polarity_Config_Register, 4 single bits and 8 skipped
// ones come before the last field, and the reset value 0x1000 is 1 shifted by those 12 places.
constexpr tRegisterRow ownRows[]{
    {.id = tAO_DacShadow_t, .fields = {32, {32}}, .access = eAccess::read, .address = 0x00, .reset = 0, .elements = 8},
    {.id = tAO_Direct_Data_t,
     .fields = {32, {32}},
     .access = eAccess::write,
     .address = 0x00,
     .hasSoftCopy = false,
     .elements = 16},
    {.id = tAO_Order_Config_Data_Register, .fields = {32, {4}}, .hasSoftCopy = false},
    {.id = tAO_Config_Control_Register, .fields = {32, {1}}, .hasSoftCopy = false},
    {.id = tAO_Trigger_Select_Register, .fields = {32, {-8, 1, 1, 6, 1, 1, 6, -1, 1, 6}}},
    {.id = tAO_Config_Bank_t, .fields = {8, {1, 1, 1, 1, 1, 1, 1, 1}}, .address = 0x4C, .elements = 8},
    {.id = tAO_Serial_Control_Register, .fields = {16, {1, 1, -1, 1, -2, 1, 1, 5, -1, 1}}, .reset = 0},
    {.id = tAO_Serial_Clock_Counter_Register, .fields = {16, {8, 8}}, .reset = 0},
    {.id = tAO_FIFO_Data_Register, .fields = {32, {32}}, .hasSoftCopy = false},
    {.id = tAO_FIFO_Status_Register, .fields = {32, {32}}, .access = eAccess::read, .address = 0x58, .reset = 0},
    {.id = tAO_Serial_Data_Structure_0_Register,
     .fields = {32, {3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1}},
     .reset = 0},
    {.id = tAO_Serial_Data_Structure_1_Register,
     .fields = {32, {3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1}},
     .reset = 0},
    {.id = tAO_Serial_Data_Structure_2_Register,
     .fields = {32, {3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1, 3, 1}},
     .reset = 0},
    {.id = tAO_DMA_Select_Register, .fields = {8, {-4, 4}}},
    {.id = tAO_Serial_Status_Register,
     .fields = {8, {1, 1, 1, 1, 1, 1, 1, 1}},
     .access = eAccess::read,
     .address = 0x68,
     .reset = 0},
    {.id = tAO_Calibration_Register, .fields = {8, {1}}},
    {.id = tAO_DAC_Config_Register, .fields = {16, {-1, 3, -1, 3, 3, 1, 1, 2}}, .reset = 0x0100},
    {.id = tAO_Polarity_Config_Register, .fields = {16, {1, 1, 1, 1, -8, 1}}, .reset = 0x1000},
    {.id = tAO_ProgFIFO_Flag_Register, .fields = {16, {12}}, .hasSoftCopy = false},
};
// This check is made apart from the one on timerRows, so an edit to either table is tested by
// itself.
static_assert(isComplete(ownRows));
}  // namespace

// The offset 0x70 lies beyond the highest address written out in ownRows, 0x68. With it,
// tInterrupt1_Register at 0x28 ends up at 0x98.
tOutTimer::tOutTimer(nQXTOLK3R100::iRegisterBus* bus, Status* status)
    : tRegisterMap("tOutTimer", timerRows, bus, 0x70, status) {}

// tAO itself starts at offset 0, so the addresses in ownRows apply as written. The timer is a
// member and is therefore built after the base.
tAO::tAO(nQXTOLK3R100::iRegisterBus* bus, Status* status)
    : tRegisterMap("tAO", ownRows, bus, 0, status), timer(bus, status) {}
}  // namespace nQXTOLK3100
