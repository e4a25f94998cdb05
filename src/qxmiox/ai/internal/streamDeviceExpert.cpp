/*
 * Narrows the streamed input device expert to a diagnostic stream, with its own attributes,
 * control steps and timing expert. Commit and start list the channels before the transfer,
 * uncommit lists them the other way round, and stop concerns the transfer alone. initialize must
 * succeed before the record is bound, because that goes through `stream`.
 */
#include "qxmiox/ai/internal/streamDeviceExpert.h"

namespace nOSTRAX100 {
namespace {
constexpr i32 kAttributes[] = {attribute::inputBufferSize, attribute::overwriteMode, attribute::inputWaitMode,
                               attribute::inputSleepTime};

using enum tControlStep::ePart;
constexpr tControlStep kCommit[] = {{channels, action::commit}, {transfer, action::commit}};
// No step is for a timing part, as the stream's timing expert adds no operations; the channels get
// timingStart instead.
constexpr tControlStep kStart[] = {{channels, action::timingStart}, {transfer, action::start}};
constexpr tControlStep kStop[] = {{transfer, action::stop}};
constexpr tControlStep kUncommit[] = {{transfer, action::uncommit}, {channels, action::uncommit}};
constexpr tControlOrder kOrder{kCommit, kStart, kStop, kUncommit};
}  // namespace

std::span<const i32> tInternalStreamBaseDeviceExpert::getAttributeOrder() { return kAttributes; }
const tControlOrder& tInternalStreamBaseDeviceExpert::getControlOrder() { return kOrder; }

void tInternalStreamBaseDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object,
                                                 Status& status) {
  tStreamedInputDeviceExpert::initialize(task, std::move(object), status);
  if (status.isFatal()) return;
  // Possible only after the base has run, which provides `timing`. Another class of expert gives
  // null here and ends in wrongClass.
  stream = dynamic_cast<tInternalStreamTimingExpert*>(timing.get());
  if (!stream) status.mergeCode(code::wrongClass);
}

// Such a task stays on one device.
Object* tInternalStreamBaseDeviceExpert::getInterface(const Class& type, Status& status) {
  if (type == nQXORB100::classOf<iSupportedSyncStrategies>()) return nullptr;
  return tPXIe_QVBaseDeviceExpert::getInterface(type, status);
}
}  // namespace nOSTRAX100
