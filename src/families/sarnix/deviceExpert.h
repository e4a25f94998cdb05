#pragma once
// The outputs of a device whose converters take codes directly. The task's settings decide which of five ways its
// samples go.
#include "families/sarnix/channelExpert.h"
#include "families/sarnix/groundReference.h"
#include "families/sarnix/programmedOutputs.h"
#include "families/sarnix/singlePointOutput.h"
#include "qxmiox/ao/bufferedOutput.h"
#include "qxmiox/ao/outputBuffer.h"
#include "qxmiox/channels/scanlist.h"
#include "qxmiox/device/baseDeviceExpert.h"
#include "qxmiox/device/flaggedChannels.h"

namespace nOSTRAX100 {
using tOutputScanlist = tPXIe_QVScanlist<tAORefactorChannelExpert>;

// Outputs that the device reports: those of current and those of voltage apart.
class tReportedOutputs : public tFlaggedChannels {
 public:
  explicit tReportedOutputs(const tOutputScanlist& outputs);
  void retrieve(iAttribute& attribute, Status& status) override;

 protected:
  u32 filterAnswer(const tCondition& condition, u32 answer) override;

 private:
  const tOutputScanlist& outputs;
};

class tBufferedConverterOutput : public tBufferedOutput {
 public:
  void commit(Status& status) override;

 protected:
  u32 getFIFOBytes(u32 channels) const override;  // the memory takes whole scans only
};

class tAORefactorDeviceExpert : public tPXIe_QVBaseDeviceExpert {
 public:
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  void setParentDeviceExpert(iDeviceExpert* device, Status&) override { parent = device; }
  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& configuration,
                                      Status& status) override;
  void deleteChannelExpert(const Wide& name, Status& status) override;
  void updateChannels(Status& status) override;
  void commit(Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;
  iPXIe_QVScanlist* getScanlist() override { return &scanlist; }
  u32 getModuleVariant(Status&) override { return 1; }  // accessories report under the ids of output modules

  tMemoryMapping memoryMapping{.onDemand = true};  // of the chip

 protected:
  std::span<const i32> getAttributeOrder() override;
  const tControlOrder& getControlOrder() override { return *order; }
  void addOwnOperation(const tControlStep& step, iItemAdder<Op>& list, Status& status) override;
  void initializeTransfers(Status& status) override;
  iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status& status) override;
  void setStreamPrimitiveID(u32 id, Status& status) override;

 private:
  bool isAnySet(auto tAORefactorChannelExpert::*setting) const;
  void setAll(auto tAORefactorChannelExpert::*setting, auto value, Status& status);
  tOutputRequest readRequest(Status& status);
  void settleGroundReference(Status& status);
  void settleMemoryMapping(Status& status);
  void refuseWithBuffer(Status& status);     // what a task with a buffer cannot have
  void refuseWithoutBuffer(Status& status);  // and what one without

  iDeviceExpert* parent = nullptr;
  std::unique_ptr<iAOCalibrationDataRetriever> calibration;
  tOutputScanlist scanlist;
  tReportedOutputs reported{scanlist};
  tGroundDACReferenceCommittalStrategy groundReference;
  tSettingsManager<nOSTRA100::tAORefactorDACSettings> converters;

  tAORefactorTimingExpert* output = nullptr;  // the base owns it
  tBufferedConverterOutput buffered;
  tFIFOOutput fifo;
  tSinglePointOutput singlePoint;
  tMemoryMappedOutput memoryMapped;
  tImmediateOutput immediate;

  tOutputBuffer buffer;
  tOutputRequest request;
  const tControlOrder* order = &controlOrder::kSampled;  // of the way that the samples go
  i32 updateMode = 0;                                    // of the converters
};
}  // namespace nOSTRAX100
