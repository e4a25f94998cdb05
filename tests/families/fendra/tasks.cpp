// Measurements with the inputs for position sensors.
#include <cmath>
#include <cstring>
#include <numbers>

#include "families/fendra/settings.h"
#include "platform/qxvdxfu/task/context.h"
#include "tests/families/measurement.h"

namespace {
// Runs position sensors on the module and reads back the channel record. A test puts signals on
// the bench, adds channels, commits or reads, and compares the readings or the record; attributes
// can be changed between two commits of the same task.
struct tFendra : tMeasurement {
  explicit tFendra(bool isSimulated = false) : tMeasurement("PXIe-R857", isSimulated) {}
  auto getRecord() {
    return tMeasurement::getRecord<nOSTRA100::tFendraChannelConfigSettings>("FendraChannelConfigSettings");
  }
  // Gives the full name, with the module's name in front, as the one-element list that set() takes
  // to limit an attribute to that channel.
  std::vector<Name> channel(const Wide& name) { return {module->getName() + u"/" + name}; }
};

struct tWatchedChannels : nQXMSAI100::tContext {  // keeps the mask of the last update
  using tContext::tContext;
  u32 mask = 0;
  void updatePrimitive(const Record& record, const Env& environment, u32 changed, Status& status) override {
    // The cast gives null for records of other types, so the mask keeps its value until the next
    // fault detection record passes. Each record still goes on to the base class.
    if (const auto* faults = dynamic_cast<const nOSTRA100::tFendraFaultDetectionSettings*>(&record)) {
      mask = faults->flag;
    }
    tContext::updatePrimitive(record, environment, changed, status);
  }
};
}  // namespace

TEST(Fendra, ReadsSensorsAtAllRates) {
  for (const f64 rate : {1.0, 24.0, 1000.0, 25600.0}) {
    SCOPED_TRACE(rate);
    tFendra fendra;
    fendra.module->bench.terminals[u"ai0"].dc = -0.25;
    // With a frequency of rate / 50 a period takes 50 samples at whatever rate, so sample i is
    // expected at the angle 2 * pi * i / 50. The 60 samples cover 1.2 periods.
    fendra.module->bench.terminals[u"ai3"] = {.amplitude = 0.75, .frequency = rate / 50};
    fendra.add(u"ai0:1", value::lvdt);
    fendra.add(u"ai2:3", value::rvdt);
    fendra.setClock(rate, 60);
    const auto ratios = fendra.read(60);
    for (u32 i = 0; i < 60; ++i) {
      ASSERT_NEAR(ratios[0][i], -0.25, 1e-7);
      // Channels are numbered in the order they were added over both add() calls, so index 3 is
      // ai3.
      ASSERT_NEAR(ratios[3][i], 0.75 * std::sin(2 * std::numbers::pi * i / 50), 1e-4) << i;
    }
  }
}

TEST(Fendra, ReadsOnDemandAndSinglePoints) {
  tFendra fendra;
  fendra.module->bench.terminals[u"ai2"].dc = 0.5;
  fendra.add(u"ai2", value::lvdt);
  EXPECT_NEAR(fendra.read(1)[0][0], 0.5, 1e-7);
  EXPECT_EQ(fendra.getRecord().config.header.acquisition, 4u);

  // The same task changes from on demand to single points, and acquisition in the record changes
  // from 4 to 0x40 with it.
  fendra.setClock(100, 10, value::hardwareTimedSinglePoint);
  EXPECT_NEAR(fendra.read(1)[0][0], 0.5, 1e-7);
  const auto record = fendra.getRecord();
  // The mask has one bit for each input: ai2 is 1 << 2, or 4.
  EXPECT_EQ(record.config.header.channelMask, 4u);
  EXPECT_EQ(record.config.header.acquisition, 0x40u);
  EXPECT_EQ(record.config.groups.at(0).key, 6u);
  EXPECT_EQ(record.config.groups[0].highRate, 5u);
  EXPECT_EQ(record.config.channels.at(0).singlePoint, 1u);
  EXPECT_EQ(record.tail.peers.at(0).component, "ResamplingDSADspHWTSP");
  EXPECT_EQ(fendra.get<f64>(attribute::inputFilterDelay), 0);
}

