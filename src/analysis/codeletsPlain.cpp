// The codelets of the transforms for any processor.
#include "analysis/codelets.h"

namespace analysis {

using Vector [[gnu::vector_size(16)]] = f64;
constinit const CodeletTable plainCodelets = codelets<Vector>;

}  // namespace analysis
