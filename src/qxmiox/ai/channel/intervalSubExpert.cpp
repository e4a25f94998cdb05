// Chooses the front-end range that serves the limits of a channel, and what one code of the converter is worth there.
#include <algorithm>
#include <cmath>

#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/frontEndRanges.h"
#include "qxmiox/ai/channel/terminalSubExpert.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
namespace {
using namespace nOSTRALP100;
using tRanges = std::vector<const tRange*>;

struct tLimits {
  f64 low = 0, high = 0;
  tLimits operator*(f64 factor) const {  // a negative factor reverses them
    // Given a list, minmax returns copies rather than references, so the binding outlives the
    // products. Example: {-1, 2} times -2 gives {-4, 2}.
    const auto [lower, upper] = std::minmax({low * factor, high * factor});
    return {lower, upper};
  }
};

// What a task asks of the front end. An end that nobody has set is open.
struct tWanted : tLimits {
  bool isLowOpen = false, isHighOpen = false;
};

// Needs at least one range, because the result of max_element is dereferenced; callers test for an
// empty list first. Among equally wide ranges the first one wins.
const tInterval& getWidest(const tRanges& ranges) {
  const auto width = [](const tRange* range) {
    return range->interval.high.toDouble() - range->interval.low.toDouble();
  };
  return (*std::ranges::max_element(ranges, {}, width))->interval;
}

// What one module's front end takes at most for a kind of measurement. Sensors have units of their own.
struct tFrontEndLimits : tLimits {
  i32 unit = unit::volts;
  f64 tolerance = 1e-7;

  // The unit chosen here decides which ranges stay eligible in findRanges, and the tolerance is in
  // that same unit. A class without capabilities of its own on this front end falls through to the
  // general limits in volts.
  static tFrontEndLimits of(const tFrontEndCaps& frontEnd, u32 measured) {
    if (measured == measurementClass::excited && frontEnd.bridge)
      return {{frontEnd.bridge->minimum, frontEnd.bridge->maximum}, unit::voltsPerVolt};
    if (measured == measurementClass::resistance && frontEnd.resistance)
      return {{frontEnd.resistance->minimum, frontEnd.resistance->maximum}, unit::ohms};
    if (measured == measurementClass::charge && frontEnd.charge)
      return {{frontEnd.charge->minimum, frontEnd.charge->maximum}, unit::coulombs, 1e-15};
    return {{frontEnd.minimum, frontEnd.maximum}};
  }
};

// Call initialize first, then put the scaling in through the reference getters, then call
// validate; the selected range, the code weight and the inversion are results of validate. The
// limits of the task are in its own units, those of the front end in volts or a sensor unit, and
// the two scale factors convert between them.
class tPXIe_QV_AIIntervalSubExpert : public virtual iPXIe_QV_AIIntervalSubExpert {
 public:
  void initialize(tMIOAttributeMap& map, iTaskFacade*, iPXIe_QV_AIChannelExpertAccessor& accessor,
                  const tDeviceCaps& caps, Status& status) override {
    if (!caps.input) status.mergeCode(code::notFound);
    if (status.isFatal()) return;
    channel = &accessor;
    // Channel and capabilities are kept as plain pointers, so both must outlive this object.
    input = &*caps.input;
    map.registerAttributes(status, minimum, maximum, units, deviceLow, deviceHigh, rangeLow, rangeHigh, resolutionUnits,
                           resolution);
    if (input->gain) map.registerAttributes(status, gain, gainUnits);
  }

  // Works in front-end units up to the selection and converts back to the task's units for what it
  // reports. Open ends are narrowed before the selection, since coverage is measured against them.
  // The device range is published and the limits are checked even if no range was found.
  void validate(Status& status) override {
    if (status.isFatal()) return;
    const tFrontEndLimits device = tFrontEndLimits::of(input->frontEnd, channel->getMeasurementClass());
    tWanted wanted = getWanted(device, status);
    if (status.isFatal()) return;
    const tRanges ranges = findRanges(wanted, device.unit, status);
    if (status.isFatal()) return;
    const tLimits usable = clip(device, ranges);
    if (wanted.isLowOpen) wanted.low = std::max(wanted.low, usable.low);  // a terminal block leaves less than defaults
    if (wanted.isHighOpen) wanted.high = std::min(wanted.high, usable.high);

    // A gain set by the user decides alone and the limits have no say in the selection;
    // checkLimits still tests them afterwards.
    selected = isSet(gain) ? selectByGain(ranges, status) : selectByCoverage(ranges, wanted, device);
    if (!selected) reportUnavailable(ranges, status);
    tellDeviceRange(usable, status);
    checkLimits(usable, device.tolerance, status);
    if (!selected) return refuse(minimum, maximum, status);
    settle(*selected, usable, status);
  }

