#include "qxmiorlp/attributeReflector.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmiorlp/frontEndRanges.h"

namespace nOSTRA100 {
namespace {
using namespace nOSTRALP100;
using nQXAVL100::tValueData;

struct tQuestion {
  const tDeviceCaps& caps;
  wtext channel;
  iAccessoryRetriever* retriever;
  Status& status;

  const tAICaps& input() const { return *caps.input; }
  const tAOCaps& output() const { return *caps.output; }
};
using Q = const tQuestion&;
// Nothing: the device does not have the attribute. An empty value: it has, but cannot tell.
using tAnswer = std::optional<tValueData>;
struct tRow {
  i32 id = 0;
  tAnswer (*answer)(Q) = nullptr;
};

using Codes = std::vector<i32>;
using Numbers = std::vector<f64>;
constexpr i32 kStartTrigger = 12491, kReferenceTrigger = 12490, kPauseTrigger = 12489;

Numbers numbers(list<double> values) { return {values.begin(), values.end()}; }
Codes codesIf(std::initializer_list<std::pair<bool, i32>> codes) {
  Codes result;
  for (const auto& [isSet, code] : codes)
    if (isSet) result.push_back(code);
  return result;
}
bool has(list<tChannelCaps> channels, u32 usage) {
  return std::ranges::any_of(channels, [=](const tChannelCaps& channel) { return channel.supports(usage); });
}
f64 decibels(f64 ratio) { return 20 * std::log10(ratio); }

std::optional<f64> maximumInputRate(Q q, u32 period) {
  if (period) return kMasterTimebase / period;
  if (q.caps.dsa) return q.caps.dsa->maximumRate;
  return {};
}
tAnswer orEmpty(const std::optional<f64>& rate) { return rate ? tValueData(*rate) : tValueData(); }

tAnswer rangeEnds(Q q, tPhysicalValue tInterval::*end) {
  const tChannelCaps* channel = findInputChannelRecord(q.caps, q.channel, q.status);
  if (!channel) return {};
  Numbers ends;
  for (const tRange* range : getAllowedRanges(q.caps, *channel, 0, q.status))
    ends.push_back((range->interval.*end).toDouble());
  return ends;
}

tAnswer ranges(Q q, u32 usage, i32 unit, u32 flag = 0) {
  if (!has(q.caps.connector.inputs, usage)) return {};
  return listFrontEndRanges(q.caps, flag, unit, q.status);
}

tAnswer excitations(Q q, const tTaggedPhysicalValue* tExcitationCaps::*standard, i32 unit) {
  const auto& caps = q.input().frontEnd.excitation;
  if (!caps || isEqual(*((*caps).*standard), excitation::unset, q.status)) return {};
  Numbers values;
  for (const tTaggedPhysicalValue* setting : caps->allowed) {
    if (setting->kind == excitation::none.kind) values.push_back(0);
    if (setting->kind == 1 && setting->value.unit == unit) values.push_back(setting->value.toDouble());
  }
  std::ranges::sort(values);
  return values;
}

std::optional<f64> maximumOutputRate(Q q) {
  if (q.caps.dsa) return q.caps.dsa->maximumRate;
  if (q.output().rateDivisor) return kMasterTimebase / q.output().rateDivisor;
  return {};
}
bool hasOutputSampleClock(Q q) { return q.output().rateDivisor || q.caps.dsa; }

constexpr tRow kDeviceRows[] = {
    {9020, [](Q q) -> tAnswer { return q.caps.attribute9020; }},
    {10628, [](Q q) -> tAnswer { return u32{q.caps.input && q.caps.input->triggerBits}; }},  // analog trigger
    {10629, [](Q) -> tAnswer { return u32{1}; }},
    {10739, [](Q) -> tAnswer { return u32{0}; }},  // a master timebase with a name of its own
    {10741, [](Q) -> tAnswer { return u32{1}; }},  // a rate under the next id
    {attribute::deviceTimebaseRate, [](Q q) -> tAnswer { return q.caps.timebase.referenceFrequency; }},
    {10743, [](Q) -> tAnswer { return u32{0}; }},
    {12319, [](Q) -> tAnswer { return u32{0}; }},
    {attribute::accessoryBridgeResistances,
     [](Q q) -> tAnswer {
       const auto& input = q.caps.input;
       if (!input || !input->frontEnd.bridge || !input->frontEnd.bridge->completedByAccessory) return {};
       const tAccessory* accessory = q.retriever ? q.retriever->retrieveAccessory(q.status) : nullptr;
       return accessory ? numbers(accessory->bridgeResistances) : Numbers();
     }},
};

constexpr tRow kInputRows[] = {
    {9017, [](Q q) -> tAnswer { return f64(q.input().bufferBytes); }},
    {9018, [](Q) -> tAnswer { return u32{0}; }},
    {9019, [](Q) -> tAnswer { return std::vector<Wide>(); }},
    {attribute::maximumInputRateOrZero,
     [](Q q) -> tAnswer { return maximumInputRate(q, q.input().minimumPeriod).value_or(0); }},
    {attribute::maximumInputRate, [](Q q) { return orEmpty(maximumInputRate(q, q.input().minimumPeriod)); }},
    {10637, [](Q q) { return orEmpty(maximumInputRate(q, q.input().minimumSharedPeriod)); }},
    {attribute::minimumInputRate,
     [](Q q) -> tAnswer { return q.caps.dsa ? q.caps.dsa->minimumRate : kMasterTimebase / kMaximumDivisor; }},
    {attribute::inputRangeHighEnds, [](Q q) { return rangeEnds(q, &tInterval::high); }},
    {attribute::inputRangeLowEnds, [](Q q) { return rangeEnds(q, &tInterval::low); }},
    {attribute::inputConverterResolution, [](Q q) -> tAnswer { return i32(q.input().resolution); }},
    {attribute::inputTerminalConfigurations,
     [](Q q) -> tAnswer {
       const tChannelCaps* channel = findInputChannelRecord(q.caps, q.channel, q.status);
       if (!channel) return {};
       const auto allows = [=](u32 index) {
         return std::ranges::find(channel->terminals, index) != channel->terminals.end();
       };
       return codesIf({{allows(terminalIndex::referencedSingleEnded), value::referencedSingleEnded},
                       {allows(terminalIndex::nonReferencedSingleEnded), value::nonReferencedSingleEnded},
                       {allows(terminalIndex::differential), value::differential},
                       {allows(terminalIndex::pseudoDifferential), value::pseudoDifferential}});
     }},
    {attribute::inputTransferMechanisms,
     [](Q) -> tAnswer {
       return Codes{value::dma, value::onDemandTransfer};
     }},
    {9047, [](Q q) -> tAnswer { return q.input().frontEnd.channelsPerConverter; }},
    {10630,
     [](Q q) -> tAnswer {
       return codesIf({{q.input().pauseTrigger, kPauseTrigger},
                       {q.input().triggers, kReferenceTrigger},
                       {q.input().triggers, kStartTrigger}});
     }},
    {attribute::hasSeveralInputs, [](Q q) -> tAnswer { return u32{q.input().converterCount > 1}; }},
    {attribute::inputVoltageRanges, [](Q q) { return ranges(q, usage::voltage, unit::volts); }},
    {attribute::inputCurrentRanges, [](Q q) { return ranges(q, usage::current, unit::amperes); }},
    {attribute::inputResistanceRanges,
     [](Q q) { return q.input().frontEnd.resistance ? ranges(q, usage::resistance, unit::ohms) : tAnswer(); }},
    {attribute::inputExcitedVoltageRanges,
     [](Q q) { return ranges(q, usage::voltageWithExcitation, q.input().frontEnd.excitedUnit); }},
    {attribute::inputBridgeRanges, [](Q q) { return ranges(q, usage::bridge, unit::voltsPerVolt, 1); }},
    {attribute::inputChargeRanges, [](Q q) { return ranges(q, usage::charge, unit::coulombs); }},
    {attribute::inputGains,
     [](Q q) -> tAnswer {
       if (!q.input().gain) return {};
       const tFrontEndCaps& frontEnd = q.input().frontEnd;
       Numbers gains;
       for (const tRange& range : frontEnd.ranges)
         gains.push_back(decibels(frontEnd.reference.high.toDouble() / range.interval.high.toDouble()));
       return gains;
     }},
    {attribute::inputCouplings,
     [](Q q) -> tAnswer {
       u32 couplings = 0;
       for (const tChannelCaps& channel : q.caps.connector.inputs) couplings |= channel.couplings;
       return codesIf({{couplings & 2, value::ac}, {couplings & 1, value::dc}, {couplings & 4, value::ground}});
     }},
    {10645,  // cutoffs of the lowpass filter
     [](Q q) {
       const list<double> cutoffs = q.input().frontEnd.cutoffs;
       return cutoffs.empty() ? tAnswer() : numbers(cutoffs);
     }},
    {attribute::excitationVoltages, [](Q q) { return excitations(q, &tExcitationCaps::defaultVoltage, unit::volts); }},
    {attribute::excitationCurrents,
     [](Q q) { return excitations(q, &tExcitationCaps::defaultCurrent, unit::amperes); }},
    {attribute::internalInputs,
     [](Q q) -> tAnswer {
       std::vector<Wide> names;
       for (const tTerminal& terminal : q.input().frontEnd.terminals) names.emplace_back(terminal.name);
       return names.empty() ? tAnswer() : names;
     }},
    {attribute::inputSampleModes,
     [](Q q) -> tAnswer {
       return codesIf({{true, value::finite},
                       {true, value::continuous},
                       {q.input().hardwareTimedSinglePoint, value::hardwareTimedSinglePoint}});
     }},
    {attribute::digitalFilterCutoffFrequencies,
     [](Q q) {
       const list<double> cutoffs = q.input().frontEnd.digitalCutoffs;
       return cutoffs.empty() ? tAnswer() : numbers(cutoffs);
     }},
    {attribute::digitalFilterTypes,
     [](Q q) { return q.input().frontEnd.designedFilters ? Codes{value::designedFilter} : tAnswer(); }},
};

constexpr tRow kOutputRows[] = {
    {9027, [](Q q) -> tAnswer { return f64(q.output().bufferSamples); }},
    {attribute::outputSampleTimingTypes,
     [](Q q) -> tAnswer {
       return codesIf({{true, value::onDemand}, {hasOutputSampleClock(q), value::sampleClock}});
     }},
    {attribute::maximumOutputRateOrZero, [](Q q) -> tAnswer { return maximumOutputRate(q).value_or(0); }},
    {attribute::maximumOutputRate, [](Q q) -> tAnswer { return maximumOutputRate(q); }},
    {attribute::minimumOutputRate,
     [](Q q) -> tAnswer { return q.caps.dsa ? q.caps.dsa->minimumRate : kMasterTimebase / kMaximumDivisor; }},
    {attribute::outputConverterResolution, [](Q q) -> tAnswer { return i32(q.output().resolution); }},
    {9031, [](Q) -> tAnswer { return Numbers(); }},
    {attribute::outputRangeMagnitudes, [](Q q) -> tAnswer { return numbers(q.output().references); }},
    {attribute::outputTransferMechanisms,
     [](Q q) -> tAnswer {
       const bool isClocked = q.output().smallestDivisor || q.caps.dsa;
       return codesIf({{true, value::onDemandTransfer}, {isClocked, 10204}, {isClocked, value::dma}});
     }},
    {attribute::largestOutput, [](Q q) -> tAnswer { return q.output().voltageMaximum; }},
    {attribute::smallestOutput, [](Q q) -> tAnswer { return q.output().voltageMinimum; }},
    {10631,
     [](Q q) -> tAnswer {
       return codesIf({{true, kStartTrigger}, {q.output().pauseTrigger, kPauseTrigger}});
     }},
    {attribute::hasOutputSampleClock, [](Q q) -> tAnswer { return u32{hasOutputSampleClock(q)}; }},
    {attribute::outputVoltageRanges,
     [](Q q) -> tAnswer {
       const tAOCaps& output = q.output();
       if (!has(q.caps.connector.outputs, usage::outputVoltage)) return {};
       Numbers ends;
       for (const double reference : output.references) ends.insert(ends.end(), {-reference, reference});
       if (!ends.empty()) return ends;
       for (const auto& [low, high] : output.ranges | std::views::transform(&tRange::interval))
         if (low.unit == unit::volts && high.unit == unit::volts)
           ends.insert(ends.end(), {low.toDouble(), high.toDouble()});
       return output.ranges.empty() ? tAnswer() : ends;
     }},
    {attribute::outputCurrentRanges,
     [](Q q) -> tAnswer {
       const tAOCaps& output = q.output();
       if (!has(q.caps.connector.outputs, usage::outputCurrent) || output.currentMaximum == 0) return {};
       return Numbers{output.currentMinimum, output.currentMaximum};
     }},
    {attribute::outputGains,
     [](Q q) -> tAnswer {
       if (!q.output().gain) return {};
       Numbers gains;
       for (const tRange& range : q.output().ranges)
         gains.push_back(decibels(range.interval.high.toDouble() / q.output().voltageMaximum));
       return gains;
     }},
    {attribute::outputTerminalConfigurations,
     [](Q q) -> tAnswer {
       if (!findOutputChannelRecord(q.caps, q.channel, q.status)) return {};
       return q.caps.dsa ? Codes{value::differential, value::pseudoDifferential} : Codes{value::referencedSingleEnded};
     }},
    {attribute::outputSampleModes,
     [](Q q) -> tAnswer {
       if (!hasOutputSampleClock(q)) return {};
       return codesIf(
           {{true, value::finite}, {true, value::continuous}, {!q.caps.dsa, value::hardwareTimedSinglePoint}});
     }},
    {attribute::powerUpOutputBehaviors,
     [](Q q) -> tAnswer {
       if (!findOutputChannelRecord(q.caps, q.channel, q.status) || q.output().powerUpExpert.empty()) return {};
       return Codes{value::voltage, value::current, value::off};
     }},
};

tAnswer ask(Q q, u32 id) {
  const auto answer = [&](list<tRow> rows) {
    const auto row = std::ranges::find(rows, static_cast<i32>(id), &tRow::id);
    return row == rows.end() ? tAnswer() : row->answer(q);
  };
  tAnswer found = answer(kDeviceRows);
  if (!found && q.caps.input) found = answer(kInputRows);
  if (!found && q.caps.output) found = answer(kOutputRows);
  return found;
}

const nQXORB100::tClassImplementation registration = registered<tAttributeReflector>("nOSTRA100::tAttributeReflector");
}  // namespace

void tAttributeReflector::initialize(const tDeviceCaps* newCaps, const Guid& newDevice,
                                     iAccessoryRetriever* newRetriever) {
  caps = newCaps;
  device = newDevice;
  retriever = newRetriever;
}

void tAttributeReflector::getAttribute(const u32& id, std::u16string_view context, nQXAVL100::iValue& value,
                                       Status& status) {
  if (status.isFatal()) return;
  const tAnswer answer = caps ? ask({*caps, context, retriever, status}, id) : tAnswer();
  if (!answer)
    return raise(status, {code::attributeNotSupported, "tAttributeReflector", 291}, item(report::device, device),
                 property(report::attribute, static_cast<i32>(id)));
  std::visit(
      [&]<class T>(const T& data) {
        if constexpr (!std::is_same_v<T, std::monostate>) value.assign(nQXAVL100::tValue<T>(data), status);
      },
      *answer);
}
}  // namespace nOSTRA100
