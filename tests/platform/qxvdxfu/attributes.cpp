// Attributes: defaults, wishes, valid values and observers.
#include "platform/qxvdxfu/attributes.h"

#include <gtest/gtest.h>

#include "platform/names.h"
#include "platform/qxmdbgu/description.h"
#include "platform/qxvdxfu/experts.h"
#include "platform/qxvdxfu/ranges.h"

using namespace nQXMEL200;

namespace {
// Exercises attributes and value ranges in memory, with small implementations of the three
// interfaces an attribute talks to. The owner answers from two plain fields, the committal
// strategy counts its calls and reports a chosen code, and the observer keeps the desired values
// it was shown. The attribute tests set these fields first, then change a value and check what is
// desired, what is in force and which state is left. The range tests run through put, which ties a
// range record to a fresh attribute, and keys, which lists what the error description holds.
struct tOwner : iTaskFacade {
  u32 locked = 0, ready = 1;
  u32 isLocked(Status&) override { return locked; }
  u32 isRuntimeReady(Status&) override { return ready; }
  u32 reservePrimitiveID(Status&) override { return 0; }
  void releasePrimitiveID(u32, Status&) override {}
  void addPrimitive(const Record&, std::string_view, const Env&, Status&) override {}
  void removePrimitive(u32, const Env&, Status&) override {}
  void updatePrimitive(const Record&, const Env&, u32, Status&) override {}
  void control(const Op&, Block*, Block*, Status&) override {}
  void addCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}
  void removeCalibrationStep(nQXMAS100::iCalibrationStep*, Status&) override {}
};
// The return value and the merged code are set apart, so a test can let a commit fail although it
// answers 1.
struct tCommittal : iAttributeCommittalStrategy {
  u32 answer = 0, calls = 0;
  i32 code = 0;
  u32 commit(iAttribute&, Status& status) override {
    ++calls;
    status.mergeCode(code);
    return answer;
  }
};
struct tObserver : iAttributeObserver {
  i32 before = 0, after = 0, code = 0;
  void attributeChanged(iAttribute& old, iAttribute& now, Status& status) override {
    // The reference casts throw std::bad_cast for another attribute type, so this observer fits
    // tAttributeObservable<i32> only.
    before = dynamic_cast<tAttributeObservable<i32>&>(old).desired;
    after = dynamic_cast<tAttributeObservable<i32>&>(now).desired;
    status.mergeCode(code);
  }
};
}  // namespace

TEST(Attributes, StatesAndValues) {
  Status status;
  tAttribute<i32> a{attribute::sampleMode};
  EXPECT_EQ(a.valueState, kNever);
  a.initializeValues(value::finite, status);
  // Neither the value nor the state differs from what initializeValues left, and that counts as no
  // change.
  EXPECT_FALSE(a.setValue(kDefault, value::finite, status));
  EXPECT_TRUE(a.setValue(kUser, value::finite, status));  // the same value, now the user's
  EXPECT_EQ(a.valueState, kUser);
  a.verified = 1;
  // Without a state the call moves only the coerced value. The desired value and the verified mark
  // stay, as the checks below show.
  EXPECT_TRUE(a.setValue(value::continuous, status));  // in force, not asked for
  EXPECT_FALSE(a.setValue(value::continuous, status));
  EXPECT_EQ(a.desired, value::finite);
  EXPECT_EQ(a.verified, 1u);
  // A reset also drops the verified mark, unlike the coerced-only change above.
  a.resetToDefault(status);
  EXPECT_EQ(a.coerced, value::finite);
  EXPECT_EQ(a.valueState, kDefault);
  EXPECT_EQ(a.verified, 0u);
  EXPECT_EQ(status.code, 0);
}

