/*
 * Settles the transfer attributes of a hardware-timed single-point input task and commits its
 * controller record, for ordinary and for mapped access. Binding prepares both sets of settings
 * before the first commit. A commit settles the memory mapping ahead of the wait modes, whose
 * defaults depend on it, and fills the record only after that. It ends by binding sampleClock to
 * the stream, the object that getInterface hands out for waiting on the next clock, and removing
 * the settings unbinds it again.
 */
#include "qxmiox/ai/transfer/singlePointDataTransferExpert.h"

#include "foundation/reportItems.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tPXIe_QV_AI_HWTSPDataTransferExpert";
constexpr u32 kLeast8941 = 10;

void tPXIe_QV_AI_HWTSPDataTransferExpert::bindSettings(Status& status) {
  settings.bind(*store, eEnvironment::deviceSide, device->getCaps()->input->singlePointSupervisor, status);
  bindMappedSettings({}, nQXTOLK3R100::nResourceNames::kSubsystemWithStreamCircuitMappedIO, status);
  settings.record.identifier = {device->getDeviceGUID(), componentID::inputSinglePointController, 0};
  settings.record.simulated = mappedSettings.record.simulated = device->isSimulated();
  mappedSettings.record.mappedIOPeerID = mappedIO.getRuntimePrimitiveID();
  // Ties the mapped settings to the controller, which therefore has to exist in mapped tasks as
  // well.
  mappedSettings.record.controllerPeerID = settings.getID();
}

void tPXIe_QV_AI_HWTSPDataTransferExpert::commit(Status& status) {
  if (status.isFatal()) return;
  settleMechanism(status);
  settleBufferSize(status);
  const bool isMapped = settleMemoryMapping(status) && !isRemote;
  settleWaitModes(isMapped, status);
  // Must be read before fillRecord overwrites it. Going from 4 to 6 channels makes the comparison
  // in the commit below true, while committing 4 again makes it false.
  const u32 channelsBefore = settings.record.controller.channels;
  fillRecord(status);
  // After a failure nothing is committed and sampleClock keeps its former binding.
  if (status.isFatal()) return;

  const nOSTRA100::tHWTSPControllerRecord& record = settings.record.controller;
  // Committed even when access is mapped, because the mapped record refers to these settings by
  // their ID.
  settings.commit(status, record.channels != channelsBefore);
  mappedSettings.record.controller = record;
  commitMappedSettings(isMapped, status);
  describeStream((isMapped ? mappedSettings : settings).getID());
  sampleClock.bind(store, getStreamPrimitiveID());
}

void tPXIe_QV_AI_HWTSPDataTransferExpert::removeSettings(Status& status) {
  tProgrammedDataTransferExpert::removeSettings(status);
  // Drops the store pointer. The object itself is a member and can still be asked for, but it is
  // no longer bound to a store.
  sampleClock.bind(nullptr, getStreamPrimitiveID());
}

Object* tPXIe_QV_AI_HWTSPDataTransferExpert::getInterface(const Class& type, Status&) {
  // The caller gets a pointer to a member, so it must not delete it or use it after this expert is
  // gone.
  return type == nQXORB100::classOf<iWaitForNextSampleClockExpert>() ? &sampleClock : nullptr;
}

void tPXIe_QV_AI_HWTSPDataTransferExpert::settleMechanism(Status& status) {
  const auto channels = ofChannels<i32>(attribute::inputTransferMechanism, status);
  const tAttribute<i32>* wanted = channels.getAttribute(status);
  // The pointer may be null, so the fatal check has to stay between this report and the first use
  // of wanted.
  if (!wanted) raise(status, {code::internalInconsistency, kSource});
  if (status.isFatal()) return;
  if (!isSet(*wanted) || wanted->coerced == value::dma) return channels.setValue(value::dma, status);
  raise(status, {code::singlePointNeedsDma, kSource, 543}, header(report::header304),
        relatedItems(attribute::sampleTimingType, value::hardwareTimedSinglePoint), newline,
        relatedItems(attribute::inputTransferMechanism, wanted->coerced));
}

void tPXIe_QV_AI_HWTSPDataTransferExpert::settleBufferSize(Status& status) {
  auto* size = findInDevice<u64>(attribute::inputBufferSize, status);
  if (status.isFatal()) return;
  // An unset size and a user value of 0 both end as 0. Only another user value is refused, as
  // single points pass without a buffer.
  if (!isUserSet(*size) || !read(*size, status)) return void(size->setValue(0, status));
  raise(status, {code::bufferWithSinglePoint, kSource, 561}, header(report::header304),
        relatedItems(attribute::sampleTimingType, value::hardwareTimedSinglePoint), newline,
        relatedItems(attribute::inputBufferSize, size->coerced));
}

