// Halvek: the sample clock, and how the converters fill the time between its samples.
#include <algorithm>
#include <numeric>

#include "families/halvek/conversionTiming.h"
#include "families/halvek/settings.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/scanning/scanningTimingExpert.h"
#include "qxmiox/timing/rounding.h"
#include "qxmiox/transfer/scanlistAttribute.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
// Taken off the clock value at commit: 100000 ticks between samples are written as 99995.
constexpr u32 kClockReserve = 5;  // ticks

// Works in two phases. Validation describes the task, refuses conflicting auto zero, settles the
// rate and computes the conversion timing; commit then writes what validation left in task,
// conversions and highestRate. Commit reads highestRate without a check, so a successful
// validation must come first.
class tHalvekTimingExpert : public tPXIe_QV_AISampleLevelTimingExpert {
  using Base = tPXIe_QV_AISampleLevelTimingExpert;

 public:
  void initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef configuration,
                  nQXMRU220::iTerminalUtilities& terminals, const Guid& device, const nOSTRALP100::tDeviceCaps& given,
                  Status& status) override {
    // The base comes first, and the engine is bound only if that went well.
    Base::initialize(owner, std::move(configuration), terminals, device, given, status);
    if (status.isNotFatal()) engine.bind(*owner, eEnvironment::deviceSide, caps->input->timingSupervisor, status);
  }
  u32 getTimingControllerID(Status&) override { return engine.getID(); }
  f64 getMaximumSampleClockRate(Status& status) override {
    // The rate is known once settleRate has run; before that the caller gets an error and 0.
    if (!highestRate) raise(status, {code::internalInconsistency});
    return highestRate.value_or(0);
  }
  void getSupportedSyncStrategies(iItemAdder<std::string>& list, Status& status) override {
    list.addItem("nQXMAS100::tQuorlSyncStrategy", status);
  }

 private:
  void validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device, u32 minimumStartDelay,
                                       Status& status) override;
  void commitTimingControllerSettings(Status& status) override;
  void addEngineOperation(u32 action, iItemAdder<Op>& list, Status& status) override {
    engine.addOperation(list, action, status);
  }

  void describeTask(Status& status);
  void checkAutoZero(Status& status);
  void settleRate(Status& status);

  tSettingsManager<nOSTRA100::tHalvekTimingSettings> engine;  // in the place of the base's record
  tConversionTask task;
  tConversionTiming conversions;
  f64k highestRate;  // at which all inputs settle
};

void tHalvekTimingExpert::describeTask(Status& status) {
  std::vector<u32> converters;
  scanlist->getChannelNumbers(converters, status);
  const u32 converterCount = caps->input->converterCount;
  // The same rule as getConverter in the channel expert; the two must agree, or the counts would
  // not fit the conversion lists.
  for (u32& number : converters) number %= converterCount;
  const std::vector<u32> counts = countChannels(converters, converterCount, status);
  task.autoZero = tPXIe_QVScanlistAttributeAccessor<i32>(scanlist, attribute::autoZeroMode, status).getValue(status);
  task.isCombined =
      readAttribute<u32>(scanlist->getChannelAttribute(0, attribute::combinedInputs, status), status) != 0;
  task.isOnDemand = isOnDemand(status);
  // In these three cases no period of the own clock is there to fill, so the timing is computed
  // for one short scan.
  task.isUnclocked = task.isOnDemand || isHardwareTimedSinglePoint(status) || usesExternalClock;
  // Channels 0, 8, 16 and 1 lie on converters 0, 0, 0 and 1, so the busiest has three conversions,
  // or six if combined. Auto zero for each sample adds the one that fillChannels puts in front.
  task.conversions = *std::ranges::max_element(counts) * (task.isCombined ? 2 : 1);
  if (task.autoZero == value::everySample) ++task.conversions;
}