TEST(Attributes, LockedOwnerTakesOnlyCommittedAttributes) {
  Status status;
  tOwner owner;
  tCommittal committal;
  tAttribute<f64> a{attribute::sampleClockRate};
  a.initializeValues(1000, status);
  // There is no committal strategy yet, so the locked owner refuses the change: 1000 stays and the
  // status carries a description.
  a.owner = &owner, owner.locked = 1;
  EXPECT_EQ(a.setValueAndCommit(kUser, 10, status), 0u);
  EXPECT_EQ(status.code, code::attributeLocked);
  EXPECT_EQ(a.desired, 1000);
  ASSERT_NE(status.getDescription(), nullptr);

  status.clear();
  a.committal = &committal;
  EXPECT_EQ(a.setValueAndCommit(kUser, 10, status), 0u);  // in force at once
  EXPECT_EQ(a.coerced, 10);

  // committal.answer is still 0, so the 1 returned next comes from the attribute itself. After two
  // accepted sets the strategy has been called once: a set made while the owner is not ready waits
  // for a later commit.
  owner.ready = 0;
  EXPECT_EQ(a.setValueAndCommit(kUser, 20, status), 1u);  // the next commit has to bring it
  EXPECT_EQ(a.coerced, 20);
  EXPECT_EQ(committal.calls, 1u);

  // The strategy now reports an error, and the reset has to be undone as a whole: 20 stays
  // desired, in force and marked as the user's.
  owner.ready = 1, committal.code = code::attributeLocked;
  a.resetToDefault(status);
  EXPECT_EQ(status.code, code::attributeLocked);
  EXPECT_TRUE(a.desired == 20 && a.coerced == 20 && a.valueState == kUser);
}

TEST(Attributes, FailedCommitPutsEverythingBack) {
  tCommittal committal;
  tObserver observer;
  // One side fails in each case and the other reports 0, so the sum checked below is the code of
  // the one that failed.
  const struct { i32 committalCode, observerCode; } cases[]{{code::noValue, 0}, {0, code::notSupported}};
  for (const auto& [committalCode, observerCode] : cases) {
    SCOPED_TRACE(committalCode);
    Status status;
    tAttributeObservable<i32> a{attribute::autoZeroMode};
    a.initializeValues(value::none, status);
    // verified starts at 1 so that the last check can tell a restored mark from one that was
    // merely cleared.
    a.verified = 1, a.committal = &committal, a.observer = &observer;
    // With answer at 1, a returned 0 shows that an error outweighs what the strategy answers.
    committal.code = committalCode, committal.answer = 1, observer.code = observerCode;
    EXPECT_EQ(a.setValueAndCommit(kUser, value::once, status), 0u);
    EXPECT_EQ(status.code, committalCode + observerCode);
    // This holds in the case where the commit fails too, so the observer hears of the change
    // either way, with the old value in one attribute and the new one in the other.
    EXPECT_EQ(observer.before, value::none);
    EXPECT_EQ(observer.after, value::once);
    EXPECT_TRUE(a.desired == value::none && a.coerced == value::none && a.valueState == kDefault && a.verified == 1);
  }
}

TEST(Attributes, UserValuesTravel) {
  Status status;
  tAttribute<std::vector<Name>> names{1}, copy{1}, unset{2};
  names.setValue(kUser, {u"Dev1/ai0", u"Dev1/ai1"}, status);
  // An initial value is a default and not the user's, so the export below writes nothing for it.
  unset.initializeValues({u"x"}, status);
  std::vector<std::byte> bytes;
  nQXORB100::tArrayObjectWriter writer(bytes);
  unset.exportUserDesiredValue(writer, status);
  EXPECT_TRUE(bytes.empty());
  names.exportUserDesiredValue(writer, status);
  nQXORB100::tArrayObjectReader reader(bytes);
  // The export puts the attribute's number, here 1, before the value. The caller reads it first,
  // and the import takes just the rest, which leaves no bytes over.
  EXPECT_EQ(reader.readI32(status.code), 1);
  copy.importUserDesiredValue(reader, status);
  EXPECT_EQ(copy.coerced, names.coerced);
  EXPECT_EQ(copy.valueState, kUser);
  EXPECT_EQ(reader.bytesLeft(), 0u);
  EXPECT_EQ(status.code, 0);
}

namespace {
std::vector<i32> keys(Status& status) {
  std::vector<i32> found;
  // A status without a description, or with one of another class, gives a null pointer here and so
  // an empty list.
  auto* description = dynamic_cast<nQXMDBG100::tStatus2Description*>(status.getDescription());
  if (description)
    for (const auto& entry : description->getEntries()) found.push_back(entry.number);
  return found;
}

// Sets the value and answers what comes into force; an error answers the default, 0.
template <class T, class R>
T put(const R& record, const T& value, Status& status) {
  tAttribute<T> a{attribute::inputRangeHigh};
  // The attribute keeps the address of the record, which therefore has to outlive it. The range
  // must be in place before setValue, which checks against it.
  a.range = tRangeFactory::getRangeInstancePtr(record, status), a.rangeRecord = &record;
  a.setValue(kUser, value, status);
  return a.coerced;
}
}  // namespace

