// Steps that the timing experts of the families combine.
#include "families/vondra/ranges.h"
#include "qxmiox/ai/timing/attributeOrder.h"
#include "tests/qxmiox/timing/fixture.h"

using namespace attribute;

// The using-declarations make these members of tTimingExpert public, so that a test can run one
// step at a time. Nothing is overridden: what runs is the code of tTimingExpert itself.
struct tOpenTimingExpert : tTimingExpert {
  using tTimingExpert::buildTriggerFilterLineSpecification, tTimingExpert::commitTimebase,
      tTimingExpert::commitTimebaseOutput, tTimingExpert::configureFilteredRoute, tTimingExpert::filterLines,
      tTimingExpert::getClockRate, tTimingExpert::map;
};
// The base class supplies the task, the module and the status that initialize() is given. As a
// base it is built before the expert and destroyed after it, so they outlast the expert.
struct tTimingBench : tClockBench {
  tOpenTimingExpert expert;

  explicit tTimingBench(std::string_view model = "PXIe-R812") : tClockBench(model) {
    expert.initialize(&task, configuration, *terminals, module->getGUID(), caps, kInputTimingAttributes,
                      u"ai/SampleClock", status);
    initVondraTimingAttributeRanges(expert.map, status);
    EXPECT_EQ(status.code, 0);
  }
  // Points the lookups of the bench at the map of the expert, so that a test changes the same
  // attributes that the expert reads.
  iAttribute* find(i32 id) override { return expert.map.getAttribute(id, status); }
};

TEST(TimingExpert, TakesTheTimebaseThatReachesRateAndDelay) {
  // A timebase serves when its rate divided by the wanted rate fits the divisor range. For 1000 Hz
  // and 16 bits, 100 MHz would need 100000, more than 65535, while 20 MHz needs 20000. A minute at
  // 100 MHz is 6e9 ticks, too many for 32 bits; at 20 MHz it is 1.2e9. A delay of 1e9 seconds fits
  // none of the three, and the slowest one is taken.
  const struct {
    f64 rate;
    f64k delayRate;
    tDivisorRange clock;
    const char16_t* timebase;
  } cases[] = {{1000, {}, {2, 0xFFFFFFFF}, u"100MHzTimebase"},
               {1000, 1 / 60.0, {2, 0xFFFFFFFF}, u"20MHzTimebase"},  // a delay of a minute
               {1000, 1 / 1e9, {2, 0xFFFFFFFF}, u"100kHzTimebase"},
               {1000, {}, {2, 65535}, u"20MHzTimebase"},  // a clock divider of 16 bits
               {10, {}, {2, 65535}, u"100kHzTimebase"},
               {10, 1e9, {2, 65535}, u"100kHzTimebase"}};  // what suits the rate comes first
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    tTimingBench t;
    t.set(sampleClockRate, test.rate);
    t.expert.commitTimebase(test.clock, test.delayRate, {2, 0xFFFFFFFF}, u"ai/SampleClockTimebase", false, t.status);
    EXPECT_EQ(t.status.code, 0);
    EXPECT_EQ(t.task.getSourceOf(u"ai/SampleClockTimebase"), test.timebase);
  }
  tTimingBench engine("PXIe-R845");  // its engine makes the sample clock
  engine.expert.commitTimebase({}, {}, {}, u"ai/SampleClockTimebase", false, engine.status);
  EXPECT_EQ(engine.status.code, code::notSupported);
}

TEST(TimingExpert, LetsOthersUseItsClocks) {
  tTimingBench t;
  // The terminal has its full name as soon as the expert is initialized; no commit is needed.
  EXPECT_EQ(t.at<Name>(sampleClockTerminal).coerced, u"/Dev1/ai/SampleClock");
  t.set(referenceClock10MHzOutputTerminals, std::vector<Name>{u"PFI3"});
  t.expert.commitTimebaseOutput(t.status);
  EXPECT_EQ(t.task.getSourceOf(u"/Dev1/PFI3"), u"10MHzRefClock");
  EXPECT_EQ(t.status.code, 0);
}

TEST(TimingExpert, KnowsTheRateOfNamedExternalClocks) {
  // A name that states a rate is compared with the wanted rate, whatever the case of its letters.
  // On a difference the status reports both, yet getClockRate() keeps to the 10 MHz that the user
  // set. With no rate set it gives 0 and the status stays 0.
  const struct {
    const char16_t* source;
    f64 wanted;  // 0: open
    std::string result;
    f64 rate;
  } cases[] = {
      {u"/Dev2/20MHzTimebase", 10e6,
       reported(code::timebaseNameAndRateDiffer, {{report::rate, 1e7}, {report::sourceText, "/Dev2/20MHzTimebase"}}),
       10e6},
      {u"/Dev2/10mhzRefClock", 10e6, "0", 10e6},
      {u"/Dev2/20MHzTimebase", 0, "0", 0},
      {u"PFI0", 123, "0", 123}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    tTimingBench t;
    t.setName(sampleClockSource, test.source);
    if (test.wanted) t.set(sampleClockRate, test.wanted);
    t.expert.commitTimebase({.smallest = 2}, {}, {}, u"ai/SampleClockTimebase", false, t.status);
    EXPECT_EQ(t.expert.getClockRate(t.status), test.rate);
    EXPECT_EQ(describe(t.status), test.result);
  }
}

struct tFilterLines : nQXTOLK3X100::iFilterLineManager {
  nQXTOLK3X100::tTriggerFilterLineSpecification last;
  bool isFinished = false;
  u32 allocateLine(Status&) override { return 0; }
  void program(const nQXTOLK3X100::tTriggerFilterLineSpecification& line, Status&) override { last = line; }
  void release(u32, Status&) override {}
  void finish(Status&) override { isFinished = true; }
  void addCommitControlOperations(iItemAdder<Op>&, Status&) override {}
  void addUncommitControlOperations(iItemAdder<Op>&, Status&) override {}
};

TEST(TimingExpert, FiltersTheClockInsideTheChipUnlessItsTerminalDoes) {
  constexpr u32 none = 0xFFFFFFFF;
  const struct {
    const char16_t* source;
    bool hasSource, hasDestination;
  } cases[] = {{u"PFI2", false, false}, {u"PXI_Trig0", true, true}, {u"OnboardClock", false, true}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    tTimingBench t;
    auto* lines = new tFilterLines;
    // The expert takes the object over; the raw pointer is for the checks below and holds until
    // the bench ends with this pass of the loop.
    t.expert.filterLines.reset(lines);
    t.set(sampleClockFilter, 1u);
    for (const char16_t* source : {u"PXI_Trig1", test.source}) {  // nothing stays of the first one
      t.setName(sampleClockSource, source);
      t.expert.configureFilteredRoute({}, u"ai/SampleClock", t.status);
    }
    t.expert.buildTriggerFilterLineSpecification(t.status);
    EXPECT_EQ(t.status.code, 0);
    EXPECT_TRUE(lines->isFinished);
    EXPECT_EQ(lines->last.source, t.find(sampleClockSource));
    EXPECT_EQ(lines->last.enable, t.find(sampleClockFilter));
    // The second enable has the id four above the first. Pointers are compared: the specification
    // refers to the attributes, not to copies of their values.
    EXPECT_EQ(lines->last.secondEnable, t.find(sampleClockFilter + 4));
    EXPECT_EQ(lines->last.sourceTerminal != none, test.hasSource);
    EXPECT_EQ(lines->last.destinationTerminal != none, test.hasDestination);
  }
}
