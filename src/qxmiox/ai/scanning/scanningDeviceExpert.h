#pragma once
// The device expert of the modules whose converters scan their channels. A family gives the delays of its converters
// and fills in its constants.
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/ai/scanning/scanningTimingExpert.h"
#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
template <class Family>
class tScanningDeviceExpert : public tFamilyDeviceExpert<Family> {
 protected:
  using Base = tFamilyDeviceExpert<Family>;
  using Channel = typename Family::Channel;

  // What families give, for the speed that is chosen by then
  virtual f64 getFirstDelay(u32 converter, Status& status) = 0;  // until its first sample, seconds
  // Between two samples of a converter. The counts hold its channels so far.
  virtual f64 getNextDelay(u32 /*converter*/, std::span<const u32> /*counts*/) { return scan->getSettlingTime(); }
  virtual void fillConstants(bool isNominal, Status& status) = 0;

  Channel* findLeadChannel(Status& status) override {
    Channel* lead = this->scanlist.findFirstFlaggedChannel(status);
    return lead ? lead : this->scanlist.getChannel(0, status);
  }
  void clearEntries() override { this->channelInterface.record.channels.clear(); }
  void fillEntry(Channel& channel, Status& status) override {
    channel.fillChannelConfigEntry(this->channelInterface.record.channels.emplace_back(), status);
  }
  bool fillChannels(Status& status) override {
    if (!Base::fillChannels(status)) return false;
    scan = dynamic_cast<tScanningTimingExpert*>(this->timing.get());
    if (!scan) status.mergeCode(code::wrongClass);
    converters.clear();
    for (const auto& channel : this->scanlist) converters.push_back(channel->getConverter(status));
    if (status.isNotFatal()) scan->setConverters(converters, status);
    return status.isNotFatal();
  }

  void fillTimed(Status& status) override {
    assignDelays(status);
    const tPXIe_QVScanlistAttributeAccessor<u32> bypass(&this->scanlist, attribute::bypassCalibration, status);
    const bool isNominal = bypass.getValue(status) || this->binding.isSimulated;
    if (status.isNotFatal()) fillConstants(isNominal, status);
    auto& record = this->channelInterface.record;
    this->isChanged = this->settleTimingSource(record.tail, status);
    record.timingMode = static_cast<i32>(scan->getSpeed().code);
    record.scanDelay = scan->getScanDelay();
  }

  tScanningTimingExpert* scan = nullptr;  // since the first commit
  std::vector<u32> converters;            // of each channel

 private:
  void assignDelays(Status& status) {
    const u32 count = this->binding.caps->input->converterCount;
    std::vector<f64> delays;
    for (u32 converter = 0; converter < count; ++converter) delays.push_back(getFirstDelay(converter, status));
    std::vector<u32> counts(count);
    auto converter = converters.begin();
    for (const auto& channel : this->scanlist) {
      if (status.isFatal()) return;
      channel->setSampleDelay(delays[*converter], status);
      ++counts[*converter];
      delays[*converter] += getNextDelay(*converter, counts);
      ++converter;
    }
  }
};
}  // namespace nOSTRAX100
