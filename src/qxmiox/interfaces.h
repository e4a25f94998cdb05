/*
 * Declares the contracts through which the device, channel, interval and timing experts reach one
 * another without knowing each other's classes. A device accessor leads to the capabilities, the
 * scanlist and the trigger's channel; the scanlist gives attributes by index and channel accessors
 * by name. A channel describes itself as a trigger source by filling a tInputRangeRecord. The
 * timing expert is handed the device and the scanlist at each update and commit, and adds its
 * operations to lists that the caller owns. Accessors derive virtually, so that a class
 * implementing several of them has one common base.
 */
#pragma once
// How the experts of one device see each other.
#include "platform/qxmru2u/routing.h"
#include "platform/qxvdxfu/streams.h"
#include "qxmiox/numbers.h"

namespace nOSTRALP100 {
// Forward declarations are enough here because this header uses these types only through pointers;
// code that reads their fields needs the full definitions.
struct tDeviceCaps;
struct tRange;
}  // namespace nOSTRALP100
namespace nOSTRA100 {
struct tChannelSubRecord;
}

namespace nOSTRAX100 {
using namespace nQXMEL200;
using tChannelNameAttribute = tAttributeObservable<Name, tChannelNameAttributeSerializationStrategy>;

class tChannelExpert;
class tMIOAttributeMap;
class tPXIe_QV_AITerminalSubExpert;
struct iAICalibrationDataRetriever;
struct iPXIe_QVChannelExpertAccessor;

struct iCapsProvider : virtual Object {
  virtual const nOSTRALP100::tDeviceCaps* getCaps() = 0;
};

// The channel that is the source of an analog trigger.
struct tInputRangeRecord {
  // A limit without a value differs from a limit of zero: getValue in numbers.h raises
  // code::noValue for the former.
  f64k minimum, maximum;
  // This and the other pointers are plain ones. The record frees nothing, so what they point to
  // must outlive its use.
  iChannelExpertScaler* scaler = nullptr;
  tChannelExpert* channel = nullptr;
  u32 channelIndex = 0;
  // An unfilled record shows DC as well, so this field cannot tell whether a channel has been
  // described.
  i32 coupling = value::dc;
  const nOSTRALP100::tRange* interval = nullptr;
};

// The channels of a device, in the order in which the task created them.
struct iPXIe_QVScanlist {
  virtual ~iPXIe_QVScanlist() = default;
  virtual u32 isChannelFlagged(u32 index, Status&) = 0;
  // The index is a position in this list, not a channel number. A task that creates channel 5 and
  // then channel 2 has channel 5 first, and getChannelNumbers translates positions into numbers.
  virtual iAttribute* getChannelAttribute(u32 index, i32 id, Status&) = 0;
  virtual u32 getNumberOfChannels() const = 0;
  virtual void restoreDesired(Status&) = 0;  // in all attributes of the channels
  virtual iPXIe_QVChannelExpertAccessor* findChannelByPhysicalName(std::u16string_view name, Status&) = 0;
  virtual iPXIe_QVChannelExpertAccessor* findChannelByName(std::u16string_view name, Status&) = 0;
  virtual void getChannelNumbers(std::vector<u32>& numbers, Status&) = 0;
  virtual u32 getIndexOfChannel(const iPXIe_QVChannelExpertAccessor* channel, Status&) = 0;
  virtual void getChannelNames(std::vector<Wide>& names, Status&) = 0;
};

struct iPXIe_QVChannelExpertAccessor : virtual Object {
  virtual iAttribute* getAttribute(i32 id, Status&) = 0;
  virtual u32 getChannelNumber(Status&) = 0;
  virtual u32 getIndexInScanlist(Status&) = 0;
  virtual void describeTriggerChannel(tInputRangeRecord& description, Status&) = 0;
  virtual const Wide& getName() = 0;
};
struct iPXIe_QV_AIChannelExpertAccessor : virtual iPXIe_QVChannelExpertAccessor {
  // The limit comes as a modifiable attribute, so an implementation may change it as well as judge
  // it. Either end of the range may be without a value and must be tested before it is compared.
  virtual void validateScaledRange(tAttribute<f64>& limit, const tF64kInterval& range, f64 tolerance, i32 alternativeID,
                                   u32 mode, Status&) = 0;
  virtual u32 isSimulated() = 0;
  virtual tPXIe_QV_AITerminalSubExpert* getTerminalSubExpert() = 0;
  virtual u32 getMeasurementClass() = 0;
  virtual u32 getChannelFlag(Status&) = 0;
  virtual u32 getAccessoryId(Status&) = 0;  // product id of the connected accessory; 0: none
};

struct iPXIe_QVBaseDeviceExpertAccessor : virtual iCapsProvider {
  virtual iAttribute* getAttribute(i32 id, Status&) = 0;
  virtual u32 isSimulated() = 0;
  virtual const Guid& getDeviceGUID() = 0;
  virtual void getInternalChannelNumbers(std::vector<u32>& numbers, Status&) = 0;
  virtual iPXIe_QVScanlist* getScanlist() = 0;
  virtual u32 getModuleVariant(Status&) = 0;
  virtual tInputRangeRecord* getTriggerChannel() = 0;  // null: no channel is the trigger's source
  virtual nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) = 0;
  virtual u32 getIndexOfChannel(const iPXIe_QVChannelExpertAccessor* channel, Status&) = 0;
  // Has a default, unlike getAccessoryId of a channel, so a device that does not override it
  // reports no accessory.
  virtual u32 getAccessoryID() { return 0; }  // product id of the connected accessory; 0: none
};
struct iPXIe_QV_AIBaseDeviceExpertAccessor : virtual iPXIe_QVBaseDeviceExpertAccessor {
  // Null unless a device overrides it, so callers must check the result before they use it.
  virtual iAICalibrationDataRetriever* getCalibrationDataRetriever() { return nullptr; }
  virtual u32 getChannelInterfaceRuntimeID() = 0;
  // Of modules that switch the shunts of a running task
  virtual void markShuntStateChanged(Status& status) { status.mergeCode(code::notSupported); }
  // Like the method above, the default puts notSupported into the caller's status, so a request to
  // a device without this ability does not pass unnoticed.
  virtual void applyPendingShuntState(Status& status) { status.mergeCode(code::notSupported); }
};

