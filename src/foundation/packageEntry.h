#pragma once
// Each library that is built with the package entry brings its own. Attaching calls it with 0 and 2, detaching with 3
// and 1; threads come with 4 and go with 5. A negative answer to 0 or 2 refuses the load, one to 4 the thread.
#include "platform/types.h"

i32 moduleCallback(u32 stage);
