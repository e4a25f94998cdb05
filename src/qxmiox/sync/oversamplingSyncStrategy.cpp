// Synchronizes the modules whose converters oversample. Names of their terminals are fixed, so all is shared before the
// modules settle their timing.
#include "platform/qxmdbgu/create.h"
#include "qxmiox/sync/dsaSyncStrategy.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
// The base class keeps only a reference to this, so it has to outlive every strategy object; at
// namespace scope it does.
constexpr tSyncPlaces kPlaces{.file = "tDSA_PXIe_QVSyncStrategy",
                              .noStartTrigger = 361,
                              .noPulseSource = 368,
                              .noPulseAttribute = 592,
                              .pretriggerRange = 1342,
                              .sampleRange = 1378,
                              .noMaster = 1172,
                              .noDevice = 1420,
                              .rateNotTaken = 921};

constexpr i32 kSlowClockOnly = 8;             // of a model in the configuration store
// A device that needsSlowClock makes alignSampleRate raise an error below this rate: 999 Hz is
// refused, 1000 Hz passes.
constexpr f64 kLowestRateOnSlowClock = 1000;  // Hz

// Modules that cannot drive the sync pulse start by a pulse that the clock master's counter delays.
constexpr f64 kStartDelay = 63.5;  // sample periods
constexpr i64 kSamplesBeforeDelayedStart = 64;

struct tStartLag {  // by which such a module is behind, at rates up to this one
  f64 rate;         // Hz
  f64 samples;
};
constexpr f64 kHalfSample = 0.5;
// Rows must stay in ascending order of rate, because alignStartLag takes the first one that
// reaches the task's rate. 1000 Hz passes over 800 and uses the row of 1600, a lag of 220/16384 or
// about 0.0134 samples. Rates beyond the last row raise an error.
constexpr tStartLag kStartLags[] = {{200, 0},
                                    {400, 0},
                                    {800, 0},
                                    {1600, 220.0 / 16384},
                                    {3200, 107.0 / 8192},
                                    {6400, 52.0 / 4096},
                                    {12800, 24.0 / 2048},
                                    {25600, 10.0 / 1024},
                                    {51200, 3.0 / 512},
                                    {102400, -5.0 / 256},
                                    {204800, -5.0 / 128}};
}  // namespace

class tDSA_PXIe_QVSyncStrategy : public tDSABaseSyncStrategy {
 public:
  tDSA_PXIe_QVSyncStrategy() : tDSABaseSyncStrategy(kPlaces, attribute::startTriggerSource) {}

 protected:
  bool accepts(i32 channelType, Status&) override { return channelType == value::analogInput; }
  // A missing attribute, a zero and a failed read all count as no. The answer also decides who
  // starts delayed, whose rate is forced and whether a start lag has to be made up for, so a
  // change here reaches all of those.
  bool canMaster(const tSyncDevice& device, Status& status) const override {
    auto* pulse = device.find<u32>(attribute::canMasterSyncPulse, status);
    return pulse && read(*pulse, status) && status.isNotFatal();
  }
  bool takesFastClock(u32 device, Status& status) const override {
    return getModelNumber(devices[device], attribute::busFamily, status) == value::pxie &&
           !needsSlowClock(device, status);
  }
  Name getTerminal(const tSyncDevice& owner, i32 attribute, Status& status) const override {
    return u"/" + getName(owner, status) + u"/" + Wide(getLocalName(attribute));
  }
  // This terminal belongs to the clock master's counter, whose delay shareClocksOnVerify sets.
  // Both ask startsDelayed and must go on agreeing, or a module would wait for a pulse with the
  // wrong delay.
  Name getStartTrigger(u32 device, const Name& ofMaster, Status& status) const override {
    if (!startsDelayed(device, status)) return ofMaster;
    return u"/" + getName(getClockMaster(), status) + u"/ai/_delayedStartTrigger";
  }
  i64 getPretriggerOffset(u32 device, i64 shift, Status& status) const override {
    // The difference of two flags, from -1 to 1. If the trigger's owner drives the pulse and this
    // device doesn't, it is 1 - 0 = 1; such a device with a delayed start gets 1 - 64 = -63, plus
    // shift unless the trigger is a digital edge. For the driver itself 1 - 1 gives 0. With an
    // outside pulse nobody drives and it is 0 throughout.
    const i64 ofPulse = isDriver(referenceTrigger.owner.index) - isDriver(device);  // a driver adds one by itself
    const i64 ofStart = startsDelayed(device, status) ? kSamplesBeforeDelayedStart : 0;
    return ofPulse - ofStart + (referenceTrigger.type == value::digitalEdge ? 0 : shift);
  }
  void align(Status& status) override {
    // alignSampleRate has to run before alignStartLag, which reads the clock master's rate and
    // divides by it.
    alignEngineDelays(status);
    alignSampleRate(status);
    alignPretriggerSamples(status);
    resetLowRateMode(status);
    alignStartLag(status);
    checkChannels(status);
  }
  void shareClocksOnVerify(Status& status) override {
    if (status.isFatal()) return;
    shareClocks(status);
    shareStartTrigger(status);
    // Zero is forced as well when nobody starts delayed, so that 63.5 from an earlier verify can't
    // remain on the counter.
    const f64 delay = hasDelayedStart(status) ? kStartDelay : 0;
    getClockMaster().forceNeeded(attribute::counterTaskDelay, delay, status);
    shareAdditionalDelay(status);
  }

