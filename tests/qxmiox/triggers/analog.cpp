// Analog triggers.
#include "tests/qxmiox/triggers/fixture.h"

using namespace attribute;

namespace {
// Both triggers watch ai0 with a range of -10 V to 10 V. Tests pass the channel record to the
// validation by pointer, so they can alter the record without touching the module.
struct tAnalogTest : tTriggerTest {
  tTestDevice module{"PXIe-R812", &initVondraChannelAttributeRanges};
  tInputRangeRecord channel;

  void SetUp() override {
    // Comes first: the calls below already use the status and attributes that the base prepares.
    tTriggerTest::SetUp();
    tTestChannel& source = module.add(u"ai0");
    source.set(inputMaximum, 10.0);
    source.set(inputMinimum, -10.0);
    source.commit(status);
    source.describeTriggerChannel(channel, status);
    // The edge and window sources are both set, so a test can switch the trigger type without
    // naming a channel again.
    for (const i32 id : {referenceTriggerAnalogSource, referenceTriggerWindowSource, pauseTriggerAnalogSource,
                         pauseTriggerWindowSource}) {
      setChannel(id, u"ai0");
    }
    set(referenceTriggerType, value::analogEdge);
    set(pauseTriggerType, value::analogLevel);
    // A fatal failure in SetUp() makes the framework skip the body of the test, which would have
    // no valid channel to work on.
    ASSERT_EQ(status.code, 0);
  }
  // Leaves the trigger type alone. SetUp() chose analogEdge, but after setReferenceWindow() the
  // type stays analogWindow, and these three values no longer decide; hence tests that use both
  // helpers call this one first.
  void setReferenceLevel(f64 level, f64 hysteresis, i32 slope = value::rising) {
    set(referenceTriggerLevel, level);
    set(referenceTriggerHysteresis, hysteresis);
    set(referenceTriggerSlope, slope);
  }
  void setReferenceWindow(f64 top, f64 bottom) {
    set(referenceTriggerType, value::analogWindow);
    set(referenceTriggerWindowTop, top);
    set(referenceTriggerWindowBottom, bottom);
  }
  // Writes what the earlier validations left with the comparator, so validateReference() or
  // validatePause() has to run before it.
  void expectCommitted(eAnalogTriggerMode mode, i32 first, i32 second) {
    comparator.commitTriggerSettings(status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(record.mode, static_cast<i32>(mode));
    EXPECT_EQ(record.firstCode, first);
    EXPECT_EQ(record.secondCode, second);
  }
};

// The two directions between user and code have the negative factors, as 1 V of the user becoming
// code -1000 shows; the other two keep the sign. The flag is toggled rather than set, so a second
// reversal cancels the first. It may be null when the caller does not ask.
struct tReversing : iChannelExpertScaler {  // the user sees the signal upside down; 1000 codes a volt
  f64 scale(f64 value, u32, u32 direction, u32, u32* inverted, Status&) override {
    if (inverted && (direction == kCodeToUser || direction == kUserToCode)) *inverted ^= 1;
    constexpr f64 factors[] = {-1e-3, 1e3, 1e-3, -1e3};
    return value * factors[direction];
  }
};
}  // namespace

TEST_F(tAnalogTest, LevelsBecomeCodes) {
  using enum eAnalogTriggerMode;
  // A volt is 3276.8 codes. Rising through 1 V with 0.1 V of hysteresis gives 3277 for the level
  // and 2949 for the reset at 0.9 V. Falling resets at 1.1 V, code 3604, and this upper code comes
  // first. A hysteresis of 1e-5 V is 0.03 of a code: it is coerced to 0, the mode without
  // hysteresis is taken and both codes are equal.
  const struct {
    i32 slope;
    f64 level, hysteresis;
    eAnalogTriggerMode mode;
    i32 first, second;  // 65536 codes for 20 V
    f64 coercedHysteresis;
  } cases[] = {{value::rising, 1, 0.1, aboveWithHysteresis, 3277, 2949, 0.1},
               {value::falling, 1, 0.1, belowWithHysteresis, 3604, 3277, 0.1},
               {value::rising, -1, 1e-5, above, -3277, -3277, 0},
               {value::falling, -1, 0, below, -3277, -3277, 0}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    setReferenceLevel(test.level, test.hysteresis, test.slope);
    EXPECT_EQ(validateReference(&channel).code, 0);
    expectCommitted(test.mode, test.first, test.second);
    // The coerced level is the wanted one and not that of the rounded code: 3277 codes would be
    // about 1.00006 V.
    EXPECT_NEAR(at<f64>(referenceTriggerLevel).coerced, test.level, 1e-9);
    EXPECT_NEAR(at<f64>(referenceTriggerHysteresis).coerced, test.coercedHysteresis, 1e-9);
    EXPECT_EQ(router.describe(u"ai/ReferenceTrigger"), u"AnalogComparisonEvent");
  }
  EXPECT_EQ(reference.getAnalogSourceAttribute(status), map.getAttribute(referenceTriggerAnalogSource, status));
  set(referenceTriggerType, value::none);
  // Without a reference trigger the validation takes back what the previous one had left, though
  // nobody called resetValues().
  EXPECT_EQ(validateReference(&channel).code, 0);
  expectCommitted(none, 0, 0);
}

TEST_F(tAnalogTest, WindowsInvertTheRoute) {
  // In codes 2 V is 6553.6 and 1 V is 3276.8, committed as 6554 and 3277. The pause trigger gets
  // the same window, since two different ones would conflict.
  setReferenceWindow(2, 1);
  const std::tuple<i32, i32, const char16_t*, const char16_t*> cases[] = {
      {value::windowAsIs, value::windowLevelAsIs, u"AnalogComparisonEvent", u"AnalogComparisonEvent"},
      {value::windowInverted, value::windowLevelInverted, u"!AnalogComparisonEvent", u"!AnalogComparisonEvent"}};
  set(pauseTriggerType, value::analogWindow);
  set(pauseTriggerWindowTop, 2.0);
  set(pauseTriggerWindowBottom, 1.0);
  for (const auto& [condition, pauseCondition, route, pauseRoute] : cases) {
    SCOPED_TRACE(condition);
    set(referenceTriggerWindowCondition, condition);
    set(pauseTriggerWindowCondition, pauseCondition);
    EXPECT_EQ(validateReference(&channel).code, 0);
    EXPECT_EQ(validatePause(&channel).code, 0);
    EXPECT_EQ(router.describe(u"ai/ReferenceTrigger"), route);
    EXPECT_EQ(router.describe(u"ai/PauseTrigger"), pauseRoute);
    // Mode and codes are the same for both conditions: the inversion lies in the route alone.
    expectCommitted(eAnalogTriggerMode::window, 6554, 3277);
  }
}

TEST_F(tAnalogTest, TriggersShareTheComparator) {
  setReferenceLevel(1, 0.1);
  set(pauseTriggerLevel, 1.0);
  set(pauseTriggerHysteresis, 0.1);
  EXPECT_EQ(validateReference(&channel).code, 0);
  EXPECT_EQ(validatePause(&channel).code, 0);
  // The pause trigger takes the same comparator output as the reference trigger, but inverted.
  EXPECT_EQ(router.describe(u"ai/PauseTrigger"), u"!AnalogComparisonEvent");
  expectCommitted(eAnalogTriggerMode::aboveWithHysteresis, 3277, 2949);

  const struct {
    // A function, so that the change happens in its turn of the loop. Changes are not undone: in
    // the second case the levels still differ, yet the active level is reported, and in the third
    // the type comes before both.
    std::function<void()> change;
    i32 pause, reference;
  } conflicts[] = {
      {[&] { set(pauseTriggerLevel, 1.5); }, pauseTriggerLevel, referenceTriggerLevel},
      {[&] { set(pauseTriggerAnalogActiveLevel, value::below); }, pauseTriggerAnalogActiveLevel, referenceTriggerSlope},
      {[&] { set(pauseTriggerType, value::analogWindow); }, pauseTriggerType, referenceTriggerType}};
  set(pauseTriggerWindowTop, 2.0);
  for (const auto& conflict : conflicts) {
    SCOPED_TRACE(conflict.pause);
    conflict.change();
    EXPECT_EQ(validateReference(&channel).code, 0);
    Status refused = validatePause(&channel);
    EXPECT_EQ(refused.code, code::triggerAttributeConflict);
    EXPECT_EQ(attributesOf(refused), (std::vector{conflict.pause, conflict.reference}));
    // Clears what the triggers left with the comparator but not their attributes. Without it the
    // reference trigger of the next pass would meet the settings of this one.
    comparator.resetValues(status);
  }
  EXPECT_EQ(validatePause(&channel).code, 0);  // now alone
}

TEST_F(tAnalogTest, LevelsStayInsideTheRange) {
  // The codes end one step below 10 V: 20 / 65536 is about 0.000305, which gives 9.999695 V.
  const f64 highest = 10 - 20.0 / 65536;  // of the last code
  // A level may exceed the last code by 5e-7 V but not by 2e-6 V. The hysteresis must leave the
  // reset point in the range: rising at -9 V there is 1 V of room down to -10 V, so 1.5 is
  // refused. In the last case the bottom is refused, though it is below the top and no higher than
  // the level accepted in the first case. The windows come last because they change the trigger
  // type for good.
  const struct {
    std::function<void()> change;
    i32 attribute;  // 0: accepted
    f64 low, high;
  } cases[] = {
      {[&] { setReferenceLevel(highest + 5e-7, 0); }, 0, 0, 0},
      {[&] { setReferenceLevel(highest + 2e-6, 0); }, referenceTriggerLevel, -10, highest},
      {[&] { setReferenceLevel(-9, 1.5); }, referenceTriggerHysteresis, 0, 1},
      {[&] { setReferenceLevel(9, 1.5, value::falling); }, referenceTriggerHysteresis, 0, highest - 9},
      {[&] { setReferenceWindow(5, -10); }, 0, 0, 0},
      {[&] { setReferenceWindow(highest + 2e-6, 0); }, referenceTriggerWindowTop, -10, highest},
      {[&] { setReferenceWindow(highest + 7e-7, highest + 5e-7); }, referenceTriggerWindowBottom, -10, highest}};
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    test.change();
    comparator.resetValues(status);
    Status result = validateReference(&channel);
    EXPECT_EQ(result.code, test.attribute ? code::valueOutOfRange : 0);
    // An accepted case has no report to look into, and at(0) on an empty list would throw.
    if (!test.attribute) continue;
    EXPECT_EQ(attributesOf(result), std::vector{test.attribute});
    EXPECT_EQ(itemsOf<f64>(result, report::requestedValue).at(0), at<f64>(test.attribute).desired);
    EXPECT_NEAR(itemsOf<f64>(result, report::upperBound).at(0), test.high, 1e-9);
    EXPECT_NEAR(itemsOf<f64>(result, report::lowerBound).at(0), test.low, 1e-9);
    EXPECT_EQ(itemsOf<Wide>(result, report::channel).at(0), u"ai0");
  }
  // Equal limits count as reversed too, and both attributes are named since either could be
  // changed.
  setReferenceWindow(1, 1);
  Status reversed = validateReference(&channel);
  EXPECT_EQ(reversed.code, code::limitsReversed);
  EXPECT_EQ(attributesOf(reversed), (std::vector{referenceTriggerWindowTop, referenceTriggerWindowBottom}));
}

