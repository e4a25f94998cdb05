/*
 * Builds the channel and timing parts of the record for a commit. clearEntries has to run before
 * the channels are filled, because fillEntry appends an entry and adds to the excitation
 * conditions on each call. fillTimed then works on the whole scanlist, writing resampler groups,
 * timing source and engine mask.
 */
#pragma once
// The device expert of the modules for vibration sensors. `Family` gives what tFamilyDeviceExpert and
// tExcitedChannelExpert need, and the rule for inputs that are switched to signals inside the module.
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/dsa/excitedChannelExpert.h"
#include "qxmiox/ai/dsa/internalTerminals.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "qxmiox/device/timingSource.h"

namespace nOSTRAX100 {
template <class Family>
class tExcitedDeviceExpert : public tFamilyDeviceExpert<Family> {
 protected:
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }

  bool fillChannels(Status& status) override {
    // The clock is tuned only after the base class reports success, from the same loader that the
    // channels use.
    if (tFamilyDeviceExpert<Family>::fillChannels(status)) this->tuneClock(this->loader, status);
    return status.isNotFatal();
  }
  void clearEntries() override {
    this->channelInterface.record.config.channels.clear();
    conditions.excitedChannels = 0;
    conditions.isAnyDCCoupled = false;
    // Starts afresh because the checker remembers the first internal signal, which would otherwise
    // bind the next commit.
    terminals = tInternalTerminals(Family::internalTerminals);
  }
  void fillEntry(typename Family::Channel& channel, Status& status) override {
    terminals.check(*channel.getTerminalSubExpert(), status);
    auto& entry = this->channelInterface.record.config.channels.emplace_back();
    channel.fillChannelConfigEntry(this->loader, entry, status);
    // The family's table must begin with the code for no current: such a channel adds nothing to
    // the conditions.
    if (entry.excitation == Family::excitationCodes[0].code) return;
    // One bit for each channel: channel 3 sets 0x8. The remainder keeps the shift below 32.
    conditions.excitedChannels |= 1u << entry.channel % 32;
    conditions.isAnyDCCoupled |= !entry.acCoupled;
  }

  void fillTimed(Status& status) override {
    constexpr tTimingSources::tCode sources[] = {{value::inputTimingSource, 1}, {0, 0}};
    auto& config = this->channelInterface.record.config;
    auto& tail = this->channelInterface.record.tail;
    this->fillResamplers(config.groups, this->scanlist, 0, status);
    this->isChanged = updateTimingSource(tail, {sources, true}, *this->timing, status);
    // Copied after the update, so that header and tail name the same source.
    config.header.timingSource = tail.timingSource;
    config.header.channelMask = config.header.acquisition = this->engine->getEngineMask(this->scanlist, status);
  }

  tExcitedChannelConditions conditions;
  tInternalTerminals terminals{Family::internalTerminals};  // of the running commit
};
}  // namespace nOSTRAX100
