/*
 * Puts the timing attributes of one device into the map and adds the control operations of its
 * timing engine to those of the base class. Start and stop involve the engine only when samples
 * come without a stream, while the three timing steps do so without that condition. A derived
 * class supplies the operation itself through addEngineOperation.
 */
#include "qxmiox/timing/baseTimingExpert.h"

namespace nOSTRAX100 {
void tPXIe_QVBaseTimingExpert::registerTaskAttributes(Status& status) {
  map.registerAttributes(status, sampleMode, samplesPerChannel, sampleTimingType, retrigger, maximumRate, secondSize,
                         syncPulseMode, timingSource, timingSourceParameter, sampleClockWaitMode, attribute8941,
                         attribute8942, attribute9554, attribute9555);
}

iAttribute* tPXIe_QVBaseTimingExpert::getAttribute(i32 id, Status& status) {
  // On a simulated device the user gets null for these two, whereas getAttributeByID still finds
  // them in the map.
  const bool isOfTransfer = id == attribute9554.id || id == attribute9555.id;
  return isOfTransfer && isSimulated ? nullptr : map.getAttribute(id, status);
}

bool tPXIe_QVBaseTimingExpert::isHardwareTimedSinglePoint(Status& status) {
  // With on-demand timing the sample mode is not read, so a mode left over from other settings
  // does not count.
  return !isOnDemand(status) && read(sampleMode, status) == value::hardwareTimedSinglePoint;
}

void tPXIe_QVBaseTimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tTimingExpert::addCommitControlOperations(list, status);
}
void tPXIe_QVBaseTimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tTimingExpert::addUncommitControlOperations(list, status);
}
void tPXIe_QVBaseTimingExpert::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  tTimingExpert::addStartControlOperations(list, status);
  // Listed after the reference clock's start, which the base class adds. Stop lists the two the
  // other way round.
  if (replacesStream(status)) addEngineOperation(action::start, list, status);
}
void tPXIe_QVBaseTimingExpert::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  if (replacesStream(status)) addEngineOperation(action::stop, list, status);
  tTimingExpert::addStopControlOperations(list, status);
}
void tPXIe_QVBaseTimingExpert::addTimingCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  // The action names are one step ahead of the methods: commit adds timingStart, start adds
  // timingArm.
  addEngineOperation(action::timingStart, list, status);
}
void tPXIe_QVBaseTimingExpert::addTimingStartControlOperations(iItemAdder<Op>& list, Status& status) {
  addEngineOperation(action::timingArm, list, status);
}
void tPXIe_QVBaseTimingExpert::addTimingStopControlOperations(iItemAdder<Op>& list, Status& status) {
  addEngineOperation(action::timingStop, list, status);
}
}  // namespace nOSTRAX100
