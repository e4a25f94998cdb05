#pragma once
// Short names of what experts put into a task's runtime.
#include "platform/qxmxdfu/runtime.h"

using Record = nQXMRL100::iPrimitiveSettings;
using Env = nQXMRL100::tEnvironmentID;
using Op = nQXMRL100::tControlOperation;  // {primitiveID, action}
