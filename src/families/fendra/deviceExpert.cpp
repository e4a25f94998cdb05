// Fendra: four inputs for LVDT and RVDT sensors, which it excites and watches for faults of their wiring.
#include "families/fendra/channelExpert.h"
#include "families/fendra/ranges.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
constexpr tCondition kConditions[] = {{.flag = 8564, .list = 8565, .outlivesError = true, .keepsNames = true}};

// Faults come as one byte a channel.
u32 faultsOf(u32 answer, u32 channel) { return answer >> 8 * (channel % 4) & 0xFF; }
// Channel 1 has bits 8 to 15 of the answer: 0x4000 shifts to 0x40, which the mask 0xC0 lets
// through.
bool isFaulted(u32 answer, u32 channel) { return faultsOf(answer, channel) & 0xC0; }
// 0x38 is the sum of the three bits that nameWires has texts for, so a miswired channel gets a
// text that is not empty.
bool isMiswired(u32 answer, u32 channel) { return faultsOf(answer, channel) & 0x38; }
// Joins the texts in the order of the table, not of the bits: 0x18 gives AI+/AI-, EX+/EX-. Without
// a known bit the text stays empty.
Wide nameWires(u32 answer, u32 channel) {
  constexpr struct {
    u32 bit;
    std::u16string_view wires;
  } all[] = {{0x10, u"AI+/AI-"}, {0x08, u"EX+/EX-"}, {0x20, u"RS+/RS-"}};
  Wide text;
  for (const auto& [bit, wires] : all) {
    if (!(faultsOf(answer, channel) & bit)) continue;
    if (!text.empty()) text += u", ";
    text += wires;
  }
  return text;
}
constexpr tCondition kFaults[] = {{.flag = 12424,
                                   .list = 12425,
                                   .message = kRuntimeMsgQueryFaultedChannels,
                                   .sendsID = false,
                                   .outlivesError = true,
                                   .isFlagged = isFaulted},
                                  {.flag = attribute::wiringFault,
                                   .list = attribute::wiringFaultChannels,
                                   .message = kRuntimeMsgQueryWiringFaults,
                                   .sendsID = false,
                                   .outlivesError = true,
                                   .isFlagged = isMiswired,
                                   .reasons = attribute::wiringFaultTexts,
                                   .getReason = nameWires}};

// Adds a precondition to the queries: wiring faults can be asked for only while the detection is
// enabled, the other condition passes unchecked.
class tFaultConditions : public tFlaggedChannels {
 public:
  explicit tFaultConditions(const u32& isDetecting) : tFlaggedChannels(kFaults), isDetecting(isDetecting) {}

 private:
  void checkQuery(const tCondition& condition, Status& status) override {
    if (condition.flag == attribute::wiringFault && !isDetecting) raise(status, {code::attributeNotAvailable});
  }
  // Refers to the word in the record of the fault detection, so a query sees what the last filling
  // of that record put there.
  const u32& isDetecting;
};

namespace order {
using enum tControlStep::ePart;
using namespace action;
constexpr tControlStep kCommit[] = {
    {faults, commit}, {channels, commit}, {accessory, commit}, {transfer, commit}, {timing, commit}};
// Timing starts last, when faults, channels and transfer have been started, so that sampling does
// not begin before the parts that take part in it.
constexpr tControlStep kStart[] = {{accessory, timingStart}, {timing, timingStart}, {channels, timingStart},
                                   {faults, start},          {channels, start},     {timing, timingArm},
                                   {transfer, start},        {timing, start}};
// Undoes kStart from its end; the timingStart of the accessory and the timingArm have no
// counterpart here.
constexpr tControlStep kStop[] = {{timing, stop}, {transfer, stop},       {channels, stop},
                                  {faults, stop}, {channels, timingStop}, {timing, timingStop}};
// The exact reverse of kCommit, so a part is released before those that were committed ahead of
// it.
constexpr tControlStep kUncommit[] = {
    {timing, uncommit}, {transfer, uncommit}, {accessory, uncommit}, {channels, uncommit}, {faults, uncommit}};
constexpr tControlOrder kAll{kCommit, kStart, kStop, kUncommit};
}  // namespace order

