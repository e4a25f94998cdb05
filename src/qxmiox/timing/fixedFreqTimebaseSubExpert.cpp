// Timebases of the timing chip: a master of fixed frequency, and what is divided from it.
#include "foundation/reportItems.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/timing/rounding.h"
#include "qxmiox/timing/sourceChoice.h"
#include "qxmiox/timing/timebaseSubExpert.h"

namespace nOSTRAX100 {
namespace {
using nOSTRALP100::kMasterTimebase;

// Works in one of three ways at each commit: it releases the route, takes the first timebase in
// the list, or settles on one from the source and rate that the user set. getTimebaseRate then
// tells the timing expert what there is to divide, so it has to be called after the commit.
class tFixedFreqTimebaseSubExpert : public tTimebaseSubExpert {
 public:
  void initialize(const tRouteContext& given, const nOSTRALP100::tTimebaseCaps& givenCaps, Status& status) override {
    if (status.isFatal()) return;
    context = given;
    context.collector = nullptr;  // the timebase is the same for all timing engines
    caps = &givenCaps;
    context.attributes->registerAttribute(rate, status);
    route.initialize(context, status);
  }

  void commitTimebase(u32 defaultDivisor, const Wide& destination, bool usesMaster, bool releases,
                      Status& status) override {
    if (status.isFatal()) return;
    // Set before settle, which may turn it back to false for a source whose rate nobody gave.
    isRateKnown = !releases;
    if (releases) return route.releaseRoute(status);
    if (usesMaster) {
      use(0, status);
    } else {
      settle(defaultDivisor, status);
    }
    route.configureRouteWithPolarity(destination, {}, status);
  }

  f64k getTimebaseRate(Status& status) override {
    if (!isRateKnown || status.isFatal()) return {};
    return read(rate, status);
  }
  void addCommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    route.addCommitControlOperations(list, status);
  }
  void addUncommitControlOperations(iItemAdder<Op>& list, Status& status) override {
    route.addUncommitControlOperations(list, status);
  }

 private:
  // All choices go by what the user wants: the values in force are those of the last commit.
  void settle(u32 defaultDivisor, Status& status) {
    const Name wanted = route.source.desired;
    if (isSet(route.source)) {
      for (size_t i = 0; i < caps->names.size(); ++i) {
        if (!context.terminals->isSameTerminal(wanted, Wide(caps->names[i]), context.device, status)) continue;
        // A named timebase fixes the rate. If its divisor is 4, a set rate must be a quarter of
        // the master's or the two conflict.
        if (isSet(rate) && !near(rate.desired, kMasterTimebase / caps->divisors[i], kRateTolerance)) {
          return reportConflict(164, status);
        }
        return use(i, status);
      }
    }
    // A source that canRoute turns down is kept as the user named it. Its rate cannot be worked
    // out here, so it is known only if the user set it.
    if (!route.canRoute(wanted, status)) {
      replaceSource(route, wanted, status);
      isRateKnown = isSet(rate);
      return;
    }
    // Rounding is generous here: the master divided by 4.1 gives divisor 4, and use then puts
    // exactly a quarter of the master in force. A divisor that the device does not list is a
    // conflict.
    const u32 divisor = isSet(rate) ? roundToU32(kMasterTimebase / rate.desired) : defaultDivisor;
    const auto found = std::ranges::find(caps->divisors, divisor);
    if (found == caps->divisors.end()) return reportConflict(183, status);
    use(static_cast<size_t>(found - caps->divisors.begin()), status);
  }

  void use(size_t timebase, Status& status) {
    // Names and divisors are parallel lists, so one index must fit both.
    replaceSource(route, caps->names[timebase], status);
    rate.setValue(kMasterTimebase / caps->divisors[timebase], status);
  }

  void reportConflict(u32 line, Status& status) {
    raise(status, {code::timebaseRateConflict, "tFixedFreqTimebaseSubExpert", line},
          conflictItems(route.source.id, route.source.desired), conflictItems(rate.id, rate.desired));
  }

  tRouteContext context;
  const nOSTRALP100::tTimebaseCaps* caps = nullptr;
  tAttribute<f64> rate{attribute::timebaseRate};
  // False before the first commit and after a release, too; getTimebaseRate then returns no rate.
  bool isRateKnown = false;
  tEdgeInvertibleInputRouteExpert route{attribute::timebaseSource, attribute::timebaseEdge, true};
};

// createAs looks the class up by this string, so it must stay equal to the one in the capability
// record.
const nQXORB100::tClassImplementation registrations[]{
    registeredAbstract<tTimebaseSubExpert>("nOSTRAX100::tTimebaseSubExpert"),
    registered<tFixedFreqTimebaseSubExpert>("nOSTRAX100::tFixedFreqTimebaseSubExpert"),
};
}  // namespace
}  // namespace nOSTRAX100
