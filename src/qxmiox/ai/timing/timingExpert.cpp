#include "qxmiox/ai/timing/timingExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/timing/attributeOrder.h"
#include "qxmiox/timing/chipReferenceClock.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
const auto kClass = registeredAbstract<tPXIe_QV_AITimingExpert>("nOSTRAX100::tPXIe_QV_AITimingExpert");

void refuse(Status& status, std::source_location place = std::source_location::current()) {
  raise(status, {code::notSupported, "tPXIe_QV_AITimingExpert", place.line()});
}
}  // namespace

void tPXIe_QV_AITimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                         nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                         const nOSTRALP100::tDeviceCaps& given, Status& status) {
  tTimingExpert::initialize(owner, configuration, terminals, device, given, kInputTimingAttributes,
                            terminal::ai::sampleClock, status);
  if (status.isFatal()) return;
  if (caps->timebase.chipReferenceClock) {
    referenceClock = std::make_unique<tTOLK3RefClkSubExpert>(*owner, context, caps->timebase, status);
  }
  map.registerAttributes(status, sampleMode, samplesPerChannel, sampleTimingType, retrigger, maximumRate, attribute6251,
                         secondSize, attribute9554, attribute9555, timingSourceParameter, timingSource, attribute9556,
                         syncPulseMode, attribute8941, attribute8942, sampleClockWaitMode);
}

void tPXIe_QV_AITimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status& status) {
  if (isSet(secondSize) && sampleTimingType.desired == value::onDemand) {
    raise(status, {code::secondSizeWithOnDemand, "tPXIe_QV_AITimingExpert"});
  }
  buildTriggerFilterLineSpecification(status);
  map.markAllAttributesModified(status);
}

iAttribute* tPXIe_QV_AITimingExpert::getAttribute(i32 id, Status& status) {
  const bool isOfTimingSource =
      id == attribute::timingSource || id == attribute::timingSourceParameter || id == attribute9556.id;
  const bool isOfTransfer = id == attribute9554.id || id == attribute9555.id;
  if ((isOfTimingSource && caps->dsa) || (isOfTransfer && isSimulated)) return nullptr;
  return map.getAttribute(id, status);
}

bool tPXIe_QV_AITimingExpert::isHardwareTimedSinglePoint(Status& status) {
  return isHardwareTimed(status) && read(sampleMode, status) == value::hardwareTimedSinglePoint;
}

u32 tPXIe_QV_AITimingExpert::getTimingControllerID(Status& status) {
  refuse(status);
  return 0;
}
i32 tPXIe_QV_AITimingExpert::getReferenceTriggerType(Status& status) {
  refuse(status);
  return value::none;
}
void tPXIe_QV_AITimingExpert::getAnalogTriggerSourceAttributes(tChannelNameAttribute*&, tChannelNameAttribute*&,
                                                               Status& status) {
  refuse(status);
}

void tPXIe_QV_AITimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tTimingExpert::addCommitControlOperations(list, status);
}
void tPXIe_QV_AITimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tTimingExpert::addUncommitControlOperations(list, status);
}
void tPXIe_QV_AITimingExpert::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  tTimingExpert::addStartControlOperations(list, status);
}
void tPXIe_QV_AITimingExpert::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  tTimingExpert::addStopControlOperations(list, status);
}
void tPXIe_QV_AITimingExpert::addTimingCommitControlOperations(iItemAdder<Op>&, Status& status) { refuse(status); }
void tPXIe_QV_AITimingExpert::addTimingStartControlOperations(iItemAdder<Op>&, Status& status) { refuse(status); }
void tPXIe_QV_AITimingExpert::addTimingStopControlOperations(iItemAdder<Op>&, Status& status) { refuse(status); }
}  // namespace nOSTRAX100
