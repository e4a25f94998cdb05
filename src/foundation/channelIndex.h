#pragma once
// Position of a channel among all channels of its module. Hardware numbers leave every second block of eight out.
#include "platform/qxmdbgu/status.h"

u32 getDenseChannelIndex(u32 hardwareChannel, Status& status);
