#pragma once
#include "platform/qxpalu/kernel.h"

// Calls a function of the object on the kernel side and brings its status back, with all details that it sends.
void callKernel(iLib& library, u32 function, std::span<const std::byte> input, std::span<std::byte> output,
                Status& status);