  f64& getCodeOffset() override { return codeOffset; }
  f64& getCodeWeight() override { return codeWeight; }
  const tRange* getSelectedInterval() override { return selected; }
  // This class reads the flag and both scales but does not assign them. They are written through
  // these references, which has to happen before validate, as the limits are converted with them.
  u32& getScalingFlag() override { return scaling; }
  u32 isInverted() override { return inverted; }
  f64& getResultScale() override { return resultScale; }
  f64& getRequestScale() override { return requestScale; }

 private:
  static constexpr char kSource[] = "tPXIe_QV_AIIntervalSubExpert";

  // From the units of the task's limits to those of the front end one divides, and multiplies on the way back.
  f64 getRequestFactor() const { return scaling ? requestScale : 1; }
  f64 getResultFactor() const { return scaling ? resultScale : 1; }
  // Without excitation a sensor gives nothing, whatever its limits: they are checked, even when nobody has set them.
  bool isOpen(const tAttribute<f64>& limit) const { return getRequestFactor() != 0 && !isSet(limit); }

  // Limits that nobody has set don't restrict the choice. Their defaults are volts, which say nothing about a sensor:
  // it may use all that the device takes.
  tWanted getWanted(const tFrontEndLimits& device, Status& status) const {
    // The range attributes are already in front-end units, whereas minimum and maximum are in the
    // task's units. That is why the division below is tied to which attribute was taken.
    const tAttribute<f64>& low = isSet(rangeLow) && !isSet(gain) ? rangeLow : minimum;
    const tAttribute<f64>& high = isSet(rangeHigh) ? rangeHigh : maximum;
    tWanted wanted{{low.desired, high.desired}, isOpen(low), isOpen(high)};
    const bool isSensor = device.unit != unit::volts;
    const bool takesLowest = isSensor && wanted.isLowOpen, takesHighest = isSensor && wanted.isHighOpen;
    // Written as a negation, the test refuses equal limits and NaN as well as reversed ones. It is
    // skipped if a sensor's end is open, because that end still holds a default that is replaced
    // below.
    if (!takesLowest && !takesHighest && !(wanted.high > wanted.low)) {
      refuse(low, high, status);
      return wanted;
    }
    if (&low == &minimum) wanted.low = takesLowest ? device.low : wanted.low / getRequestFactor();
    if (&high == &maximum) wanted.high = takesHighest ? device.high : wanted.high / getRequestFactor();
    // Dividing by a negative factor turns the limits round: -10 and 20 with a factor of -2 become
    // 5 and -10, returned as {-10, 5}. The open flags change places too, so that they stay with
    // their ends.
    if (wanted.low > wanted.high) return {{wanted.high, wanted.low}, wanted.isHighOpen, wanted.isLowOpen};
    return wanted;
  }

  // The ranges that the channel's settings allow, in the order in which they are tried.
  tRanges findRanges(const tLimits& wanted, i32 unit, Status& status) {
    const tFrontEndCaps& frontEnd = input->frontEnd;
    tConstraintState state;
    // The state is gathered just for front ends with rules, so that the others don't depend on the
    // terminal settings or on errors from reading them.
    if (!frontEnd.rules.empty()) {
      auto& terminal = *channel->getTerminalSubExpert();
      state = {.flag = channel->getChannelFlag(status),
               .hardware = terminal.getChannelRecord()->hardware,
               .paired = terminal.getChannelRecord()->paired,
               .terminal = terminal.getTerminalConfigIndex(status),
               .usage = terminal.getUsage(status),
               .excitation = terminal.rangeKey,
               .accessory = static_cast<u16>(channel->getAccessoryId(status))};
    }
    tRanges ranges = constrain(frontEnd.ranges, frontEnd.rules, state, status);
    // An empty list here means that the rules exclude every range, which is an error. Ranges
    // dropped below for their unit raise nothing, so the list returned can still be empty and
    // callers have to cope with that.
    if (ranges.empty()) raise(status, {code::internalInconsistency, kSource});
    std::erase_if(ranges, [=](const tRange* range) { return range->interval.high.unit != unit; });
    const tSpan span{wanted.low, wanted.high, unit, 0x1p-52};
    // The order matters: both selections replace their best range only for a strictly better one,
    // so the earlier range wins a tie. A stable sort keeps the order from constrain among equals.
    std::ranges::stable_sort(ranges, [&](const tRange* a, const tRange* b) {
      return lessIntervalByPolarityAndCoverage(span, a->interval, b->interval);
    });
    return ranges;
  }

