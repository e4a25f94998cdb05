/*
 * Settles the transfer attributes of an input task that has no host buffer and writes the outcome
 * to one of two sets of settings, for mapped or for ordinary access. Binding has to come first,
 * since a commit works on the records prepared there. Within a commit the memory mapping is
 * settled before the wait mode, which depends on it, and the record is complete before it is
 * copied for mapped access. On-demand and clocked tasks share this path and differ in the
 * conflicts reported and in the rate, period and finiteness recorded.
 */
#include "qxmiox/ai/transfer/onDemandDataTransferExpert.h"

#include <cmath>

#include "foundation/onDemandErrors.h"
#include "foundation/reportItems.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tPXIe_QV_AIOnDemandDataTransferExpert";
constexpr i32 kLossless = 12555, kPacked = 12556;  // raw-data compression

void tPXIe_QV_AIOnDemandDataTransferExpert::bindSettings(Status& status) {
  settings.bind(*store, eEnvironment::deviceSide, device->getCaps()->input->immediateSupervisor, status);
  bindMappedSettings({}, nQXTOLK3R100::nResourceNames::kSubsystemWithStreamCircuitMappedIO, status);
  // Both records get the flag, because only a commit decides which of them is used.
  settings.record.peer.noSoftwareAction = mappedSettings.record.peer.noSoftwareAction = device->isSimulated();
  mappedSettings.record.peer.mappedIOPeerID = mappedIO.getRuntimePrimitiveID();
}

void tPXIe_QV_AIOnDemandDataTransferExpert::commit(Status& status) {
  auto* bufferSize = findInDevice<u64>(attribute::inputBufferSize, status);
  if (status.isFatal()) return;
  // A size of 0 set by the user is accepted, since it agrees with what is stored below. Any other
  // user value is a conflict.
  if (isUserSet(*bufferSize) && read(*bufferSize, status)) {
    return reportOnDemandValueConflict(bufferSize->coerced, status);
  }
  bufferSize->setValue(0, status);

  const bool isOnDemand = readFromTiming<i32>(attribute::sampleTimingType, status) == value::onDemand;
  settleMechanism(isOnDemand, status);
  refuseCompression(status);
  // The mapping is settled for remote devices too, so the attribute gets its default and conflicts
  // are reported. Only the access path then falls back to the ordinary settings.
  const bool isMapped = settleMemoryMapping(isOnDemand, bufferSize->coerced, status) && !isRemote;
  settleWaitMode(isMapped, status);
  fillRecord(isOnDemand, status);
  commitRecords(isMapped, status);
}

void tPXIe_QV_AIOnDemandDataTransferExpert::settleMechanism(bool isOnDemand, Status& status) {
  const auto channels = ofChannels<i32>(attribute::inputTransferMechanism, status);
  const tAttribute<i32>* wanted = channels.getAttribute(status);
  // An unset mechanism and a matching one both end with the value written to the channels. Any
  // other one is reported as a conflict with on-demand timing or, for a clocked task, as
  // unsupported.
  if (!wanted || !isSet(*wanted) || wanted->coerced == value::onDemandTransfer) {
    return channels.setValue(value::onDemandTransfer, status);
  }
  if (isOnDemand) return reportOnDemandTransferConflict(wanted->coerced, status);
  reportOnDemandTransferUnsupported(wanted->coerced, status);
}

void tPXIe_QV_AIOnDemandDataTransferExpert::refuseCompression(Status& status) {
  Status dropped;  // channels without compression have no such attribute
  const auto* compression = ofChannels<i32>(attribute::rawDataCompressionType, dropped).getAttribute(dropped);
  // Only lossless compression is refused here; packed samples pass. An earlier fatal status skips
  // the check.
  if (status.isFatal() || !compression || compression->desired != kLossless) return;
  const auto* mechanism = ofChannels<i32>(attribute::inputTransferMechanism, status).getAttribute(status);
  if (!mechanism) return;
  raise(status, {code::valueOutOfRange, kSource, 234}, header(report::header304),
        relatedItems(attribute::inputTransferMechanism, mechanism->desired), newline, header(report::header304),
        relatedItems(attribute::rawDataCompressionType, kLossless),
        valueItem(report::allowedEnumValues, attribute::rawDataCompressionType, std::vector<i32>{value::none, kPacked}),
        newline);
}