void tHalvekTimingExpert::checkAutoZero(Status& status) {
  // Auto zero needs a regular clock and single inputs; without it there is nothing to refuse.
  if (status.isFatal() || task.autoZero == value::none || !(task.isUnclocked || task.isCombined)) return;
  const auto refuse = [&](i32 reason, const auto& inTheWay) {
    const i32 mode = attribute::autoZeroMode;
    raise(status, {code::conflictingSettings}, property(report::relatedAttribute, mode),
          valueItem(report::requestedValue, mode, task.autoZero), valueItem(report::allowedValues, mode, value::none),
          newline, property(report::header304, reason), valueItem(report::conflictingValue, reason, inTheWay));
  };
  // The first cause found is the one reported. The last line is reached for combined inputs alone,
  // because the three tests before it cover each way of being unclocked.
  if (task.isOnDemand) return refuse(sampleTimingType.id, sampleTimingType.coerced);
  if (isHardwareTimedSinglePoint(status)) return refuse(sampleMode.id, sampleMode.coerced);
  if (usesExternalClock) return refuse(clockSource.source.id, clockSource.source.desired);
  refuse(attribute::combinedInputs, 1u);
}

void tHalvekTimingExpert::settleRate(Status& status) {
  if (status.isFatal()) return;
  // Four plain inputs on one converter need 1000 ticks, which makes 100 kHz. The value is stored
  // before the check below, so it can still be asked for when the wanted rate is refused.
  highestRate = nOSTRALP100::kMasterTimebase / getShortestPeriod(task);
  // A task on demand has no rate of its own and takes the highest, which then passes the next
  // test.
  if (task.isOnDemand) rate.setValue(*highestRate, status);
  // The tolerance lets a rate equal to the limit pass despite rounding.
  if (rate.coerced < *highestRate + kRateTolerance) return;

  const auto blocking = [](i32 id, const auto& inTheWay) {
    return grouped(property(report::blockingAttribute, id), valueItem(report::conflictingValue, id, inTheWay));
  };
  const auto alternatives = [](i32 id, const std::vector<i32>& values) {
    return valueItem(report::alternatives, id, values);
  };
  // Adds a cause only where a setting other than the number of channels holds the rate down;
  // otherwise the description ends with the limit.
  const auto addReason = [&](Description& description, Status& own) {
    const tAttribute<Name>& source = clockSource.source;
    const i32 zero = attribute::autoZeroMode;
    if (usesExternalClock) {
      grouped(blocking(source.id, source.desired), item(report::terminal, Wide(terminal::ai::sampleClock)))(description,
                                                                                                            own);
    } else if (isHardwareTimedSinglePoint(own)) {
      grouped(blocking(sampleMode.id, sampleMode.coerced),
              alternatives(sampleMode.id, {value::finite, value::continuous}))(description, own);
    } else if (task.autoZero == value::everySample) {
      grouped(blocking(zero, task.autoZero), alternatives(zero, {value::none, value::once}))(description, own);
    }
  };
  raise(status, {code::conversionRateTooHigh}, property(report::relatedAttribute, rate.id),
        item(report::requestedValue, getWantedRate().value_or(rate.coerced)), item(report::rateLimit, *highestRate),
        newline, addReason);
}

// The base has settled the sample clock by now, and has not checked the triggers yet: their delay depends on the
// converters.
void tHalvekTimingExpert::validateTriggersAndSampleCounts(iPXIe_QVBaseDeviceExpertAccessor& device, u32,
                                                          Status& status) {
  if (status.isFatal()) return;
  // Forgets the limit of an earlier validation, so that a failure before settleRate does not leave
  // an old one behind.
  highestRate.reset();
  describeTask(status);
  checkAutoZero(status);
  settleRate(status);
  if (status.isFatal()) return;
  // Must follow settleRate, which may have changed the rate for a task on demand.
  const auto found = computeConversionTiming(task, rate.coerced);
  if (!found) return raise(status, {code::conversionTimingImpossible});
  conversions = *found;
  // Replaces the delay that was passed in. It is 0 unless the zero is measured once: four inputs
  // at 1000 Hz then give (500 + 20) * 50 = 26000 ticks.
  Base::validateTriggersAndSampleCounts(device, conversions.autoZeroDelay, status);
}

