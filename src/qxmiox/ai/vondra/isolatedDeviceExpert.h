/*
 * Turns the scanlist into the channel entries and trigger part of one settings record, and the
 * timing into its tail. fillChannels rebuilds the entries from scratch; fillTimed leaves in
 * isChanged what the timing update returns.
 */
#pragma once
// The device expert of the modules with isolated inputs.
#include "qxmior/settings/vondra.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/vondra/isolatedChannelExpert.h"
#include "qxmiox/device/timingSource.h"

namespace nOSTRAX100 {
inline constexpr tTimingSources::tCode kIsolatedTimingSources[] = {{12530, 2}};

template <class Family>
class tIsolatedDeviceExpert : public tFamilyDeviceExpert<Family> {
 public:
  nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) override {
    return &this->channelInterface.record.trigger;
  }

 protected:
  bool fillChannels(Status& status) override {
    this->verifyTriggerChannels(status);
    auto* lead = this->scanlist.findFirstFlaggedChannel(status, true);
    auto& record = this->channelInterface.record;
    // Entries are appended below, so without this a repeated call would keep those of the call
    // before.
    record.channels.clear();
    for (const auto& channel : this->scanlist) {
      if (status.isFatal()) return false;
      if (channel.get() != lead) channel->checkSharedAttribute(*lead, status);
      channel->fillChannelConfigEntry(record.channels.emplace_back(), status);
    }
    const u32 position = this->describeTriggerChannel(status);
    // Without a trigger channel the record keeps the position it had. The value is narrowed to u8.
    if (this->getTriggerChannel()) record.trigger.position = static_cast<u8>(position);
    return status.isNotFatal();
  }
  void fillTimed(Status& status) override {
    this->isChanged =
        updateTimingSource(this->channelInterface.record.tail, {kIsolatedTimingSources}, *this->timing, status);
  }
};
}  // namespace nOSTRAX100
