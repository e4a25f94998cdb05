#include "platform/qxvdxfu/terminals.h"

#include <cmath>

#include "platform/qxvdxfu/numbers.h"

namespace nQXMSEL200 {
namespace {
iStreamFlavor inputFlavor, outputFlavor;
}

iStreamFlavor* tStreamFlavorFactory::createInputStreamFlavor(Status& status) {
  return status.isFatal() ? nullptr : &inputFlavor;
}
iStreamFlavor* tStreamFlavorFactory::createOutputStreamFlavor(Status& status) {
  return status.isFatal() ? nullptr : &outputFlavor;
}
void tStreamFlavorFactory::destroyStreamFlavor(iStreamFlavor*& flavor, Status&) { flavor = nullptr; }

u64 getDefaultContinuousBufferSize(f64 rate) {
  return std::max<u64>(1000, nQXMSAI100::f64_convertToU64(std::ceil(rate)));
}
}  // namespace nQXMSEL200