TEST(Ranges, Coerce) {
  constexpr f64 listed[]{1, 10, 5, 0.1};
  // The last argument picks how an unlisted value is coerced. For 3, plain refuses, down takes 1
  // and up takes 5, the nearest listed value on that side although the list is not sorted.
  const tDiscreteRangeFlyweight<f64> plain{listed, 4}, down{listed, 4, 0, 1}, up{listed, 4, 0, 2};
  const tContinuousRangeFlyweight<f64> continuous{-1, 1};
  const tIntervalRangeFlyweight<f64> interval{0, 1, 0.4};
  constexpr f64 nan = std::numeric_limits<f64>::quiet_NaN();
  // The records have different types, and the lambda hides that behind one function signature. It
  // holds the record by reference, which works because the records live as long as the test.
  const auto into = [](const auto& record) { return [&record](f64 v, Status& s) { return put(record, v, s); }; };
  // The order counts, since keys returns the entries in the order of the description, with the
  // upper bound ahead of the lower.
  const std::vector<i32> bounds{report::attribute, report::requestedValue, report::upperBound, report::lowerBound},
      list{report::attribute, report::requestedValue, report::allowedValues};
  // The interval starts at 0 with steps of 0.4: 0.2 is half a step and goes up to 0.4, 0.9 is 2.25
  // steps and goes back to 0.8, and 1 stays the upper bound instead of becoming 1.2. The first
  // case lies within rounding error of 0.1 and comes out as exactly 0.1.
  const struct {
    std::function<f64(f64, Status&)> set;
    f64 value, result;
    std::vector<i32> refused;
  } cases[]{
      {into(plain), 0.1 * (1 + 1e-14), 0.1, {}},
      {into(plain), 3, 0, list},
      {into(up), 3, 5, {}},
      {into(up), 11, 0, list},
      {into(down), 3, 1, {}},
      {into(down), 0, 0, list},
      {into(up), nan, 0, list},
      {into(plain), std::numeric_limits<f64>::infinity(), 0, list},
      {into(continuous), 1, 1, {}},
      {into(continuous), 1.001, 0, bounds},
      {into(continuous), nan, 0, bounds},
      {into(interval), 0.2, 0.4, {}},
      {into(interval), 0.9, 0.8, {}},
      {into(interval), 1, 1, {}},
      {into(interval), -0.1, 0, bounds},
  };
  for (const auto& [set, value, result, refused] : cases) {
    Status status;
    EXPECT_EQ(set(value, status), result) << value;
    EXPECT_EQ(status.code, refused.empty() ? 0 : code::valueOutOfRange) << value;
    EXPECT_EQ(keys(status), refused) << value;
  }
}

TEST(Ranges, NamesAndNumbers) {
  Status status;
  constexpr const char16_t* names[]{u"PFI0", u"PFI1"};
  // The match ignores letter case, and the value in force takes the spelling of the list.
  EXPECT_EQ(put(tDiscreteRangeFlyweight<const char16_t*>{names, 2}, Name(u"pfi1"), status), Wide(u"PFI1"));
  put(tDiscreteRangeFlyweight<const char16_t*>{names, 2}, Name(u"PFI2"), status);
  EXPECT_EQ(keys(status), (std::vector<i32>{report::attribute, report::requestedValue, report::allowedNames}));
  // Without clearing, the entries of the refused name would still be there for the next check.
  status.clear();
  constexpr i32 modes[]{value::finite, value::continuous};
  EXPECT_EQ(put(tDiscreteRangeFlyweight<i32>{modes, 2}, value::finite, status), value::finite);
  put(tDiscreteRangeFlyweight<i32>{modes, 2}, value::none, status);
  // The entry for the permitted values depends on the element type: allowedNames for strings,
  // supportedValues for i32 and allowedValues for f64.
  EXPECT_EQ(keys(status), (std::vector<i32>{report::attribute, report::requestedValue, report::supportedValues}));
  status.clear();
  put(tContinuousRangeFlyweight<u64>{2, 10}, u64{1}, status);
  EXPECT_EQ(keys(status),
            (std::vector<i32>{report::attribute, report::requestedValue, report::upperBound, report::lowerBound}));
}
