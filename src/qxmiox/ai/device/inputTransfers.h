#pragma once
// The ways of moving input samples, and the settings of a device that choose among them.
#include "qxmiox/ai/transfer/inputDMADataTransferExpert.h"
#include "qxmiox/ai/transfer/onDemandDataTransferExpert.h"
#include "qxmiox/ai/transfer/singlePointDataTransferExpert.h"

namespace nOSTRAX100 {
struct tInputBufferAttributes {
  void registerBufferAttributes(tMIOAttributeMap& map, Status& status) {
    map.registerAttributes(status, bufferSize, overwriteMode, waitMode, sleepTime);
  }

  tAttribute<u64> bufferSize{attribute::inputBufferSize};
  tAttribute<i32> overwriteMode{attribute::overwriteMode}, waitMode{attribute::inputWaitMode};
  tAttribute<f64> sleepTime{attribute::inputSleepTime};
};

class tInputTransfers : tInputBufferAttributes {
 public:
  void registerAttributes(tMIOAttributeMap& map, const nOSTRALP100::tAICaps& caps, Status& status);
  void initialize(iTaskFacade& context, iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVTimingExpertAccessor& timing,
                  Status& status);
  iPXIe_QVDataTransferSubExpert* select(Status& status);  // the way that the task's settings ask for
  // Only DMA moves packed samples. To be settled before the channels choose their ranges, for codes differ in weight.
  void settlePackedSamples(Status& status);
  Object* getInterface(const Class& type, Status& status);

  tAttribute<u64> onboardBufferSize{attribute::inputOnboardBufferSize};  // samples of each channel

 private:
  iPXIe_QVBaseDeviceExpertAccessor* device = nullptr;
  iPXIe_QVTimingExpertAccessor* timing = nullptr;
  bool hasSinglePoint = false;
  tPXIe_QV_AI_DMADataTransferExpert dma;
  tPXIe_QV_AIOnDemandDataTransferExpert onDemand;
  tPXIe_QV_AI_HWTSPDataTransferExpert singlePoint;  // of models that have this mode, as the last attribute
  tAttribute<u32> attribute8903{8903}, attribute8985{8985};
};
}  // namespace nOSTRAX100
