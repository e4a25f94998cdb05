/*
 * Settles the source and rate of the reference clock, then routes the source and selects the
 * loop's setting for that rate. A commit has to run settleRate before route, since route reads the
 * rate that settleRate put in force. Derived classes use the same steps with their own table of
 * sources.
 */
#include "qxmiox/timing/referenceClock.h"

#include <algorithm>

#include "foundation/reportItems.h"
#include "qxmiox/timing/rounding.h"
#include "qxmiox/timing/sourceChoice.h"
#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr f64 kOnboardRate = 10e6;  // Hz
constexpr tReferenceClocks::tSource kSources[] = {{terminal::pxiClk10, kOnboardRate, 149},
                                                  {terminal::refClock10MHz, kOnboardRate, 149},
                                                  {terminal::refClock20MHz, 20e6, 158}};
constexpr tReferenceClocks kClocks{
    .file = "tRefClkSubExpert", .onboardLine = 138, .known = kSources, .externalLine = 167};
}  // namespace

tRefClkSubExpert::tRefClkSubExpert(const tRouteContext& context, const nOSTRALP100::tTimebaseCaps& caps, Status& status)
    : context(context), caps(caps) {
  if (status.isFatal()) return;
  context.attributes->registerAttribute(rate, status);
  rateRoute.initialize(context, status);
  input.initialize(context, status);
}

void tRefClkSubExpert::commitReferenceClock(Status& status) {
  const bool hasReference = settleRate(kClocks, status);
  route(hasReference, status);
}

// The value in force may be a stand-in for the onboard clock, from an earlier commit.
bool tRefClkSubExpert::isSource(std::u16string_view terminal, Status& status) const {
  return context.terminals->isSameTerminal(input.source.desired, Wide(terminal), context.device, status) != 0;
}
// A task that names no source is thus treated as one that asks for the onboard clock.
bool tRefClkSubExpert::isOnboardClock() const {
  return input.source.desired.empty() || input.source.desired == u"OnboardClock";
}
bool tRefClkSubExpert::isUnroutedExternalSource(Status& status) {
  return !isOnboardClock() && !isSource(terminal::none, status);
}

bool tRefClkSubExpert::settleRate(const tReferenceClocks& clocks, Status& status) {
  // A fatal status also gives false. That does not release the rate setting, because route returns
  // before it gets there.
  if (isSource(terminal::none, status) || status.isFatal()) return false;
  if (isOnboardClock()) {
    requireRate(kOnboardRate, {code::referenceClockRateWrong, clocks.file, clocks.onboardLine}, status);
    // Only the value in force changes. The tests look at the wanted name, so the next commit takes
    // this branch again.
    replaceSource(input, terminal::refClock10MHz, status);
    return true;
  }
  for (const auto& source : clocks.known) {
    if (!isSource(source.terminal, status)) continue;
    requireRate(source.rate, {code::referenceClockRateWrong, clocks.file, source.line}, status);
    return true;
  }
  // Nobody but the user can know the rate of any other terminal.
  if (isSet(rate)) return true;
  // Done before the report, which shows the rate in force.
  rate.setValue(0, status);
  reportConflict({code::externalReferenceNeedsRate, clocks.file, clocks.externalLine}, status);
  return true;
}

void tRefClkSubExpert::requireRate(f64 actual, const tError& error, Status& status) {
  // If the user wants 20 MHz from the onboard clock, this reports a conflict and 10 MHz is in
  // force afterwards. The report must come before the assignment, as it shows the old value in
  // force.
  if (isUserSet(rate) && !near(rate.desired, actual, kRateTolerance)) reportConflict(error, status);
  rate.coerced = actual;  // after an error, too
}

void tRefClkSubExpert::reportConflict(const tError& error, Status& status) {
  raise(status, error, conflictItems(input.source.id, input.source.desired), conflictItems(rate.id, rate.coerced));
}

void tRefClkSubExpert::route(bool hasReference, Status& status) {
  // The source is routed in either case; hasReference decides only about the rate setting.
  input.configureRoute(Wide(terminal::refClockInternal), modifier::asIs, {}, status);
  const f64 current = read(rate, status);
  if (status.isFatal()) return;
  const auto matches = [=](const auto& known) { return near(known.rate, current, kRateTolerance); };
  const auto known = std::ranges::find_if(caps.referenceRates, matches);
  // The loop has settings only for the rates in the capability record. For another rate, such as
  // 13 MHz where only 10 and 20 MHz are listed, an earlier setting is released.
  if (!hasReference || known == caps.referenceRates.end()) return rateRoute.releaseRoute(status);
  rateRoute.routeToDestination(Wide(known->name), Wide(terminal::refClockRateInternal), modifier::asIs, {}, status);
}

void tRefClkSubExpert::addCommitControlOperations(iItemAdder<Op>& list, Status& status) {
  // The rate setting is listed ahead of the source, and uncommit lists them in reverse.
  rateRoute.addCommitControlOperations(list, status);
  input.addCommitControlOperations(list, status);
}
void tRefClkSubExpert::addUncommitControlOperations(iItemAdder<Op>& list, Status& status) {
  input.addUncommitControlOperations(list, status);
  rateRoute.addUncommitControlOperations(list, status);
}
}  // namespace nOSTRAX100
