#pragma once
// The base of the device experts of modules that convert sample by sample. The capability record names the classes of
// its timing expert and of its calibration data.
#include "qxmiox/ai/device/inputTransfers.h"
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

 protected:
  std::span<const i32> getAttributeOrder() override { return kInputDeviceAttributes; }
  const tControlOrder& getControlOrder() override { return controlOrder::kSampled; }
  void initializeTransfers(Status& status) override;
  iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status& status) override { return transfers.select(status); }
  void setStreamPrimitiveID(u32 id, Status& status) override;
  // Tells the record where the timing of the task comes from. True: it says something else than before.
  u32 settleTimingSource(nOSTRA100::tChannelSettingsTail& tail, Status& status);

  tInputTransfers transfers;

 private:
  std::unique_ptr<iAICalibrationDataRetriever> retriever;
};
}  // namespace nOSTRAX100
