/*
 * Settles where a device's sample clock comes from, which timebase it is divided from and by how
 * much. commitTimebase must run before commitRateAndDivisor: it chooses the timebase and notes
 * whether the clock is external, and the second step derives divisor and rate from that.
 * getClockRate relies on the same note. Several parts are optional and stay null when the device
 * lacks them, so their users test for that. The methods that add control operations gather those
 * of the parts that exist.
 */
#include "qxmiox/timing/timingExpert.h"

#include <algorithm>

#include "foundation/configurationProperty.h"
#include "foundation/folding.h"
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/routes/filteredRoute.h"
#include "qxmiox/timing/rounding.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tTimingExpert";
using nOSTRALP100::kMasterTimebase;

const auto kClass = registered<tTimingExpert>("nOSTRAX100::tTimingExpert");

// Keeps the timebases, by their divisors, from which the timing chip can divide the wanted rate; when there is none,
// the one that comes closest.
void narrowTimebases(std::span<const u32>& timebases, const f64k& wanted, const tDivisorRange& range) {
  // Without a wanted rate the list stays whole.
  if (!wanted) return;
  // If the master ran at 100 MHz, a timebase divisor of 5 and clock divisors from 2 to 1000 would
  // reach from 20 kHz to 10 MHz.
  const auto lowestRate = [&](u32 timebase) { return kMasterTimebase / timebase / range.largest; };
  const auto highestRate = [&](u32 timebase) { return kMasterTimebase / timebase / range.smallest; };
  const auto isAtMost = [](f64 a, f64 b) { return a < b || near(a, b, kRateTolerance); };
  // The list must not be empty and must run from the smallest divisor to the largest. Its last
  // timebase is then the slowest: if even that one is too fast, it is the closest. The next line
  // does the same for rates that are too high, with the first.
  if (!isAtMost(lowestRate(timebases.back()), *wanted)) return void(timebases = timebases.last(1));
  if (!isAtMost(*wanted, highestRate(timebases.front()))) return void(timebases = timebases.first(1));
  const auto reaches = [&](u32 timebase) {
    return isAtMost(lowestRate(timebase), *wanted) && isAtMost(*wanted, highestRate(timebase));
  };
  const auto first = std::ranges::find_if(timebases, reaches);
  // A rate may fall in a gap between the ranges of two timebases. The list then stays as it was.
  if (first == timebases.end()) return;
  // Cuts off the ends only; base() of the reverse iterator is the position just after the last
  // match. With a 100 MHz master, timebases 1, 5 and 1000 and divisors from 2 to 1000, a rate of
  // 50 kHz leaves 5 and 1000.
  timebases = {first, std::find_if(timebases.rbegin(), timebases.rend(), reaches).base()};
}
}  // namespace

void tTimingExpert::tDestroyFilterLines::operator()(nQXTOLK3X100::iFilterLineManager* manager) const {
  // A deleter has no way to hand on an error, so its status is dropped.
  Status dropped;
  nQXTOLK3X100::tFilterLineManagerFactory::destroyFilterLineManager(manager, dropped);
}

void tTimingExpert::initialize(iTaskFacade* owner, const nQXMHWCF100::tDeviceObjectRef& configuration,
                               nQXMRU220::iTerminalUtilities& terminals, const Guid& device,
                               const nOSTRALP100::tDeviceCaps& givenCaps, std::span<const i32> attributeOrder,
                               std::u16string_view clockName, Status& status) {
  if (status.isFatal()) return;
  caps = &givenCaps;
  isSimulated = getConfigurationPropertyU64(configuration, deviceProperty::simulated, status) != 0;
  map.initialize(owner, attributeOrder);
  // Holds pointers to members of this object, so the object must stay where it is. The parts
  // initialized below take this context, which therefore has to be filled first.
  context = {owner, &terminals, device, &routeStrategy, &map, getDeferredRouteCollector()};
  map.registerAttributes(status, rate, divisor, clockTerminal);
  if (caps->timebase.triggerFilters) registerFilterLine(filter, map, status);

  // Without a class name there is no timebase, and both commit steps report notSupported.
  if (!caps->timebase.subExpert.empty()) timebase = createAs<tTimebaseSubExpert>(caps->timebase.subExpert, status);
  if (timebase) timebase->initialize(context, caps->timebase, status);
  clockSource.initialize(context, status);
  Wide fullName;
  terminals.getFullName(Wide(clockName), device, fullName, status);
  clockTerminal.initializeValues(fullName, status);

  if (caps->timebase.output) {
    timebaseOutput = std::make_unique<tOutputRouteExpert>();
    timebaseOutput->initializeOutputRoute(context, attribute::referenceClock10MHzOutputTerminals, status);
  }
  if (caps->timebase.triggerFilters) {
    nQXTOLK3X100::tTriggerFilterLineManagerParameter parameter;
    parameter.chip = caps->chip;
    parameter.device = device;
    parameter.owner = owner;
    parameter.terminals = &terminals;
    filterLines.reset(nQXTOLK3X100::tFilterLineManagerFactory::createFilterLineManager(parameter, status));
    // This line is for the filter of the clock source. Triggers bring their own line numbers to
    // programFilterLine.
    if (filterLines) filterLine = filterLines->allocateLine(status);
  }
}

