// The clock that a module's own clocks follow.

#include "qxmiox/timing/chipReferenceClock.h"
#include "tests/qxmiox/timing/fixture.h"

using namespace attribute;

// Holds the two reference clock attributes in a map that the clock reaches through its context. A
// test sets them as the user, commits, then reads the coerced rate from the map and the routes
// from the task's records.
template <class Clock>
struct tReferenceBench : tClockBench {
  tMRURouteSpecifierStrategyParamBlock block;
  tMIOAttributeMap map;
  std::vector<i32> ids{referenceClockRate, referenceClockSource};
  std::unique_ptr<Clock> clock;

  tReferenceBench() {
    map.initialize(&task, ids);
    const tRouteContext context{&task, terminals.get(), module->getGUID(), &block, &map};
    // Only this clock takes the task as a separate first argument. The branch not chosen is
    // discarded for each Clock, so neither class needs the other's constructor.
    if constexpr (std::is_same_v<Clock, tTOLK3RefClkSubExpert>) {
      clock = std::make_unique<Clock>(task, context, caps.timebase, status);
    } else {
      clock = std::make_unique<Clock>(context, caps.timebase, status);
    }
    // These are starting values, not the user's: PFI0 without a rate set is still expected to
    // fail, despite the 10 MHz here.
    at<f64>(referenceClockRate).initializeValues(10e6, status);
    at<Name>(referenceClockSource).initializeValues(u"None", status);
  }
  iAttribute* find(i32 id) override { return map.getAttribute(id, status); }
  std::string commit() {
    // A fresh status for each commit keeps the error of an earlier one out of the text that is
    // compared.
    Status own;
    map.restoreDesired(own);  // as a device does
    clock->commitReferenceClock(own);
    return describe(own);
  }
  bool hasLoop() {
    const auto isLoop = [](const auto& entry) { return entry.second.supervisor == "nQXTOLK3R100::tPLLSupervisor"; };
    return std::ranges::any_of(task.records, isLoop);
  }
};

// The order of the items matters, since the whole text is compared: first the source with its
// value, then the rate with its value.
std::string conflict(i32 code, const char* source, f64 rate) {
  return reported(code, {{report::attribute, referenceClockSource},
                         {report::conflictingValue, source},
                         {report::attribute, referenceClockRate},
                         {report::conflictingValue, rate}});
}

struct tReferenceCase {
  const char16_t* source;
  f64 wanted;  // 0: open
  std::string result;
  f64 rate;
  const char16_t *routed, *rateName;  // to the loop
  bool usesLoopRecord;
};

// Each row gets a new bench, so no route or record carries over from the row before. Both commits
// must give the same result, which shows that a commit neither trips over its own routes nor takes
// a coerced rate for the user's.
template <class Clock>
void check(std::span<const tReferenceCase> cases) {
  for (const tReferenceCase& test : cases) {
    SCOPED_TRACE(&test - cases.data());
    tReferenceBench<Clock> t;
    t.setName(referenceClockSource, test.source);
    if (test.wanted) t.set(referenceClockRate, test.wanted);
    for (int commits = 0; commits < 2; ++commits) {  // the second one finds what the first has left
      EXPECT_EQ(t.commit(), test.result);
      EXPECT_EQ(t.template at<f64>(referenceClockRate).coerced, test.rate);
      EXPECT_EQ(t.task.getSourceOf(u"RefClockInternal"), test.routed);
      EXPECT_EQ(t.task.getSourceOf(u"RefClockRateInternal"), test.rateName);
      EXPECT_EQ(t.hasLoop(), test.usesLoopRecord);
    }
  }
}

