#pragma once
// The base of the device experts of delta-sigma outputs. tOutputFamilyExpert adds the channels and the record.
#include "qxmiox/ai/dsa/resamplingDeviceExpert.h"
#include "qxmiox/ai/dsa/tapSpecifier.h"
#include "qxmiox/ao/bufferedOutput.h"
#include "qxmiox/ao/dsa/outputTimingExpert.h"
#include "qxmiox/ao/outputBuffer.h"
#include "qxmiox/device/flaggedChannels.h"

namespace nOSTRAX100 {
class tResamplingDSABaseAODeviceExpert : public tResamplingDSABaseDeviceExpert,
                                         public iFIRFilterTapSpecifier,
                                         public iAOChannelDelayProvider {
 public:
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  void prepare(Status& status) override;
  void commit(Status& status) override;
  u32 getTapCount(u32 stage, f64 rate, u32 index, u32 count, Status& status) override;

 protected:
  virtual tFlaggedChannels& getFlaggedChannels() = 0;
  virtual u32 getChannelInterfaceRuntimeID() = 0;  // of the record whose supervisor knows of them

  std::span<const i32> getAttributeOrder() override;
  const tControlOrder& getControlOrder() override { return controlOrder::kResampledOutput; }
  iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status& status) override;
  void initializeTransfers(Status& status) override;

  tResamplingDSABaseAOTimingExpert* engine = nullptr;  // the device's timing expert

 private:
  tOutputRequest readRequest(Status& status);

  tBufferedOutput dma;
  tOutputBuffer buffer{{
      .exceedsMemory = {code::bufferExceedsOnboardMemory, "tPXIe_QV_AO_DMADataTransferExpert"},
      .onboardSize = {code::valueOutOfRange, "tResamplingDSABaseAODeviceExpert", 232},
      .size = {code::countTooLarge, "tResamplingDSABaseAODeviceExpert"},
  }};
};
}  // namespace nOSTRAX100
