/*
 * Settles the reference clock of modules whose timing chip has the loop, and keeps the loop's
 * settings in step with it. Commit lets the base class settle the rate and route the source, and
 * only then commits or removes the settings. Start and stop add the operations of those settings
 * to the task's lists.
 */
#include "qxmiox/timing/chipReferenceClock.h"

#include "registration/terminalNames.h"

namespace nOSTRAX100 {
namespace {
constexpr std::string_view kFile = "qxmiox/tolk3/tTOLK3RefClkSubExpert";
constexpr tReferenceClocks::tSource kSources[] = {{terminal::refClock10MHz, 10e6, 134},
                                                  {terminal::pxieClk100, 100e6, 142}};
constexpr tReferenceClocks kClocks{.file = kFile, .onboardLine = 113, .known = kSources, .externalLine = 150};
}  // namespace

tTOLK3RefClkSubExpert::tTOLK3RefClkSubExpert(iTaskFacade& store, const tRouteContext& context,
                                             const nOSTRALP100::tTimebaseCaps& caps, Status& status)
    : tRefClkSubExpert(context, caps, status) {
  loop.bind(store, eEnvironment::deviceSide, nQXTOLK3R100::nSupervisorNames::kPLLSupervisor, status);
  loop.record.identifier = {context.device, nQXTOLK3R100::nResourceNames::kPLLResource, 0};
}

void tTOLK3RefClkSubExpert::commitReferenceClock(Status& status) {
  if (isSource(terminal::pxiClk10, status)) {
    // raise does not leave the method. The steps below still run, and the fatal test after route
    // ends the commit.
    raise(status, {code::referenceClockNotAccepted, kFile, 128}, property(report::attribute, input.source.id),
          item(report::requestedValue, Wide(input.source.desired)));
  }
  const bool hasReference = settleRate(kClocks, status);
  route(hasReference, status);
  // After a fatal error the settings are neither committed nor removed.
  if (status.isFatal()) return;
  // The 100 MHz clock of the table counts as external too, though its rate is known. Only the
  // onboard clock and no source lead to the removal.
  if (isUnroutedExternalSource(status)) return loop.commit(status);
  loop.remove(status);
}

void tTOLK3RefClkSubExpert::addStartControlOperations(iItemAdder<Op>& list, Status& status) {
  if (status.isNotFatal()) loop.addOperation(list, action::start, status);
}
void tTOLK3RefClkSubExpert::addStopControlOperations(iItemAdder<Op>& list, Status& status) {
  if (status.isNotFatal()) loop.addOperation(list, action::stop, status);
}
}  // namespace nOSTRAX100
