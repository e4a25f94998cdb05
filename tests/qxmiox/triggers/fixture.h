/*
 * Builds one start, one reference and one pause trigger expert on the ranges and routes of a test
 * module, and gives tests short calls to set attributes and to run a validation. SetUp picks the
 * capabilities of one device and create wires the experts; the comparator is initialized first
 * because the reference and pause triggers take it as an argument. Setters reach attributes
 * through the shared map. Each validate helper returns a fresh status, so a refusal in one check
 * does not disturb the next.
 */
#pragma once
// All triggers of one timing engine, with the ranges of a module that has everything.
#include "families/vondra/ranges.h"
#include "qxmiox/triggers/pauseTriggerExpert.h"
#include "qxmiox/triggers/referenceTriggerExpert.h"
#include "qxmiox/triggers/startTriggerExpert.h"
#include "tests/qxmiox/ai/channel/fixture.h"
#include "tests/qxmiox/routes/fixture.h"

struct tTriggerTest : tRouteTest {
  nOSTRA100::tChannelSubRecord record;
  tPXIe_QV_AIAnalogTriggerSettingsStrategy strategy;
  tAnalogTriggerSubExpert comparator;
  tStartTriggerExpert start;
  tReferenceTriggerExpert reference;
  tPauseTriggerExpert pause;
  tAttribute<i32> timingType{attribute::sampleTimingType}, mode{attribute::sampleMode};

  void SetUp() override { create(*nOSTRALP100::tCapsList::findCapsByName("PXIe-R812", status)); }
  void create(const auto& caps) {
    strategy.target = &record;
    comparator.initialize(context, caps, &strategy, status);
    start.initialize(context, u"ai/StartTrigger", status);
    reference.initialize(context, u"ai/ReferenceTrigger", comparator, status);
    pause.initialize(context, u"ai/PauseTrigger", comparator, status);
    // Both attributes have to be in the map before the ranges are applied: a table passes over ids
    // that the map lacks, and the two set calls need them as well.
    map.registerAttributes(status, timingType, mode);
    initVondraTimingAttributeRanges(map, status);
    set(attribute::sampleTimingType, value::sampleClock);
    set(attribute::sampleMode, value::finite);
    ASSERT_EQ(status.code, 0);
  }

  template <class T>
  tAttribute<T>& at(i32 id) {
    return dynamic_cast<tAttribute<T>&>(*map.getAttribute(id, dropped));
  }
  // The type of the value selects the attribute class, so it has to match exactly: 5u for an i32
  // attribute ends in std::bad_cast, not in a conversion.
  void set(i32 id, const auto& value) {  // as the user
    Status own;
    at<std::decay_t<decltype(value)>>(id).setValue(kUser, value, own);
    EXPECT_EQ(own.code, 0) << id;
  }
  void setChannel(i32 id, const Name& name) {
    dynamic_cast<tChannelNameAttribute&>(*map.getAttribute(id, dropped)).setValue(kUser, name, status);
  }
  Status validateStart(const tStartDelayLimits& limits = {.minimum = 2, .maximum = 0xFFFFFFFF}) {
    Status own;
    start.validate(timingType, limits, u"ai/StartTrigger", own);
    return own;
  }
  Status validateReference(const tInputRangeRecord* channel = nullptr) {
    Status own;
    reference.validate(timingType, mode, channel, u"ai/ReferenceTrigger", own);
    return own;
  }
  Status validatePause(const tInputRangeRecord* channel = nullptr) {
    Status own;
    pause.validate(timingType, channel, u"ai/PauseTrigger", own);
    return own;
  }
};
