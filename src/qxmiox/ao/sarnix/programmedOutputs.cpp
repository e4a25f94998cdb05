#include "qxmiox/ao/sarnix/programmedOutputs.h"

namespace nOSTRAX100 {
using nQXMDBG100::withOwnStatus;

void tImmediateOutput::initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& ownDevice,
                                  iPXIe_QVTimingExpertAccessor& ownTiming, Status& status) {
  const nOSTRALP100::tAOClasses& classes = ownDevice.getCaps()->output->classes;
  bind(store, ownDevice, ownTiming, classes.immediate, 2, status);
  settings.record.word0 = 2;
  settings.record.word2 = 1;
  settings.record.name = classes.immediateFactory;
  settings.record.simulated = ownDevice.isSimulated();
}
void tImmediateOutput::commit(Status& status) {
  settings.record.hardwareTimed = readFromTiming<u32>(attribute::hardwareTimedOnDemand, status);
  commitSettings(status);
}

void tMemoryMappedOutput::initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& ownDevice,
                                     iPXIe_QVTimingExpertAccessor& ownTiming, Status& status) {
  bind(store, ownDevice, ownTiming, ownDevice.getCaps()->output->classes.memoryMapped, 1, status);
  mappedIO.initialize(&store, Env(2), Env(1),
                      {device->getDeviceGUID(), nQXTOLK3R100::nResourceNames::kOutputMappedIO, 0},
                      device->isSimulated(), status);
  settings.record.mappedIOPeerID = mappedIO.getRuntimePrimitiveID();
  settings.record.noSoftwareAction = device->isSimulated();
}
void tMemoryMappedOutput::commit(Status& status) {
  settings.record.registerIndices = getConverters(status);
  mappedIO.deploy(status, 1);
  commitSettings(status);
}
void tMemoryMappedOutput::removeSettings(Status& status) {
  tProgrammedOutput::removeSettings(status);
  withOwnStatus(status, [&](Status& own) { mappedIO.remove(own); });
}

void tFIFOOutput::initialize(iTaskFacade& store, iPXIe_QVBaseDeviceExpertAccessor& ownDevice,
                             iPXIe_QVTimingExpertAccessor& ownTiming, Status& status) {
  bind(store, ownDevice, ownTiming, ownDevice.getCaps()->output->classes.fifo, 2, status);
  settings.record.word0 = 2;
  settings.record.timingPeerID = ownTiming.getTimingControllerID(status);
}
void tFIFOOutput::commit(Status& status) {
  settings.record.bytesPerScan = getCaps().sampleWidth * device->getScanlist()->getNumberOfChannels();
  settings.record.finite = readFromTiming<i32>(attribute::sampleMode, status) != value::continuous;
  settings.record.samplesPerChannel = readFromTiming<u64>(attribute::samplesPerChannel, status);
  commitSettings(status);
}
}  // namespace nOSTRAX100