bool tPXIe_QV_AIOnDemandDataTransferExpert::settleMemoryMapping(bool isOnDemand, u64 bufferSize, Status& status) {
  const auto channels = ofChannels<u32>(attribute::inputMemoryMapped, status);
  const tAttribute<u32>* wanted = channels.getAttribute(status);
  // An unset attribute takes whatever the device supports. An explicit 0 is accepted on any
  // device, an explicit 1 only where mapping is supported.
  if (!wanted || !isSet(*wanted)) {
    channels.setValue(memoryMapping.onDemand, status);
    return memoryMapping.onDemand;
  }
  if (!wanted->coerced || memoryMapping.onDemand) return wanted->coerced;
  const auto mapped = conflictItems(attribute::inputMemoryMapped, 1u);
  if (isOnDemand) {
    raise(status, {code::memoryMappedWithOnDemand, kSource, 264},
          conflictItems(attribute::sampleTimingType, value::onDemand), mapped);
  } else {
    // A clocked task names the buffer size as the other side of the conflict. By now the commit
    // has set it to 0.
    raise(status, {code::memoryMappedWithBuffer, kSource, 256}, conflictItems(attribute::inputBufferSize, bufferSize),
          mapped);
  }
  // After a conflict the caller goes on as for unmapped access.
  return false;
}

void tPXIe_QV_AIOnDemandDataTransferExpert::settleWaitMode(bool isMapped, Status& status) {
  auto* mode = findInDevice<i32>(attribute::inputWaitMode, status);
  if (status.isFatal()) return;
  if (!isUserSet(*mode)) mode->setValue(value::poll, status);
  const bool isChipMode = mode->coerced == value::chipWait;
  // There is no buffer to wait on, so that mode is refused outright. Waiting on the chip needs
  // support for it and, by the check further down, unmapped access.
  if (mode->coerced == value::bufferWait || (isChipMode && !memoryMapping.chipWaitMode)) {
    return reportOnDemandInvalidValue(mode->coerced, memoryMapping.chipWaitMode, status);
  }
  if (isChipMode && isMapped) return reportOnDemandConflictingAttributes(mode->coerced, status);
  const u32 index = getWaitModeIndex(mode->coerced, {code::selectorOutOfRange, kSource, 311}, status);
  // The record holds the index of the mode, not the attribute value, and keeps its former index
  // when the lookup fails.
  if (status.isNotFatal()) settings.record.transfer.waitMode = static_cast<i32>(index);
}

void tPXIe_QV_AIOnDemandDataTransferExpert::fillRecord(bool isOnDemand, Status& status) {
  const bool isEndless = readFromTiming<i32>(attribute::sampleMode, status) == value::continuous ||
                         readFromTiming<u32>(attribute::retrigger, status);
  const u64 samples = readFromTiming<u64>(attribute::samplesPerChannel, status);
  // An on-demand task has no sample clock rate to go by, so the maximum rate stands in for it.
  const f64 rate =
      isOnDemand ? timing->getMaximumSampleClockRate(status) : readFromTiming<f64>(attribute::sampleClockRate, status);
  // Has to stay ahead of the divisions by rate, which is meaningless after a failed read.
  if (status.isFatal()) return;

  const nOSTRALP100::tAICaps& caps = *device->getCaps()->input;
  nOSTRA100::tImmediateTransferRecord& record = settings.record.transfer;
  const bool hasFixedDelay = isOnDemand && !caps.modes.empty();
  record.samplesPerScan = device->getScanlist()->getNumberOfChannels();
  record.bytesPerSample = getSampleWidth();
  // An on-demand task is never recorded as finite, although its sample count is still stored.
  record.finite = !isEndless && !isOnDemand;
  record.scansToAcquire = samples;
  record.periodic = !isOnDemand;
  record.samplePeriod = toTime128(1 / rate);
  record.unsupportedOption = hasFixedDelay;
  // The delay is in whole microseconds: a rate of 250000 samples a second gives 1e6 / 250000 = 4.
  record.onDemandPeriod = hasFixedDelay ? saturate(std::round(1e6 / rate)) : 0;
  settings.record.peer.notifyPeerID = timing->getTimingControllerID(status);
  settings.record.peer.name = caps.immediateFactory;
}

void tPXIe_QV_AIOnDemandDataTransferExpert::commitRecords(bool isMapped, Status& status) {
  if (status.isFatal()) return;
  mappedSettings.record.transfer = settings.record.transfer;
  // Cleared after the copy, so only the mapped record loses its strobe selection.
  mappedSettings.record.transfer.strobeSelect = 0;
  commitMappedSettings(isMapped, status);
  // The ordinary settings are removed when access is mapped, so a task that switches to mapping
  // does not keep those of an earlier commit.
  isMapped ? settings.remove(status) : settings.commit(status);
  describeStream((isMapped ? mappedSettings : settings).getID());
}
}  // namespace nOSTRAX100
