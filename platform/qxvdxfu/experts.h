#pragma once
// Interfaces of experts, and the task's context that they work with.
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxvdxfu/attributes.h"
#include "platform/qxvdxfu/records.h"

namespace nQXMAS100 {
struct iCalibrationStep;
}
namespace nQXMEL200 {
template <class T>
struct iItemAdder {
  virtual ~iItemAdder() = default;
  virtual void addItem(T item, Status&) = 0;
};

class tPhysicalChannelConfiguration {  // the channels that one device of the chain gives to a virtual channel
 public:
  tPhysicalChannelConfiguration() = default;
  tPhysicalChannelConfiguration(std::vector<Wide> names, Wide device, const Guid& component, bool endpoint)
      : names(std::move(names)), device(std::move(device)), component(component), endpoint(endpoint) {}
  const std::vector<Wide>& getPhysicalChannelNameVtrRef() const { return names; }  // "ai0"; never empty, first counts
  const Wide& getEndpointDeviceIdentifier() const { return device; }               // "Dev1"
  bool isEndpoint() const { return endpoint; }                                     // true for the module's entry
  const Guid& getComponentGUIDRef() const { return component; }

 private:
  std::vector<Wide> names;
  Wide device;
  Guid component;
  bool endpoint = true;
};
class tPhysicalChannelConfigurationItr {  // one entry of the chain accessory -> module
 public:
  explicit tPhysicalChannelConfigurationItr(std::vector<tPhysicalChannelConfiguration> entries)  // at least one
      : chain(std::make_shared<const std::vector<tPhysicalChannelConfiguration>>(std::move(entries))) {}
  const tPhysicalChannelConfiguration& getPhysicalChannelConfigurationRef() const { return (*chain)[position]; }
  tPhysicalChannelConfigurationItr getParent() const {  // the module's entry is its own parent
    tPhysicalChannelConfigurationItr parent = *this;
    if (parent.position + 1 < chain->size()) ++parent.position;
    return parent;
  }

 private:
  std::shared_ptr<const std::vector<tPhysicalChannelConfiguration>> chain;
  size_t position = 0;
};

struct iChannelExpert : virtual iAttributeProvider {
  virtual void setParent(iChannelExpert*, Status&) = 0;
  virtual Object* getInterfaceOrAskProvider(const Class&, Status&) = 0;
  virtual Object* getInterfaceOrAskParent(const Class&, Status&) = 0;
  virtual void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) = 0;
};
// Directions of a scaler. Accessories and custom scales lie between a channel's own units and the user.
inline constexpr u32 kCodeToUser = 0, kUnitsToCode = 1, kCodeToUnits = 2, kUserToCode = 3;
struct iChannelExpertScaler : virtual Object {
  virtual f64 scale(f64, u32 a, u32 direction, u32 b, u32* inverted, Status&) = 0;
};

struct iDeviceExpertAccessor : virtual Object {
  virtual Object* getInterface(const Class&, Status&) = 0;  // unknown class: null, no error
  virtual iAttribute* getAttributeWithContext(i32 id, const Wide& context, Status&) = 0;
  virtual iAttribute* getAttribute(i32 id, Status&) = 0;
};
struct iDeviceExpert : virtual iDeviceExpertAccessor {
  virtual void initialize(iTaskFacade*, nQXMHWCF100::tDeviceObjectRef, Status&) = 0;
  virtual void setParentDeviceExpert(iDeviceExpert*, Status&) = 0;
  virtual void addChildDeviceExpert(iDeviceExpert*, Status&) = 0;  // not owned
  // The channel expert stays the device expert's.
  virtual iChannelExpert* createChannelExpert(const Wide& channelName, const tPhysicalChannelConfigurationItr&,
                                              Status&) = 0;
  virtual void deleteChannelExpert(const Wide& channelName, Status&) = 0;
  virtual void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) = 0;
  virtual void updateChannelExperts(Status&) = 0;
  virtual void prepare(Status&) = 0;
  virtual void commit(Status&) = 0;
};
struct iDeviceExpertMultiAttributeAccessor : virtual Object {
  virtual void getAttributes(i32 id, const Wide& physicalChannel, std::vector<iAttribute*>& out, Status&) = 0;
};

struct iControlProviderExpert : virtual Object {  // adds nothing before a successful commit
  virtual void addCommitControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addStartControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addStopControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addUncommitControlOperations(iItemAdder<Op>&, Status&) = 0;
};
struct iTimingExpert : virtual Object, virtual iAttributeProvider {  // getAttributeWithContext answers null
  virtual void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) = 0;
};
struct iSupportedSyncStrategies : virtual Object {
  virtual void getSupportedSyncStrategies(iItemAdder<std::string>&, Status&) = 0;  // class names, in any order
};
struct iWaitForNextSampleClockExpert : virtual Object {
  virtual void waitForNextSampleClock(f64 seconds, u32& isLate, Status&) = 0;
};
struct iAttributeRangeInitializer : virtual Object {
  virtual void initializeRanges(iAttributeProvider&, Status&) = 0;
};
struct iAttributeTransaction : virtual Object {
  virtual void beginTransaction(i32 id, Status&) = 0;
  virtual void endTransaction(i32 id, Status&) = 0;  // after the attribute's committal strategy
};
struct iResourceController : virtual Object {  // a device that drives itself instead of giving control operations
  virtual void commit(Status&) = 0;
  virtual void start(Status&) = 0;
  virtual void stop(Status&) = 0;
  virtual void uncommit(Status&) = 0;
};
struct iBufferExpert : virtual Object {
  virtual iAttribute* getAttributeWithContext(i32 id, const Wide& context, Status&) = 0;
  virtual iAttribute* getAttribute(i32 id, Status&) = 0;
};

// The task's context: owner of all attributes, store of the settings records, road to the runtime.
struct iTaskFacade : virtual Object {
  virtual u32 reservePrimitiveID(Status&) = 0;           // unique in the process, never 0xFFFFFFFF
  virtual void releasePrimitiveID(u32 id, Status&) = 0;  // also drops a record that was not removed
  virtual void addPrimitive(const Record&, std::string_view supervisorClass, const Env&, Status&) = 0;
  virtual void removePrimitive(u32 id, const Env&, Status&) = 0;
  virtual void updatePrimitive(const Record&, const Env&, u32 changed, Status&) = 0;
  virtual void control(const Op&, Block* in, Block* out, Status&) = 0;
  virtual u32 isRuntimeReady(Status&) = 0;
  virtual u32 isLocked(Status&) = 0;  // nonzero refuses new values of attributes
  virtual void addCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) = 0;     // not owned
  virtual void removeCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) = 0;  // also from a destructor
};
struct tLocalChannelSpecification {
  Wide name, endpointDeviceIdentifier;
  std::vector<Wide> physicalChannelNames, scaleNames;
};
struct iChannelTaskFacade : virtual Object {  // the channels that an expert uses beside its own
  virtual iAttributeProvider* getAttributeProvider(const Wide& channel, Status&) = 0;  // unknown: null
  virtual iChannelExpert* getChannelExpert(const Wide& channel, Status&) = 0;
  virtual void createChannel(const tLocalChannelSpecification&, iChannelExpert* user, Status&) = 0;
  virtual bool channelExists(const Wide& channel, Status&) = 0;
  virtual void addChannel(const Wide& channel, iChannelExpert* user, Status&) = 0;     // one more user
  virtual void removeChannel(const Wide& channel, iChannelExpert* user, Status&) = 0;  // gone with its last user
};
}  // namespace nQXMEL200
