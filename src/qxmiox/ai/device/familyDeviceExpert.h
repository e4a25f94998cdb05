#pragma once
// The device expert of a module family: its channels, its settings record and the order of its commit. A family adds
// what its record holds. `Family` gives the types Base, Channel and Settings, the table deviceRanges, timingRanges
// where the timing expert has none of its own, and the type Loader when the module's constants lie in calibration
// areas.
#include "platform/qxvdxfu/settingsManager.h"
#include "qxmior/cal/eepromRuntimeManager.h"
#include "qxmiox/channels/scanlist.h"
#include "qxmiox/device/baseDeviceExpert.h"
#include "registration/componentIdentifiers.h"

namespace nOSTRAX100 {
template <class Family>
struct tLoaderOf {
  struct type {};
};
template <class Family>
requires requires { typename Family::Loader; }
struct tLoaderOf<Family> {
  using type = typename Family::Loader;
};

template <class Family>
class tFamilyDeviceExpert : public Family::Base {
  using Base = typename Family::Base;
  using Channel = typename Family::Channel;

 public:
  void initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) override {
    Base::initialize(task, std::move(object), status);
    registerAttributes(status);
    if (status.isFatal()) return;
    Family::deviceRanges(this->map, status);
    if constexpr (requires { Family::timingRanges; }) {
      Family::timingRanges(*this->timing->getAttributeProvider(), status);
    }
    bindRecord(status);
    this->initializeTransfers(status);
    loadConstants(status);
  }

  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& iterator,
                                      Status& status) override {
    const tPhysicalChannelConfiguration& configuration = iterator.getPhysicalChannelConfigurationRef();
    const std::vector<Wide>& physicalNames = configuration.getPhysicalChannelNameVtrRef();
    if (physicalNames.empty()) raise(status, {code::internalInconsistency});
    if (status.isFatal()) return nullptr;
    scanlist.checkDuplicateChannel(physicalNames.front(), name, this->binding.device, status);
    auto* lead = scanlist.findFirstFlaggedChannel(status);
    auto channel = std::make_unique<Channel>();
    channel->create(name, configuration, this->context, *this, lead, status);
    return scanlist.appendChannel(std::move(channel), status);
  }
  void deleteChannelExpert(const Wide& name, Status& status) override { scanlist.removeChannel(name, status); }
  void updateChannels(Status& status) override {
    forEachChannel(status, [&](Channel& channel) { channel.update(status); });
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
  nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) override {
    if constexpr (requires { channelInterface.record.config.trigger; }) {
      return &channelInterface.record.config.trigger;
    } else if constexpr (requires { channelInterface.record.trigger; }) {
      return &channelInterface.record.trigger;
    }
    return nullptr;
  }

 protected:
  virtual void registerAttributes(Status&) {}  // those that the base does not know
  virtual void bindRecord(Status& status) {    // to its supervisor and the device
    channelInterface.bind(*this->context, eEnvironment::deviceSide, this->binding.caps->channelInterface, status);
    if constexpr (requires { channelInterface.record.tail; }) {
      channelInterface.record.tail.identifier = {this->binding.device, componentID::channelInterface, 0};
      channelInterface.record.tail.simulated = this->binding.isSimulated;
      if constexpr (requires { Family::namesTimingEngine; }) {  // to a supervisor that talks to it
        channelInterface.record.tail.timingEngine = this->timing->getTimingControllerID(status);
      }
    }
  }
  // The channels agree with the lead and fill the record. False: an error, or nothing is left to commit.
  virtual bool fillChannels(Status& status) {
    Channel* lead = findLeadChannel(status);
    clearEntries();
    forEachChannel(status, [&](Channel& channel) {
      if constexpr (requires { channel.checkSharedAttribute(*lead, status); }) {
        if (&channel != lead) channel.checkSharedAttribute(*lead, status);
      }
      if (status.isNotFatal()) fillEntry(channel, status);
    });
    return status.isNotFatal();
  }
  virtual Channel* findLeadChannel(Status& status) { return scanlist.findFirstFlaggedChannel(status, true); }
  virtual void clearEntries() {}
  virtual void fillEntry(Channel&, Status&) {}
  virtual void fillTimed(Status& status) = 0;  // what needs the final rate: delays, constants, the timing source
  virtual void commitRecords(Status& status) { channelInterface.commit(status, isChanged); }

  void setStreamPrimitiveID(u32 id, Status& status) override {
    u32 byteOffset = 0;
    forEachChannel(status, [&](Channel& channel) {
      if constexpr (requires { channel.buildOutputExpressions(id, byteOffset, status); }) {
        channel.buildOutputExpressions(id, byteOffset, status);
      } else {
        channel.buildInputExpressions(id, byteOffset, status);
      }
    });
  }
  void addOwnOperation(const tControlStep& step, iItemAdder<Op>& list, Status& status) override {
    if (step.part == tControlStep::channels) channelInterface.addOperation(list, step.action, status);
  }

  void forEachChannel(Status& status, auto&& step) {  // until an error, which then names the channel
    for (const auto& channel : scanlist) {
      if (status.isFatal()) return;
      step(*channel);
      channel->addChannelNameToStatus(status);
    }
  }

  tPXIe_QVScanlist<Channel> scanlist;
  tSettingsManager<typename Family::Settings> channelInterface;
  [[no_unique_address]] typename tLoaderOf<Family>::type loader;
  u32 isChanged = 0;  // settings of the record that are not those of its channels

 private:
  void loadConstants(Status& status) {
    if constexpr (requires { typename Family::Loader; }) {
      if (status.isFatal()) return;
      const auto& [caps, isSimulated] = std::tie(*this->binding.caps, this->binding.isSimulated);
      nQXMRL120::tDriverProxy driver(this->binding.device, this->binding.hostname, status);
      nOSTRA100::tMIOEEPROMRuntimeManager storage;
      storage.initialize(driver, status);
      loader.initialize(driver, caps, isSimulated, status);
      Status reading;  // warns of all that the module has lost. Each channel does so of the constants that it needs
      if constexpr (requires { Family::readsStore; }) {  // a calibration tries constants there before it commits them
        loader.restoreFromStore(reading);
        if (reading.isNotFatal()) return;
        reading.clear();
      }
      loader.loadFromEEPROM(storage, isSimulated, reading);
      if (reading.isFatal()) status.merge(reading);
    }
  }
};
}  // namespace nOSTRAX100
