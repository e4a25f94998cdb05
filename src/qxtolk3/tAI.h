/*
 * Declares two register maps, tInTimer and tAI, whose enums number the registers that the row
 * tables in tAI.cpp describe. A tAI holds its timer by value, so one constructor call sets up
 * both.
 */
#pragma once
// The analog-input block of the chip, with its timer.
#include "qxtolk3/registerMap.h"

namespace nQXTOLK3100 {
class tInTimer : public tRegisterMap {
 public:
  // The rows in tAI.cpp keep this order, so a new register goes into the same place in both.
  enum eRegister : u32 {
    tCommand_Register,
    tStatus_1_Register,
    tMode_1_Register,
    tStatus_2_Register,
    tMode_2_Register,
    tSI_Save_Register,
    tSC_Save_Register,
    tSI_Load_A_Register,
    tSI2_Save_Register,
    tSI_Load_B_Register,
    tDIV_Save_Register,
    tSC_Load_A_Register,
    tSC_Load_B_Register,
    tSC_PreWaitCntRegister,
    tSI2_Load_A_Register,
    tSI2_Load_B_Register,
    tDIV_Load_A_Register,
    tPersonal_Register,
    tInterrupt1_Register,
    tInterrupt2_Register,
    tStatusPushingEnable_Register,
    tReset_Register
  };
  tInTimer(nQXTOLK3R100::iRegisterBus* bus, Status* status);
};

class tAI : public tRegisterMap {
 public:
  enum eRegister : u32 {
    tAI_Config_FIFO_Bypass_Register,
    tAI_Config_FIFO_Status_Register,
    tAI_Config_Polarity_Register,
    tAI_Data_FIFO_Status_Register,
    tAI_FIFO_Data_Register,
    tAI_FIFO_Data_Register16,
    tAI_Serial_Clock_Protocol_Register,
    tAI_Serial_CS_Protocol_Register,
    tAI_Serial_Data_Input_Protocol_Register,
    tAI_Serial_Control_Register,
    tAI_Serial_Conversion_Count_Register,
    tAI_Serial_Clock_Counter_Register,
    tAI_ADC_Configuration_Register,
    tAI_ProgFIFO_Flag_Register,
    tAI_Config_FIFO_Data_Register,
    tAI_Static_Control_i_t,
    // tAI_Static_Control_i_t is 15 and its row has 8 elements, so it takes ids 15 to 22. Changing
    // that count means moving this number.
    tAI_Data_Mode_Register = 23,
    tAI_Trigger_Select_Register,
    tAI_Trigger_Select_Register2,
    tAI_End_of_Convert_Register
  };
  tAI(nQXTOLK3R100::iRegisterBus* bus, Status* status);
  tInTimer timer;
};
}  // namespace nQXTOLK3100