TEST(Fendra, SinglePointsDoNotMakeUpForDelays) {
  tFendra fendra;
  fendra.add(u"ai2", value::lvdt);
  fendra.set(attribute::delayCompensation, 1u);
  fendra.setClock(100, 10, value::hardwareTimedSinglePoint);
  // The clock mode and the compensation are judged together at the commit, so the order in which
  // they were set doesn't matter here.
  EXPECT_EQ(fendra.commit(), code::valueOutOfRange);
}

TEST(Fendra, ExcitesSensors) {
  tFendra fendra;
  fendra.add(u"ai0:3", value::lvdt);
  fendra.set(attribute::excitationValue, 2.0);
  fendra.set(attribute::excitationFrequency, 5000.0, fendra.channel(u"ai2"));
  // The value for ai3 has to follow the one for all channels, which would otherwise replace it.
  fendra.set(attribute::excitationValue, 7.0, fendra.channel(u"ai3"));
  fendra.set(attribute::sense, value::senseSet, fendra.channel(u"ai3"));
  ASSERT_EQ(fendra.commit(), 0);
  const auto channels = fendra.getRecord().config.channels;
  // The size is asserted because the lines below index up to 3 without a check.
  ASSERT_EQ(channels.size(), 4u);
  // One excitation serves those that ask for the same.
  EXPECT_EQ((std::vector<u8>{channels[0].excitationSource, channels[1].excitationSource, channels[2].excitationSource,
                             channels[3].excitationSource}),
            (std::vector<u8>{0, 0, 2, 3}));
  // The word is the part of a turn per converter sample, scaled by 2^32: 2500 / 195312.5 is
  // 0.0128, and 0.0128 * 2^32 is 54975581 without its fraction.
  EXPECT_EQ(channels[0].frequency, 54975581u);  // 2500 Hz
  EXPECT_EQ(channels[0].frequencyClass, 1);
  EXPECT_EQ(channels[2].frequencyClass, 0);
  // The level grows with the voltage by about 53.9 codes per volt: 2 V give 108 and 7 V give 377
  // after rounding.
  EXPECT_EQ(channels[0].level, 108);
  EXPECT_EQ(channels[3].level, 377);
  EXPECT_EQ(channels[0].sense, 0);
  EXPECT_EQ(channels[3].sense, 1);
  // Limits are ratios, so the span of 8.088 is divided by the channel's own excitation. At 2 V the
  // first channel reaches 4.044, which is why 4.1 is refused below.
  EXPECT_NEAR(fendra.get<f64>(attribute::inputRangeHigh), 8.088 / 2, 1e-12);
  EXPECT_NEAR(fendra.get<f64>(attribute::inputMinimum), -8.088 / 2, 1e-12);

  fendra.set(attribute::inputMaximum, 4.1);  // more than the sensor's side can give
  EXPECT_NE(fendra.commit(), 0);
}

TEST(Fendra, CalibrationsMeasureWithoutConstants) {
  tFendra fendra;
  // 0x7F0000 is 127/128 of 0x800000, the word for a gain of one, so the two can't be confused in
  // the checks.
  constexpr u32 calibrated = 0x7F0000, gainOfSecond = 92;
  const u32 place = fendra.module->memory.area(value::selfCalibrationArea).address + gainOfSecond;
  // The word is written straight into the module's memory, before the task is committed for the
  // first time and takes its constants from there.
  std::memcpy(&fendra.module->memory.bytes[place], &calibrated, sizeof calibrated);
  fendra.add(u"ai1", value::lvdt);
  const auto getGain = [&](u32 isBypassed) {
    fendra.set(attribute::bypassCalibration, isBypassed);
    // The reset mask is set again on each call, together with the bypass, so that the commit takes
    // up the constants anew.
    fendra.set(attribute::constantResetMask, 2u);
    EXPECT_EQ(fendra.commit(), 0);
    return fendra.getRecord().config.channels.at(0).secondaryGain;
  };
  EXPECT_EQ(getGain(0), calibrated);
  EXPECT_EQ(getGain(1), 0x800000u);
  // The third call shows that a bypass leaves the stored constant alone: it comes back as soon as
  // the bypass is off.
  EXPECT_EQ(getGain(0), calibrated);
}

TEST(Fendra, SimulatedModulesHaveIdealConstants) {
  tFendra fendra(true);
  fendra.module->bench.terminals[u"ai3"].dc = 0.3;
  fendra.add(u"ai3", value::lvdt);
  fendra.set(attribute::bypassCalibration, 1u);
  fendra.set(attribute::constantResetMask, 14u);
  EXPECT_NEAR(fendra.read(1)[0][0], 0.3, 1e-7);
  // With the bypass on, the gain word is 2^23, a gain of one, and the reading above still has to
  // be right.
  EXPECT_EQ(fendra.getRecord().config.channels.at(0).secondaryGain, 0x800000u);
}

