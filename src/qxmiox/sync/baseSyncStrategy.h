#pragma once
// What every synchronization strategy does with the devices of a task: put their operations in order, and find out who
// owns a terminal.
#include "qxmiox/device/deviceBinding.h"
#include "qxmiox/sync/shadowedTimingAttributes.h"

namespace nOSTRAX100 {
struct tTerminalOwner {
  bool isResolved = true;  // false: none of the task's devices, which then all follow the terminal
  Guid device = {};
  u32 index = tMasters::kNone;
  Wide terminal = {};
};
struct tReferenceTrigger {  // of the whole task
  i32 type = value::none;
  tTerminalOwner owner = {};  // with the source that the user chose
};

class tBaseSyncStrategy : public virtual nQXMAS100::iSynchronizationStrategy {
 public:
  using tControlList = iItemAdder<nQXMAS100::iControlOperation*>;

  void initialize(nQXMAS100::iTask* given, Status& status) override;
  void release(Status& status) override;
  void verify(Status& status) override;
  void commit(Status&) override {}
  void addControlOperations(tControlList& commit, tControlList& start, tControlList& stop, tControlList& uncommit,
                            Status& status) override;
  u32 getMasterPrimitiveID(Status& status) override;  // 0xFFFFFFFF: the clock master has no stream
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;
  Object* getDeviceInterface(const Class& type, Status& status) override;

 protected:
  void findDevices(Status& status);  // into `devices`, which stays empty when the task's lists don't match
  Wide getName(const tSyncDevice& device, Status& status) const;
  i32 getModelNumber(const tSyncDevice& device, i32 attribute, Status& status) const;  // from the configuration store
  Wide getModelName(const tSyncDevice& device, Status& status) const;
  bool haveCompatibleDeviceClasses(Status& status) const;
  void refuseOnDemandTiming(Status& status) const;
  void prepare(const tSyncDevice& device, Status& status) const;  // its settings follow what was forced

  // terminalOwners.cpp
  void findReferenceTrigger(const tTerminalOwner& clockMaster, Status& status);  // into `referenceTrigger`
  // Brings each terminal of a list that the user gave for the task to the device that owns it.
  void distributeTerminals(i32 attribute, u32 otherwise, Status& status);

  u32 findDeviceOfChannel(const Wide& channel) const;  // tMasters::kNone: no such channel

  tMasters masters;
  tTriggerWishes triggerWishes;
  tReferenceTrigger referenceTrigger;
  tSyncDevices devices;
  tShadowedTimingAttributes shadows;
  nQXMAS100::iChannelManager* channels = nullptr;

 private:
  tTerminalOwner resolveOwner(const Wide& terminal, const Guid* seenFrom, Status& status) const;
  void shareClockSource(Status& status);
  u32 findDevice(const Guid& device) const;
  void findTriggerSource(const tTerminalOwner& clockMaster, Status& status);

  nQXMAS100::iTask* task = nullptr;
  nQXMS100::iStorageSession* session = nullptr;
  std::unique_ptr<nQXMRU220::iTerminalUtilities, tDeviceBinding::tDestroyTerminals> terminals;
  bool isReleased = false;
};
}  // namespace nOSTRAX100
