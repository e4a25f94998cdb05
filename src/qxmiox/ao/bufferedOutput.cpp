/*
 * Sets up the transfer of output samples from host memory to the chip. The constructor tells the
 * base which attributes govern an output. bind creates the sub-expert for the chip's bus, and
 * commit, which needs it bound, passes on the output settings before the base commits its own
 * part.
 */
#include "qxmiox/ao/bufferedOutput.h"

#include "qxmiorlp/deviceCaps.h"

namespace nOSTRAX100 {
constexpr u32 kRequestBytes = 512, kStreamCode = 6;

tBufferedOutput::tBufferedOutput()
    : tPXIe_QVBaseDMADataTransferExpert({.bufferSize = attribute::outputBufferSize,
                                         .secondSize = attribute::outputSecondSize,
                                         .memoryMapped = attribute::outputMemoryMapped,
                                         .waitMode = attribute::outputWaitMode,
                                         .sleepTime = attribute::outputSleepTime,
                                         .mechanism = attribute::outputTransferMechanism},
                                        kRequestBytes) {}

void tBufferedOutput::bind(Status& status) {
  std::unique_ptr<nQXTOLK3X100::iOutputDataTransferSubExpert> created(
      nQXTOLK3X100::tDataTransferSubExpertFactory::createOutputDataTransferSubExpert(device->getCaps()->chip->busType,
                                                                                     status));
  if (status.isFatal()) return;
  // The plain pointer has to be taken before the move, which leaves created empty.
  output = created.get();
  bindChip(std::move(created), kStreamCode, status);
}

void tBufferedOutput::commit(Status& status) {
  if (status.isFatal()) return;
  const nOSTRALP100::tAOCaps& caps = *device->getCaps()->output;
  const u32 channels = device->getScanlist()->getNumberOfChannels();
  // Two channels of 4-byte samples make 8 bytes per scan; an onboard buffer of 1000 scans is then
  // passed on below as 8000 bytes.
  bytesPerScan = caps.sampleWidth * channels;
  requestSize = kRequestBytes;
  output->setRegenerationMode(readAttribute<i32>(device->getAttribute(attribute::regenerationMode, status), status));
  output->setUseOnlyOnboardMemory(ofChannels<u32>(attribute::useOnlyOnboardMemory, status).getValue(status));
  output->setFIFOBytes(getFIFOBytes(channels));
  output->setOnboardBufferBytes(
      readAttribute<u64>(device->getAttribute(attribute::outputOnboardBufferSize, status), status) * bytesPerScan);
  output->setReserved(1);
  output->setRequestCondition(ofChannels<i32>(attribute::outputTransferCondition, status).getValue(status));
  tPXIe_QVBaseDMADataTransferExpert::commit(status);
}

// The size is that of the whole FIFO, so the number of channels plays no part here; an override
// may use it.
u32 tBufferedOutput::getFIFOBytes(u32) const {
  const nOSTRALP100::tAOCaps& caps = *device->getCaps()->output;
  return caps.bufferSamples * caps.sampleWidth;
}
}  // namespace nOSTRAX100
