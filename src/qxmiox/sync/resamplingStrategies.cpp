// Both strategies for resampling modules: one for modules that all take a sync pulse, one that lets modules with
// another kind of converter follow the sample clock.
#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/sync/resamplingSyncStrategy.h"

namespace nOSTRAX100 {
namespace {
using enum eSyncClass;

constexpr tSyncPlaces kPlaces{.file = "tResamplingDSASyncStrategy",
                              .noStartTrigger = 399,
                              .noPulseSource = 406,
                              .noPulseAttribute = 564,
                              .pretriggerRange = 1379,
                              .sampleRange = 1415,
                              .noMaster = 1216,
                              .noDevice = 1653,
                              .noEngine = 1583,
                              .noEngineList = 1590,
                              .rateNotTaken = 876,
                              .delaysDiffer = 1518};
// classify looks through the driver's own list of models first and then takes the first row whose
// text occurs anywhere in the name. The last text is a mere beginning: it covers PXIe-R537 and
// PXIe-R538 alike, but not PXI-R535, which lacks the e.
constexpr tModelText kModels[] = {
    {u"PXI-R576", olderSound}, {u"PXI-R577", olderSound}, {u"PXI-R578", olderSound}, {u"PXIe-R53", vibration}};

constexpr tSyncPlaces kFollowerPlaces{.file = "tResamplingMasterSlaveDSASyncStrategy",
                                      .noStartTrigger = 436,
                                      .noPulseSource = 443,
                                      .noPulseAttribute = 674,
                                      .pretriggerRange = 1379,
                                      .sampleRange = 1415,
                                      .noMaster = 1269,
                                      .noDevice = 1654,
                                      .noEngine = 1586,
                                      .noEngineList = 1592,
                                      .rateNotTaken = 1019,
                                      .delaysDiffer = 1522};
// These rows name each model in full, so a new member of a family is not covered until it gets its
// own row. A module that matches none is asked by takesClockOfOthers.
constexpr tModelText kFollowerModels[] = {
    {u"PXI-R576", olderSound}, {u"PXI-R577", olderSound}, {u"PXI-R535", vibration}, {u"PXI-R536", vibration},
    {u"PXIe-R537", vibration}, {u"PXIe-R538", vibration}, {u"PXIe-R539", vibration}};

// Asks the module's own expert which strategies it supports and looks for one exact name. An
// expert without that interface leaves the list empty, and the answer is no.
bool takesClockOfOthers(const tSyncDevice& device, Status& status) {
  auto* provider = interfaceOf<iSupportedSyncStrategies>(*device.expert, status);
  std::vector<std::string> supported;
  nQXMETL100::tVectorItemAdder<std::string> adder(supported);
  if (provider) provider->getSupportedSyncStrategies(adder, status);
  return std::ranges::find(supported, "nQXMAS100::tQuorlSyncStrategy") != supported.end();
}
}  // namespace

class tResamplingDSASyncStrategy : public tResamplingSyncStrategy {
 public:
  QXORB_EXPORTS
  tResamplingDSASyncStrategy() : tResamplingSyncStrategy(kPlaces) {}

 protected:
  // A model that nobody knows comes back as unknown without an error here, whereas the strategy
  // below raises one.
  eSyncClass classifyModule(const tSyncDevice& device, Status& status) const override {
    return classify(getModelName(device, status), kModels);
  }
  // Only the older sound modules restrict the mix: with vibration modules they pass, with
  // oversampling or broadband ones they don't. Oversampling and broadband modules may be together.
  bool fitTogether(Status&) const override { return !(has(olderSound) && (has(oversampling) || has(broadband))); }
  bool isRateKept(f64 actual, f64 wanted) const override { return near(actual, wanted, 0.1); }
  // False only for vibration modules in a task that also has older sound modules. The same
  // vibration module makes up for its delay when no older one is present, so the answer depends on
  // the whole task and not on the device alone.
  bool makesUpForDelay(u32 device) const override { return !(has(olderSound) && classes[device] == vibration); }
  // Vibration modules stay on the 10 MHz clock even in a PXI Express slot. shareClocks asks for
  // each device, so one task can use both reference clocks.
  bool takesFastClock(u32 device, Status& status) const override {
    return getModelNumber(devices[device], attribute::busFamily, status) == value::pxie && classes[device] != vibration;
  }
  void settleChannels(Status& status) override {
    resetLowRateMode(status);
    checkChannels(status);
  }
};

// Lets modules without a sync pulse source take part by giving them the clock master's sample
// clock. classifyModule finds out who can do that, fitTogether admits only certain mixes, and
// followPulse then picks the pulse or the clock for each device.
class tResamplingMasterSlaveDSASyncStrategy : public tResamplingSyncStrategy {
 public:
  QXORB_EXPORTS
  tResamplingMasterSlaveDSASyncStrategy() : tResamplingSyncStrategy(kFollowerPlaces) {}

