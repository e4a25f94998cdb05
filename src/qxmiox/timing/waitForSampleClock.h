#pragma once
// Lets a hardware-timed single-point task wait for its sample clock.
#include <optional>

#include "platform/qxvdxfu/experts.h"

namespace nOSTRAX100 {
u32 convertTimeout(f64 seconds, Status& status);  // to milliseconds; -1 and infinity wait for ever

class tWaitForNextSampleClockExpert : public nQXMEL200::iWaitForNextSampleClockExpert {
 public:
  void bind(nQXMEL200::iTaskFacade* runtime, u32 streamPrimitiveID);  // null while the stream has no record
  void waitForNextSampleClock(f64 seconds, u32& isLate, Status& status) override;

 private:
  nQXMEL200::iTaskFacade* runtime = nullptr;
  u32 stream = 0xFFFFFFFF;
  std::optional<f64> timeout;  // that the stream has taken
};
}  // namespace nOSTRAX100
