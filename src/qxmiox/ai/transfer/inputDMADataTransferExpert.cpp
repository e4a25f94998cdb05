/*
 * Prepares a buffered input stream from the timing of the task. Binding creates the transfer
 * object for the bus of the chip, and a commit needs that object. The commit first gathers the
 * timing in one tAcquisition, then derives the request size, buffer size and overwrite mode from
 * it, and only then passes settings to the transfer object and lets the base class finish. A
 * failure found before that point ends the commit with the object untouched.
 */
#include "qxmiox/ai/transfer/inputDMADataTransferExpert.h"

#include "foundation/reportItems.h"
#include "qxmiox/ai/transfer/sampleWidth.h"

namespace nOSTRAX100 {
constexpr i32 kConditionAtEnd = 12546;  // samples move when the acquisition is complete
constexpr i32 kNoTriggerYet = 10401;

// What the timing of the task says of the samples that are to come.
struct tPXIe_QV_AI_DMADataTransferExpert::tAcquisition {
  f64 rate = 0;
  u64 samples = 0;
  bool isContinuous = false, isEndless = false;
  i32 triggerType = value::none;  // of the reference trigger
  u32 pretriggerSamples = 0;

  // A timing expert without a reference trigger attribute yields none, so it counts as not
  // triggered as well.
  bool isTriggered() const { return triggerType != value::none && triggerType != kNoTriggerYet; }
  u64 getBufferSize() const {  // samples a channel
    // A finite task of 1000 samples gets 1000 and one of a single sample gets 2. A continuous task
    // gets the default for its rate unless it asks for more samples than that.
    return std::max<u64>(samples, isContinuous ? nQXMSEL200::getDefaultContinuousBufferSize(rate) : 2);
  }
};

tPXIe_QV_AI_DMADataTransferExpert::tPXIe_QV_AI_DMADataTransferExpert(u32 streamCode)
    : tPXIe_QVBaseDMADataTransferExpert({.bufferSize = attribute::inputBufferSize,
                                         .secondSize = attribute::inputSecondSize,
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
  // The raw pointer is taken before the move, which leaves created empty. The base owns the object
  // from then on, so input must not be deleted here.
  input = created.get();
  bindChip(std::move(created), streamCode, status);
}

void tPXIe_QV_AI_DMADataTransferExpert::commit(Status& status) {
  if (status.isFatal()) return;
  auto* bufferSize = findInDevice<u64>(attribute::inputBufferSize, status);
  auto* overwrite = findInDevice<i32>(attribute::overwriteMode, status);
  const tAcquisition wanted = readAcquisition(status);
  const auto condition = ofChannels<i32>(attribute::inputTransferCondition, status);
  if (status.isFatal()) return;

  const bool packed = isPacked(device->getScanlist());
  // Must be known before the request size and the whole-word check, which both use it.
  bytesPerScan = getSampleWidth(*device->getCaps()->input, packed) * device->getScanlist()->getNumberOfChannels();
  // At 100000 samples a second a request covers 1000 scans. With four channels of 2 bytes that is
  // 8000 bytes, unless maximumRequestSize is lower. The floor of 1 keeps a slow task from getting
  // a request of zero bytes.
  const u64 scansPerRequest = std::max(saturate(wanted.rate / 100), 1u);  // a hundred requests a second are enough
  requestSize = static_cast<u32>(std::min<u64>(maximumRequestSize, scansPerRequest * bytesPerScan));
  if (packed && !wanted.isEndless) checkWholeWords(wanted.samples, status);
  if (status.isFatal()) return;

  // A size that is already set stays. Otherwise a packed task with a reference trigger gets one
  // sample more, for example 1001 for 1000.
  if (!isSet(*bufferSize)) bufferSize->setValue(wanted.getBufferSize() + (packed && wanted.isTriggered()), status);
  if (!isSet(*overwrite)) {
    // The transfer condition matters only for a finite task with a reference trigger. Endless
    // tasks keep unread samples whatever it is.
    const bool isReadAtEnd =
        !wanted.isEndless && (!wanted.isTriggered() || condition.getValue(status) == kConditionAtEnd);
    overwrite->setValue(isReadAtEnd ? value::overwriteUnread : value::keepUnread, status);
  }
  u32 extraSamples = wanted.pretriggerSamples;
  if (wanted.isTriggered()) {
    // Only a triggered task needs the accessor, so a timing expert that lacks it is an error only
    // here.
    auto* trigger = dynamic_cast<iPXIe_QV_AITimingExpertAccessor*>(timing);
    if (!trigger) return void(status.mergeCode(code::wrongClass));
    extraSamples += trigger->getAnalogTriggerSampleOffset(status);
  }

  input->setOverwriteMode(read(*overwrite, status));
  input->setReferenceTriggerType(wanted.triggerType);
  input->setExtraPretriggerSamples(extraSamples);
  input->setSampleRate(wanted.rate);
  input->setRequestCondition(condition.getValue(status));
  input->setReserved(0);
  tPXIe_QVBaseDMADataTransferExpert::commit(status);
}

tPXIe_QV_AI_DMADataTransferExpert::tAcquisition tPXIe_QV_AI_DMADataTransferExpert::readAcquisition(Status& status) {
  const auto readOptional = [&]<class T>(i32 id, T missing) {
    auto* found = dynamic_cast<tAttribute<T>*>(timing->getAttributeByID(id, status));
    // The cast gives null both for an unknown attribute and for one of another type than T. The
    // type of the fallback value therefore has to match that of the attribute.
    return found ? read(*found, status) : missing;
  };
  tAcquisition wanted{.rate = readFromTiming<f64>(attribute::sampleClockRate, status),
                      .samples = readFromTiming<u64>(attribute::samplesPerChannel, status)};
  wanted.isContinuous = readFromTiming<i32>(attribute::sampleMode, status) == value::continuous;
  // A retriggered task is endless without being continuous. With 500 samples a trigger its buffer
  // is sized from those 500, not from the continuous default.
  wanted.isEndless = readFromTiming<u32>(attribute::retrigger, status) || wanted.isContinuous;
  wanted.triggerType = readOptional(attribute::referenceTriggerType, value::none);
  wanted.pretriggerSamples = readOptional(attribute::pretriggerSamples, 0u);
  return wanted;
}

// Packed samples leave the module in whole words. The last word of a finite acquisition must fill up.
void tPXIe_QV_AI_DMADataTransferExpert::checkWholeWords(u64 samples, Status& status) {
  const u32 word = device->getCaps()->input->sampleWidth;
  // With 4-byte words, 3 bytes a scan and 10 samples, 30 bytes leave a remainder of 2. The report
  // then proposes 10 + 4 - 2 = 12 samples, which fill 9 words. A multiple of the word size fits
  // for any number of channels.
  if (bytesPerScan * samples % word == 0) return;
  raise(status, {code::partialTransferUnit, "tPXIe_QV_AI_DMADataTransferExpert", 207},
        property(report::relatedAttribute, 8577),
        item(report::requestedValue, device->getScanlist()->getNumberOfChannels()),
        property(report::relatedAttribute, attribute::samplesPerChannel), item(report::requestedValue, samples),
        item(report::neededValue, samples + word - samples % word));
}
}  // namespace nOSTRAX100
