/*
 * Sets up and commits the part of analog input timing that derived experts build on.
 * Initialization has to come first, because it creates the triggers, the comparator and the clock
 * route that later calls work with. A commit checks for one conflict, rebuilds the trigger filter
 * lines and marks the attributes modified. Trigger checks are left to derived classes, which can
 * either validate the triggers or refuse them. Validation leaves its results in pretriggerCount
 * and triggerOffset for later steps.
 */
#include "qxmiox/ai/timing/timingExpert.h"

#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/timing/attributeOrder.h"
#include "qxmiox/ai/timing/inputEngine.h"
#include "qxmiox/ai/timing/sampleCounts.h"
#include "qxmiox/timing/chipReferenceClock.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tPXIe_QV_AITimingExpert";
constexpr u32 kAnalogTriggerSamples = 2;

const auto kClass = registeredAbstract<tPXIe_QV_AITimingExpert>("nOSTRAX100::tPXIe_QV_AITimingExpert");
}  // namespace

void tPXIe_QV_AITimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                                         nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                                         const nOSTRALP100::tDeviceCaps& given, Status& status) {
  if (!given.input) status.mergeCode(code::notFound);
  tTimingExpert::initialize(owner, configuration, terminals, device, given, kInputTimingAttributes,
                            terminal::ai::sampleClock, status);
  // Tested only after the base call, so one return covers both a device without inputs and a base
  // initialization that failed.
  if (status.isFatal()) return;
  if (caps->timebase.chipReferenceClock) {
    referenceClock = std::make_unique<tTOLK3RefClkSubExpert>(*owner, context, caps->timebase, status);
  }
  registerTaskAttributes(status);
  map.registerAttributes(status, attribute6251, attribute9556);
  // Without filterLines both line numbers keep their initial 0.
  if (filterLines) {
    startFilterLine = filterLines->allocateLine(status);
    referenceFilterLine = filterLines->allocateLine(status);
  }
  // The reference trigger is handed the comparator, so the comparator is set up before it.
  comparator.initialize(context, *caps, &triggerSettings, status);
  startTrigger.initialize(context, Wide(terminal::ai::startTrigger), status);
  referenceTrigger.initialize(context, Wide(terminal::ai::referenceTrigger), comparator, status);
  clockOutput = createAs<tOutputRouteExpert>(caps->input->clockRouteExpert, status);
  // clockOutput can stay null when creation fails, so its users must test it first.
  if (clockOutput) clockOutput->initializeOutputRoute(context, attribute::sampleClockOutputTerminals, status);
}

void tPXIe_QV_AITimingExpert::commit(iPXIe_QVBaseDeviceExpertAccessor&, iPXIe_QVScanlist&, Status& status) {
  if (isSet(secondSize) && sampleTimingType.desired == value::onDemand) {
    raise(status, {code::secondSizeWithOnDemand, kSource});
  }
  buildTriggerFilterLineSpecification(status);
  map.markAllAttributesModified(status);
}

void tPXIe_QV_AITimingExpert::refuseTriggers(std::initializer_list<tTriggerExpert*> triggers, Status& status) {
  for (tTriggerExpert* trigger : triggers) {
    // A trigger of type none is compatible with on-demand timing. The loop goes on after a
    // conflict, so each trigger in the list is looked at.
    if (read(trigger->type, status) == value::none) continue;
    raise(status, {code::triggerWithOnDemand, kSource}, relatedItems(trigger->type.id, trigger->type.coerced), newline,
          relatedItems(sampleTimingType.id, sampleTimingType.coerced));
  }
}

u32 tPXIe_QV_AITimingExpert::validateTriggers(iPXIe_QVBaseDeviceExpertAccessor& device, const tStartDelayLimits& limits,
                                              Status& status) {
  const u32 delay = startTrigger.validate(sampleTimingType, limits, Wide(terminal::ai::startTrigger), status);
  checkRetrigger(startTrigger.type, sampleMode, retrigger, status);
  referenceTrigger.validate(sampleTimingType, sampleMode, device.getTriggerChannel(),
                            Wide(terminal::ai::referenceTrigger), status);
  // The count is taken after the reference trigger has been validated.
  pretriggerCount = referenceTrigger.getReferenceSampleCount(status);
  // Assigned on each call, so the offset of an earlier analog trigger does not outlive a change of
  // type. With an analog reference trigger and 100 pretrigger samples, the DMA transfer asks for
  // 100 + 2 = 102.
  triggerOffset = isAnalogTrigger(referenceTrigger.type.coerced) ? kAnalogTriggerSamples : 0;
  return delay;
}

iAttribute* tPXIe_QV_AITimingExpert::getAttribute(i32 id, Status& status) {
  // Callers must expect null for these three on a module with caps->dsa, although attribute9556 is
  // registered there too.
  const bool isOfTimingSource = id == timingSource.id || id == timingSourceParameter.id || id == attribute9556.id;
  return isOfTimingSource && caps->dsa ? nullptr : tPXIe_QVBaseTimingExpert::getAttribute(id, status);
}
void tPXIe_QV_AITimingExpert::getAnalogTriggerSourceAttributes(tChannelNameAttribute*& reference,
                                                               tChannelNameAttribute*& pause, Status& status) {
  reference = referenceTrigger.getAnalogSourceAttribute(status);
  pause = nullptr;
}
bool tPXIe_QV_AITimingExpert::replacesStream(Status& status) {
  return !isOnDemand(status) && isMovedByEngine(isHardwareTimedSinglePoint(status), scanlist, status);
}
}  // namespace nOSTRAX100