  // What the device takes at most with these ranges.
  static tLimits clip(const tLimits& device, const tRanges& ranges) {
    if (ranges.empty()) return device;
    // Intersects with the single widest range, not with the union of all. Device limits of -10.5
    // to 10.5 and a widest range of -10 to 10 leave -10 to 10.
    const tInterval& widest = getWidest(ranges);
    return {std::max(device.low, widest.low.toDouble()), std::min(device.high, widest.high.toDouble())};
  }

  // Returns null if no range covers more than a rounding error of the wanted span. Errors from
  // getCoverage go to a local status and are dropped, so an unsuitable range just loses instead of
  // failing the task.
  static const tRange* selectByCoverage(const tRanges& ranges, const tLimits& wanted, const tFrontEndLimits& device) {
    const tRange* best = nullptr;
    f64 bestCoverage = 0x1p-52;
    Status dropped;
    for (const tRange* range : ranges) {
      const f64 coverage = range->interval.getCoverage(wanted.low, wanted.high, device.unit, device.tolerance, dropped);
      if (coverage > bestCoverage) best = range, bestCoverage = coverage;
    }
    return best;
  }

  // Takes the nearest gain within the starting distance, or null if none is that close. For a gain
  // of 2, or 6.02 dB, a request of 2.05 as ratio or 6 in decibels fits, but 2.1 or 7 does not.
  const tRange* selectByGain(const tRanges& ranges, Status& status) {
    const tRange* best = nullptr;
    f64 bestDistance = read(gainUnits, status) == value::ratio ? 0.06 : 0.5;
    for (const tRange* range : ranges) {
      const f64 distance = std::abs(getGain(*range, status) - gain.desired);
      if (distance < bestDistance) best = range, bestDistance = distance;
    }
    return best;
  }

  void tellDeviceRange(const tLimits& usable, Status& status) {
    const tLimits scaled = usable * getResultFactor();
    // A negative result factor means that the highest input gives the lowest result. The
    // multiplication has already put the limits in order, so this flag is what preserves the fact.
    inverted = getResultFactor() < 0;
    deviceLow.setValue(scaled.low, status);
    deviceHigh.setValue(scaled.high, status);
  }

  void checkLimits(const tLimits& usable, f64 deviceTolerance, Status& status) {
    const tLimits allowed = usable * getRequestFactor();
    // The tolerance shrinks with the factor but does not grow with it: from 1e-7, a factor of
    // 0.001 makes 1e-10, while 1000 leaves 1e-7.
    const f64 tolerance = std::min(std::abs(deviceTolerance * getRequestFactor()), deviceTolerance);
    const auto check = [&](tAttribute<f64>& limit, i32 opposite) {
      if (isOpen(limit)) return;
      channel->validateScaledRange(limit, {allowed.low, allowed.high}, tolerance, opposite, 1, status);
    };
    check(minimum, maximum.id);
    check(maximum, minimum.id);
  }

  // Tells the user what is in force with this range.
  void settle(const tRange& range, const tLimits& usable, Status& status) {
    // The range attributes report the whole chosen range in front-end units; minimum and maximum
    // report the part that the device can use, in the task's units. A range of -5 to 5 within
    // usable limits of -10 to 10 and a result factor of 2 gives a minimum of -10 and a maximum of
    // 10.
    const tLimits chosen{range.interval.low.toDouble(), range.interval.high.toDouble()};
    const tLimits inForce{std::max(chosen.low, usable.low), std::min(chosen.high, usable.high)};
    const tLimits scaled = inForce * getResultFactor();
    if (input->gain) gain.setValue(getGain(range, status), status);
    rangeLow.setValue(chosen.low, status);
    rangeHigh.setValue(chosen.high, status);
    minimum.setValue(scaled.low, status);
    maximum.setValue(scaled.high, status);
    // The codes spread over the whole range, so the weight comes from the chosen range and not
    // from the clipped one. With 16 bits, -10 to 10 V gives 20 / 65536, about 305 microvolts.
    codeWeight = (chosen.high - chosen.low) / getCodeCount(status);
    if (status.isFatal()) return;
    // Reached only without a fatal error, so that values of a failed validation are not marked as
    // verified here.
    for (tAttributeBase* a : std::initializer_list<tAttributeBase*>{&rangeLow, &rangeHigh, &minimum, &maximum, &units,
                                                                    &deviceLow, &deviceHigh, &gain, &gainUnits}) {
      a->verified = 1;
    }
  }

