#pragma once
// Calls a function of the object on the kernel side and brings its status back, with all details that it sends.
#include "platform/qxpalu/kernel.h"

void callKernel(iLib& library, u32 function, std::span<const std::byte> input, std::span<std::byte> output,
                Status& status);