TEST_F(tAnalogTest, ReversingScaleTurnsTheTriggerRound) {
  tReversing scaler;
  // Replaces the whole record; fields not named here go back to their defaults. The record refers
  // to the local scaler, so it must not be used once the test is over.
  channel = {.minimum = -10, .maximum = 10, .scaler = &scaler};
  setReferenceLevel(1, 0.1);  // rising through 1 for the user: the signal falls through -1 and is reset at -0.9
  EXPECT_EQ(validateReference(&channel).code, 0);
  // The user's reset at 0.9 V is code -900. It is the upper code and comes first, as with a
  // falling edge on a scale that does not reverse.
  expectCommitted(eAnalogTriggerMode::belowWithHysteresis, -900, -1000);
  setReferenceWindow(2, 1);
  EXPECT_EQ(validateReference(&channel).code, 0);
  // The user's 2 V and 1 V are codes -2000 and -1000. They change places, so that the larger code
  // is still the first.
  expectCommitted(eAnalogTriggerMode::window, -1000, -2000);
  EXPECT_DOUBLE_EQ(at<f64>(referenceTriggerWindowTop).coerced, 2);

  setReferenceWindow(10, 0);
  EXPECT_EQ(validateReference(&channel).code, 0);
  setReferenceWindow(20, 0);
  Status outside = validateReference(&channel);
  EXPECT_DOUBLE_EQ(itemsOf<f64>(outside, report::upperBound).at(0), 10);
  // The last code lies at 10 V less 1/1000, that is 9.999 V. Reversed, it becomes the lower bound
  // of the user, while -10 V becomes the upper bound of 10.
  EXPECT_DOUBLE_EQ(itemsOf<f64>(outside, report::lowerBound).at(0), -9.999);
}