// An internal source brings its own rate, so OnboardClock with 20 MHz fails, coerces to 10 MHz and
// leaves no route. PFI0 has no rate of its own and needs the user's. At 5 MHz it is routed, but
// without a rate terminal, hence the empty name.
TEST(ReferenceClock, HasARateThatFitsItsSource) {
  const tReferenceCase cases[] = {
      {u"None", 5e6, "0", 5e6, u"None", u"", false},
      {u"OnboardClock", 0, "0", 10e6, u"10MHzRefClock", u"10MHzRefClockRate", false},
      {u"", 10e6, "0", 10e6, u"10MHzRefClock", u"10MHzRefClockRate", false},
      {u"OnboardClock", 20e6, conflict(code::referenceClockRateWrong, "OnboardClock", 2e7), 10e6, u"", u"", false},
      {u"PXI_Clk10", 0, "0", 10e6, u"PXI_Clk10", u"10MHzRefClockRate", false},
      {u"/Dev1/20MHzRefClock", 0, "0", 20e6, u"/Dev1/20MHzRefClock", u"20MHzRefClockRate", false},
      {u"PFI0", 20e6, "0", 20e6, u"PFI0", u"20MHzRefClockRate", false},
      {u"PFI0", 5e6, "0", 5e6, u"PFI0", u"", false},
      {u"PFI0", 0, conflict(code::externalReferenceNeedsRate, "PFI0", 0), 0, u"", u"", false},
  };
  check<tRefClkSubExpert>(cases);
}

TEST(ReferenceClock, TakesUpTheUsersRateAgain) {
  tReferenceBench<tRefClkSubExpert> t;
  t.set(referenceClockRate, 20e6);
  t.setName(referenceClockSource, u"PXI_Clk10");
  // describe() puts the code first, so the seven characters hold the code alone and the report
  // items are left out of the comparison.
  EXPECT_EQ(t.commit().substr(0, 7), reported(code::referenceClockRateWrong));
  t.setName(referenceClockSource, u"PFI0");
  EXPECT_EQ(t.commit(), "0");
  // The failed commit must not overwrite the wish for 20 MHz, although PXI_Clk10 runs at 10 MHz.
  EXPECT_EQ(t.task.getSourceOf(u"RefClockRateInternal"), u"20MHzRefClockRate");
}

TEST(ReferenceClock, OfTheTimingChipHasARecordWhileItIsExternal) {
  const tReferenceCase cases[] = {
      {u"None", 5e6, "0", 5e6, u"None", u"", false},
      {u"OnboardClock", 0, "0", 10e6, u"10MHzRefClock", u"10MHzRefClockRate", false},
      {u"OnboardClock", 20e6, conflict(code::referenceClockRateWrong, "OnboardClock", 2e7), 10e6, u"", u"", false},
      {u"PXI_Clk10", 0,
       reported(code::referenceClockNotAccepted,
                {{report::attribute, attribute::referenceClockSource}, {report::requestedValue, "PXI_Clk10"}}),
       10e6, u"", u"", false},
      {u"PXIe_Clk100", 0, "0", 100e6, u"PXIe_Clk100", u"100MHzRefClockRate", true},
      {u"PFI0", 20e6, "0", 20e6, u"PFI0", u"20MHzRefClockRate", true},
      {u"PFI0", 0, conflict(code::externalReferenceNeedsRate, "PFI0", 0), 0, u"", u"", false},
  };
  check<tTOLK3RefClkSubExpert>(cases);

  tReferenceBench<tTOLK3RefClkSubExpert> t;
  // The list is new on every call, so the count covers one start only.
  const auto countStarts = [&t] {
    tOperations list;
    t.clock->addStartControlOperations(list, t.status);
    return list.all.size();
  };
  t.setName(referenceClockSource, u"PXIe_Clk100");
  EXPECT_EQ(t.commit(), "0");
  EXPECT_EQ(countStarts(), 1u);
  t.setName(referenceClockSource, u"None");
  EXPECT_EQ(t.commit(), "0");
  // Going back to None has to undo what the external source set up: the start operation, the loop
  // record and the rate route.
  EXPECT_EQ(countStarts(), 0u);
  EXPECT_FALSE(t.hasLoop());
  EXPECT_EQ(t.task.getSourceOf(u"RefClockRateInternal"), u"");
  // The user set no rate, so it falls back from the 100 MHz of PXIe_Clk100 to the initial 10 MHz.
  EXPECT_EQ(t.at<f64>(referenceClockRate).coerced, 10e6) << "not that of the last source";
}