struct tFendra {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tFendraChannelExpert;
  using Settings = nOSTRA100::tFendraChannelConfigSettings;
  using Loader = nOSTRA100::tFendraCalibrationLoader;
  static constexpr bool readsStore = true;
  static constexpr const tRangeTable &deviceRanges = initFendraDeviceAttributeRanges,
                                     &timingRanges = initFendraTimingAttributeRanges;
};

// A commit handles two records: the channel configuration, which goes through the base, and the
// fault detection, which this class binds, fills and commits beside it. The base gets conditions
// through getFlaggedChannels; faults has to be registered and bound here.
class tFendraDeviceExpert : public tFamilyDeviceExpert<tFendra> {
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }
  const tControlOrder& getControlOrder() override { return order::kAll; }
  void addOwnOperation(const tControlStep& step, iItemAdder<Op>& list, Status& status) override {
    if (step.part == tControlStep::faults) return faultDetection.addOperation(list, step.action, status);
    tFamilyDeviceExpert<tFendra>::addOwnOperation(step, list, status);
  }
  void registerAttributes(Status& status) override { faults.registerAttributes(map, status); }
  void bindRecord(Status& status) override;
  // The excitations have to go with the entries: a pair left from an earlier commit would point a
  // channel to the synthesizer of one that may no longer be in the task.
  void clearEntries() override {
    channelInterface.record.config.channels.clear();
    excitations.clear();
  }
  void fillEntry(tFendraChannelExpert& channel, Status& status) override {
    auto& entry = channelInterface.record.config.channels.emplace_back();
    channel.fillChannelConfigEntry(loader, excitations, entry, status);
    entry.singlePoint = engine->isHardwareTimedSinglePoint(status);
  }
  void fillTimed(Status& status) override;
  void commitRecords(Status& status) override;

  tSharedExcitations excitations;  // of the running commit
  tSettingsManager<nOSTRA100::tFendraFaultDetectionSettings> faultDetection;
  u8 watchedBefore = 0;  // channels, before the running commit
  tFlaggedChannels conditions{kConditions};
  // Declared after faultDetection, because it keeps a reference into the record of that member and
  // so has to be destroyed first.
  tFaultConditions faults{faultDetection.record.word};
};

void tFendraDeviceExpert::bindRecord(Status& status) {
  tFamilyDeviceExpert<tFendra>::bindRecord(status);
  faultDetection.bind(*context, eEnvironment::deviceSide, "nOSTRA100::tFendraFaultDetectionSupervisor", status);
  faultDetection.record.device = binding.device;
  faults.bind(*context, faultDetection.getID(), scanlist);
}

void tFendraDeviceExpert::fillTimed(Status& status) {
  auto& config = channelInterface.record.config;
  auto& tail = channelInterface.record.tail;
  const u32 firstProcessor = engine->isHardwareTimedSinglePoint(status) ? nOSTRA100::kSinglePointProcessors : 0;
  fillResamplers(config.groups, scanlist, firstProcessor, status);
  tail.peers.clear();
  // fillFaultDetection only adds bits, so without this a channel that left the task would stay
  // watched. Channels 0 and 2 give 5.
  faultDetection.record.flag = 0;
  for (const auto& channel : scanlist) {
    tail.peers.push_back(getProcessor(channel->getChannelNumber(status), status));
    channel->fillFaultDetection(faultDetection.record, status);
  }
  isChanged = finishRecord(config.header, tail, engine->getEngineMask(scanlist, status), status);
}

void tFendraDeviceExpert::commitRecords(Status& status) {
  tFamilyDeviceExpert<tFendra>::commitRecords(status);
  const u8 watched = faultDetection.record.flag;
  // The second argument tells whether the set of watched channels differs from that of the last
  // successful commit: 1 before and 5 now does.
  faultDetection.commit(status, watched != watchedBefore);
  // Left alone after a failure, so the next commit compares with the older set and still sees the
  // change.
  if (status.isNotFatal()) watchedBefore = watched;
}

const nQXORB100::tClassImplementation registrations[]{
    registered<tFendraDeviceExpert>("nOSTRAX100::tFendraDeviceExpert"),
    registered<nOSTRA100::tFendraChannelConfigSettings>("nOSTRA100::tFendraChannelConfigSettings"),
    registered<nOSTRA100::tFendraFaultDetectionSettings>("nOSTRA100::tFendraFaultDetectionSettings"),
    registered<tTopography<tFendra, kEngineInputs>>("nFendra::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