TEST(Fendra, ChannelsHaveTheDelayOfTheirExcitation) {
  tFendra fendra;
  fendra.add(u"ai0:1", value::lvdt);
  fendra.set(attribute::excitationFrequency, 10000.0, fendra.channel(u"ai0"));
  fendra.set(attribute::excitationFrequency, 400.0, fendra.channel(u"ai1"));
  // Seconds are needed because the difference of the two delays is multiplied by the converter
  // rate below.
  fendra.set(attribute::inputDelayUnits, value::seconds);
  fendra.setClock(1000, 10);
  ASSERT_EQ(fendra.commit(), 0);
  // More samples are dropped than the filters hold, so both delays are negative.
  const f64 fast = fendra.get<f64>(attribute::inputFilterDelay), slow = fendra.get<f64>(attribute::inputFilterDelay, 1);
  EXPECT_LT(fast, slow);
  EXPECT_LT(slow, 0);
  // The fast channel waits as short as the engine can, the slow one by the difference longer.
  constexpr f64 shortest = 8, converterRate = 195312.5;
  // The two channels ask for different excitation frequencies and so land in two groups, here in
  // the order of the channels.
  const auto groups = fendra.getRecord().config.groups;
  // A delay is a whole number of converter samples and a fraction in units of 2^-32: a fraction of
  // 0x80000000 adds half a sample.
  const auto waitOf = [&](u32 i) { return groups.at(i).delays.at(0).whole + groups[i].delays[0].fraction * 0x1p-32; };
  EXPECT_NEAR(waitOf(0), shortest, 1e-6);
  // A difference in seconds becomes one in converter samples: 10 microseconds would be 1.953
  // samples at 195312.5 Hz.
  EXPECT_NEAR(waitOf(1) - shortest, (slow - fast) * converterRate, 1e-6);
}

// Channels show the same moment in the same sample, whatever their excitation. Without that they show their filters.
TEST(Fendra, MakesUpForItsFilters) {
  for (const f64 rate : {24.0, 1000.0, 25600.0}) {
    SCOPED_TRACE(rate);
    // The angular frequency of the test signal in radians per second; one period takes 40 samples.
    const f64 turn = 2 * std::numbers::pi * rate / 40;
    tFendra fendra;
    for (const Wide name : {u"ai0", u"ai1"})
      fendra.module->bench.terminals[name] = {.amplitude = 1, .frequency = rate / 40};
    fendra.add(u"ai0:1", value::lvdt);
    // ai1 gets another excitation than ai0, so the two pass through different filter delays and
    // would drift apart without compensation.
    fendra.set(attribute::excitationFrequency, 400.0, fendra.channel(u"ai1"));
    fendra.set(attribute::inputDelayUnits, value::seconds);
    fendra.setClock(rate, 40);
    for (const u32 isMadeUpFor : {1u, 0u}) {
      fendra.set(attribute::delayCompensation, isMadeUpFor);
      const auto ratios = fendra.read(40);
      for (u32 channel = 0; channel < 2; ++channel) {
        // Without compensation the expected sine is shifted by the delay the driver itself
        // reports. That delay can be negative, which moves the sine ahead.
        const f64 lag = isMadeUpFor ? 0 : fendra.get<f64>(attribute::inputFilterDelay, channel);
        for (u32 i = 0; i < 40; ++i) {
          // The tolerance allows a timing error of 20 ns at the steepest slope: at 25600 Hz turn
          // is about 4021, which gives 8e-5. The fixed 1e-7 covers the value itself.
          ASSERT_NEAR(ratios[channel][i], std::sin(turn * (i / rate - lag)), 2 * turn * 1e-8 + 1e-7)
              << channel << ' ' << i;
        }
      }
      // The task is stopped so that the next round can change the compensation and start again.
      fendra.task->stop(fendra.status);
    }
  }
}

