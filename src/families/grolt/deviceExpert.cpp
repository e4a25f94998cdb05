// Grolt: eight inputs for bridges and strain gauges, which it feeds and calibrates with shunts.
#include "families/grolt/channelExpert.h"
#include "families/grolt/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
constexpr tCondition kConditions[] = {{.flag = 8564, .list = 8565, .outlivesError = true}};

struct tGrolt {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tGroltChannelExpert;
  using Settings = nOSTRA100::tGroltChannelConfigSettings;
  using Loader = nOSTRA100::tGroltCalibrationLoader;
  // These are references to the tables that ranges.cpp defines, so the family description carries
  // no copies of its own to keep in step.
  static constexpr const tRangeTable &deviceRanges = initGroltDeviceAttributeRanges,
                                     &timingRanges = initGroltTimingAttributeRanges;
};

class tGroltDeviceExpert : public tFamilyDeviceExpert<tGrolt> {
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }
  tTaps getTaps(bool isDecimating, Status& status) override {
    // Single points get one tap each way whatever isDecimating says; the choice of the base class
    // counts for buffered samples alone.
    if (engine->isHardwareTimedSinglePoint(status)) return {1, 1};
    return tResamplingDSA_AIDeviceExpert::getTaps(isDecimating, status);
  }
  // fillEntry appends to this list, so entries of an earlier fill would remain in the record if it
  // were not emptied first.
  void clearEntries() override { channelInterface.record.config.channels.clear(); }
  void fillEntry(tGroltChannelExpert& channel, Status& status) override;
  void fillTimed(Status& status) override;

  tFlaggedChannels conditions{kConditions};
};

void tGroltDeviceExpert::fillEntry(tGroltChannelExpert& channel, Status& status) {
  auto& entry = channelInterface.record.config.channels.emplace_back();
  channel.fillChannelConfigEntry(loader, entry, status);
  // Set after the channel has filled its entry, so nothing that call writes can replace it.
  entry.singlePoint = engine->isHardwareTimedSinglePoint(status);
}

void tGroltDeviceExpert::fillTimed(Status& status) {
  const auto& lead = findLeadChannel(status)->filter;
  auto& record = channelInterface.record;
  const bool isSinglePoint = engine->isHardwareTimedSinglePoint(status);
  auto& group = record.config.groups;
  // Leaves exactly one fresh group however many there were, so the delays pushed below start from
  // an empty list.
  group.assign(1, {});
  engine->fillResamplerSettings(group[0], status);
  // One delay can stand for the whole group because the loop below makes each channel's filter
  // follow the lead's.
  if (isSinglePoint) group[0].singlePointDelay = lead.getSinglePointDelay();
  for (const auto& channel : scanlist) {
    if (isSinglePoint) channel->filter.follow(lead, status);
    // Delays go in the order of the scan list: the third channel of the list has delays[2].
    group[0].delays.push_back(engine->getChannelDelay(channel->getChannelNumber(status), *channel, status));
  }
  // Comes after the loop because, with single points, the filters must have followed the lead
  // before they are written out.
  fillFilters(record.filters, scanlist, status);
  record.tail.peers = {getProcessor(0, status)};
  isChanged = finishRecord(record.config.header, record.tail, engine->getEngineMask(scanlist, status), status);
}

const nQXORB100::tClassImplementation registrations[]{
    registered<tGroltDeviceExpert>("nOSTRAX100::tGroltDeviceExpert"),
    registered<nOSTRA100::tGroltChannelConfigSettings>("nOSTRA100::tGroltChannelConfigSettings"),
    registered<tTopography<tGrolt, kEngineInputs>>("nGrolt::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