void tTimingExpert::commitTimebaseOutput(Status& status) {
  if (timebaseOutput) timebaseOutput->configureOutputRoute(Wide(terminal::refClock10MHz), modifier::asIs, status);
}

// A divisor that is set takes precedence over the rate, so no rate then narrows the choice of
// timebases.
f64k tTimingExpert::getWantedRate() const { return isSet(divisor) ? f64k() : rate.desired; }

void tTimingExpert::commitTimebase(const tDivisorRange& clock, const f64k& startDelayRate,
                                   const tDivisorRange& startDelay, const Wide& destination, bool releases,
                                   Status& status) {
  if (!timebase) raise(status, {code::notSupported, kSource, 536});
  if (status.isFatal()) return;
  std::span<const u32> divisors = caps->timebase.divisors;
  // The clock goes first. The start delay can choose only among the timebases that the clock has
  // left, and at least one is left each time.
  narrowTimebases(divisors, getWantedRate(), clock);
  narrowTimebases(divisors, startDelayRate, startDelay);
  // Also passed on as usesMaster: with an external clock the timebase's source and rate settings
  // are not consulted.
  usesExternalClock = !clockSource.canRouteCurrentSource(status);
  // The first of the remaining divisors gives the fastest timebase. It is only a default, which a
  // timebase source or rate set by the user can override.
  timebase->commitTimebase(divisors.front(), destination, usesExternalClock, releases, status);
}

void tTimingExpert::commitRateAndDivisor(const tDivisorRange& divisors, u32 (*round)(f64), const Wide& destination,
                                         Status& status) {
  if (!timebase) raise(status, {code::notSupported, kSource, 390});
  // The route is needed for an external clock as well, so it comes before the return. Such a clock
  // is not divided here.
  configureFilteredRoute({}, destination, status);
  if (status.isFatal() || usesExternalClock) return;
  const f64k timebaseRate = timebase->getTimebaseRate(status);
  if (!isSet(divisor)) deriveDivisor(timebaseRate, divisors, round, status);
  // The rate in force is what the divisor really yields. From 20 MHz, a wanted 3 MHz becomes 20/7,
  // about 2.857 MHz, when round goes to the nearest, and 20/6, about 3.333 MHz, when it goes down.
  if (status.isNotFatal()) rate.setValue(timebaseRate.value_or(0) / read(divisor, status), status);
}

void tTimingExpert::deriveDivisor(const f64k& timebaseRate, const tDivisorRange& range, u32 (*round)(f64),
                                  Status& status) {
  // Without the timebase's rate there is nothing to divide; only a divisor from the user avoids
  // this error.
  if (!timebaseRate) {
    const i32 id = attribute::timebaseRate;
    return raise(status, {code::rateNotDerivable, kSource, 428},
                 conflictItems(id, readAttribute<f64>(map.getAttribute(id, status), status)),
                 conflictItems(rate.id, rate.desired), conflictItems(divisor.id, terminal::notApplicable));
  }
  const f64 exact = *timebaseRate / rate.desired;
  u32 derived = round(exact);
  // A rate that is too high is refused and no divisor is set. With a 20 MHz timebase and a
  // smallest divisor of 2, 15 MHz rounds to 1 and the report names 10 MHz as the bound.
  if (derived < range.smallest) {
    return raise(status, {code::rateTooHighForTimebase, kSource, 440}, attributeItems(rate.id, rate.desired),
                 item(report::upperBound, *timebaseRate / range.smallest));
  }
  // A rate that is too low gets the largest divisor instead. The second test is needed when the
  // range goes up to the 32-bit limit: round saturates there, so derived alone would not show the
  // overflow.
  if (derived > range.largest || exact >= 0x1p32) {
    derived = range.largest;
    raise(status, {code::divisorCoerced, kSource, 445});
  }
  divisor.setValue(derived, status);
}

