// The codelets of the transforms for processors with AVX2 and FMA.
#include <algorithm>

#include "analysis/fftPlan.h"

// After all that is shared with code for other processors.
#pragma GCC target("avx2,fma")
#include "analysis/codelets.h"

namespace analysis {

using Vector [[gnu::vector_size(32)]] = f64;
constinit const CodeletTable avx2Codelets = codelets<Vector>;

}  // namespace analysis
