#pragma once
// One task over several devices.
#include "platform/qxvdxfu/experts.h"
#include "platform/qxvdxfu/storageSession.h"

namespace nQXMAS100 {
struct tDeviceRecord {
  Guid deviceGUID;
};
struct iTask : virtual Object {  // the task as a strategy sees it; all lists in one device order
  virtual Object* getInterface(
      const Class&,
      Status&) = 0;  // iRemoteTargetAccessor, iChannelManager, iAttributeStateFacade, nQXMEL200::iTaskFacade
  virtual nQXMS100::iStorageSession* getStorageSession(Status&) = 0;
  virtual void getDeviceRecords(std::vector<tDeviceRecord>&, Status&) = 0;
  virtual void getDeviceExperts(std::vector<nQXMEL200::iDeviceExpertAccessor*>&, Status&) = 0;
  virtual void getTimingExperts(std::vector<nQXMEL200::iTimingExpert*>&, Status&) = 0;  // may hold null
};
struct iRemoteTargetAccessor : virtual Object {
  virtual void getTargetName(Wide&, Status&) = 0;
  virtual u32 getTargetNumber(Status&) = 0;
};
struct iChannelManager : virtual Object {  // user channels in task order
  virtual void getChannels(std::vector<Name>&, Status&) = 0;
  virtual void getChannelsWithAttribute(i32 id, std::vector<Name>&, Status&) = 0;
  virtual void getChannelAttributes(i32 id, const std::vector<Name>&, std::vector<nQXMEL200::iAttribute*>&,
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

struct iControlOperation {
  virtual ~iControlOperation() = default;
  virtual void execute(nQXMRL110::iRuntime&, Status&) = 0;
};  // owned by the list that accepted it
class tResourceControllerOperation;
class tResourceControllerCommitOperation;
class tResourceControllerStartOperation;
class tResourceControllerStopOperation;
class tResourceControllerUncommitOperation;
class tMRLControlOperation : public virtual iControlOperation,
                             public nQXMEL200::iItemAdder<Op> {};  // calls iRuntime::run, also with an empty list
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
using nQXMEL200::iAttribute;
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
namespace nQXMETL100 {
template <class T>
struct tVectorItemAdder : nQXMEL200::iItemAdder<T> {
  explicit tVectorItemAdder(std::vector<T>&);
};
}  // namespace nQXMETL100
