// Nessik: six fast inputs for voltages, strain gauges, accelerometers and, on one of the models, charges.
#include "families/nessik/channelExpert.h"
#include "families/nessik/timingExpert.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/dsa/internalTerminals.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "qxmiox/device/timingSource.h"
#include "ranges/nessik.h"

namespace nOSTRAX100 {
namespace {
constexpr tTimingSources::tCode kTimingSources[] = {{12487, 1}, {12530, 2}};
constexpr tCondition kConditions[] = {{.flag = 8564, .list = 8565, .outlivesError = true},
                                      {.flag = 10726, .list = 10727, .outlivesError = true},
                                      {.flag = 10761, .list = 10762, .outlivesError = true},
                                      {.flag = 12417, .list = 12418, .outlivesError = true},
                                      {.flag = 12424, .list = 12425, .outlivesError = true}};

struct tNessik {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tNessikChannelExpert;
  using Settings = nOSTRA100::tNessikChannelConfigSettings;
  static constexpr const tRangeTable &deviceRanges = initNessikDeviceAttributeRanges,
                                     &timingRanges = initNessikTimingAttributeRanges;
};

class tNessikDeviceExpert : public tFamilyDeviceExpert<tNessik> {
 public:
  void initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) override {
    tFamilyDeviceExpert<tNessik>::initialize(task, std::move(object), status);
    if (status.isFatal()) return;
    nQXMRL120::tDriverProxy driver(binding.device, binding.hostname, status);
    nOSTRA100::tMIOEEPROMRuntimeManager storage;
    storage.initialize(driver, status);
    loader.initialize(driver, *binding.caps, binding.isSimulated, status);
    loader.loadFromEEPROM(storage, binding.isSimulated, status);
  }
  void updateChannelExperts(Status& status) override {
    for (const auto& channel : scanlist) channel->filter.chooseFilter(status);
    tFamilyDeviceExpert<tNessik>::updateChannelExperts(status);
  }
  nOSTRA100::tChannelSubRecord* getChannelInterfaceRecord(Status&) override { return &channelInterface.record.trigger; }

 private:
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }
  tTaps getTaps(bool, Status&) override { return {91, 43}; }
  u64 computeOnboardBufferSize() override {
    constexpr u64 moduleMemory = 8192;  // samples of each channel, behind the buffer of the chip
    return tResamplingDSA_AIDeviceExpert::computeOnboardBufferSize() + moduleMemory;
  }
  bool fillChannels(Status& status) override;
  void fillTimed(Status& status) override;

  tFlaggedChannels conditions{kConditions};
  nOSTRA100::tNessikCalibrationLoader loader;
};

bool tNessikDeviceExpert::fillChannels(Status& status) {
  auto* lead = scanlist.findFirstFlaggedChannel(status, true);
  auto& record = channelInterface.record;
  record.channels.clear();
  tInternalTerminals terminals(tInternalTerminals::sameSignal);
  for (const auto& channel : scanlist) {
    if (status.isFatal()) return false;
    if (channel.get() != lead) channel->checkSharedAttribute(*lead, status);
    terminals.check(*channel->getTerminalSubExpert(), status);
    channel->fillChannelConfigEntry(loader, record.channels.emplace_back(), status);
  }
  if (status.isNotFatal()) record.packedSamples = lead->hasPackedSamples(status);
  tuneClock(loader, status);
  return status.isNotFatal();
}

void tNessikDeviceExpert::fillTimed(Status& status) {
  auto& record = channelInterface.record;
  fillResamplers(record.groups, scanlist, 0, status);
  record.filters.clear();
  u32 mask = 0;
  for (const auto& channel : scanlist) {
    auto& filter = record.filters.emplace_back();
    channel->filter.fillFilterEntry(filter, status);
    filter.key = channel->getChannelNumber(status);
    mask |= 1u << filter.key % 32;
  }
  isChanged = updateTimingSource(record.tail, {kTimingSources, true}, *timing, status);
  isChanged |= mask != record.header.channelMask;
  record.header.timingSource = record.tail.timingSource;
  record.header.channelMask = record.header.acquisition = mask;
}

const auto registration = registered<tNessikDeviceExpert>("nOSTRAX100::tNessikDeviceExpert");
}  // namespace
}  // namespace nOSTRAX100
