/*
 * Outputs one scan per sample clock, either through the device side or through I/O mapped into the
 * host process. bindSettings links both sets of settings and the mapped I/O by their IDs. commit
 * fills one controller record, shares it with the mapped settings and picks the path by the
 * memory-mapped attribute. The object that waits for the sample clock then follows the chosen
 * stream.
 */
#include "families/sarnix/singlePointOutput.h"

#include "families/sarnix/timingExpert.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
void tSinglePointOutput::bindSettings(Status& status) {
  using namespace nQXTOLK3R100::nResourceNames;
  // commit needs fillSinglePointRecord, which this class adds, hence the cast. With another timing
  // expert the pointer is null, and commit must not run.
  output = dynamic_cast<tAORefactorTimingExpert*>(timing);
  if (!output) status.mergeCode(code::wrongClass);
  const nOSTRALP100::tAOClasses& classes = device->getCaps()->output->classes;
  const Guid& id = device->getDeviceGUID();
  const u32 isSimulated = device->isSimulated();
  settings.bind(*store, eEnvironment::deviceSide, classes.singlePoint, status);
  bindMappedSettings(classes.mappedSinglePoint, kOutputMappedIO, status);
  streamMappedIO.initialize(store, eEnvironment::deviceSide, eEnvironment::hostProcess,
                            {id, kSubsystemWithStreamCircuitMappedIO, 6}, isSimulated, status);
  settings.record.identifier = {id, componentID::outputSinglePointController, 0};
  settings.record.simulated = mappedSettings.record.simulated = isSimulated;
  mappedSettings.record.mappedIOPeerID = mappedIO.getRuntimePrimitiveID();
  mappedSettings.record.streamMappedIOPeerID = streamMappedIO.getRuntimePrimitiveID();
  mappedSettings.record.controllerPeerID = settings.getID();
}

void tSinglePointOutput::commit(Status& status) {
  const bool isMapped = ofChannels<u32>(attribute::outputMemoryMapped, status).getValue(status) != 0;
  nOSTRA100::tOutputHWTSPControllerRecord& controller = settings.record.controller;
  output->fillSinglePointRecord(isMapped, controller, status);
  controller.bytesPerSample = getSampleWidth();
  device->getScanlist()->getChannelNumbers(controller.channels, status);
  settings.commit(status, 1);
  // Copied once the wait mode, sample width and channels are filled in, so that both paths work
  // with the same record.
  mappedSettings.record.controller = controller;
  // Without mapping, this takes back what an earlier mapped commit may have deployed.
  isMapped ? streamMappedIO.deploy(status, 0) : streamMappedIO.remove(status);
  commitMappedSettings(isMapped, status, 1);
  isMapped ? describeStream(mappedSettings.getID(), eEnvironment::hostProcess) : describeStream(settings.getID());
  if (!sampleClock) sampleClock = std::make_unique<tWaitForNextSampleClockExpert>();
  // Follows describeStream and is repeated on each commit, since a change of path also changes the
  // stream to wait on.
  sampleClock->bind(store, getStreamPrimitiveID());
}

void tSinglePointOutput::removeSettings(Status& status) {
  tProgrammedDataTransferExpert::removeSettings(status);
  streamMappedIO.remove(status);
  // Detaches the object from the store but keeps it, so getInterface goes on returning it.
  if (sampleClock) sampleClock->bind(nullptr, getStreamPrimitiveID());
}

Object* tSinglePointOutput::getInterface(const Class& type, Status&) {
  return type == nQXORB100::classOf<iWaitForNextSampleClockExpert>() ? sampleClock.get() : nullptr;
}
}  // namespace nOSTRAX100