TEST(Fendra, TellsFaultsOfTheWiring) {
  tFendra fendra;
  fendra.add(u"ai0:3", value::lvdt);
  fendra.set(attribute::faultDetectionEnable, 1u);
  fendra.read(1);
  // The list of channels can't be asked for until the flag itself has been read; the flag argument
  // of 0 leaves that step out.
  EXPECT_EQ(fendra.getFlagged(0, attribute::wiringFaultChannels), reported(code::flagNotRead));
  // Each input has one byte, the lowest for ai0. Byte 1 is 0x38 and byte 3 is 0x20, so ai1 and ai3
  // are reported.
  fendra.module->answers[kRuntimeMsgQueryWiringFaults] = 0x20003800;
  // The same layout with 0x80 in byte 0 and 0x40 in byte 2 gives ai0 and ai2 below.
  fendra.module->answers[kRuntimeMsgQueryFaultedChannels] = 0x00400080;
  EXPECT_EQ(fendra.getFlagged(attribute::wiringFault, attribute::wiringFaultChannels), "ai1 ai3");
  Status status;
  const auto* texts = dynamic_cast<nQXMEL200::tAttribute<std::vector<Name>>*>(
      fendra.getDeviceExpert().getAttribute(attribute::wiringFaultTexts, status));
  ASSERT_TRUE(texts);
  // There is one text for each faulted channel, in the order of the list above. Both bytes share
  // the bit 0x20, which gives RS+/RS-; the other two bits of 0x38 give the other two pairs.
  EXPECT_EQ(texts->coerced, (std::vector<Name>{u"AI+/AI-, EX+/EX-, RS+/RS-", u"RS+/RS-"}));
  EXPECT_EQ(fendra.getFlagged(12424, 12425), "ai0 ai2");
  // This answer has one bit per input instead of a byte, so 8 means ai3.
  fendra.module->answers[8564] = 8;
  EXPECT_EQ(fendra.getFlagged(8564, 8565), "ai3");
}

TEST(Fendra, FaultsOfTheWiringNeedTheDetection) {
  tFendra fendra;
  fendra.add(u"ai0", value::lvdt);
  fendra.read(1);
  // Without the detection enabled the query is refused outright, even though the task has run.
  EXPECT_EQ(fendra.getFlagged(attribute::wiringFault, attribute::wiringFaultChannels),
            reported(code::attributeNotAvailable));
}

TEST(Fendra, FaultsOfADeletedChannelAreNotWatched) {
  const tFendra fendra;
  Status status;
  tWatchedChannels context{{}, status};
  const Wide names[] = {fendra.module->getName() + u"/ai0", fendra.module->getName() + u"/ai1"};
  for (const Wide& name : names) context.createUserChannel(name, name, status);
  ASSERT_EQ(describe(status), "0");
  auto& device = *context.getDevices().at(0)->expert;
  device.commit(status);
  device.commit(status);
  // Bits 0 and 1 stand for ai0 and ai1. Once ai1 is removed the next commit has to write 1; a mask
  // still at 3 would mean that the deleted channel is watched.
  EXPECT_EQ(context.mask, 3u);
  context.removeUserChannels({names[1]}, status);
  device.commit(status);
  EXPECT_EQ(context.mask, 1u);
  EXPECT_EQ(describe(status), "0");
}

TEST(Fendra, TriggerWatchesARatio) {
  tFendra fendra;
  fendra.add(u"ai0:2", value::rvdt);
  fendra.set(attribute::excitationValue, 4.0);
  fendra.setClock(1000, 100);
  fendra.setTriggerChannel(attribute::referenceTriggerAnalogSource, u"ai1");
  fendra.setTiming(attribute::pretriggerSamples, 10u);
  fendra.setTiming(attribute::referenceTriggerType, value::analogEdge);
  fendra.setTiming(attribute::referenceTriggerLevel, 0.5);
  ASSERT_EQ(fendra.commit(), 0);
  const auto trigger = fendra.getRecord().config.trigger;
  // Of three channels ai1 has index 1, and 3 - 1 gives 2.
  EXPECT_EQ(trigger.position, 2);  // counts from behind the last channel
  // The level is a ratio with 2^26 codes per unit, so 0.5 becomes 33554432, give or take 2 for
  // rounding and calibration.
  EXPECT_NEAR(trigger.firstCode, 0.5 * 0x1p26, 2);
  // At 4 V the largest ratio is 2.022, so 2.1 fails where 0.5 passed.
  fendra.setTiming(attribute::referenceTriggerLevel, 2.1);  // of at most 8.088 / 4
  EXPECT_NE(fendra.commit(), 0);
}
