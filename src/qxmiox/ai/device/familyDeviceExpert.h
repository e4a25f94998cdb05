#pragma once
// The device expert of a module family: its channels, its settings record and the order of its commit. A family adds
// what its record holds. `Family` gives the types Base, Channel and Settings and the tables deviceRanges and
// timingRanges.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmiox/channels/scanlist.h"
#include "qxmiox/device/baseDeviceExpert.h"

namespace nOSTRAX100 {
template <class Family>
class tFamilyDeviceExpert : public Family::Base {
  using Base = typename Family::Base;

 public:
  void initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) override {
    Base::initialize(task, std::move(object), status);
    registerAttributes(status);
    if (status.isFatal()) return;
    Family::deviceRanges(this->map, status);
    Family::timingRanges(*this->timing->getAttributeProvider(), status);
    bindRecord(status);
    this->initializeTransfers(status);
  }

  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& iterator,
                                      Status& status) override {
    const tPhysicalChannelConfiguration& configuration = iterator.getPhysicalChannelConfigurationRef();
    const std::vector<Wide>& physicalNames = configuration.getPhysicalChannelNameVtrRef();
    if (physicalNames.empty()) raise(status, {code::internalInconsistency});
    if (status.isFatal()) return nullptr;
    scanlist.checkDuplicateChannel(physicalNames.front(), name, this->binding.device, status);
    auto* lead = scanlist.findFirstFlaggedChannel(status);
    auto channel = std::make_unique<typename Family::Channel>();
    channel->create(name, configuration, this->context, *this, lead, status);
    return scanlist.appendChannel(std::move(channel), status);
  }
  void deleteChannelExpert(const Wide& name, Status& status) override { scanlist.removeChannel(name, status); }
  void updateChannelExperts(Status& status) override {
    for (const auto& channel : scanlist) channel->update(status);
  }

  void commit(Status& status) override {
    if (status.isFatal() || !scanlist.getNumberOfChannels()) return;
    if (!fillChannels(status)) return;
    Base::commit(status);
    if (status.isNotFatal()) fillTimed(status);
    commitRecords(status);
  }

  iPXIe_QVScanlist* getScanlist() override { return &scanlist; }
  u32 getChannelInterfaceRuntimeID() override { return channelInterface.getID(); }

 protected:
  virtual void registerAttributes(Status&) {}     // those that the base does not know
  virtual void bindRecord(Status& status) {       // to its supervisor and the device
    channelInterface.bind(*this->context, 2, this->binding.caps->channelInterface, status);
    if constexpr (requires { channelInterface.record.tail; }) {
      channelInterface.record.tail.identifier = {this->binding.device, "ChannelInterface", 0};
      channelInterface.record.tail.simulated = this->binding.isSimulated;
    }
  }
  virtual bool fillChannels(Status& status) = 0;  // false: an error, or nothing is left to commit
  virtual void fillTimed(Status& status) = 0;     // what needs the final rate: delays, constants, the timing source
  virtual void commitRecords(Status& status) { channelInterface.commit(status, isChanged); }

  void setStreamPrimitiveID(u32 id, Status& status) override {
    u32 byteOffset = 0;
    for (const auto& channel : scanlist) channel->buildInputExpressions(id, byteOffset, status);
  }
  void addOwnOperation(const tControlStep& step, iItemAdder<Op>& list, Status& status) override {
    if (step.part == tControlStep::channels) channelInterface.addOperation(list, step.action, status);
  }

  tPXIe_QVScanlist<typename Family::Channel> scanlist;
  tSettingsManager<typename Family::Settings> channelInterface;
  u32 isChanged = 0;  // settings of the record that are not those of its channels
};
}  // namespace nOSTRAX100
