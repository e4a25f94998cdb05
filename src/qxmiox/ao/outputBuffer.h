#pragma once
// The buffers of a device's output: in the memory of the host and on board.
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
struct tOutputRequest {  // what the task asks for
  i32 timingType = value::onDemand, sampleMode = value::finite;
  bool isMechanismSet = false, isDMA = false;  // false, false: open
  bool isOnlyOnboard = false;                  // no samples may wait in the host's memory
  u32 channels = 0;

  bool isSinglePoint() const { return sampleMode == value::hardwareTimedSinglePoint; }
  i32 getMechanism() const { return isDMA ? value::dma : value::onDemandTransfer; }
};

struct tOutputBufferErrors {  // of converters that take codes directly; other outputs have experts of their own
  tError exceedsMemory{code::bufferExceedsOnboardMemory, "tAORefactorDeviceExpert", 888};
  tError onboardSize{code::valueOutOfRange, "tAORefactorDeviceExpert", 2026};
  tError size{code::countTooLarge, "tAORefactorDeviceExpert"};
};

class tOutputBuffer {
 public:
  explicit tOutputBuffer(const tOutputBufferErrors& errors = {}) : errors(errors) {}
  void initialize(tMIOAttributeMap& map, const nOSTRALP100::tAOCaps& caps, Status& status);
  void update(Status& status);
  void settle(const tOutputRequest& request, Status& status);
  void refuseWaitMode(const tOutputRequest& request, Status& status);  // for tasks without a buffer

  u64 getSize() const { return size.coerced; }                         // samples a channel
  bool isRefused() const { return isUserSet(size) && !size.desired; }  // the user wants none
  bool isRegenerationAllowed() const { return mayRegenerate; }
  i32 getRequestCondition(u32 channels) const;  // of a device that the host feeds by DMA

 private:
  void settleOnboardSize(u32 channels, Status& status);

  const tOutputBufferErrors errors;
  const nOSTRALP100::tAOCaps* caps = nullptr;
  bool mayRegenerate = false;
  tAttribute<u64> size{attribute::outputBufferSize}, onboardSize{attribute::outputOnboardBufferSize};
  tAttributeEnum<nQXVDXA100::tRegenerationMode> regenerationMode{attribute::regenerationMode};
  tAttributeEnum<nQXVDXA100::tWaitMode> waitMode{attribute::outputWaitMode};
  tAttribute<f64> sleepTime{attribute::outputSleepTime};
};
}  // namespace nOSTRAX100
