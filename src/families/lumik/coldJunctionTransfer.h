/*
 * Sets up an on-demand transfer whose peer is the accessory instead of the module's measuring
 * circuit. bindSettings binds the settings and identifies that peer, and fillRecord later adds the
 * amount of data and the timing controller to notify to the same settings record.
 */
#pragma once
// The way of a task that reads nothing but the temperature sensor of the terminal block.
#include "qxmiox/ai/transfer/onDemandDataTransferExpert.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
class tLumikCJCOnDemandDataTransferExpert : public tPXIe_QV_AIOnDemandDataTransferExpert {
 protected:
  void bindSettings(Status& status) override {
    // The interface ID of the module is needed further down, so a device of another class ends the
    // binding before anything is bound.
    auto* module = dynamic_cast<iPXIe_QV_AIBaseDeviceExpertAccessor*>(device);
    if (!module) status.mergeCode(code::wrongClass);
    if (status.isFatal()) return;
    memoryMapping = {.buffered = false};  // no register of the chip holds this value
    settings.bind(*store, eEnvironment::deviceSide, "nOSTRA100::tLumikCJCImmediateTransferSupervisor", status);
    bindMappedSettings({}, nQXTOLK3R100::nResourceNames::kSubsystemWithStreamCircuitMappedIO, status);
    settings.record.peer.identifier = {device->getDeviceGUID(), componentID::accessory, 1};
    settings.record.peer.mappedIOPeerID = module->getChannelInterfaceRuntimeID();
  }
  void fillRecord(bool, Status& status) override {
    // Read before the record is touched, so an error leaves the record as it was.
    const u64 samples = readFromTiming<u64>(attribute::samplesPerChannel, status);
    if (status.isFatal()) return;
    nOSTRA100::tImmediateTransferRecord& record = settings.record.transfer;
    // A scan holds one sample per channel: one channel and 10 samples per channel make 10 scans of
    // 1 sample.
    record.samplesPerScan = device->getScanlist()->getNumberOfChannels();
    record.bytesPerSample = getSampleWidth();
    record.finite = 0;
    record.scansToAcquire = samples;
    record.strobeSelect = 0;
    settings.record.peer.notifyPeerID = timing->getTimingControllerID(status);
    settings.record.peer.name = device->getCaps()->input->immediateFactory;
  }
};
}  // namespace nOSTRAX100
