// Lumik: 32 filtered inputs in groups of eight, and the temperature at the terminals.
#include "families/lumik/channelExpert.h"
#include "families/lumik/coldJunctionTransfer.h"
#include "families/lumik/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
// Dividing a channel number by this gives its group: channels 0 to 7 are group 0 and channel 31 is
// group 3.
constexpr u32 kGroupSize = 8;
constexpr tCondition kConditions[] = {{.flag = 8564, .list = 8565, .outlivesError = true}};

// Gathers the types and range tables that the family templates take as their parameter, both for
// the device expert and for the topography registered at the end.
struct tLumik {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tLumikChannelExpert;
  using Settings = nOSTRA100::tLumikChannelConfigSettings;
  using Loader = nOSTRA100::tLumikCalibrationLoader;
  static constexpr bool namesTimingEngine = true;
  static constexpr const tRangeTable &deviceRanges = initLumikDeviceAttributeRanges,
                                     &timingRanges = initLumikTimingAttributeRanges;
};

// Turns the scan list into the record for the device. clearEntries and fillEntry handle the
// channel entries, fillTimed the resampler groups and filters built from them. A task with only
// the cold junction leaves this path in fillChannels and uses its own transfer.
class tLumikDeviceExpert : public tFamilyDeviceExpert<tLumik> {
 public:
  void initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  void getInternalChannelNumbers(std::vector<u32>& numbers, Status&) override {
    numbers.push_back(kColdJunctionChannel);
  }

 private:
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }
  bool fillChannels(Status& status) override;
  tLumikChannelExpert* findLeadChannel(Status& status) override;
  void clearEntries() override;
  void fillEntry(tLumikChannelExpert& channel, Status& status) override;
  void fillTimed(Status& status) override;

  void addToGroup(u32 channel);
  void fillGroup(std::span<const std::unique_ptr<tLumikChannelExpert>> channels, bool isSinglePoint, Status& status);
  void commitColdJunction(Status& status);

  tFlaggedChannels conditions{kConditions};
  tLumikCJCOnDemandDataTransferExpert coldJunction;
};

// The base call must come first, because the capabilities and the timing used below are available
// only after it. A model with a maximum rate of exactly 5000 still counts as slow.
void tLumikDeviceExpert::initialize(iTaskFacade* task, nQXMHWCF100::tDeviceObjectRef object, Status& status) {
  tFamilyDeviceExpert<tLumik>::initialize(task, std::move(object), status);
  if (status.isFatal()) return;
  constexpr f64 slowModels = 5000;  // samples a second
  const bool isSlow = binding.caps->dsa->maximumRate <= slowModels;
  (isSlow ? initLumikSlowTimingAttributeRanges : initLumikFastTimingAttributeRanges)(*timing->getAttributeProvider(),
                                                                                     status);
  coldJunction.initialize(*context, *this, *timing, status);
}

// A flagged channel takes precedence; otherwise the first in the list leads. The sensor cannot
// lead a timed task, so finding it in first place raises an error that names it.
tLumikChannelExpert* tLumikDeviceExpert::findLeadChannel(Status& status) {
  tLumikChannelExpert* flagged = scanlist.findFirstFlaggedChannel(status);
  if (flagged || status.isFatal()) return flagged;
  tLumikChannelExpert* first = scanlist.getChannel(0, status);
  if (first && first->isColdJunction()) {
    raise(status, {code::internalChannelNeedsOnDemand}, item(report::channel, first->getName()));
  }
  return first;
}

void tLumikDeviceExpert::addToGroup(u32 channel) {
  auto& groups = channelInterface.record.groupPairs;
  const u32 group = channel / kGroupSize;
  // Channels 8 and 13 both belong to group 1, which is added once. Groups stay in the order in
  // which the scan list first reaches them.
  if (std::ranges::find(groups, group, &nOSTRA100::tLumikGroupPair::group) == groups.end()) groups.push_back({group});
}

// fillEntry and addToGroup append to these lists, so they must be emptied before the channels are
// filled again.
void tLumikDeviceExpert::clearEntries() {
  auto& record = channelInterface.record;
  record.config.channels.clear();
  record.groupPairs.clear();
  record.hasInternalChannel = 0;
}

void tLumikDeviceExpert::fillEntry(tLumikChannelExpert& channel, Status& status) {
  auto& record = channelInterface.record;
  // The sensor only sets a flag and gets no channel entry. The number of entries is therefore the
  // number of measuring inputs, on which fillTimed relies.
  if (channel.isColdJunction()) {
    record.hasInternalChannel = 1;
    return channel.checkColdJunction(status);
  }
  auto& entry = record.config.channels.emplace_back();
  channel.fillChannelConfigEntry(loader, entry, status);
  addToGroup(entry.channel);
}

