/*
 * Fills and commits the settings records of three ways to output samples without a buffer.
 * bindSettings writes the fields that stay fixed, commit those that depend on timing and channels,
 * and describeStream then passes on the ID of the committed record.
 */
#include "families/sarnix/programmedOutputs.h"

namespace nOSTRAX100 {
void tImmediateOutput::bindSettings(Status& status) {
  const nOSTRALP100::tAOClasses& classes = device->getCaps()->output->classes;
  settings.bind(*store, eEnvironment::deviceSide, classes.immediate, status);
  settings.record.word0 = 2;
  settings.record.word2 = 1;
  settings.record.name = classes.immediateFactory;
  settings.record.simulated = device->isSimulated();
}
void tImmediateOutput::commit(Status& status) {
  settings.record.hardwareTimed = readFromTiming<u32>(attribute::hardwareTimedOnDemand, status);
  settings.commit(status, 1);
  describeStream(settings.getID());
}

void tMemoryMappedOutput::bindSettings(Status& status) {
  bindMappedSettings(device->getCaps()->output->classes.memoryMapped, nQXTOLK3R100::nResourceNames::kOutputMappedIO,
                     status);
  // The record refers to mappedIO by this ID, and commit deploys mappedIO before the record that
  // names it.
  mappedSettings.record.mappedIOPeerID = mappedIO.getRuntimePrimitiveID();
  mappedSettings.record.noSoftwareAction = device->isSimulated();
}
void tMemoryMappedOutput::commit(Status& status) {
  device->getScanlist()->getChannelNumbers(mappedSettings.record.registerIndices, status);
  mappedIO.deploy(status, 1);
  mappedSettings.commit(status, 1);
  // Unlike the other two, this stream is described as belonging to the host process.
  describeStream(mappedSettings.getID(), eEnvironment::hostProcess);
}

void tFIFOOutput::bindSettings(Status& status) {
  settings.bind(*store, eEnvironment::deviceSide, device->getCaps()->output->classes.fifo, status);
  settings.record.word0 = 2;
  settings.record.timingPeerID = timing->getTimingControllerID(status);
}
void tFIFOOutput::commit(Status& status) {
  // Four channels of 2 bytes make 8 bytes a scan. Read at commit, when the channel list is
  // complete.
  settings.record.bytesPerScan = getSampleWidth() * device->getScanlist()->getNumberOfChannels();
  // Every mode but continuous counts as finite.
  settings.record.finite = readFromTiming<i32>(attribute::sampleMode, status) != value::continuous;
  settings.record.samplesPerChannel = readFromTiming<u64>(attribute::samplesPerChannel, status);
  settings.commit(status, 1);
  describeStream(settings.getID());
}
}  // namespace nOSTRAX100
