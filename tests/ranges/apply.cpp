// How a table treats attributes, observers and errors.
#include <ctime>

#include "families/corvik/ranges.h"
#include "families/orlin/ranges.h"
#include "families/vondra/ranges.h"
#include "qxmiox/attributes.h"
#include "ranges/rows.h"
#include "tests/ranges/attributes.h"

using namespace nQXMEL200;

// Counts the allocations of the whole program, including those of the test framework, so only the
// difference between two readings means anything. The standard array form of new ends up here too.
static std::size_t allocations = 0;
void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// The memory comes from malloc, so both forms of delete have to be replaced along with new and
// hand it back to free.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

// The order of the rows matters to the tests: what happens at row 2 shows whether row 3 is still
// reached and whether row 1 keeps its values.
static constexpr ranges::tRow threeRows[] = {{1, 7u}, {2, 0.5, ranges::any}, {3, u"PFI0"}};
static constexpr tRangeTable three{{threeRows}};

TEST(RangeTable, skipsAttributesThatTheExpertLacks) {
  tTestAttributes attributes(three);
  // The provider now returns null for id 2 and leaves the status alone. The table takes this as a
  // gap, not as an error, and goes on to row 3.
  attributes.all.erase(2);
  Status status;
  three(attributes, status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(attributes.at<Name>(3).coerced, u"PFI0");
}

TEST(RangeTable, endsAtAnAttributeOfAnotherKind) {
  tTestAttributes attributes(three);
  // Row 2 holds an f64, so the u64 attribute does not fit. The table stops there without undoing
  // row 1: a caller that gets an error has to expect a partly filled set.
  attributes.all[2] = std::make_unique<tAttribute<u64>>(2);
  Status status;
  three(attributes, status);
  EXPECT_EQ(status.code, code::wrongClass);
  EXPECT_EQ(attributes.at<u32>(1).coerced, 7u);
  EXPECT_EQ(attributes.at<u64>(2).valueState, kNever);
  EXPECT_EQ(attributes.at<Name>(3).valueState, kNever);
}

TEST(RangeTable, doesNothingAfterAnError) {
  tTestAttributes attributes(three);
  Status status;
  status.code = code::notFound;
  three(attributes, status);
  EXPECT_EQ(status.code, code::notFound);
  EXPECT_EQ(attributes.at<u32>(1).valueState, kNever);
}

TEST(RangeTable, fillsEnumeratedAndObservableAttributes) {
  enum tMode : i32 {};
  // The rows hold plain i32 values. They also fit the enumerated and the observable attribute,
  // because both can be reached as tAttribute<i32>.
  static constexpr ranges::tRow rows[] = {{1, 5}, {2, 6}};
  tTestAttributes attributes;
  attributes.all[1] = std::make_unique<tAttributeEnum<tMode>>(1);
  attributes.all[2] = std::make_unique<tAttributeObservable<i32>>(2);
  Status status;
  tRangeTable{{rows}}(attributes, status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(attributes.at<i32>(1).coerced, 5);
  EXPECT_EQ(attributes.at<i32>(2).coerced, 6);
}

// Makes the hidden channel whose name it finds, as the auto-zero part of a Corvik channel does.
struct tAutoZeroObserver : iAttributeObserver {
  tTestAttributes& attributes;
  u32 stateBefore = 99;
  explicit tAutoZeroObserver(tTestAttributes& attributes) : attributes(attributes) {}
  // Runs while the mode changes, with the attribute as it was and as it will be. For the mode
  // everySample it copies the name of the reference to the hidden channel, and without a name it
  // sets an error, which makes the change fail. Other modes pass without effect.
  void attributeChanged(iAttribute& before, iAttribute& after, Status& status) override {
    stateBefore = dynamic_cast<tAttributeObservable<i32>&>(before).valueState;
    if (dynamic_cast<tAttribute<i32>&>(after).coerced != value::everySample) return;
    const Name name = attributes.at<Name>(attribute::autoZeroReference).coerced;
    if (name.empty()) return status.mergeCode(code::notSupported), void();
    attributes.at<Name>(attribute::autoZeroChannel).setValue(kExpert, name, status);
  }
};

struct tCorvikChannel : ::testing::Test {
  tTestAttributes attributes{initCorvikChannelAttributeRanges};
  tAutoZeroObserver observer{attributes};
  // The map takes ownership below; the raw pointer stays for access to the members of the
  // observable type and is valid as long as the entry is not replaced.
  tAttributeObservable<i32>* autoZero = new tAttributeObservable<i32>(attribute::autoZeroMode);
  Status status;
  tCorvikChannel() {
    autoZero->observer = &observer;
    attributes.all[attribute::autoZeroMode].reset(autoZero);
    attributes.all[attribute::autoZeroReference] = std::make_unique<tAttribute<Name>>(attribute::autoZeroReference);
  }
};

// The table fills the mode, this calls the observer, and the observer names the hidden channel.
// The table has a row for that channel as well, which must not overwrite the name just set.
TEST_F(tCorvikChannel, keepsTheHiddenChannelThatTheDefaultCreates) {
  initStringAttribute(attributes, attribute::autoZeroReference, u"_aignd_vs_aignd1", status);
  initCorvikChannelAttributeRanges(attributes, status);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(observer.stateBefore, kNever);
  EXPECT_EQ(attributes.at<Name>(attribute::autoZeroChannel).coerced, u"_aignd_vs_aignd1");
}

// The reference has no name here, so the observer refuses the default. The attribute must then
// look untouched: no state, value or range of the refused row may remain, while its observer stays
// connected.
TEST_F(tCorvikChannel, leavesTheModeAloneThatItsObserverRefuses) {
  initCorvikChannelAttributeRanges(attributes, status);
  EXPECT_EQ(status.code, code::notSupported);
  EXPECT_EQ(autoZero->valueState, kNever);
  EXPECT_EQ(autoZero->coerced, 0);
  EXPECT_EQ(autoZero->observer, &observer);
  EXPECT_EQ(autoZero->range, nullptr);
}

TEST(RangeTable, allocatesForTheValuesAlone) {
  tTestAttributes attributes(initVondraChannelAttributeRanges);
  Status status;
  const std::size_t before = allocations;
  initVondraChannelAttributeRanges(attributes, status);
  // Each of the three values owns a copy of the 17 characters. Numbers, states and the pointers to
  // valid values need no memory of their own.
  EXPECT_EQ(allocations - before, 3u);  // default, desired and coerced "_external_channel"
  EXPECT_EQ(status.code, 0);
}

// The map knows just two ids, so the other rows of the table are passed over. The count starts
// after the filling and covers both the lookup in the map and the reading; a string returned as a
// copy would show up in it.
TEST(RangeTable, filledAttributesAreReadWithoutAllocation) {
  using namespace nOSTRAX100;
  constexpr i32 ids[] = {attribute::inputMaximum, attribute::inputSource};
  tAttribute<f64> maximum{ids[0]};
  tAttribute<Name> source{ids[1]};
  tMIOAttributeMap map;
  map.initialize(nullptr, ids);
  Status status;
  map.registerAttributes(status, maximum, source);
  initVondraChannelAttributeRanges(map, status);
  const std::size_t before = allocations;
  EXPECT_GT(read(dynamic_cast<tAttribute<f64>&>(*map.getAttribute(ids[0], status)), status), 0);
  EXPECT_EQ(read(dynamic_cast<tAttribute<Name>&>(*map.getAttribute(ids[1], status)), status).size(), 17u);
  EXPECT_EQ(allocations, before);
  EXPECT_EQ(status.code, 0);
}

TEST(RangeTable, fillsTheLargestChannelInMicroseconds) {
  // One run is too short for the resolution of clock, so the mean of many is taken: at 1000000
  // ticks per second, 20000 ticks for 1000 runs are 20 microseconds each.
  constexpr int runs = 1000;
  tTestAttributes attributes(initOrlinChannelAttributeRanges);
  Status status;
  const std::clock_t start = std::clock();  // counts no time of other programs
  for (int i = 0; i < runs; ++i) initOrlinChannelAttributeRanges(attributes, status);
  const f64 microseconds = 1e6 * static_cast<f64>(std::clock() - start) / CLOCKS_PER_SEC / runs;
  std::printf("%zu attributes in %.2f us\n", attributes.all.size(), microseconds);
  EXPECT_LT(microseconds, 500);  // in an unoptimized build
}
