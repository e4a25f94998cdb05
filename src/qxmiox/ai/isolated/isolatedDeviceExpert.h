/*
 * Fills the channel interface record by appending one entry for each channel, so clearEntries has
 * to run before a new round of fillEntry, or the entries of the last round would stay. The timing
 * source goes to the tail.
 */
#pragma once
// The device expert of the modules with isolated inputs.
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/isolated/isolatedChannelExpert.h"

namespace nOSTRAX100 {
template <class Family>
class tIsolatedDeviceExpert : public tFamilyDeviceExpert<Family> {
 protected:
  void clearEntries() override { this->channelInterface.record.channels.clear(); }
  void fillEntry(typename Family::Channel& channel, Status& status) override {
    channel.fillChannelConfigEntry(this->channelInterface.record.channels.emplace_back(), status);
  }
  void fillTimed(Status& status) override {
    this->isChanged = this->settleTimingSource(this->channelInterface.record.tail, status);
  }
};
}  // namespace nOSTRAX100
