// What the component does when it is loaded and unloaded.
#include "foundation/packageEntry.h"

i32 moduleCallback(u32) { return 0; }  // static objects do all the work at load and unload
