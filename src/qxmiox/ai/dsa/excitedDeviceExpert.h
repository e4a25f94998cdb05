#pragma once
// The device expert of the modules for vibration sensors. `Family` gives what tFamilyDeviceExpert and
// tExcitedChannelExpert need, and the rule for inputs that are switched to signals inside the module.
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/dsa/excitedChannelExpert.h"
#include "qxmiox/ai/dsa/internalTerminals.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "qxmiox/device/timingSource.h"

namespace nOSTRAX100 {
inline constexpr tTimingSources::tCode kExcitedTimingSources[] = {{12530, 1}, {0, 0}};

template <class Family>
class tExcitedDeviceExpert : public tFamilyDeviceExpert<Family> {
 public:
  nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) override {
    return &this->channelInterface.record.config.trigger;
  }

 protected:
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }

  bool fillChannels(Status& status) override {
    auto* lead = this->scanlist.findFirstFlaggedChannel(status, true);
    auto& entries = this->channelInterface.record.config.channels;
    entries.clear();
    conditions.excitedChannels = 0;
    conditions.isAnyDCCoupled = false;
    tInternalTerminals terminals(Family::internalTerminals);
    for (const auto& channel : this->scanlist) {
      if (status.isFatal()) return false;
      if (channel.get() != lead) channel->checkSharedAttribute(*lead, status);
      terminals.check(*channel->getTerminalSubExpert(), status);
      auto& entry = entries.emplace_back();
      channel->fillChannelConfigEntry(this->loader, entry, status);
      if (entry.excitation == Family::excitationCodes[0].code) continue;
      conditions.excitedChannels |= 1u << entry.channel % 32;
      conditions.isAnyDCCoupled |= !entry.acCoupled;
    }
    this->tuneClock(this->loader, status);
    return status.isNotFatal();
  }

  void fillTimed(Status& status) override {
    auto& config = this->channelInterface.record.config;
    auto& tail = this->channelInterface.record.tail;
    this->fillResamplers(config.groups, this->scanlist, 0, status);
    this->isChanged = updateTimingSource(tail, {kExcitedTimingSources, true}, *this->timing, status);
    config.header.timingSource = tail.timingSource;
    config.header.channelMask = config.header.acquisition = this->getChannelMask(status);
  }

  tExcitedChannelConditions conditions;
};
}  // namespace nOSTRAX100