struct iPXIe_QVTimingExpertAccessor {
  virtual ~iPXIe_QVTimingExpertAccessor() = default;
  virtual iAttribute* getAttributeByID(i32 id, Status&) = 0;
  virtual u32 getTimingControllerID(Status&) = 0;
  virtual tMIOAttributeMap* getAttributeProvider() = 0;
  virtual f64 getMaximumSampleClockRate(Status&) = 0;
};
struct iPXIe_QVTimingExpert : virtual iPXIe_QVTimingExpertAccessor {
  virtual void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                          nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                          const nOSTRALP100::tDeviceCaps& caps, Status&) = 0;
  // Device and scanlist are arguments of each update and commit, while the owner, terminals and
  // capabilities are given once. An implementation that keeps those references relies on their
  // objects outliving it.
  virtual void update(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status&) = 0;
  virtual void commit(iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVScanlist& scanlist, Status&) = 0;
  // This and the following methods take a list to add operations to. The timing operations have
  // methods of their own, so the caller decides where they stand among the others.
  virtual void addCommitControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addTimingCommitControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addTimingStartControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addStartControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addStopControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addTimingStopControlOperations(iItemAdder<Op>&, Status&) = 0;
  virtual void addUncommitControlOperations(iItemAdder<Op>&, Status&) = 0;
};
struct iPXIe_QV_AITimingExpertAccessor : virtual iPXIe_QVTimingExpertAccessor {
  virtual i32 getReferenceTriggerType(Status&) = 0;
  // The channel attributes of both triggers; null for one that is not analog.
  virtual void getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference, tChannelNameAttribute*& pause,
                                                Status&) = 0;
  virtual u32 getAnalogTriggerSampleOffset(Status&) = 0;
};

// Chooses the front-end range of one channel.
struct iPXIe_QV_AIIntervalSubExpert : virtual Object {
  virtual void initialize(tMIOAttributeMap& map, iTaskFacade* owner, iPXIe_QV_AIChannelExpertAccessor& channel,
                          const nOSTRALP100::tDeviceCaps& caps, Status&) = 0;
  virtual void validate(Status&) = 0;
  // Returned by reference, as are the weight and both scales, so a caller can also write the
  // value. The reference must not be kept longer than the sub-expert lives.
  virtual f64& getCodeOffset() = 0;
  virtual f64& getCodeWeight() = 0;
  virtual const nOSTRALP100::tRange* getSelectedInterval() = 0;
  virtual u32& getScalingFlag() = 0;
  virtual u32 isInverted() = 0;
  virtual f64& getResultScale() = 0;
  virtual f64& getRequestScale() = 0;
};

struct iAOChannelDelayProvider {
  virtual ~iAOChannelDelayProvider() = default;
  // As calibrated, in seconds. An error stays here: constants that nobody can read count as no delay.
  virtual f64 getChannelDelay(u32 channel, i32 terminalConfiguration, u16 rangeCode) = 0;
};
}  // namespace nOSTRAX100
