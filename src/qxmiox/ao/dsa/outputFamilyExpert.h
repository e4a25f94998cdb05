#pragma once
// The device expert of a family with delta-sigma outputs. Beside what tFamilyDeviceExpert needs, `Family` gives the
// conditions that the module reports.
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ao/dsa/outputDeviceExpert.h"
#include "qxmiox/device/timingSource.h"

namespace nOSTRAX100 {
template <class Family>
class tOutputFamilyExpert : public tFamilyDeviceExpert<Family> {
 public:
  void commit(Status& status) override {
    if (!this->scanlist.getNumberOfChannels()) raise(status, {code::internalInconsistency, "tPXIe_QVScanlist", 38});
    tFamilyDeviceExpert<Family>::commit(status);
  }

 protected:
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }

  bool fillChannels(Status& status) override {
    auto& record = this->channelInterface.record;
    record.channels.clear();
    record.header.channelMask = this->engine->getEngineMask(this->scanlist, status);
    this->forEachChannel(status, [&](auto& channel) {
      channel.fillChannelConfigEntry(this->loader, record.channels.emplace_back(), status);
    });
    this->tuneClock(this->loader, status);
    return status.isNotFatal();
  }

  void fillTimed(Status& status) override {
    auto& record = this->channelInterface.record;
    record.groups.clear();
    auto& first = **this->scanlist.begin();
    this->forEachChannel(status, [&](auto& channel) {
      if (&channel != &first) channel.checkAgreement(first, status);
      auto& group = record.groups.emplace_back();
      this->engine->fillResamplerSettings(group, status);
      group.key = channel.getHardwareNumber();
      group.word4 = readAttribute<u32>(channel.getAttribute(attribute::bypassResampler, status), status);
      group.delays = {this->engine->getChannelDelay(0, channel, status)};
    });
    constexpr tTimingSources::tCode sources[] = {{value::outputTimingSource, 1}};
    this->isChanged = updateTimingSource(record.tail, {sources, true}, *this->timing, status);
    record.header.timingSource = record.tail.timingSource;
    record.header.acquisition = record.header.channelMask;
    this->engine->fillDelayWords(record.header, status);
  }

  tFlaggedChannels conditions{Family::conditions};
};
}  // namespace nOSTRAX100