void tHalvekTimingExpert::commitTimingControllerSettings(Status& status) {
  maximumRate.setValue(*highestRate, status);
  auto& record = engine.record;
  // The engine is committed in place of the base's record, so what the base has settled for
  // controller and peer must be copied over first.
  record.controller = controller.record.controller;
  record.controller.externalReferenceClock = referenceClock && referenceClock->isUnroutedExternalSource(status);
  record.peer = controller.record.peer;

  record.engine.mode = 2;
  record.engine.finite = read(sampleMode, status) == value::finite;
  record.engine.word2 = record.controller.transferCondition;
  record.engine.channelWord = record.controller.channelWord;
  record.engine.singlePoint = record.controller.singlePoint;
  record.engine.word5 = record.controller.word21;
  record.engine.channels.resize(scanlist->getNumberOfChannels());
  // The channels are numbered by their place in the scanlist, from 0.
  std::iota(record.engine.channels.begin(), record.engine.channels.end(), 0);
  record.engine.lastWord = 1;

  const f64 period = nOSTRALP100::kMasterTimebase / rate.coerced;
  // The clock field has 32 bits, which at 100 MHz end near 43 seconds. Written with a negation,
  // the test also catches a period that is not a number.
  if (!task.isUnclocked && !(period <= 0xFFFFFFFF)) raise(status, {code::internalInconsistency}, valueOf(rate));
  // Unclocked tasks get the length of one scan plus a spare step. Four inputs on demand run at 20
  // kHz with accumulateEnd 21: (4 * 21 + 1) * 50 = 4250 ticks, written as 4245.
  const u32 scan = (task.conversions * conversions.accumulateEnd + 1) * caps->input->minimumPeriod;
  record.clock = (task.isUnclocked ? scan : floorToU32(period)) - kClockReserve;
  // Fits into 16 bits, since a clocked part stays below 1000000 ticks, or 20000 steps, and an
  // unclocked conversion ends after 21 steps at most.
  record.accumulateEnd = static_cast<u16>(conversions.accumulateEnd);
  record.oversampledAccumulateEnd = conversions.oversampledAccumulateEnd;
  record.conversionsPerSample = conversions.conversionsPerSample;
  record.settleUnits = conversions.settleUnits;
  record.onDemand = task.isOnDemand;
  record.oversamplingExponent = conversions.oversamplingExponent;
  record.averagingExponent = conversions.averagingExponent;
  record.normalizationHigh = static_cast<u32>(conversions.normalization >> 32);
  record.normalizationLow = static_cast<u32>(conversions.normalization);
  // conversionsPerSample includes the parts of a long period, so the filter follows the true
  // conversion rate and not the sample rate.
  const tInputFilter filter = chooseInputFilter(task, rate.coerced, conversions.conversionsPerSample);
  record.filter.value = filter.setting;
  record.filterEnable.value = filter.enable;
  record.externalReferenceClock = record.controller.externalReferenceClock;
  record.startMode = task.isUnclocked ? 1 : record.controller.timebaseDivisor;
  record.autoZeroOnce = task.autoZero == value::once;
  // Comes last, when all fields of the record are set.
  engine.commit(status, 1);
}

// The device record asks for the timing expert by this name.
const nQXORB100::tClassImplementation registrations[]{
    registered<tHalvekTimingExpert>("nOSTRAX100::tHalvekTimingExpert"),
    registered<nOSTRA100::tHalvekTimingSettings>("nOSTRA100::tHalvekTimingSettings"),
};
}  // namespace
}  // namespace nOSTRAX100
