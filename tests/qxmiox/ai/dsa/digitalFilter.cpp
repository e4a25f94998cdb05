// The choice of a channel's digital filter.
#include "qxmiox/ai/dsa/digitalFilter.h"

#include "tests/qxmiox/ai/dsa/fixture.h"

namespace {
// The design at 20 differs in order from its neighbours, so the order shows whether it was really
// taken over with the cutoff.
constexpr tFilterDesign buffered[] = {{.cutoff = 0, .order = 4},    {.cutoff = 2, .order = 4},
                                      {.cutoff = 20, .order = 2},   {.cutoff = 200, .order = 4},
                                      {.cutoff = 1000, .order = 4}, {.cutoff = 2000, .order = 4}};
constexpr tFilterDesign single[] = {{.cutoff = 100, .order = 6}};
constexpr tFilterTable bufferedTable{buffered, 0}, singleTable{single, 100};

struct tFilter : tResamplingDSA_AIDigitalFilterSubExpert {
  using tBase = tResamplingDSA_AIDigitalFilterSubExpert;
  // Null stands for an engine without filters for single-point sampling.
  explicit tFilter(const tFilterTable* singlePoint = &singleTable) : tBase(singlePoint, &bufferedTable) {}
  using tBase::cutoff, tBase::enable, tBase::order, tBase::design;

  // The engine must be in place before the commit, because the sample mode decides which of the
  // two tables is used. The result is the described status, "0" on success.
  std::string choose(tResamplingDSABaseTimingExpert* engine) {
    timing = engine;
    Status status;
    commit(status);
    return describe(status);
  }
  // The value takes no part in deducing T, so an integer such as 1000 can be given for an f64
  // attribute.
  template <class T>
  void set(tAttribute<T>& a, std::type_identity_t<T> value) {
    Status status;
    a.setValue(kUser, value, status);
  }
};

struct tDigitalFilter : testing::Test {
  tResamplingTask task{"PXIe-R572"};
  tFilter filter;
  std::string choose() { return filter.choose(task.expert.getTimingExpert()); }
};
}  // namespace

// A cutoff must lie close to one the table has: 19.5 is taken as 20, but 21 is refused and not
// raised to 200. The error lists the whole table.
TEST_F(tDigitalFilter, IsTheOneWithTheWantedCutoff) {
  EXPECT_EQ(choose(), "0");
  // Compares addresses, as the design points into the table and is no copy.
  EXPECT_EQ(filter.design, &buffered[0]);
  filter.set(filter.cutoff, 19.5);
  EXPECT_EQ(choose(), "0");
  EXPECT_EQ(filter.cutoff.coerced, 20);
  EXPECT_EQ(filter.order.coerced, 2u);
  filter.set(filter.cutoff, 21.0);
  EXPECT_EQ(choose(), reported(code::valueOutOfRange, {{report::attribute, attribute::digitalFilterCutoffFrequency},
                                                       {report::requestedValue, 21},
                                                       {report::allowedValues, 0, 2, 20, 200, 1000, 2000}}));
  EXPECT_EQ(filter.choose(nullptr), reported(code::wrongClass));
}

// The mode is set on a task with sample-clock timing. In this mode the filter cannot be switched
// off, and the error names both the enable attribute and the mode that demands it.
TEST_F(tDigitalFilter, SinglePointHasItsOwn) {
  Status status;
  task.setTiming(attribute::sampleTimingType, value::sampleClock);
  task.timing<i32>(attribute::sampleMode).setValue(value::hardwareTimedSinglePoint, status);
  EXPECT_EQ(choose(), "0");
  EXPECT_EQ(filter.design, single);
  filter.set(filter.enable, 0);
  EXPECT_EQ(choose(), reported(code::valueOutOfRange, {{report::relatedAttribute, attribute::digitalFilterEnable},
                                                       {report::requestedValue, 0},
                                                       {report::neededValue, 1},
                                                       {report::attribute, attribute::sampleMode},
                                                       {report::value, value::hardwareTimedSinglePoint}}));
  // Without a table for this mode there is nothing to choose from, whatever the wishes.
  tFilter other(nullptr);
  EXPECT_EQ(other.choose(task.expert.getTimingExpert()), reported(code::notSupported));
}

// The comparison starts from the wishes of the channel that is asked: having none, it accepts the
// 2000 of the other, but its own 1000 then conflicts and is the value reported. No commit is
// needed for this.
TEST_F(tDigitalFilter, IsTheSameOnAllChannels) {
  tFilter other;
  Status status;
  other.set(other.cutoff, 2000);
  filter.checkSameFilterSettings(other, status);  // it has no wish
  EXPECT_EQ(status.code, 0);
  filter.set(filter.cutoff, 1000);
  filter.checkSameFilterSettings(other, status);
  EXPECT_EQ(describe(status),
            reported(code::settingsDiffer,
                     {{report::attribute, attribute::digitalFilterCutoffFrequency}, {report::value, 1000}}));
}