f64 tTimingExpert::getClockRate(Status& status) {
  // For an internal clock this is the rate that commitRateAndDivisor worked out.
  if (!usesExternalClock) return rate.coerced;
  if (!isSet(rate)) {
    rate.setValue(0, status);
    return 0;
  }
  static constexpr std::pair<std::u16string_view, f64> kNamedClocks[] = {{terminal::timebase100kHz, 100e3},
                                                                         {terminal::refClock10MHz, 10e6},
                                                                         {terminal::timebase20MHz, 20e6},
                                                                         {terminal::timebase80MHz, 80e6},
                                                                         {terminal::timebase100MHz, 100e6}};
  const Wide& source = clockSource.source.desired;
  for (const auto& [name, actual] : kNamedClocks) {
    // Compares the user's rate with the one that the source's name implies. A source named after
    // the 20 MHz timebase with a rate of 10 MHz is reported, but 10 MHz is still returned.
    if (findFoldedWide(source, name) < 0 || near(rate.coerced, actual, kRateTolerance)) continue;
    raise(status, {code::timebaseNameAndRateDiffer, kSource, 483}, item(report::rate, rate.coerced),
          item(report::sourceText, source));
  }
  return rate.coerced;
}

// An empty source stands for the clock source attribute, which is routed with its polarity; a
// source given by the caller is routed as it is. The group stays empty unless the filter or its
// synchronization is enabled.
void tTimingExpert::configureFilteredRoute(const Wide& source, const Wide& destination, Status& status) {
  const Wide& start = source.empty() ? read(clockSource.source, status) : source;
  std::string group;
  if (read(filter.enable, status) || read(filter.syncEnable, status)) {
    group = planFilteredRoute(filter, start, destination, context, status);
    if (clockSource.canRoute(start, status)) filter.sourceTerminal = 0xFFFFFFFF;
  }
  if (source.empty()) return clockSource.configureRouteWithPolarity(destination, group, status);
  clockSource.routeToDestination(source, destination, modifier::asIs, group, status);
}

void tTimingExpert::programFilterLine(tTriggerExpert& trigger, u32 line, Status& status) {
  if (!filterLines || status.isFatal()) return;
  if (const auto specification = trigger.specifyFilterLine(line, status)) {
    return filterLines->program(*specification, status);
  }
  // A trigger may lack a specification only if its type is none. Its line is then given back.
  if (read(trigger.type, status) != value::none) return raise(status, {code::internalInconsistency, kSource});
  filterLines->release(line, status);
}

// Programs the line of the clock source and then calls finish, which programFilterLine leaves to
// this method.
void tTimingExpert::buildTriggerFilterLineSpecification(Status& status) {
  if (!filterLines || status.isFatal()) return;
  filterLines->program(filter.specify(&clockSource.source, filterLine), status);
  filterLines->finish(status);
}

void tTimingExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  // Goes from the timebase output to the clock source. Uncommit must keep the exact reverse, so
  // that the clock source's route is listed for removal before what feeds it.
  if (timebaseOutput) timebaseOutput->addCommitControlOperations(list, status);
  if (referenceClock) referenceClock->addCommitControlOperations(list, status);
  if (timebase) timebase->addCommitControlOperations(list, status);
  clockSource.addCommitControlOperations(list, status);
}
void tTimingExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  clockSource.addUncommitControlOperations(list, status);
  if (timebase) timebase->addUncommitControlOperations(list, status);
  if (referenceClock) referenceClock->addUncommitControlOperations(list, status);
  if (timebaseOutput) timebaseOutput->addUncommitControlOperations(list, status);
}
void tTimingExpert::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  // Routes need nothing at start; only the reference clock may have operations of its own here.
  if (referenceClock) referenceClock->addStartControlOperations(list, status);
}
void tTimingExpert::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  if (referenceClock) referenceClock->addStopControlOperations(list, status);
}
}  // namespace nOSTRAX100