TEST_F(tAnalogTest, SourceMustBeAChannelWithItsCoupling) {
  Status unknown = validateReference();
  EXPECT_EQ(unknown.code, code::triggerSourceNotInTask);
  EXPECT_EQ(attributesOf(unknown), std::vector{referenceTriggerAnalogSource});
  // This comparator has no inputs of its own, so there are no other names to offer.
  EXPECT_TRUE(itemsOf<Wide>(unknown, report::allowedNames).empty());

  set(referenceTriggerCoupling, value::dc);
  channel.coupling = value::ac;
  Status refused = validateReference(&channel);
  EXPECT_EQ(refused.code, code::triggerAttributeConflict);
  EXPECT_EQ(attributesOf(refused), (std::vector{referenceTriggerCoupling, attribute::coupling}));
  // Back at its default, the coupling follows the channel instead of contradicting it.
  at<i32>(referenceTriggerCoupling).resetToDefault(status);
  EXPECT_EQ(validateReference(&channel).code, 0);
  EXPECT_EQ(at<i32>(referenceTriggerCoupling).coerced, value::ac);
}

namespace {
struct tBareTest : tTriggerTest {  // whatever comparator the test gives it
  void SetUp() override {}
};
// Returns no code from levelToCode(), which leaves the sub-expert to spread the input range evenly
// over the interval of getCodeRange(). What would be written is kept for the test.
struct tProportional : iAnalogTriggerSettingsStrategy {  // leaves the conversion to the sub-expert
  tF64kInterval codes{0, 65536};
  tAnalogTriggerSettings written;
  tF64kInterval getCodeRange(const tInputRangeRecord&, Status&) override { return codes; }
  std::optional<tLevelCode> levelToCode(const tInputRangeRecord&, f64, Status&) override { return {}; }
  void writeTriggerSettings(const tAnalogTriggerSettings& settings, Status&) override { written = settings; }
};
}  // namespace

