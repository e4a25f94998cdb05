#pragma once
// The expert of one device of a task: what input and output modules of every kind do alike. It binds itself to the
// device and owns its timing expert; derived classes add the channels and choose how samples move.
#include "qxmiox/attributes.h"
#include "qxmiox/device/controlOrder.h"
#include "qxmiox/device/deviceBinding.h"
#include "qxmiox/transfer/dataTransfer.h"

namespace nOSTRAX100 {
struct iAccessoryDeviceExpert : virtual iDeviceExpert, virtual iControlProviderExpert {  // of a plugged terminal block
  virtual u32 getProductID() = 0;                                                        // 0: none is connected
  virtual void addTimingOperations(iItemAdder<Op>&, Status&) = 0;
};

class tPXIe_QVBaseDeviceExpert : public virtual iDeviceExpert,
                                 public virtual nQXMSEL200::iTerminalProviderExpert,
                                 public virtual iControlProviderExpert,
                                 public virtual iPXIe_QVBaseDeviceExpertAccessor {
 public:
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  void setParentDeviceExpert(iDeviceExpert*, Status& status) override;
  void addChildDeviceExpert(iDeviceExpert* child, Status& status) override;
  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& configuration,
                                      Status& status) override;
  void deleteChannelExpert(const Wide& name, Status& status) override;
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override;
  void updateChannelExperts(Status& status) final;
  void prepare(Status&) override {}
  void commit(Status& status) override;

  Object* getInterface(const Class& type, Status& status) override;
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  iAttribute* getAttribute(i32 id, Status& status) override;  // the accessory's, too
  void addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag, Status& status) override;
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStartControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addStopControlOperations(iItemAdder<Op>& list, Status& status) override;
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override;

  const nOSTRALP100::tDeviceCaps* getCaps() override { return binding.caps; }
  u32 isSimulated() override { return binding.isSimulated; }
  const Guid& getDeviceGUID() override { return binding.device; }
  void getInternalChannelNumbers(std::vector<u32>&, Status&) override {}
  iPXIe_QVScanlist* getScanlist() override { return nullptr; }
  u32 getModuleVariant(Status&) override { return 0; }
  tInputRangeRecord* getTriggerChannel() override { return hasTriggerChannel ? &triggerChannel : nullptr; }
  nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) override { return nullptr; }
  u32 getIndexOfChannel(const iPXIe_QVChannelExpertAccessor* channel, Status& status) override;
  u32 getAccessoryID() override { return accessory ? accessory->getProductID() : 0; }

 protected:
  // What derived classes give
  virtual std::span<const i32> getAttributeOrder() = 0;
  virtual const tControlOrder& getControlOrder() = 0;
  virtual void addOwnOperation(const tControlStep&, iItemAdder<Op>&, Status&) {}  // of the family's records
  virtual void updateChannels(Status& status);                                    // after the user has set attributes
  virtual void initializeTransfers(Status& status) = 0;  // once, when the ranges of all attributes are known
  virtual iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status& status) = 0;  // null only with an error
  virtual void setStreamPrimitiveID(u32 id, Status& status) = 0;                  // for the channels' expressions

  // The second half of a commit: moves the samples as chosen. For tasks without a clock it is the whole commit.
  void commitTransfer(iPXIe_QVDataTransferSubExpert* chosen, Status& status);

  void createTimingExpert(std::string_view className, nQXMHWCF100::tDeviceObjectRef object, Status& status);

  // Analog triggers watch channels of the task, else triggerSourceNotInTask. Where there are any, the last of these
  // channels describes itself for the trigger, and the family's record learns its position.
  void settleTriggerChannel(Status& status);
  virtual u32 getTriggerPosition(u32 indexInScanlist) { return indexInScanlist; }

  iTaskFacade* context = nullptr;
  tDeviceBinding binding;
  tMIOAttributeMap map;
  std::unique_ptr<iPXIe_QVTimingExpert> timing;
  bool isCommitted = false;

 private:
  void addOperations(std::span<const tControlStep> steps, iItemAdder<Op>& list, Status& status);

  iAccessoryDeviceExpert* accessory = nullptr;  // the last child, when it is one
  iPXIe_QVDataTransferSubExpert* transfer = nullptr;
  bool hasTriggerChannel = false;
  tInputRangeRecord triggerChannel;
};
}  // namespace nOSTRAX100
