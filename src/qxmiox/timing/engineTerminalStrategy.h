#pragma once
// Names the terminals of a task whose timing engine is chosen only when it runs.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tUnknownTimingEngineDeferredRoutingRetrievalStrategy : public iAttributeRetrievalStrategy {
 public:
  // The primitive is that of the timing engine. All arguments must live as long.
  tUnknownTimingEngineDeferredRoutingRetrievalStrategy(iTaskFacade& runtime, u32 primitiveID,
                                                       nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                                       const nOSTRALP100::tDeviceCaps& caps);
  void retrieve(iAttribute& a, Status& status) override;  // asks the runtime, which must be ready
  void fill(iAttribute& a, u32 engine, Status& status);   // for an engine that is known

 private:
  iTaskFacade& runtime;
  const u32 primitiveID;
  nQXMRU220::iTerminalUtilities& terminals;
  const Guid device;
  const nOSTRALP100::tDeviceCaps& caps;
};
}  // namespace nOSTRAX100