TEST_F(tBareTest, AModuleWithoutComparatorRefusesAnalogSettings) {
  create(tComparatorCaps{});
  EXPECT_EQ(validateReference().code, 0);  // nothing is set
  // The first validation may have made routes. They are cleared so that the check further down
  // speaks for the refused ones alone.
  router.routes.clear();
  set(referenceTriggerWindowCoupling, value::dc);
  Status one = validateReference();
  EXPECT_EQ(one.code, code::analogTriggerNotSupported);
  EXPECT_EQ(attributesOf(one), std::vector{referenceTriggerWindowCoupling});
  EXPECT_EQ(itemsOf<nQXMDBG100::tPropertyValue>(one, report::value),
            (std::vector<nQXMDBG100::tPropertyValue>{{referenceTriggerWindowCoupling, value::dc}}));

  set(pauseTriggerAnalogActiveLevel, value::below);
  set(pauseTriggerAnalogFilter, 1u);
  setChannel(pauseTriggerWindowSource, u"ai1");
  Status three = validatePause();
  EXPECT_EQ(attributesOf(three),
            (std::vector{pauseTriggerAnalogActiveLevel, pauseTriggerAnalogFilter, pauseTriggerWindowSource}));
  // With several settings the values are sorted by type: the active level is a number and the
  // source a name. The filter is named among the attributes, but its value is not in the list of
  // numbers.
  EXPECT_EQ(itemsOf<f64>(three, report::value), std::vector<f64>{value::below});
  EXPECT_EQ(itemsOf<Wide>(three, report::value), std::vector<Wide>{u"ai1"});
  EXPECT_TRUE(router.routes.empty());
  EXPECT_EQ(validateStart().code, 0);
}

