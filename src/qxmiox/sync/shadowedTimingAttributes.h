#pragma once
// Timing attributes of a task over several devices. Some have one value for the whole task, kept here; a strategy
// brings it to the devices. All others are found on the devices, or on the one that is the master of what they say.
#include "qxmiox/sync/devices.h"

namespace nOSTRAX100 {
struct tMasters {  // places in the task's device order, chosen by a strategy
  static constexpr u32 kNone = 0xFFFFFFFF;
  u32 clock = kNone, trigger = kNone, referenceTrigger = kNone;
};

class tShadowedTimingAttributes : public virtual iAttributeProvider,
                                  public virtual nQXMAS100::iBufferAttributeAccessor,
                                  public virtual nQXMAS100::iMultiDeviceBufferAttributeAccessor,
                                  public virtual nQXMAS100::iMultiDeviceDeviceAttributeAccessor,
                                  public virtual nQXMAS100::iMultiDeviceTimingExpert {
 public:
  using tList = std::vector<iAttribute*>;

  // The masters are followed when they change.
  void initialize(nQXMAS100::iTask& task, const tMasters& masters, Status& status);
  void clear() { shadows.clear(); }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) const;

  iAttribute* getAttribute(i32 id, Status& status) override;  // null: the value is the devices' own
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }

  iAttribute* getBufferAttribute(i32 id, const Wide& context, Status& status) override;
  void getBufferAttributePtrList(i32 id, const Wide& context, tList& list, Status& status) override;
  iAttribute* getClockMasterBufferAttribute(i32 id, const Wide& context, Status& status) override;

  void getDeviceAttributePtrListWithContext(i32 id, const Wide& context, tList& list, Status& status) override;
  void getDeviceAttributePtrList(i32 id, tList& list, Status& status) override;
  void getAvailableDeviceAttributePtrList(i32 id, tList& list, Status& status) override;

  void getTimingAttributePtrListWithContext(i32 id, const Wide& context, tList& list, Status& status) override;
  void getTimingAttributePtrList(i32 id, tList& list, Status& status) override;
  iAttribute* getClockMasterTimingAttributeWithContext(i32 id, const Wide& context, Status& status) override;
  iAttribute* getClockMasterTimingAttribute(i32 id, Status& status) override;
  iAttribute* getTriggerMasterTimingAttributeWithContext(i32 id, const Wide& context, Status& status) override;
  iAttribute* getTriggerMasterTimingAttribute(i32 id, Status& status) override;

 private:
  using tExperts = std::vector<iDeviceExpertAccessor*>;
  using tTimings = std::vector<iTimingExpert*>;
  tExperts getExperts(Status& status) const;
  tTimings getTimings(Status& status) const;
  iAttribute* getOfMaster(u32 master, i32 id, const Wide& context, Status& status);

  nQXMAS100::iTask* task = nullptr;
  const tMasters* masters = nullptr;
  std::vector<std::unique_ptr<tAttributeBase>> shadows;  // in the order of their export
};

using tTriggerWishes = std::map<std::pair<i32, Guid>, std::vector<std::byte>>;  // by attribute and device

// Any device may be the next master of the reference trigger, so all get to know what the user wants of it: what he has
// told the present master, else another one. What the master knew, and knows no more, was reset: then only a wish
// counts that is new. What a device can't have stays as it is.
void shareTriggerWishes(const tSyncDevices& devices, u32 master, tTriggerWishes& known);
void noteTriggerWishes(const tSyncDevices& devices, tTriggerWishes& known);  // after a strategy has replaced some
}  // namespace nOSTRAX100
