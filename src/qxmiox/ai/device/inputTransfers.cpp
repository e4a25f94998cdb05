/*
 * Owns the three movers of input samples and picks one from the timing, transfer and buffer
 * settings of the task. registerAttributes notes whether the model has the hardware-timed single
 * point mode, so it must run before initialize, which prepares that mover on such models alone.
 * initialize also stores the device and timing pointers that select and settlePackedSamples
 * dereference without a check.
 */
#include "qxmiox/ai/device/inputTransfers.h"

namespace nOSTRAX100 {
void tInputTransfers::registerAttributes(tMIOAttributeMap& map, const nOSTRALP100::tAICaps& caps, Status& status) {
  hasSinglePoint = caps.hardwareTimedSinglePoint;
  registerBufferAttributes(map, status);
  map.registerAttributes(status, onboardBufferSize, attribute8903);
  if (hasSinglePoint) map.registerAttribute(attribute8985, status);
}

void tInputTransfers::initialize(iTaskFacade& context, iPXIe_QVBaseDeviceExpertAccessor& ownDevice,
                                 iPXIe_QVTimingExpertAccessor& ownTiming, Status& status) {
  device = &ownDevice;
  timing = &ownTiming;
  dma.initialize(context, *device, *timing, status);
  onDemand.initialize(context, *device, *timing, status);
  if (hasSinglePoint) singlePoint.initialize(context, *device, *timing, status);
}

iPXIe_QVDataTransferSubExpert* tInputTransfers::select(Status& status) {
  const i32 mode = readAttribute<i32>(timing->getAttributeByID(attribute::sampleMode, status), status);
  const i32 timingType = readAttribute<i32>(timing->getAttributeByID(attribute::sampleTimingType, status), status);
  const tPXIe_QVScanlistAttributeAccessor<i32> channels(device->getScanlist(), attribute::inputTransferMechanism,
                                                        status);
  if (status.isFatal()) return nullptr;
  if (timingType == value::onDemand) return &onDemand;
  if (mode == value::hardwareTimedSinglePoint) {
    // The pointer is returned despite the error, so callers must test the status and not rely on
    // null: this mover is uninitialized on such a model.
    if (!hasSinglePoint) raise(status, {code::notSupported});
    return &singlePoint;
  }
  const tAttribute<i32>* mechanism = channels.getAttribute(status);
  const bool isOnDemand = mechanism && isUserSet(*mechanism) && mechanism->coerced == value::onDemandTransfer;
  // A size that the user has not set does not count as 0. An explicit 0 gives on-demand transfer
  // even with a sample clock.
  const bool isUnbuffered = isUserSet(bufferSize) && read(bufferSize, status) == 0;
  if (isOnDemand || isUnbuffered) return &onDemand;
  return &dma;
}

void tInputTransfers::settlePackedSamples(Status& status) {
  const tPXIe_QVScanlistAttributeAccessor<u32> channels(device->getScanlist(), attribute::packedSamples, status);
  const tAttribute<u32>* wanted = channels.getAttribute(status);
  // All channels get one value. A desired 1 stays 1 if select gives DMA and becomes 0 with
  // on-demand timing.
  if (wanted) channels.setValue(wanted->desired && select(status) == &dma, status);
}

Object* tInputTransfers::getInterface(const Class& type, Status& status) {
  return hasSinglePoint ? singlePoint.getInterface(type, status) : nullptr;
}
}  // namespace nOSTRAX100
