#pragma once
// Field layouts of the chip's other blocks, whose registers belong to the driver.
#include "qxtolk3/registerMap.h"

namespace nQXTOLK3100 {
struct tRegisterBlock {
  std::string_view name;
  std::span<const tFieldLayout> registers;
  tFieldDescriptor operator[](u32 number) const { return {registers[number - 1], name}; }  // from 1 up
};
extern const tRegisterBlock tDI, tDO, tGenericTimer, tPellanConfigPort, tPellanConfigPortBitBanging,
    tPellanConfigPortFPGA, tPellanConfigPortI2C, tPellanConfigPortParallel, tPellanConfigPortSPI, tCounter,
    tStatusPushingDirectStatusRegisters, tTolkEndpointRegMap, tStreamCircuitRegMap, tTriggers, tBrdServices;
}  // namespace nQXTOLK3100
