#include "qxmiox/transfer/baseDMADataTransferExpert.h"

#include "foundation/reportItems.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tPXIe_QVBaseDMADataTransferExpert";

void tPXIe_QVBaseDMADataTransferExpert::bindChip(std::unique_ptr<nQXTOLK3X100::iDataTransferSubExpert> transfer,
                                                 u32 streamCode, Status& status) {
  if (status.isFatal()) return;
  chip = std::move(transfer);
  const u32 engine = timing->getTimingControllerID(status);
  chip->initialize(store, device->getDeviceGUID(), device->isSimulated(), streamCode, engine, status);
  chip->setConciergePrimitiveSupervisorID(engine, status);
  chip->setTimingControllerID(engine, status);
  if (status.isFatal() || device->isSimulated()) return;

  const auto tell = [&](i32 id, u32 value) {
    if (auto* found = findInTiming<u32>(id, status)) found->setValue(value, status);
  };
  tell(9554, chip->getValueOf9554());
  tell(9555, chip->getValueOf9555());
}

void tPXIe_QVBaseDMADataTransferExpert::commit(Status& status) {
  if (status.isFatal()) return;
  auto* bufferSize = findInDevice<u64>(ids.bufferSize, status);
  auto* waitMode = findInDevice<i32>(ids.waitMode, status);
  auto* sleepTime = findInDevice<f64>(ids.sleepTime, status);
  const u64 samples = readFromTiming<u64>(attribute::samplesPerChannel, status);
  const i32 sampleMode = readFromTiming<i32>(attribute::sampleMode, status);
  const u32 retrigger = readFromTiming<u32>(attribute::retrigger, status);
  const u64 secondSize = readFromTiming<u64>(ids.secondSize, status);
  const auto mechanism = ofChannels<i32>(ids.mechanism, status);
  const auto memoryMapped = ofChannels<u32>(ids.memoryMapped, status);
  if (status.isFatal()) return;

  const tAttribute<i32>* wanted = mechanism.getAttribute(status);
  if (wanted && isSet(*wanted) && wanted->coerced == value::onDemandTransfer) {
    return refuseOnDemandTransfer(read(*bufferSize, status), status);
  }
  mechanism.setValue(value::dma, status);

  const tAttribute<u32>* mapped = memoryMapped.getAttribute(status);
  if (!mapped) raise(status, {code::internalInconsistency, "tPXIe_QVScanlistAttributeAccessor", 55});
  if (status.isFatal()) return;
  if (!isSet(*mapped)) {
    memoryMapped.setValue(memoryMapping.buffered, status);
  } else if (mapped->coerced && !memoryMapping.buffered) {
    return raise(status, {code::memoryMappedInputNotSupported, kSource, 201},
                 conflictItems(ids.bufferSize, read(*bufferSize, status)), conflictItems(ids.memoryMapped, 1u));
  }
  if (!isSet(*waitMode)) waitMode->setValue(value::bufferWait, status);

  chip->setBytesPerScan(bytesPerScan);
  chip->setSampleMode(sampleMode);
  chip->setSamplesPerChannel(samples);
  chip->setRetriggerable(retrigger);
  chip->setBufferSize(read(*bufferSize, status));
  chip->setWaitMode(read(*waitMode, status));
  chip->setSleepTime(read(*sleepTime, status));
  chip->setMemoryMapped(mapped->coerced && !isRemote);
  chip->setRequestSize(requestSize);
  chip->setMaximumRequestSize(maximumRequestSize);
  chip->setSecondSize(secondSize);
  chip->commit(status);
}

void tPXIe_QVBaseDMADataTransferExpert::refuseOnDemandTransfer(u64 bufferSize, Status& status) {
  const bool isOutput = ofChannels<i32>(attribute::channelType, status).getValue(status) == value::analogOutput;
  raise(status,
        {isOutput ? code::onDemandTransferWithOutputBuffer : code::onDemandTransferWithInputBuffer, kSource, 326},
        header(report::header304), relatedItems(ids.bufferSize, bufferSize), newline,
        relatedItems(ids.mechanism, value::onDemandTransfer));
}

void tPXIe_QVBaseDMADataTransferExpert::removeSettings(Status& status) {
  if (status.isFatal()) return;
  withOwnStatus(status, [&](Status& own) { chip->removeSettings(own); });
}
void tPXIe_QVBaseDMADataTransferExpert::addTerminals(iItemAdder<const nQXMSEL200::tTerminal*>& list, u32& flag,
                                                     Status& status) {
  if (status.isFatal()) return;
  if (auto* provider = dynamic_cast<nQXMSEL200::iTerminalProviderExpert*>(chip.get())) {
    provider->addTerminals(list, flag, status);
  }
}
void tPXIe_QVBaseDMADataTransferExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  if (status.isNotFatal()) chip->addCommitControlOperations(list, status);
}
void tPXIe_QVBaseDMADataTransferExpert::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  if (status.isNotFatal()) chip->addStartControlOperations(list, status);
}
void tPXIe_QVBaseDMADataTransferExpert::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  if (status.isNotFatal()) chip->addStopControlOperations(list, status);
}
void tPXIe_QVBaseDMADataTransferExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  chip->addUncommitControlOperations(list, status);
}
}  // namespace nOSTRAX100
