#pragma once
// How samples move between a device and the host. A device expert owns an expert for each way that its module knows,
// and commits the one that the task's settings ask for.
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
struct iPXIe_QVDataTransferSubExpert {
  virtual ~iPXIe_QVDataTransferSubExpert() = default;
  // Once. The device gives its attributes, its scanlist and its capability record; all of them outlive this expert.
  virtual void initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& device,
                          iPXIe_QVTimingExpertAccessor& timing, Status&) = 0;
  virtual void commit(Status&) = 0;
  virtual void removeSettings(Status&) = 0;  // from the runtime, when the task now moves its samples another way
  virtual void addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>&, u32& flag, Status&) = 0;
  virtual void addCommitControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addStartControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addStopControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addUncommitControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual u32 getStreamPrimitiveID() = 0;  // of the record that carries the samples
  virtual Object* getInterface(const Class&, Status&) { return nullptr; }
};
}  // namespace nOSTRAX100
