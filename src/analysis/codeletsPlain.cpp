#define VECTOR_BYTES 16
#include "analysis/codelets.h"

constinit const analysis::CodeletTable analysis::plainCodelets = codelets;
