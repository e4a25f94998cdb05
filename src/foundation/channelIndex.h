#pragma once
#include "platform/qxmdbgu/status.h"

// Position of a channel among all channels of its module. Hardware numbers leave every second block of eight out.
u32 getDenseChannelIndex(u32 hardwareChannel, Status& status);
