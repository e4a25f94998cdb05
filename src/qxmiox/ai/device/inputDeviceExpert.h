#pragma once
// The base of the device experts of modules that convert sample by sample. The capability record names the classes of
// its timing expert and of its calibration data.
#include "qxmiox/ai/transfer/inputDMADataTransferExpert.h"
#include "qxmiox/ai/transfer/onDemandDataTransferExpert.h"
#include "qxmiox/ai/transfer/singlePointDataTransferExpert.h"
#include "qxmiox/device/baseDeviceExpert.h"

namespace nOSTRAX100 {
extern const std::span<const i32> kInputDeviceAttributes;  // of all input modules, in the order of export

class tPXIe_QV_AIBaseDeviceExpert : public tPXIe_QVBaseDeviceExpert,
                                    public virtual iPXIe_QV_AIBaseDeviceExpertAccessor {
 public:
  tPXIe_QV_AIBaseDeviceExpert();
  ~tPXIe_QV_AIBaseDeviceExpert() override;
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  void commit(Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;

  iAICalibrationDataRetriever* getCalibrationDataRetriever() override { return retriever.get(); }
  u32 getChannelInterfaceRuntimeID() override { return 0xFFFFFFFF; }
  void markShuntStateChanged(Status& status) override;
  void applyPendingShuntState(Status& status) override;

 protected:
  std::span<const i32> getAttributeOrder() override { return kInputDeviceAttributes; }
  const tControlOrder& getControlOrder() override { return controlOrder::kSampled; }
  void initializeTransfers(Status& status) override;
  iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status& status) override;
  void setStreamPrimitiveID(u32 id, Status& status) override;

 private:
  std::unique_ptr<iAICalibrationDataRetriever> retriever;
  tPXIe_QV_AI_DMADataTransferExpert dma;
  tPXIe_QV_AIOnDemandDataTransferExpert onDemand;
  tPXIe_QV_AI_HWTSPDataTransferExpert singlePoint;

  tAttribute<u64> bufferSize{attribute::inputBufferSize};
  tAttribute<u64> onboardBufferSize{attribute::inputOnboardBufferSize};
  tAttribute<i32> overwriteMode{attribute::overwriteMode};
  tAttribute<i32> waitMode{attribute::inputWaitMode};
  tAttribute<f64> sleepTime{attribute::inputSleepTime};
  tAttribute<u32> attribute8903{8903}, attribute8985{8985};
};
}  // namespace nOSTRAX100
