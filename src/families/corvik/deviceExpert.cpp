// Corvik: thermocouples with their cold junctions.
#include "families/corvik/autoZeroStep.h"
#include "families/corvik/channelExpert.h"
#include "families/corvik/ranges.h"
#include "families/corvik/settings.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/scanning/scanningDeviceExpert.h"
#include "qxmiox/device/flaggedChannels.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
constexpr i32 kOpen = 10902, kOpenChannels = 10903;
constexpr tCondition kConditions[] = {
    {.flag = kOpen, .list = kOpenChannels, .message = 800, .sendsID = false, .isReadOnce = true, .outlivesError = true},
    {.flag = 10904, .list = 10905, .message = 801, .sendsID = false, .isReadOnce = true, .outlivesError = true}};

class tCorvikConditions : public tFlaggedChannels {
 public:
  tCorvikConditions() : tFlaggedChannels(kConditions) {}
  void retrieve(iAttribute& attribute, Status& status) override {
    const i32 id = attribute.getID(status);
    if (isDetecting || (id != kOpen && id != kOpenChannels)) return tFlaggedChannels::retrieve(attribute, status);
    if (auto* flag = dynamic_cast<tAttribute<u32>*>(&attribute)) flag->setValue(0, status);
    if (auto* list = dynamic_cast<tAttribute<std::vector<Name>>*>(&attribute)) list->setValue({}, status);
  }
  bool isDetecting = false;  // open thermocouples: nobody asks the module otherwise
};

struct tSpeed {                                      // of each choice of the converters
  f64 thermocoupleDelay = 0, coldJunctionDelay = 0;  // of the first sample, seconds
  u32 coldJunctionSettling = 0;                      // ticks of the 100 MHz timebase
};
constexpr tSpeed kSpeeds[] = {{0.03302164, 0.02902164, 5402107}, {0.01652799, 0.01452799, 2703376},
                              {0.00837951, 0.00637951, 1263680}, {0.00420527, 0.00325527, 638832},
                              {0.00209119, 0.00164119, 321016},  {0.00104111, 0.00084111, 163000},
                              {0.00038991, 0.00030191, 56160}};

struct tCorvik {
  using Base = tPXIe_QV_AIBaseDeviceExpert;
  using Channel = tPXIe_QVCorvikChannelExpert;
  using Settings = nOSTRA100::tCorvikChannelInterfaceSettings;
  static constexpr const tRangeTable &deviceRanges = initCorvikDeviceAttributeRanges,
                                     &timingRanges = initCorvikTimingAttributeRanges;
};

class tPXIe_QVCorvikDeviceExpert : public tScanningDeviceExpert<tCorvik> {
  using Base = tScanningDeviceExpert<tCorvik>;
  static constexpr u32 kColdJunctions = Channel::kColdJunctionConverter;

 public:
  iChannelExpert* createChannelExpert(const Wide& name, const tPhysicalChannelConfigurationItr& iterator,
                                      Status& status) override;
  void updateChannels(Status& status) override;
  void getInternalChannelNumbers(std::vector<u32>& numbers, Status&) override {
    numbers.insert(numbers.end(), {Channel::kThermocouples, Channel::kThermocouples + 1});
  }

 private:
  void registerAttributes(Status& status) override {
    if (status.isNotFatal()) conditions.registerAttributes(map, status);
  }
  void bindRecord(Status& status) override;
  bool fillChannels(Status& status) override;
  void fillEntry(Channel& channel, Status& status) override;
  void settleAutoZero(Status& status);
  void setStreamPrimitiveID(u32 id, Status& status) override;
  f64 getFirstDelay(u32 converter, Status&) override {
    const tSpeed& speed = kSpeeds[scan->getSpeedNumber() - 1];
    return converter == kColdJunctions ? speed.coldJunctionDelay : speed.thermocoupleDelay;
  }
  f64 getNextDelay(u32 converter, std::span<const u32> counts) override;
  void fillConstants(bool isNominal, Status& status) override;

  tCorvikConditions conditions;
  nOSTRA100::tMIOEEPROMRuntimeManager storage;
  Channel* firstRegular = nullptr;  // flagged thermocouple, while a commit runs; null: there is none
  i32 autoZeroMode = value::none;   // of all channels that have one
  std::unique_ptr<tCorvikAutoZeroCalStep> autoZeroStep;
};

void tPXIe_QVCorvikDeviceExpert::bindRecord(Status& status) {
  Base::bindRecord(status);
  conditions.bind(*context, channelInterface.getID(), scanlist);
  nQXMRL120::tDriverProxy driver(binding.device, binding.hostname, status);
  storage.initialize(driver, status);
  channelInterface.record.firstClock = channelInterface.record.secondClock = {.word0 = 1};
}

// A ground that the user measures is the reference of the channels that had a hidden one. The hidden one must go first;
// the next update finds the other, or makes a hidden one again when the user's channel was refused.
iChannelExpert* tPXIe_QVCorvikDeviceExpert::createChannelExpert(const Wide& name,
                                                                const tPhysicalChannelConfigurationItr& iterator,
                                                                Status& status) {
  const auto& physicalNames = iterator.getPhysicalChannelConfigurationRef().getPhysicalChannelNameVtrRef();
  std::vector<Channel*> referring;
  for (const auto& channel : scanlist) {
    if (status.isFatal() || physicalNames.empty()) break;
    if (channel->autoZero.refersTo(physicalNames.front(), status)) referring.push_back(channel.get());
  }
  for (Channel* channel : referring) channel->autoZero.removeZeroReferenceChannel(status);
  scanlist.moveInternalChannelsLast(status);  // a new channel wants what the user's channels want
  return Base::createChannelExpert(name, iterator, status);
}

