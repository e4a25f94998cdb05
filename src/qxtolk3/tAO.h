/*
 * Declares the register maps tOutTimer and tAO, whose enums supply the ids for the rows in
 * tAO.cpp. The timer is a member of tAO and lives exactly as long as it.
 */
#pragma once
// The analog-output block of the chip, with its timer.
#include "qxtolk3/registerMap.h"

namespace nQXTOLK3100 {
class tOutTimer : public tRegisterMap {
 public:
  enum eRegister : u32 {
    tCommand_1_Register,
    tStatus_1_Register,
    tUI_Load_A_Register,
    tUI_Save_Register,
    tUI_Load_B_Register,
    tUC_Load_A_Register,
    tUC_Save_Register,
    tUC_Load_B_Register,
    tBC_Load_A_Register,
    tBC_Save_Register,
    tBC_Load_B_Register,
    tMode_1_Register,
    tMode_2_Register,
    tPersonal_Register,
    tOutput_Control_Register,
    tInterrupt1_Register,
    tInterrupt2_Register,
    tStatusPushingEnable_Register,
    tReset_Register
  };
  tOutTimer(nQXTOLK3R100::iRegisterBus* bus, Status* status);
};

class tAO : public tRegisterMap {
 public:
  enum eRegister : u32 {
    tAO_DacShadow_t,
    // The 8 elements of tAO_DacShadow_t take ids 0 to 7.
    tAO_Direct_Data_t = 8,
    // tAO_Direct_Data_t starts at 8 and has 16 elements, so the next free id is 8 + 16 = 24.
    tAO_Order_Config_Data_Register = 24,
    tAO_Config_Control_Register,
    tAO_Trigger_Select_Register,
    tAO_Config_Bank_t,
    // tAO_Config_Bank_t is 27 and has 8 elements, which gives 35. These explicit numbers must
    // follow any change to .elements.
    tAO_Serial_Control_Register = 35,
    tAO_Serial_Clock_Counter_Register,
    tAO_FIFO_Data_Register,
    tAO_FIFO_Status_Register,
    tAO_Serial_Data_Structure_0_Register,
    tAO_Serial_Data_Structure_1_Register,
    tAO_Serial_Data_Structure_2_Register,
    tAO_DMA_Select_Register,
    tAO_Serial_Status_Register,
    tAO_Calibration_Register,
    tAO_DAC_Config_Register,
    tAO_Polarity_Config_Register,
    tAO_ProgFIFO_Flag_Register
  };
  tAO(nQXTOLK3R100::iRegisterBus* bus, Status* status);
  tOutTimer timer;
};
}  // namespace nQXTOLK3100