  // The gain is the front end's reference over the upper end of the range: 10 V over 5 V is 2, or
  // about 6.02 dB. The logarithm needs both upper ends to have the same sign and not be zero.
  f64 getGain(const tRange& range, Status& status) {
    const f64 ratio = input->frontEnd.reference.high.toDouble() / range.interval.high.toDouble();
    return read(gainUnits, status) == value::ratio ? ratio : 20 * std::log10(ratio);
  }

  f64 getCodeCount(Status& status) {
    iAttribute* isPacked = channel->getAttribute(attribute::packedSamples, status);
    // Packed samples change the count only if the attribute exists, is switched on and the module
    // states a width for them; otherwise the full resolution holds.
    const bool usesPackedBits = isPacked && readAttribute<u32>(isPacked, status) && input->packedBits;
    const f64 codes = std::exp2(usesPackedBits ? input->packedBits : input->resolution);
    // A simulated channel counts two codes fewer, 65534 instead of 65536 for 16 bits, which makes
    // its code weight slightly larger.
    return channel->isSimulated() ? codes - 2 : codes;
  }

  // Names the setting that no range fits, with what would fit.
  void reportUnavailable(const tRanges& ranges, Status& status) {
    // getWidest below must not see an empty list.
    if (ranges.empty()) return;
    const tInterval& widest = getWidest(ranges);
    const auto report = [&](const tAttribute<f64>& a, auto&& valueOfRange) {
      std::vector<f64> offered;
      for (const tRange* range : ranges) offered.push_back(valueOfRange(range));
      std::ranges::sort(offered);
      raise(status, {code::valueOutOfRange, kSource}, discreteRangeItems(a.id, a.desired, offered));
    };
    if (isSet(gain)) {
      // Rounding to one decimal offers 6 instead of 6.0206; selectByGain accepts the rounded
      // decibel value because its distance is far below 0.5.
      return report(gain, [&](const tRange* range) { return std::round(getGain(*range, status) * 10) / 10; });
    }
    // Only an end beyond the widest range is reported here, each with its own error. If both ends
    // lie within it, this method adds nothing.
    if (isSet(rangeHigh) && rangeHigh.desired > widest.high.toDouble())
      report(rangeHigh, [](const tRange* range) { return range->interval.high.toDouble(); });
    if (isSet(rangeLow) && rangeLow.desired < widest.low.toDouble())
      report(rangeLow, [](const tRange* range) { return range->interval.low.toDouble(); });
  }

  static void refuse(const tAttribute<f64>& low, const tAttribute<f64>& high, Status& status) {
    raise(status, {code::limitsReversed, kSource}, attributeItems(low.id, low.desired),
          attributeItems(high.id, high.desired));
  }

  iPXIe_QV_AIChannelExpertAccessor* channel = nullptr;
  const tAICaps* input = nullptr;
  // Null until a range has been selected, and again after a validation that reached the selection
  // and found none.
  const tRange* selected = nullptr;
  f64 codeOffset = 0, codeWeight = 0;
  u32 scaling = 0, inverted = 0;
  f64 requestScale = 1, resultScale = 1;

  tAttribute<f64> minimum{attribute::inputMinimum}, maximum{attribute::inputMaximum};
  tAttribute<i32> units{attribute::inputVoltageUnits};
  tAttribute<f64> deviceLow{attribute::deviceRangeLow}, deviceHigh{attribute::deviceRangeHigh};
  tAttribute<f64> rangeLow{attribute::inputRangeLow}, rangeHigh{attribute::inputRangeHigh};
  tAttribute<i32> resolutionUnits{attribute::inputResolutionUnits};
  tAttribute<f64> resolution{attribute::inputResolution};
  tAttribute<f64> gain{attribute::inputGain};
  tAttribute<i32> gainUnits{attribute::inputGainUnits};
};

// The class is in an unnamed namespace, so other source files cannot name it; it is registered
// under this string instead.
const auto kClass = registered<tPXIe_QV_AIIntervalSubExpert>("nOSTRAX100::tPXIe_QV_AIIntervalSubExpert");
}  // namespace
}  // namespace nOSTRAX100