 private:
  // Whatever is not one of the two triggers gets the sync pulse, so another kind of terminal needs
  // its own case here.
  static std::u16string_view getLocalName(i32 attribute) {
    if (attribute == attribute::startTriggerTerminal) return terminal::ai::startTrigger;
    return attribute == attribute::referenceTriggerTerminal ? terminal::ai::referenceTrigger : terminal::syncPulse;
  }
  bool needsSlowClock(u32 device, Status& status) const {
    return getModelNumber(devices[device], attribute::backplaneClock, status) == kSlowClockOnly;
  }
  bool startsDelayed(u32 device, Status& status) const {
    return devices[device].get(attribute::syncPulseOutputTerminals, status) && !canMaster(devices[device], status);
  }
  bool hasDelayedStart(Status& status) const {
    for (u32 i = 0; i < devices.size(); ++i) {
      if (!isDriver(i) && startsDelayed(i, status)) return true;
    }
    return false;
  }

  void shareAdditionalDelay(Status& status);
  void alignSampleRate(Status& status);
  void alignStartLag(Status& status);
};

// All wait for the one that the user delays most. Without his wish each keeps the delay of its engine.
void tDSA_PXIe_QVSyncStrategy::shareAdditionalDelay(Status& status) {
  std::vector<tAttribute<f64>*> delays;
  for (const tSyncDevice& device : devices)
    delays.push_back(device.find<f64>(attribute::additionalEngineDelay, status));
  // Devices without the attribute gave null, which must go before max_element reads through the
  // pointers. With wishes of 0, 2 and 1 microseconds all the others end at 2.
  std::erase(delays, nullptr);
  if (delays.empty()) return;
  const f64 longest = (*std::ranges::max_element(delays, {}, &tAttribute<f64>::desired))->desired;
  for (auto* delay : delays) delay->setValue(longest, status);
}

void tDSA_PXIe_QVSyncStrategy::alignSampleRate(Status& status) {
  if (status.isFatal()) return;
  // The first device speaks for the task, whichever is the clock master. It exists, because commit
  // calls align only if clockMaster.index lies within devices.
  const f64 rate = devices[0].read<f64>(attribute::sampleClockRate, status);
  for (u32 i = 0; i < devices.size() && status.isNotFatal(); ++i) {
    if (rate < kLowestRateOnSlowClock && needsSlowClock(i, status)) {
      raise(status, {code::rateNotAccepted, kPlaces.file, kPlaces.rateNotTaken},
            property(report::relatedAttribute, attribute::sampleClockRate), item(report::rate, rate),
            item(report::minimumRate, kLowestRateOnSlowClock));
    }
  }
  for (const tSyncDevice& device : devices) {
    // A device that can master settles its own rate, which is only checked against that of the
    // task. The others are given the rate.
    if (canMaster(device, status)) {
      checkOwnRate(device, rate, status);
    } else if (auto* own = device.need<f64>(attribute::sampleClockRate, status)) {
      forceValue(*own, rate, status);
    }
  }
  report<f64>(attribute::sampleClockRate, rate, status);
}

void tDSA_PXIe_QVSyncStrategy::alignStartLag(Status& status) {
  if (status.isFatal()) return;
  // If all can drive the pulse, none has a lag to make up for. The reset removes a delay that an
  // earlier commit with other modules may have left.
  if (std::ranges::all_of(devices, [&](const tSyncDevice& device) { return canMaster(device, status); })) {
    for (const tSyncDevice& device : devices) {
      if (auto* delay = device.need<f64>(attribute::strategyDelay, status)) delay->resetToDefault(status);
    }
    return;
  }
  const f64 rate = getClockMaster().read<f64>(attribute::sampleClockRate, status);
  if (rate < 0) raise(status, {code::internalInconsistency, kPlaces.file, 1008});
  const auto lag = std::ranges::find_if(
      kStartLags, [=](const tStartLag& row) { return row.rate >= rate || near(row.rate, rate, 0.1); });
  if (lag == std::end(kStartLags)) raise(status, {code::internalInconsistency, kPlaces.file, 1025});
  if (status.isFatal()) return;
  // The lag is in samples, so the division by the rate gives seconds. At 1000 Hz this is (0.0134 +
  // 0.5) / 1000, about 513 microseconds. The half sample keeps the sum positive where the lag is
  // negative: -5/128 + 0.5 is about 0.46 samples at 204800 Hz.
  const f64 delay = (lag->samples + kHalfSample) / rate;
  for (const tSyncDevice& device : devices) {
    if (auto* own = device.find<f64>(attribute::strategyDelay, status)) own->setValueAndCommit(kExpert, delay, status);
  }
}

static const auto registration = registered<tDSA_PXIe_QVSyncStrategy>("nOSTRAX100::tDSA_PXIe_QVSyncStrategy");
}  // namespace nOSTRAX100
