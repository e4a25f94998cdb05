#include "platform/types.h"

// After the standard headers: what they define is shared with code for other processors.
#pragma GCC target("avx2,fma")
#define VECTOR_BYTES 32
#include "analysis/codelets.h"

constinit const analysis::CodeletTable analysis::avx2Codelets = codelets;