 protected:
  eSyncClass classifyModule(const tSyncDevice& device, Status& status) const override {
    const eSyncClass known = classify(getModelName(device, status), kFollowerModels);
    // The tables go first, and the module's own word counts only if they say nothing. If it
    // doesn't support the strategy asked for either, the task can't be synchronized and an error
    // is raised along with unknown.
    if (known != unknown) return known;
    if (takesClockOfOthers(device, status)) return sampled;
    raise(status, {code::internalInconsistency, kFollowerPlaces.file, 1239});
    return unknown;
  }
  bool fitTogether(Status& status) const override;
  // Compares sample periods, where the strategy above compares rates, so the two tolerances can't
  // be exchanged.
  bool isRateKept(f64 actual, f64 wanted) const override { return near(1 / actual, 1 / wanted, 1e-8); }  // seconds
  bool takesFastClock(u32 device, Status& status) const override {
    return getModelNumber(devices[device], attribute::busFamily, status) == value::pxie;
  }
  void followPulse(u32 device, const Name& pulse, Status& status) override;
  void settleReferenceTrigger(Status& status) override;
  void recordName(Status& status) override {
    for (const tSyncDevice& device : devices) {
      device.force(attribute::syncStrategyName, Name(u"nQXMIOX::tResamplingMasterSlaveDSASyncStrategy"), status);
    }
  }
};

bool tResamplingMasterSlaveDSASyncStrategy::fitTogether(Status& status) const {
  // One device without the fast clock is enough to refuse the whole task; here that means any
  // device that is not on PXI Express.
  for (u32 i = 0; i < devices.size(); ++i) {
    if (!takesFastClock(i, status)) return false;
  }
  // At least one module has to take the sample clock, otherwise this strategy has nobody to serve.
  // takesSampleClock goes by the order of eSyncClass, so a new class placed before or after
  // sampled changes the result.
  if (std::ranges::none_of(classes, takesSampleClock) || has(resistance)) return false;
  const auto isSlow = [](eSyncClass one) { return one == thermocouple || one == filtered; };
  // Thermocouple modules need a filtered one beside them and bear no other class. Thermocouple
  // alone fails, thermocouple with filtered passes, and the same pair with a sampled module fails
  // again.
  return !has(thermocouple) || (has(filtered) && std::ranges::all_of(classes, isSlow));
}

void tResamplingMasterSlaveDSASyncStrategy::followPulse(u32 device, const Name& pulse, Status& status) {
  const tSyncDevice& follower = devices[device];
  // Whoever has a sync pulse source follows the pulse as usual, even if its class could take the
  // sample clock. What remains goes on below also with a pulse from outside, since only the
  // inherited version leaves early then.
  if (follower.get(attribute::syncPulseSource, status) || !takesSampleClock(classes[device])) {
    return tResamplingSyncStrategy::followPulse(device, pulse, status);
  }
  auto* source = follower.find<Name>(attribute::sampleClockSource, status);
  if (!source) return raise(status, {code::internalInconsistency, kFollowerPlaces.file, 658});
  // The engine's number becomes part of the terminal's name, so the clock master must have its
  // final timing engine before shareClocks gets here. For a master named Dev1 the name starts with
  // /Dev1, goes on with te and the number, and ends in /SampleClock.
  const u32 engine = getClockMaster().read<u32>(attribute::timingEngine, status);
  const Name clock = u"/" + getName(getClockMaster(), status) + numbered(u"/te", engine) + u"/SampleClock";
  forceValue(*source, clock, status);
  // The task names the same terminal as its sample clock source; with several such followers the
  // same name is simply reported again.
  report<Name>(attribute::sampleClockSource, clock, status);
}

// The modules that follow the sample clock can't have one, so that the task can't.
void tResamplingMasterSlaveDSASyncStrategy::settleReferenceTrigger(Status& status) {
  findReferenceTrigger(clockMaster, status);
  if (status.isFatal()) return;
  if (referenceTrigger.type == value::none) return report<Name>(attribute::referenceTriggerTerminal, {}, status);
  const auto typeItem = [](i32 key, i32 type) { return property(key, attribute::referenceTriggerType, type); };
  raise(status, {code::valueOutOfRange, kFollowerPlaces.file, 487},
        property(report::relatedAttribute, attribute::referenceTriggerType),
        typeItem(report::requestedValue, referenceTrigger.type), typeItem(report::neededTriggerType, value::none));
}

QXORB_EXPORTS_OF(tResamplingDSASyncStrategy)
QXORB_EXPORTS_OF(tResamplingMasterSlaveDSASyncStrategy)
static const nQXORB100::tClassImplementation registrations[] = {
    registered<tResamplingDSASyncStrategy>("nOSTRAX100::tResamplingDSASyncStrategy"),
    registered<tResamplingMasterSlaveDSASyncStrategy>("nOSTRAX100::tResamplingMasterSlaveDSASyncStrategy")};
}  // namespace nOSTRAX100