TEST_F(tBareTest, ComparatorWatchesItsOwnInputs) {
  constexpr std::string_view inputs[] = {"APFI0", "APFI1", "APFI2"};
  tProportional proportional;
  // The code is lowestCode plus the share of the input range times the number of codes. For 2.5 V
  // in -10 V to 10 V the share is 0.625, and 0.625 * 65536 = 40960. For -5 V it is 0.25: 0.25 *
  // 98304 - 32768 = -8192. APFI0 is input 2 and APFI1 input 3; the third listed name has no input
  // and ends in internalInconsistency, while PFI0 is not listed at all. Letter case does not
  // matter.
  const struct {
    const char16_t* source;
    u32 bits;
    bool isUnipolar;
    f64 lowestCode, level;
    i32 code;  // of the status
    u32 input;
    i32 levelCode;
  } cases[] = {{u"apfi0", 16, false, 0, 2.5, 0, 2, 40960},
               {u"APFI1", 16, true, 0, 5, 0, 3, 32768},
               {u"APFI1", 16, false, -32768, -5, 0, 3, -8192},  // 98304 codes for 20 V
               {u"APFI2", 16, false, 0, 2.5, code::internalInconsistency, 3, 0},
               {u"PFI0", 16, false, 0, 2.5, code::triggerSourceNotInTask, 3, 0}};
  create(tComparatorCaps{});
  set(referenceTriggerType, value::analogEdge);
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    proportional.codes.minimum = test.lowestCode;
    // One comparator serves all cases, so it is cleared before it gets the next set of caps.
    comparator.resetValues(status);
    comparator.initialize(context,
                          tComparatorCaps{.bits = test.bits,
                                          .inputs = inputs,
                                          .inputRange = {test.isUnipolar ? 0.0 : -10.0, 10.0},
                                          .isUnipolar = test.isUnipolar},
                          &proportional, status);
    setChannel(referenceTriggerAnalogSource, test.source);
    set(referenceTriggerLevel, test.level);
    Status result = validateReference();
    EXPECT_EQ(result.code, test.code);
    if (test.code == code::triggerSourceNotInTask) {
      EXPECT_EQ(itemsOf<Wide>(result, report::allowedNames), (std::vector<Wide>{u"APFI0", u"APFI1", u"APFI2"}));
    }
    if (test.code) continue;
    // The source is an input of the comparator and not a channel, so there is no channel attribute
    // to hand out.
    EXPECT_EQ(reference.getAnalogSourceAttribute(status), nullptr);
    comparator.commitTriggerSettings(status);
    EXPECT_EQ(proportional.written.mode, eAnalogTriggerMode::above);
    EXPECT_EQ(proportional.written.input, test.input);
    EXPECT_EQ(proportional.written.firstCode, test.levelCode);
  }
  EXPECT_EQ(status.code, 0);
}
