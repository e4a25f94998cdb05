#include "qxtolk3/registerBlocks.h"

namespace nQXTOLK3100 {
static constexpr tFieldLayout diRegisters[]{
    {32, {1, 1}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {16, {16}},
    {32, {16, 16}},
    {32, {1, 1, -2, 1, 1, 1, 1}},
    {32, {2, 2}},
    {8, {4, -3, 1}},
    {32, {32}},
    {8, {-7, 1}},
    {32, {16}},
    {32, {-11, 1, 2, 2}},
    {32, {32}},
    {16, {16}},
    {8, {8}},
    {32, {32}},
    {32, {6, 1, 1, 6, 1, 1, 6, -1, 1, 6, -1, 1}},
    {32, {2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2}},
    {32, {2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2}},
};
constinit const tRegisterBlock tDI{"tDI", diRegisters};

static constexpr tFieldLayout doRegisters[]{
    {32, {16}},
    {8, {1, 1, 1}},
    {8, {-4, 4}},
    {32, {32}},
    {32, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {32, {32}},
    {32, {32}},
    {32, {1, 1, -10, 2, 2}},
    {32, {-8, 1, 1, 6, 1, 1, 6, -1, 1, 6}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {32, {2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2}},
    {32, {2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2}},
    {16, {12}},
};
constinit const tRegisterBlock tDO{"tDO", doRegisters};

static constexpr tFieldLayout genericTimerRegisters[]{
    {32, {6, 1, 1, 6, 1, 1, 6, -1, 1, 6, -1, 1}},
    {32, {3}},
};
constinit const tRegisterBlock tGenericTimer{"tGenericTimer", genericTimerRegisters};

static constexpr tFieldLayout pellanConfigPortRegisters[]{
    {32, {1, -15, 1}},
    {32, {1, 1, 1, 1}},
    {32, {1}},
    {32, {8, 1}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {32, {3, -5, 3, -5, 3}},
    {32, {4, 4, 4, 4, 4, 4, 4, 4}},
    {32, {1}},
    {32, {8, 1, 1, 1, 1}},
    {32, {8, 1, -7, 1}},
    {32, {1, 1, -1, 1, 1}},
    {32, {8}},
};
constinit const tRegisterBlock tPellanConfigPort{"tPellanConfigPort", pellanConfigPortRegisters};

static constexpr tFieldLayout pellanConfigPortBitBangingRegisters[]{
    {32, {1, 1, 1, 1, 1, 1, -1, 1}},
};
constinit const tRegisterBlock tPellanConfigPortBitBanging{"tPellanConfigPortBitBanging",
                                                           pellanConfigPortBitBangingRegisters};

static constexpr tFieldLayout pellanConfigPortFPGARegisters[]{
    {32, {8, 8, 16}},
    {32, {8, 8, 1, -3, 12}},
};
constinit const tRegisterBlock tPellanConfigPortFPGA{"tPellanConfigPortFPGA", pellanConfigPortFPGARegisters};

static constexpr tFieldLayout pellanConfigPortI2CRegisters[]{
    {32, {8, 8, 8, 8}},
};
constinit const tRegisterBlock tPellanConfigPortI2C{"tPellanConfigPortI2C", pellanConfigPortI2CRegisters};

static constexpr tFieldLayout pellanConfigPortParallelRegisters[]{
    {32, {4, -4, 8, 4, 4, 4, 4}},
    {32, {6, -2, 1, 1, 1, -1, 1, 1, 1, -1, 3, -5, 8}},
    {32, {32}},
    {32, {32}},
};
constinit const tRegisterBlock tPellanConfigPortParallel{"tPellanConfigPortParallel",
                                                         pellanConfigPortParallelRegisters};

static constexpr tFieldLayout pellanConfigPortSPIRegisters[]{
    {32, {8, 6, 1, 1, 6, 1, 1, 6, -1, 1}},
    {32, {5, 1, 1, 1, 6, 1, 1, 6, 1, 1, 7, 1}},
    {32, {5, 1, 1, 1, 6, 1, 1, 6, 1, 1, 7, 1}},
    {32, {8, -8, 8}},
};
constinit const tRegisterBlock tPellanConfigPortSPI{"tPellanConfigPortSPI", pellanConfigPortSPIRegisters};

static constexpr tFieldLayout counterRegisters[]{
    {16, {1, -1, 1, -1, 1, -2, 1, -1, 1, -3, 1, 1, 1}},
    {16, {2, 1, 2, 2, 1, 2, 2, 1, 1, 1, 1}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {16, {1, 6, 6, 1, 1, 1}},
    {32, {1, -1, 1, -1, 1, -3, 1, -1, 1, 1, 1, -1, 1, 1, 1, 1, 1, -1, 1, -2, 1, 1, 1, 1, 1, 1, 1, 1}},
    {16, {8}},
    {16, {3, 1, 1, 2, 1, 6, 1, 1}},
    {32, {32}},
    {16, {1, -6, 6, 1}},
    {16, {1, 1, -1, 1, -6, 2, 1, 1, 1}},
    {32, {24}},
    {16, {4}},
    {32, {32}},
    {32, {32}},
    {16, {6, 1, 1, 3, 1, 1, -2, 1}},
    {16, {3, -5, 1}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {32, {-3, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -3, 1, 1, 1, 1, -1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {32, {-3, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, -3, 1, 1, 1, 1, -1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {32, {-6, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2}},
    {32, {6, -2, 6, -2, 6}},
    {16, {1, 1, 1, 1, 1}},
    {16, {2, 1, 1, -4, 1, -1, 2, 1, -1, 2}},
};
constinit const tRegisterBlock tCounter{"tCounter", counterRegisters};

static constexpr tFieldLayout statusPushingDirectStatusRegistersRegisters[]{
    {32, {24, 1, 1, 1}},
    {32, {1, 1, 1, 1}},
    {32, {24, 1, 1, 1}},
    {32, {1, 1, 1, 1}},
    {32, {24, 1, 1, 1, 1, 1, 1, 1, 1}},
};
constinit const tRegisterBlock tStatusPushingDirectStatusRegisters{"tStatusPushingDirectStatusRegisters",
                                                                   statusPushingDirectStatusRegistersRegisters};

static constexpr tFieldLayout tolkEndpointRegMapRegisters[]{
    {32, {8, 8}}, {32, {1, 1}}, {32, {8}},       {32, {8, 8}}, {32, {1, 1}},
    {32, {32}},   {32, {32}},   {32, {1, 1, 1}}, {32, {8}},    {32, {18, -12, 2}},
};
constinit const tRegisterBlock tTolkEndpointRegMap{"tTolkEndpointRegMap", tolkEndpointRegMapRegisters};

static constexpr tFieldLayout streamCircuitRegMapRegisters[]{
    {32, {1, 1, 1, 1, -4, 1, 1, 1, 1, -1, 1, 1, 1, 1, 1, 1}},
    {32, {8, 8, 8}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {32, {32}},
    {32, {16, 16}},
    {32, {25, 5, 1, 1}},
    {32, {8, 8}},
    {32, {2, -6, 1, -19, 2, -1, 1}},
    {32, {32}},
    {32, {16}},
    {32, {24, 7, 1}},
    {32, {16, -15, 1}},
    {32, {2, 1, 1}},
    {32, {32}},
    {32, {32}},
    {32, {4, 4, 1, 1, 1, 1, -4, 16}},
    {32, {-8, 4, 4, 16}},
    {32, {1, 1, 1, 1, 4, -8, 16}},
    {32, {16, 16}},
    {32, {16, 16}},
    {32, {16, 16}},
    {32, {4, 4, 1, 1, 1, 1, 4, 16}},
    {32, {-1, 1, 1, 1, 4, -3, 1, -4, 16}},
    {32, {16, 16}},
    {32, {16, 16}},
    {32, {16}},
    {32, {1}},
    {32, {28, 4}},
    {32, {-12, 10, -6, 4}},
};
constinit const tRegisterBlock tStreamCircuitRegMap{"tStreamCircuitRegMap", streamCircuitRegMapRegisters};

static constexpr tFieldLayout triggersRegisters[]{
    {8, {4, -3, 1}},
    {16, {3, -2, 1, -2, 2}},
    {16, {4, -8, 1, -1, 1, 1}},
    {16, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {16, {-8, 1, 1, 1, 1, 1, 1, 1, 1}},
    {8, {7}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {4, -11, 1}},
    {8, {7, 1}},
    {16, {4, -8, 2, 1, 1}},
    {16, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {8, {1, 1, 1, 1, 1, 1, 1, 1}},
    {8, {7}},
    {8, {1, 1, 1, 1, 1, 1, 1, 1}},
    {16, {1, 1, 1, -1, 2, 1, -1, 2, 1, 2, 1, 1}},
    {16, {5, -1, 1}},
    {32, {-8, 6, 7, 7, 3, 1}},
    {16, {1, 1}},
    {16, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {16, {16}},
    {16, {16}},
    {32, {2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2, 2}},
    {8, {7}},
    {8, {5}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {3, -1, 3, -1, 3, -1, 3}},
    {16, {9, -1, 2, -1, 3}},
    {16, {9, -1, 2}},
    {16, {16}},
    {8, {8}},
};
constinit const tRegisterBlock tTriggers{"tTriggers", triggersRegisters};

static constexpr tFieldLayout brdServicesRegisters[]{
    {32, {32}},
    {32, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {16, {1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {16, {16}},
    {16, {3, -5, 5}},
    {32, {1, 1, -14, 1, 1}},
    {32, {1, 1, -14, 1, 1}},
    {32, {32}},
    {8, {1, 1, -1, 1, 1, 1}},
    {8, {1}},
    {16, {1, 1}},
    {32, {32}},
    {16, {1}},
    {32, {32}},
    {8, {8}},
    {8, {8}},
    {32, {32}},
    {16, {16}},
    {32, {8, 8, 8, 8}},
    {16, {16}},
    {8, {1}},
    {32, {8, 8, 8, 8}},
    {16, {16}},
    {8, {1}},
    {8, {1, 1}},
    {8, {8}},
    {8, {8}},
    {8, {1, 1, 1, 1, 1, 1, 1, 1}},
    {8, {1, 1, 1, 5}},
    {8, {1}},
    {8, {1, -5, 1, 1}},
    {16, {1, 1, 1, 1, 1, 1, 1, 1, 1}},
    {32, {3, -5, 8}},
    {32, {32}},
    {16, {3, -4, 1, 1, 1}},
    {16, {16}},
};
constinit const tRegisterBlock tBrdServices{"tBrdServices", brdServicesRegisters};

}  // namespace nQXTOLK3100
