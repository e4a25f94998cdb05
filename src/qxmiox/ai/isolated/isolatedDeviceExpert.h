#pragma once
// The device expert of the modules with isolated inputs.
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/isolated/isolatedChannelExpert.h"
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
    if (tFamilyDeviceExpert<Family>::fillChannels(status)) this->settleTriggerChannel(status);
    return status.isNotFatal();
  }
  void clearEntries() override { this->channelInterface.record.channels.clear(); }
  void fillEntry(typename Family::Channel& channel, Status& status) override {
    channel.fillChannelConfigEntry(this->channelInterface.record.channels.emplace_back(), status);
  }
  void fillTimed(Status& status) override {
    this->isChanged =
        updateTimingSource(this->channelInterface.record.tail, {kIsolatedTimingSources}, *this->timing, status);
  }
};
}  // namespace nOSTRAX100
