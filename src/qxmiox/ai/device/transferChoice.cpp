/*
 * Decides how input samples are moved, by a fixed precedence: on-demand timing, then the
 * hardware-timed single point mode, then the user's transfer mechanism or buffer size, and DMA if
 * none of these applies. It does not check that the device has the chosen way.
 */
#include "qxmiox/ai/device/transferChoice.h"

#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
eDataTransfer chooseDataTransfer(iPXIe_QVTimingExpertAccessor& timing, iPXIe_QVScanlist* scanlist,
                                 tAttribute<u64>& bufferSize, Status& status) {
  const i32 mode = readAttribute<i32>(timing.getAttributeByID(attribute::sampleMode, status), status);
  const i32 timingType = readAttribute<i32>(timing.getAttributeByID(attribute::sampleTimingType, status), status);
  const tPXIe_QVScanlistAttributeAccessor<i32> channels(scanlist, attribute::inputTransferMechanism, status);
  // The enum has no value for failure, so dma is a mere filler here and callers must test the
  // status.
  if (status.isFatal()) return eDataTransfer::dma;
  if (timingType == value::onDemand) return eDataTransfer::onDemand;
  if (mode == value::hardwareTimedSinglePoint) return eDataTransfer::singlePoint;

  const tAttribute<i32>* mechanism = channels.getAttribute(status);
  const bool isOnDemand = mechanism && isUserSet(*mechanism) && mechanism->coerced == value::onDemandTransfer;
  const bool isUnbuffered = isUserSet(bufferSize) && read(bufferSize, status) == 0;
  return isOnDemand || isUnbuffered ? eDataTransfer::onDemand : eDataTransfer::dma;
}
}  // namespace nOSTRAX100