bool tLumikDeviceExpert::fillChannels(Status& status) {
  // With the sensor moved to the end, finding it in first place means that no measuring input is
  // in the list.
  scanlist.moveInternalChannelsLast(status);
  if (status.isFatal()) return false;
  tLumikChannelExpert* first = scanlist.getChannel(0, status);
  if (!first->isColdJunction()) return tFamilyDeviceExpert<tLumik>::fillChannels(status);
  first->checkColdJunction(status);  // it is alone
  commitColdJunction(status);
  // The name is added after both calls, so that an error from either can be tied to the channel.
  first->addChannelNameToStatus(status);
  return false;
}

// The sensor alone can be read only on demand; another timing type raises an error before the
// transfer is committed.
void tLumikDeviceExpert::commitColdJunction(Status& status) {
  const auto timed = readAttribute<i32>(timing->getAttributeByID(attribute::sampleTimingType, status), status);
  if (timed != value::onDemand) raise(status, {code::internalChannelNeedsOnDemand});
  commitTransfer(&coldJunction, status);
}

void tLumikDeviceExpert::fillTimed(Status& status) {
  auto& record = channelInterface.record;
  const bool isSinglePoint = engine->isHardwareTimedSinglePoint(status);
  record.config.groups.clear();
  record.groupChannels.clear();
  record.groupFilters.clear();
  // Covers as many channels as have entries. As the sensor was moved to the end and has no entry,
  // it falls outside the span.
  const std::span channels(&*scanlist.begin(), record.config.channels.size());
  const auto& lead = findLeadChannel(status)->filter;
  // In single-point mode the filters must follow the lead before the groups are filled, because
  // the filter of a group's first channel then stands for the whole group.
  for (const auto& channel : channels)
    if (isSinglePoint) channel->filter.follow(lead, status);
  // These groups go by position in the scan list, unlike the pairs of addToGroup, which go by
  // channel number. Twenty channels make groups of 8, 8 and 4, while inputs 0, 8 and 16 share one
  // group here but make three pairs.
  for (size_t first = 0; first < channels.size(); first += kGroupSize) {
    fillGroup(channels.subspan(first, std::min<size_t>(kGroupSize, channels.size() - first)), isSinglePoint, status);
  }
  for (auto& group : record.groupPairs) group.singlePoint = isSinglePoint;
  record.maximumFilterDelay = tLumikDigitalFilterSubExpert::getLongestDelay();
  isChanged = finishRecord(record.config.header, record.tail, isSinglePoint ? 241 : 31, status);
}

// Adds one element to each of three parallel lists, so a group's settings, channel numbers and
// filters share the same position and key.
void tLumikDeviceExpert::fillGroup(std::span<const std::unique_ptr<tLumikChannelExpert>> channels, bool isSinglePoint,
                                   Status& status) {
  auto& record = channelInterface.record;
  const u32 key = isSinglePoint ? 9 : 8;
  auto& group = record.config.groups.emplace_back();
  auto& numbers = record.groupChannels.emplace_back();
  auto& filters = record.groupFilters.emplace_back();
  group.key = numbers.key = key;
  engine->fillResamplerSettings(group, status);
  for (u32 i = 0; i < channels.size() && status.isNotFatal(); ++i) {
    group.delays.push_back(engine->getChannelDelay(i, *channels[i], status));
    numbers.channels.push_back(channels[i]->getChannelNumber(status));
    // Delay and number are already stored at this point, so in single-point mode only the filter
    // list is shorter than the group.
    if (isSinglePoint && i > 0) continue;  // one filter serves the group
    auto& filter = filters.filters.emplace_back();
    channels[i]->filter.fillRecord(filter, status);
    // The key is the position within the group and starts at 0 again in the next one.
    filter.key = i;
  }
  // The first channel exists, since fillTimed does not pass an empty span.
  if (isSinglePoint) group.singlePointDelay = channels[0]->filter.getSinglePointDelay();
}

const nQXORB100::tClassImplementation registrations[]{
    registered<tLumikDeviceExpert>("nOSTRAX100::tLumikDeviceExpert"),
    registered<nOSTRA100::tLumikChannelConfigSettings>("nOSTRA100::tLumikChannelConfigSettings"),
    registered<tTopography<tLumik, kEngineInputs>>("nLumik::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
