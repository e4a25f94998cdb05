#include "qxmiox/ao/sarnix/singlePointOutput.h"

#include "qxmiox/ao/sarnix/timingExpert.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
using nQXMDBG100::withOwnStatus;

void tSinglePointOutput::initialize(iTaskFacade& context, iPXIe_QVBaseDeviceExpertAccessor& ownDevice,
                                    iPXIe_QVTimingExpertAccessor& ownTiming, Status& status) {
  store = &context;
  output = dynamic_cast<tAORefactorTimingExpert*>(&ownTiming);
  if (!output) status.mergeCode(code::wrongClass);
  const nOSTRALP100::tAOClasses& classes = ownDevice.getCaps()->output->classes;
  bind(context, ownDevice, ownTiming, classes.singlePoint, 2, status);
  mappedSettings.bind(context, 1, classes.mappedSinglePoint, status);

  const Guid& id = device->getDeviceGUID();
  const u32 isSimulated = device->isSimulated();
  using namespace nQXTOLK3R100::nResourceNames;
  mappedIO.initialize(store, Env(2), Env(1), {id, kOutputMappedIO, 0}, isSimulated, status);
  streamMappedIO.initialize(store, Env(2), Env(1), {id, kSubsystemWithStreamCircuitMappedIO, 6}, isSimulated, status);
  settings.record.identifier = {id, std::string(componentID::outputSinglePointController), 0};
  settings.record.simulated = mappedSettings.record.simulated = isSimulated;
  mappedSettings.record.mappedIOPeerID = mappedIO.getRuntimePrimitiveID();
  mappedSettings.record.streamMappedIOPeerID = streamMappedIO.getRuntimePrimitiveID();
  mappedSettings.record.controllerPeerID = settings.getID();
}

void tSinglePointOutput::commit(Status& status) {
  const u32 isMapped = ofChannels<u32>(attribute::outputMemoryMapped, status).getValue(status);
  nOSTRA100::tOutputHWTSPControllerRecord& controller = settings.record.controller;
  output->fillSinglePointRecord(isMapped, controller, status);
  controller.bytesPerSample = getCaps().sampleWidth;
  controller.channels = getConverters(status);
  commitSettings(status);
  if (isMapped) {
    mappedSettings.record.controller = controller;
    mappedIO.deploy(status, 0);
    streamMappedIO.deploy(status, 0);
    mappedSettings.commit(status, 1);
    describeStream(mappedSettings.getID(), 1);
  } else {
    removeMappedSettings(status);
    describeStream(settings.getID(), 2);
  }
  if (!clockWaiter) clockWaiter = std::make_unique<tWaitForNextSampleClockExpert>();
  clockWaiter->bind(store, getStreamPrimitiveID());
}

Object* tSinglePointOutput::getInterface(const Class& type, Status&) {
  return type == nQXORB100::classOf<iWaitForNextSampleClockExpert>() ? clockWaiter.get() : nullptr;
}

void tSinglePointOutput::removeSettings(Status& status) {
  if (clockWaiter) clockWaiter->bind(nullptr, 0);
  tProgrammedOutput::removeSettings(status);
  removeMappedSettings(status);
}
void tSinglePointOutput::removeMappedSettings(Status& status) {
  withOwnStatus(status, [&](Status& own) { mappedSettings.remove(own); });
  withOwnStatus(status, [&](Status& own) { mappedIO.remove(own); });
  withOwnStatus(status, [&](Status& own) { streamMappedIO.remove(own); });
}

void tSinglePointOutput::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  tProgrammedOutput::addCommitControlOperations(list, status);
  mappedSettings.addOperation(list, action::commit, status);
}
void tSinglePointOutput::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  tProgrammedOutput::addStartControlOperations(list, status);
  mappedSettings.addOperation(list, action::start, status);
}
void tSinglePointOutput::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  mappedSettings.addOperation(list, action::stop, status);
  tProgrammedOutput::addStopControlOperations(list, status);
}
void tSinglePointOutput::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  mappedSettings.addOperation(list, action::uncommit, status);
  tProgrammedOutput::addUncommitControlOperations(list, status);
}
}  // namespace nOSTRAX100
