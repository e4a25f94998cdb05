#pragma once
// Auto-zero at every sample: a hidden channel of the task reads a zero reference, which is taken from each sample.
#include "platform/qxvdxfu/expressions.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tPXIe_QV_AIAutoZeroSubExpert : private iAttributeObserver {
 public:
  tPXIe_QV_AIAutoZeroSubExpert() = default;
  tPXIe_QV_AIAutoZeroSubExpert(const tPXIe_QV_AIAutoZeroSubExpert&) = delete;
  ~tPXIe_QV_AIAutoZeroSubExpert() override;

  // The user is the channel expert that this belongs to.
  void initialize(tMIOAttributeMap& map, const Wide& deviceName, const nOSTRALP100::tDeviceCaps& caps,
                  iTaskFacade* task, iChannelExpert& user, iPXIe_QVScanlist& scanlist, Status& status);
  i32 getMode(Status& status) { return read(mode, status); }

  // Both do something only while the mode asks for every sample.
  void wrapInputExpression(const nQXMSEL200::iInputExpression*& expression, Status& status);
  void bindSubtrahend(u32& count, Status& status);

  // The device expert moves the reference: it releases it before it makes a channel on the same physical channel, and
  // lets the channels look for it again at the next update.
  void removeZeroReferenceChannel(Status& status);
  void restoreZeroReferenceChannel(Status& status);  // one that is missing: the channel that measures it by now
  bool refersTo(const Wide& physicalName, Status& status);
  const Name& getPhysicalReference(Status& status) { return read(physicalReference, status); }

 private:
  void attributeChanged(iAttribute& before, iAttribute& changed, Status& status) override;
  void addZeroReferenceChannel(Status& status);

  bool isCapable = false;
  Wide device;
  iChannelTaskFacade* task = nullptr;
  iChannelExpert *user = nullptr, *reference = nullptr;
  iPXIe_QVScanlist* scanlist = nullptr;
  tAttributeObservable<i32> mode{attribute::autoZeroMode};
  tAttribute<Name> physicalReference{attribute::autoZeroReference};
  tAttribute<Name> referenceName{attribute::autoZeroChannel};
  nQXMSEL200::tInputSubtractExpression difference;
};
}  // namespace nOSTRAX100
