// Codes become volts, and volts codes.
#include <gtest/gtest.h>

#include "platform/qxmdbgu/errors.h"
#include "qxmiox/channels/scalingChannelExpert.h"
#include "tests/qxmiox/ai/channel/fixture.h"

namespace {
// Checks conversion between codes and volts, and the errors raised when a limit lies outside the
// device, on chains of channels with a plain gain. A module channel converts first and hands the
// result to its parent, an accessory; the reverse direction runs the chain backwards.
// Initialisation and parent links must be in place before scale() or validateScaledRange(). The
// latter looks up the channel the user set through the task, so its attributes decide which error
// is reported.
struct tLinear : tScalingChannelExpert {  // the units of its parent are `gain` times its own
  f64 gain;
  std::map<i32, iAttribute*> attributes;
  explicit tLinear(f64 gain) : gain(gain) {}
  iAttribute* getAttribute(i32 id, Status&) override {
    const auto found = attributes.find(id);
    return found == attributes.end() ? nullptr : found->second;
  }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter&, Status&) override {}
  f64 scaleForward(f64 value, u32, u32, u32* inverted, Status&) override {
    // Toggled, not set, so two negative gains in a chain cancel out.
    if (inverted && gain < 0) *inverted ^= 1;
    return value * gain;
  }
  f64 scaleReverse(f64 value, u32, u32, u32*, Status&) override { return value / gain; }
};

struct tTaskChannels : tTestDevice {  // the task knows one channel, that of an accessory
  using tTestDevice::tTestDevice;
  iAttributeProvider* known = nullptr;
  // Ignores the name: whichever channel is asked for, the task answers with the one the test put
  // in known.
  iAttributeProvider* getAttributeProvider(const Wide&, Status&) override { return known; }
};
}  // namespace

TEST(Scaling, Directions) {
  Status status;
  tLinear module(2), accessory(5), alone(2);
  module.initialize(u"ch", nullptr, nullptr, status);
  accessory.initialize(u"ch", nullptr, &module, status);
  // Ties the two together in both directions: the accessory was given the module as provider, and
  // the module now gets the accessory as parent.
  module.setParent(&accessory, status);
  accessory.setParent(nullptr, status);
  const auto scale = [&](tLinear& channel, u32 direction) {
    return channel.scale(10, 0, direction, 0, nullptr, status);
  };
  // 10 * 2 * 5 = 100, and in reverse 10 / 5 / 2 = 1.
  EXPECT_EQ(scale(module, kCodeToUser), 100);      // through the parent
  EXPECT_EQ(scale(module, kUserToCode), 1);        // and back
  EXPECT_EQ(scale(accessory, kCodeToUnits), 100);  // through the provider
  EXPECT_EQ(scale(accessory, kUnitsToCode), 1);
  EXPECT_EQ(scale(alone, kCodeToUser), 20);
  // A direction outside the known ones returns the value unchanged and raises no error.
  EXPECT_EQ(scale(module, 5), 10);
  EXPECT_EQ(status.code, 0);
}

// The device reaches 10 V either way, which a gain of 3 or -3 turns into -30 to 30 for the user. A
// request of 40 is beyond that, so the user's limit is at fault. A request of 20 fits, yet the
// coerced 11 does not, so another code is due.
TEST(Scaling, WhyALimitCannotBeReached) {
  const struct {
    const char* what;
    f64 gain;  // of the accessory
    f64 requested;
    const char16_t* scaleName;
    i32 code;
    std::vector<i32> attributes;
  } cases[] = {
      {"beyond the device", 3, 40, u"", code::valueOutOfRange, {attribute::inputMaximum}},
      {"reversed: the other limit is to blame", -3, 40, u"", code::valueOutOfRange, {attribute::inputMinimum}},
      {"no span", 0, 40, u"", code::scaledRangeEmpty, {}},
      {"fits the scale alone", 3, 20, u"", code::coercedLimitOutsideDevice, {attribute::inputMaximum}},
      {"custom scale", 3, 20, u"Pressure", code::valueOutsideScale, {attribute::inputMaximum}},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    Status status;
    tTaskChannels task("PXIe-R812");
    tLinear module(1), accessory(test.gain);
    module.initialize(u"ch", &task, nullptr, status);
    module.setParent(&accessory, status);
    task.known = &accessory;
    tAttribute<f64> minimum{attribute::inputMinimum}, maximum{attribute::inputMaximum}, own{attribute::inputMaximum};
    tAttribute<Name> scaleName{attribute::inputScaleName};
    // Both limits get the same request, so the blame can fall on either. A negative gain swaps
    // them.
    for (auto* a : {&minimum, &maximum}) a->initializeValues(test.requested, status);
    scaleName.initializeValues(test.scaleName, status);
    accessory.attributes = {{minimum.id, &minimum}, {maximum.id, &maximum}, {scaleName.id, &scaleName}};

    // 5e-8 above the limit is still inside the tolerance of 1e-7. It also leaves the status at 0
    // for the real check below.
    own.initializeValues(10 + 5e-8, status);
    module.validateScaledRange(own, {-10.0, 10.0}, 1e-7, minimum.id, 1, status);
    EXPECT_EQ(status.code, 0);  // within the tolerance
    own.initializeValues(11, status);
    module.validateScaledRange(own, {-10.0, 10.0}, 1e-7, minimum.id, 1, status);
    EXPECT_EQ(status.code, test.code);
    // Out of range is reported with related attributes and the limits in user units; the other
    // codes name a plain attribute, or none if the span is empty.
    const bool isGroup = test.code == code::valueOutOfRange;
    EXPECT_EQ(attributesOf(status, isGroup ? report::relatedAttribute : report::attribute), test.attributes);
    if (isGroup) {
      EXPECT_EQ(itemsOf<f64>(status, report::minimum), std::vector<f64>{-30});
      EXPECT_EQ(itemsOf<f64>(status, report::maximum), std::vector<f64>{30});
    }
  }
}

TEST(Scaling, NamesTheSettingBehindALimit) {
  Status status;
  tTaskChannels task("PXIe-R812");
  tLinear module(1);
  module.initialize(u"ch", &task, nullptr, status);
  // The module answers for itself here, as it has no accessory.
  task.known = &module;
  tAttribute<f64> maximum{attribute::inputMaximum}, reason{6125};
  maximum.initializeValues(11, status);
  // Set by the user, so the error has to name this attribute next to the limit, with the limit
  // first.
  reason.setValue(kUser, 350, status);
  module.attributes = {{maximum.id, &maximum}, {reason.id, &reason}};
  module.validateScaledRange(maximum, {-10.0, 10.0}, 1e-7, 0, 1, status);
  EXPECT_EQ(status.code, code::dependsOnOtherAttribute);
  EXPECT_EQ(attributesOf(status, report::relatedAttribute), (std::vector<i32>{maximum.id, reason.id}));
}
