// Halvek: 32 inputs, four on each of eight converters.
#include <map>
#include <numeric>

#include "families/halvek/channelExpert.h"
#include "families/halvek/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/routes/topography.h"
#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
namespace {
constexpr u32 kMostChannels = 32, kGroundSlot = 4;
// Numbering starts at 1, the mode that a fresh settings record carries.
enum eConversionMode : u32 { plain = 1, zeroedOnce, zeroedAlways, combined };

// Tells the shared family expert which classes and range tables to use. The tables are references
// to those defined in ranges.cpp.
struct tHalvek {
  using Base = tPXIe_QV_AIBaseDeviceExpert;
  using Channel = tHalvekChannelExpert;
  using Settings = nOSTRA100::tHalvekChannelConfigSettings;
  using Loader = nOSTRA100::tHalvekCalibrationLoader;
  static constexpr const tRangeTable &deviceRanges = initHalvekDeviceAttributeRanges,
                                     &timingRanges = initHalvekTimingAttributeRanges;
};

// Builds one list of conversions for each converter from the scanlist. clearEntries makes the
// empty lists, fillEntry appends a channel to the list of its converter, and fillChannels lets the
// base do its filling before it puts the zero conversions in front. The result must agree with the
// number of conversions that the timing expert counts.
class tHalvekDeviceExpert : public tFamilyDeviceExpert<tHalvek> {
  using Base = tFamilyDeviceExpert<tHalvek>;
  using Channel = tHalvek::Channel;

 public:
  void updateChannels(Status& status) override;
  // The numbers go on where the inputs end: 32 inputs and 32 inner signals give 32 to 63.
  void getInternalChannelNumbers(std::vector<u32>& numbers, Status&) override {
    const u32 inputs = static_cast<u32>(binding.caps->connector.inputs.size());
    numbers.resize(binding.caps->connector.internals.size());
    std::iota(numbers.begin(), numbers.end(), inputs);
  }

 private:
  Channel* findLeadChannel(Status& status) override { return scanlist.getChannel(0, status); }
  // fillEntry indexes these lists by converter number, so there must be one for each converter,
  // even if it stays empty.
  void clearEntries() override { channelInterface.record.conversions.assign(binding.caps->input->converterCount, {}); }
  bool fillChannels(Status& status) override;
  void fillEntry(Channel& channel, Status& status) override;
  void fillTimed(Status& status) override {
    auto& record = channelInterface.record;
    isChanged = settleTimingSource(record.tail, status);
    record.timingSource = record.tail.timingSource;
  }
  // The timing engine starts and stops the converters, and leaving them takes nothing.
  void addOwnOperation(const tControlStep& step, iItemAdder<Op>& list, Status& status) override {
    if (step.action == action::start || step.action == action::stop || step.action == action::uncommit) return;
    Base::addOwnOperation(step, list, status);
  }
};

// A converter measures its zero in one range.
void tHalvekDeviceExpert::updateChannels(Status& status) {
  Base::updateChannels(status);
  const auto* mode =
      tPXIe_QVScanlistAttributeAccessor<i32>(&scanlist, attribute::autoZeroMode, status).getAttribute(status);
  // Without auto zero the channels of a converter may differ in range.
  if (status.isFatal() || !mode || mode->coerced == value::none) return;
  std::map<u32, Channel*> firsts;
  for (const auto& channel : scanlist) {
    // try_emplace keeps the channel that came first, so each later one is compared with it.
    // Channels 0, 8 and 16 share converter 0: 8 and 16 are both held against 0, while channel 1
    // starts an entry of its own.
    Channel* first = firsts.try_emplace(channel->getConverter(status), channel.get()).first->second;
    if (status.isFatal()) return;
    if (first->getRange(status) != channel->getRange(status)) return channel->reportDifferentRange(*first, status);
  }
}

bool tHalvekDeviceExpert::fillChannels(Status& status) {
  if (scanlist.getNumberOfChannels() > kMostChannels) raise(status, {code::tooManyChannels});
  if (status.isFatal() || !Base::fillChannels(status)) return false;
  Channel& first = *findLeadChannel(status);
  const i32 autoZero = first.getAutoZeroMode(status);
  auto& record = channelInterface.record;
  // Combined inputs outrank the auto zero mode here; the timing expert refuses a task that asks
  // for both.
  record.conversionMode = first.isCombined(status)         ? combined
                          : autoZero == value::everySample ? zeroedAlways
                          : autoZero == value::once        ? zeroedOnce
                                                           : plain;
  if (autoZero != value::everySample) return status.isNotFatal();
  for (auto& conversions : record.conversions) {
    // An unused converter has no first conversion to take the range from, and needs no zero.
    if (conversions.empty()) continue;
    // The zero goes first and keeps isSample at 0. It must come after the base has filled the
    // lists, or there would be no range to copy.
    conversions.insert(conversions.begin(), {.range = conversions[0].range, .multiplexerSlot = kGroundSlot});
  }
  return status.isNotFatal();
}

void tHalvekDeviceExpert::fillEntry(Channel& channel, Status& status) {
  // The position fits into 8 bits because fillChannels has limited the scanlist to 32 channels.
  nOSTRA100::tHalvekScanEntry entry{.isSample = 1,
                                    .position = static_cast<u8>(scanlist.getIndexOfChannel(&channel, status))};
  channel.fillChannelConfigEntry(loader, entry, status);
  if (status.isFatal()) return;
  auto& conversions = channelInterface.record.conversions[channel.getConverter(status)];
  // A combined channel takes two conversions, first the next slot without isSample, then its own.
  // The partner sixteen channels on has the same converter, as 16 is a multiple of 8.
  if (channel.isCombined(status)) {
    conversions.push_back({0, entry.position, entry.range, entry.multiplexerSlot + 1});
  }
  conversions.push_back(entry);
}

// The device record names these classes as text, so a renamed class needs the same change there.
const nQXORB100::tClassImplementation registrations[]{
    registered<tHalvekDeviceExpert>("nOSTRAX100::tHalvekDeviceExpert"),
    registered<nOSTRA100::tHalvekChannelConfigSettings>("nOSTRA100::tHalvekChannelConfigSettings"),
    registered<tTopography<tHalvek, kChipInputs>>("nHalvek::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
