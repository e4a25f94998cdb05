#include "qxmiox/ai/transfer/inputDMADataTransferExpert.h"

#include "foundation/reportItems.h"
#include "qxmiox/ai/transfer/sampleWidth.h"

namespace nOSTRAX100 {
constexpr i32 kOverwrite = 10159, kKeep = 10252;  // samples that nobody has read
constexpr i32 kConditionAtEnd = 12546;            // samples move when the acquisition is complete
constexpr i32 kNoTriggerYet = 10401;

tPXIe_QV_AI_DMADataTransferExpert::tPXIe_QV_AI_DMADataTransferExpert(u32 streamCode)
    : tPXIe_QVBaseDMADataTransferExpert({.bufferSize = attribute::inputBufferSize,
                                         .secondSize = 8980,
                                         .memoryMapped = attribute::inputMemoryMapped,
                                         .waitMode = attribute::inputWaitMode,
                                         .sleepTime = attribute::inputSleepTime,
                                         .mechanism = attribute::inputTransferMechanism},
                                        256),
      streamCode(streamCode) {}

void tPXIe_QV_AI_DMADataTransferExpert::bind(Status& status) {
  std::unique_ptr<nQXTOLK3X100::iInputDataTransferSubExpert> created(
      nQXTOLK3X100::tDataTransferSubExpertFactory::createInputDataTransferSubExpert(device->getCaps()->chip->busType,
                                                                                    status));
  if (status.isFatal()) return;
  input = created.get();
  bindChip(std::move(created), streamCode, status);
}

void tPXIe_QV_AI_DMADataTransferExpert::commit(Status& status) {
  if (status.isFatal()) return;
  const auto readOptional = [&]<class T>(i32 id, T missing) {
    auto* found = dynamic_cast<tAttribute<T>*>(timing->getAttributeByID(id, status));
    return found ? read(*found, status) : missing;
  };
  auto* bufferSize = findInDevice<u64>(attribute::inputBufferSize, status);
  auto* overwrite = findInDevice<i32>(attribute::overwriteMode, status);
  const f64 rate = readFromTiming<f64>(attribute::sampleClockRate, status);
  const u64 samples = readFromTiming<u64>(attribute::samplesPerChannel, status);
  const bool isContinuous = readFromTiming<i32>(attribute::sampleMode, status) == value::continuous;
  const bool isEndless = readFromTiming<u32>(attribute::retrigger, status) || isContinuous;
  const i32 triggerType = readOptional(attribute::referenceTriggerType, value::none);
  const bool isTriggered = triggerType != value::none && triggerType != kNoTriggerYet;
  u32 extraSamples = readOptional(attribute::pretriggerSamples, 0u);
  const auto condition = ofChannels<i32>(attribute::inputTransferCondition, status);
  if (status.isFatal()) return;

  const nOSTRALP100::tAICaps& caps = *device->getCaps()->input;
  const u32 channels = device->getScanlist()->getNumberOfChannels();
  const u32 packed = isPacked(device->getScanlist());
  bytesPerScan = getSampleWidth(caps, packed) * channels;
  const u64 scansPerRequest = std::max(saturate(rate / 100), 1u);  // a hundred requests a second are enough
  requestSize = static_cast<u32>(std::min<u64>(maximumRequestSize, scansPerRequest * bytesPerScan));

  // Packed samples leave the module in whole words. The last word of a finite acquisition must fill up.
  if (packed && !isEndless && bytesPerScan * samples % caps.sampleWidth) {
    return raise(status, {code::partialTransferUnit, "tPXIe_QV_AI_DMADataTransferExpert", 207},
                 property(report::relatedAttribute, 8577), item(report::requestedValue, channels),
                 property(report::relatedAttribute, attribute::samplesPerChannel),
                 item(report::requestedValue, samples),
                 item(report::neededValue, samples + caps.sampleWidth - samples % caps.sampleWidth));
  }
  if (!isSet(*bufferSize)) {
    const u64 wanted = isContinuous ? std::max(samples, nQXMSEL200::getDefaultContinuousBufferSize(rate)) : samples;
    bufferSize->setValue(std::max<u64>(wanted, 2) + (packed && isTriggered), status);
  }
  if (!isSet(*overwrite)) {
    const bool isReadAtEnd = !isEndless && (!isTriggered || condition.getValue(status) == kConditionAtEnd);
    overwrite->setValue(isReadAtEnd ? kOverwrite : kKeep, status);
  }
  if (isTriggered) {
    auto* trigger = dynamic_cast<iPXIe_QV_AITimingExpertAccessor*>(timing);
    if (!trigger) return void(status.mergeCode(code::wrongClass));
    extraSamples += trigger->getAnalogTriggerSampleOffset(status);
  }

  input->setOverwriteMode(read(*overwrite, status));
  input->setReferenceTriggerType(triggerType);
  input->setExtraPretriggerSamples(extraSamples);
  input->setSampleRate(rate);
  input->setRequestCondition(condition.getValue(status));
  input->setReserved(0);
  tPXIe_QVBaseDMADataTransferExpert::commit(status);
}

void tPXIe_QV_AI_DMADataTransferExpert::removeSettings(Status& status) {
  tPXIe_QVBaseDMADataTransferExpert::removeSettings(status);
  auto* overwrite = findInDevice<i32>(attribute::overwriteMode, status);
  if (overwrite) restoreDesired(*overwrite, status);
}
}  // namespace nOSTRAX100