bool tPXIe_QV_AI_HWTSPDataTransferExpert::settleMemoryMapping(Status& status) {
  const auto channels = ofChannels<u32>(attribute::inputMemoryMapped, status);
  const tAttribute<u32>* wanted = channels.getAttribute(status);
  // Unset takes the device's own capability, 0 is always accepted, and 1 needs a device that
  // supports mapped single points.
  if (!wanted || !isSet(*wanted)) {
    channels.setValue(memoryMapping.singlePoint, status);
    return memoryMapping.singlePoint;
  }
  if (!wanted->coerced || memoryMapping.singlePoint) return wanted->coerced;
  raise(status, {code::memoryMappedSinglePointNotSupported, kSource, 233},
        attributeItems(attribute::sampleMode, readFromTiming<i32>(attribute::sampleMode, status)),
        valueItem(report::requestedValue, attribute::inputMemoryMapped, wanted->coerced),
        valueItem(report::neededValue, attribute::inputMemoryMapped, 0u));
  return false;
}

void tPXIe_QV_AI_HWTSPDataTransferExpert::settleWaitModes(bool isMapped, Status& status) {
  auto* readMode = findInDevice<i32>(attribute::inputWaitMode, status);
  auto* clockMode = findInTiming<i32>(attribute::sampleClockWaitMode, status);
  if (status.isFatal()) return;
  if (isUserSet(*readMode) && readMode->coerced == value::bufferWait) {
    return raise(status, {code::waitModeNotAllowed, kSource, 260},
                 valueItem(report::requestedValue, attribute::inputWaitMode, value::bufferWait),
                 valueItem(report::supportedValues, attribute::inputWaitMode,
                           std::vector<i32>{value::chipWait, value::poll, value::yield}));
  }
  // The read mode is settled first because the clock mode defaults to it. With neither set by the
  // user, both become poll for mapped access and chipWait otherwise. A user's chipWait for reading
  // thus carries over to an open clock mode.
  if (!isUserSet(*readMode)) readMode->setValue(isMapped ? value::poll : value::chipWait, status);
  if (!isUserSet(*clockMode)) clockMode->setValue(readMode->coerced, status);

  const auto getIndex = [&](const tAttribute<i32>& mode, u32 line) {
    // Mapped access rules out waiting on the chip for either mode. The lambda goes on to look up
    // the index after the report, and the fatal check in commit keeps the record from being
    // committed.
    if (isMapped && mode.coerced == value::chipWait) {
      raise(status, {code::waitModeNotAllowed, kSource, line}, conflictItems(attribute::inputMemoryMapped, 1u),
            conflictItems(mode.id, mode.coerced));
    }
    return static_cast<i32>(getWaitModeIndex(mode.coerced, {code::selectorOutOfRange, kSource}, status));
  };
  settings.record.controller.sampleClockWaitMode = getIndex(*clockMode, 285);
  settings.record.controller.waitMode = getIndex(*readMode, 300);
}

void tPXIe_QV_AI_HWTSPDataTransferExpert::fillRecord(Status& status) {
  const u32 word3 = readFromTiming<u32>(8941, status);
  const u32 word4 = readAttribute<u32>(device->getAttribute(8985, status), status);
  const u32 word5 = readFromTiming<u32>(8942, status);
  const f64 rate = readFromTiming<f64>(attribute::sampleClockRate, status);
  const u32 word12 = ofChannels<u32>(12358, status).getValue(status);
  // The bound is inclusive: 10 passes and 9 is reported.
  if (word3 < kLeast8941) {
    raise(status, {code::valueOutOfRange, kSource, 354}, relatedItems(8941, word3),
          item(report::lowerBound, kLeast8941));
  }
  // Up to here only locals were filled. A failure therefore leaves the former channel count in the
  // record, and the next commit still compares against it.
  if (status.isFatal()) return;

  nOSTRA100::tHWTSPControllerRecord& record = settings.record.controller;
  record.bytesPerSample = getSampleWidth();
  record.channels = device->getScanlist()->getNumberOfChannels();
  record.word3 = word3;
  record.word4 = word4;
  record.word5 = word5;
  // The period is the inverse of the rate, so 1000 samples a second give 0.001 seconds. The return
  // above keeps a rate that could not be read out of this division.
  record.samplePeriod = toTime128(1 / rate);
  record.word12 = word12;
}
}  // namespace nOSTRAX100