void tPXIe_QVCorvikDeviceExpert::updateChannels(Status& status) {
  std::vector<Channel*> channels;  // a reference may be a new one
  for (const auto& channel : scanlist) channels.push_back(channel.get());
  for (Channel* channel : channels) channel->autoZero.restoreZeroReferenceChannel(status);
}

bool tPXIe_QVCorvikDeviceExpert::fillChannels(Status& status) {
  scanlist.moveInternalChannelsLast(status);
  firstRegular = nullptr;
  for (const auto& channel : scanlist) {
    const bool isFlagged = readAttribute<u32>(channel->getAttribute(attribute::scanlistFlag, status), status) != 0;
    if (!firstRegular && isFlagged && channel->isRegular(status)) firstRegular = channel.get();
  }
  if (!Base::fillChannels(status)) return false;
  auto& record = channelInterface.record;
  record.detectionKnown = firstRegular != nullptr;
  if (!firstRegular) return true;
  record.detection = firstRegular->getDetection(status);
  conditions.isDetecting = record.detection != 0;
  settleAutoZero(status);
  return status.isNotFatal();
}

void tPXIe_QVCorvikDeviceExpert::fillEntry(Channel& channel, Status& status) {
  if (firstRegular && channel.isRegular(status)) channel.checkDetection(*firstRegular, status);
  if (status.isNotFatal()) Base::fillEntry(channel, status);
}

void tPXIe_QVCorvikDeviceExpert::settleAutoZero(Status& status) {
  autoZeroMode = value::none;
  for (const auto& channel : scanlist) {
    const i32 mode = channel->autoZero.getMode(status);
    if (mode == value::none || mode == autoZeroMode) continue;
    if (autoZeroMode != value::none) {
      return raise(status, {code::autoZeroModesDiffer}, header(report::header86),
                   relatedItems(attribute::autoZeroMode, autoZeroMode), newline,
                   relatedItems(attribute::autoZeroMode, mode));
    }
    autoZeroMode = mode;
  }
  if (autoZeroMode != value::once) return autoZeroStep ? autoZeroStep->withdraw(status) : void();
  if (!autoZeroStep) autoZeroStep = std::make_unique<tCorvikAutoZeroCalStep>(*context, binding, scanlist);
  autoZeroStep->enroll(status);
}

void tPXIe_QVCorvikDeviceExpert::setStreamPrimitiveID(u32 id, Status& status) {
  for (const auto& channel : scanlist) {
    const bool isZeroed = autoZeroMode == value::once && channel->autoZero.getMode(status) == value::once;
    channel->zeroOffset = isZeroed ? autoZeroStep->getOffset(channel->autoZero.getPhysicalReference(status)) : 0;
  }
  Base::setStreamPrimitiveID(id, status);
}

// The cold junctions wait for the converter with more thermocouples.
f64 tPXIe_QVCorvikDeviceExpert::getNextDelay(u32 converter, std::span<const u32> counts) {
  const auto longest = std::max(std::ranges::count(converters, 0u), std::ranges::count(converters, 1u));
  if (converter != kColdJunctions || counts[converter] < longest) return scan->getSettlingTime();
  return kSpeeds[scan->getSpeedNumber() - 1].coldJunctionSettling / nOSTRALP100::kMasterTimebase;
}

void tPXIe_QVCorvikDeviceExpert::fillConstants(bool isNominal, Status& status) {
  constexpr u32 erased = 0xFFFFFFFF;
  std::vector<u32> gains{5368709, 5368709, 1u << 22}, offsets(3);
  if (!isNominal) {
    const u32 mode = static_cast<u32>(nOSTRA100::translateTimingMode(static_cast<i32>(scan->getSpeed().code), status));
    const tInterval& range = binding.caps->input->frontEnd.reference;
    const nOSTRA100::tStorageAccess access(storage, nOSTRA100::tStorageAccess::read, status);
    storage.sendCommand285(status);
    storage.dropPending(status);
    storage.selectArea(value::externalCalibrationArea, status);
    for (u32 i = 0; i < gains.size() && status.isNotFatal(); ++i) {
      const u32 gain = storage.readCalConstant<u32>(storage::linearityC1OrGain, 1, i, range, mode, status);
      if (gain == erased) {  // the nominal one stays
        if (std::ranges::count(converters, i)) raise(status, {code::coefficientReplaced});
        continue;
      }
      gains[i] = gain;
      offsets[i] = storage.readCalConstant<u32>(storage::linearityC0OrOffset, 1, i, range, mode, status);
    }
  }
  if (status.isFatal()) return;
  channelInterface.record.gains = gains;
  channelInterface.record.offsets = offsets;
}

class tPXIe_QV_AICorvikTimingExpert : public tScanningTimingExpert {
  f64 getMaximumSampleClockRate(Status&) override { return highestRate; }
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tPXIe_QV_AICorvikTimingExpert>("nOSTRAX100::tPXIe_QV_AICorvikTimingExpert"),
    registered<tPXIe_QVCorvikDeviceExpert>("nOSTRAX100::tPXIe_QVCorvikDeviceExpert"),
    registered<nOSTRA100::tCorvikChannelInterfaceSettings>("nOSTRA100::tCorvikChannelInterfaceSettings"),
    registered<tTopography<tCorvik, kChipInputs>>("nCorvik::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
