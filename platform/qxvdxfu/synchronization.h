#pragma once
// One task over several devices.
#include "platform/qxvdxfu/experts.h"
#include "platform/qxvdxfu/storageSession.h"

namespace nQXMETL100 {
template <class T>
struct tVectorItemAdder : nQXMEL200::iItemAdder<T> {  // appends copies
  explicit tVectorItemAdder(std::vector<T>& items) : items(items) {}
  void addItem(T item, Status& status) override {
    if (status.isNotFatal()) items.push_back(std::move(item));
  }

 private:
  std::vector<T>& items;
};
}  // namespace nQXMETL100

namespace nQXMAS100 {
using nQXMEL200::iAttribute;

struct tDeviceRecord {
  Guid deviceGUID;
};
struct iTask : virtual Object {  // the task as a strategy sees it; all lists in one device order
  // Answers iRemoteTargetAccessor, iChannelManager, iAttributeStateFacade and nQXMEL200::iTaskFacade.
  virtual Object* getInterface(const Class&, Status&) = 0;
  virtual nQXMS100::iStorageSession* getStorageSession(Status&) = 0;
  virtual void getDeviceRecords(std::vector<tDeviceRecord>&, Status&) = 0;
  virtual void getDeviceExperts(std::vector<nQXMEL200::iDeviceExpertAccessor*>&, Status&) = 0;
  virtual void getTimingExperts(std::vector<nQXMEL200::iTimingExpert*>&, Status&) = 0;  // may hold null
};
struct iRemoteTargetAccessor : virtual Object {
  virtual void getTargetName(Wide&, Status&) = 0;  // local: empty
  virtual u32 getTargetNumber(Status&) = 0;        // local: 0
};
struct iChannelManager : virtual Object {  // user channels in task order
  virtual void getChannels(std::vector<Name>&, Status&) = 0;
  virtual void getChannelsWithAttribute(i32 id, std::vector<Name>&, Status&) = 0;
  virtual void getChannelAttributes(i32 id, const std::vector<Name>&, std::vector<iAttribute*>&,
                                    Status&) = 0;  // channels without it are left out
  virtual void getPhysicalChannelConfigurations(const std::vector<Name>&,
                                                std::vector<nQXMEL200::tPhysicalChannelConfiguration>&,
                                                Status&) = 0;  // the module's entry of each
};
struct iAttributeStateFacade : virtual Object {
  virtual void setNotVerified(Status&) = 0;
};
struct iCalibrationStep {
  virtual ~iCalibrationStep() = default;
  virtual void runCalibrationStep(iTask& context, Status&) = 0;
};

struct iControlOperation {  // owned by the list that accepted it
  virtual ~iControlOperation() = default;
  virtual void execute(nQXMRL110::iRuntime&, Status&) = 0;
};
class tMRLControlOperation : public virtual iControlOperation, public nQXMEL200::iItemAdder<Op> {
 public:
  void addItem(Op operation, Status& status) override {
    if (status.isNotFatal()) operations.push_back(operation);
  }
  void execute(nQXMRL110::iRuntime& runtime, Status& status) override { runtime.run(operations, status); }

 private:
  std::vector<Op> operations;
};
class tResourceControllerOperation : public virtual iControlOperation {
 public:
  using tStep = void (nQXMEL200::iResourceController::*)(Status&);
  tResourceControllerOperation(nQXMEL200::iResourceController& controller, tStep step)
      : controller(controller), step(step) {}
  void execute(nQXMRL110::iRuntime&, Status& status) override { (controller.*step)(status); }

 private:
  nQXMEL200::iResourceController& controller;
  const tStep step;
};

struct iSynchronizationStrategy : virtual Object {
  virtual void initialize(iTask*, Status&) = 0;
  virtual void release(Status&) = 0;
  virtual bool canSynchronize(Status&) = 0;
  virtual void verify(Status&) = 0;
  virtual void commit(Status&) = 0;
  virtual void addControlOperations(nQXMEL200::iItemAdder<iControlOperation*>& commit,
                                    nQXMEL200::iItemAdder<iControlOperation*>& start,
                                    nQXMEL200::iItemAdder<iControlOperation*>& stop,
                                    nQXMEL200::iItemAdder<iControlOperation*>& uncommit, Status&) = 0;
  virtual u32 getMasterPrimitiveID(Status&) = 0;
  virtual void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) = 0;
  virtual Object* getInterface(const Class&, Status&) = 0;
  virtual Object* getDeviceInterface(const Class&, Status&) = 0;
};
struct iBufferAttributeAccessor : virtual Object {
  virtual iAttribute* getBufferAttribute(i32 id, const Wide& context, Status&) = 0;
};
struct iMultiDeviceBufferAttributeAccessor : virtual Object {
  virtual void getBufferAttributePtrList(i32 id, const Wide& context, std::vector<iAttribute*>&, Status&) = 0;
  virtual iAttribute* getClockMasterBufferAttribute(i32 id, const Wide& context, Status&) = 0;
};
struct iMultiDeviceDeviceAttributeAccessor : virtual Object {
  virtual void getDeviceAttributePtrListWithContext(i32 id, const Wide& context, std::vector<iAttribute*>&,
                                                    Status&) = 0;
  virtual void getDeviceAttributePtrList(i32 id, std::vector<iAttribute*>&, Status&) = 0;
  virtual void getAvailableDeviceAttributePtrList(i32 id, std::vector<iAttribute*>&, Status&) = 0;
};
struct iMultiDeviceTimingExpert : virtual Object {
  virtual void getTimingAttributePtrListWithContext(i32 id, const Wide& context, std::vector<iAttribute*>&,
                                                    Status&) = 0;
  virtual void getTimingAttributePtrList(i32 id, std::vector<iAttribute*>&, Status&) = 0;
  virtual iAttribute* getClockMasterTimingAttributeWithContext(i32 id, const Wide& context, Status&) = 0;
  virtual iAttribute* getClockMasterTimingAttribute(i32 id, Status&) = 0;
  virtual iAttribute* getTriggerMasterTimingAttributeWithContext(i32 id, const Wide& context, Status&) = 0;
  virtual iAttribute* getTriggerMasterTimingAttribute(i32 id, Status&) = 0;
};
}  // namespace nQXMAS100
