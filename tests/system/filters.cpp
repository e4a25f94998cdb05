// Inputs that show a signal when it happened, whatever the filters of their module do to it.
#include <cmath>
#include <numbers>

#include "families/grolt/settings.h"
#include "families/lumik/settings.h"
#include "tests/families/measurement.h"

namespace {
struct tCase {
  std::string_view model;
  // The number is kept as text because it is appended to "ai" to form channel names.
  Wide lastInput;
  std::vector<f64> rates;  // the lowest, the highest, and what lies between them on each way through the module
  i32 type = value::voltage;
  f64 amplitude = 4;
};
const tCase kCases[] = {
    {"PXIe-R572", u"3", {100, 1000, 204800}},
    {"PXIe-R573", u"1", {100, 1000, 250000}},
    {"PXIe-R574", u"1", {100, 1000, 250000}},
    {"PXIe-R814", u"31", {1, 24, 1000, 5000}},
    {"PXIe-R815", u"31", {1, 24, 1000, 51200}},
    {"PXIe-R816", u"31", {1, 24, 1000, 5000}},
    {"PXIe-R817", u"31", {1, 24, 1000, 51200}},
    {"PXIe-R853", u"7", {1, 24, 1000, 25600}},
    {"PXIe-R857", u"3", {1, 24, 1000, 25600}, value::lvdt, 0.7},
    {"PXIe-R594", u"5", {100, 1000, 1.25e6, 2e6, 2e7}},
    {"PXIe-R595", u"5", {100, 1000, 1.25e6, 2e6, 2e7}},
};
}  // namespace

// Without compensation a task shows the delay that it reports. No sample is lost or repeated between two reads.
TEST(Filters, TasksMakeUpForTheirDelay) {
  for (const tCase& c : kCases) {
    for (const f64 rate : c.rates) {
      SCOPED_TRACE(std::string(c.model) + " at " + std::to_string(rate));
      // The signal has 50 samples per period, and turn is its angular frequency in radians per
      // second. A start that is off by one tick shifts the sine by up to amplitude * turn * tick:
      // at 204800 samples per second and 4 V that is about 1 mV.
      const f64 turn = 2 * std::numbers::pi * rate / 50, tick = 1e-8;  // the resolution of the module's start
      tMeasurement task(c.model);
      // Only the first and the last input get the signal, as only these two are compared below.
      for (const Wide& input : {Wide(u"ai0"), u"ai" + c.lastInput})
        task.module->bench.terminals[input] = {.dc = 0.1, .amplitude = c.amplitude, .frequency = rate / 50};
      task.add(u"ai0:" + c.lastInput, c.type);
      // The reported delay is subtracted from a time in seconds further down, so it has to be in
      // seconds too.
      task.set(attribute::inputDelayUnits, value::seconds);
      task.setClock(rate, 1000, value::continuous);
      for (const u32 isMadeUpFor : {1u, 0u}) {
        task.set(attribute::delayCompensation, isMadeUpFor);
        // Three reads of 33 samples cover 99 in a row, almost two periods. Since first carries on
        // the count, a sample lost or repeated between reads shifts the phase of all that follow.
        for (u32 first = 0; first < 99; first += 33) {
          const auto samples = task.read(33);
          for (const u32 channel : {u32{0}, static_cast<u32>(samples.size() - 1)}) {
            const f64 lag = isMadeUpFor ? 0 : task.get<f64>(attribute::inputFilterDelay, channel);
            for (u32 i = 0; i < 33; ++i) {
              // Sample first + i shows the signal as it was lag seconds before. With first 33, i
              // 2, a rate of 1000 and no lag, that is 35 ms into a 20 Hz sine, or 0.7 of a period.
              const f64 expected = 0.1 + c.amplitude * std::sin(turn * ((first + i) / rate - lag));
              ASSERT_NEAR(samples[channel][i], expected, c.amplitude * (turn * tick + 2e-6)) << channel << ' ' << i;
            }
          }
        }
        // Stopping lets the next pass change the compensation and start again with the signal at
        // sample 0.
        task.task->stop(task.status);
      }
    }
  }
}

TEST(Filters, DelaysAreMadeUpForOnAllChannelsOrNone) {
  for (const tCase& c : kCases) {
    // One of the two channels is set to 0 while the other keeps its default of 1. The refusal
    // names the last channel either way, so ofLast is also the value it must report.
    for (const u32 ofLast : {0, 1}) {  // the other one has the default
      SCOPED_TRACE(c.model);
      tMeasurement task(c.model);
      task.add(u"ai0", c.type);
      task.add(u"ai" + c.lastInput, c.type);
      const Name first = task.module->getName() + u"/ai0", last = task.module->getName() + u"/ai" + c.lastInput;
      task.set(attribute::delayCompensation, 0u, {ofLast ? first : last});
      EXPECT_EQ(task.verify(),
                reported(code::settingsDiffer, {{report::attribute, attribute::delayCompensation},
                                                {report::value, ofLast},
                                                {report::channel, std::string(last.begin(), last.end())}}));
    }
  }
}

// The module gets one correction for all channels: it must be that of the filter which they run.
TEST(Filters, SinglePointsOfAllChannelsPassTheSameOne) {
  // The R853 keeps its filters in one list, the other models one list per group of channels.
  // Taking the first filter of each group makes both comparable.
  const auto getFilters = [](tMeasurement& task, std::string_view model) {
    if (model == "PXIe-R853") return task.getRecord<nOSTRA100::tGroltChannelConfigSettings>("GroltChannel").filters;
    std::vector<nOSTRA100::tWordListsEntry> filters;  // of each group of channels
    for (const auto& group : task.getRecord<nOSTRA100::tLumikChannelConfigSettings>("LumikChannel").groupFilters)
      filters.push_back(group.filters.at(0));
    return filters;
  };
  for (const auto& [model, lastInput] : {std::pair("PXIe-R814", u"8"),
                                         {"PXIe-R815", u"8"},
                                         {"PXIe-R816", u"8"},
                                         {"PXIe-R817", u"8"},
                                         {"PXIe-R853", u"7"}}) {
    SCOPED_TRACE(model);
    tMeasurement task(model);
    // Nine channels, or the eight of the R853, are enough to fill more than one entry; with a
    // single one the comparison below would compare it with itself.
    task.add(Wide(u"ai0:") + lastInput);
    task.setClock(100, 10, value::hardwareTimedSinglePoint);
    for (const f64 cutoff : {100.0, 500.0}) {
      SCOPED_TRACE(cutoff);
      task.set(attribute::digitalFilterCutoffFrequency, cutoff, {task.module->getName() + u"/ai0"});
      ASSERT_EQ(task.verify(), "0");
      task.read(1);
      task.task->stop(task.status);
      // The cutoff was set for ai0 alone, yet the next channel must report it too.
      EXPECT_EQ(task.get<f64>(attribute::digitalFilterCutoffFrequency, 1), cutoff);
      const auto filters = getFilters(task, model);
      ASSERT_GT(filters.size(), 1u);
      EXPECT_EQ(filters.back().firstWords, filters[0].firstWords);
    }
    // Now ai0 asks for 500 Hz and the last input for 1000 Hz, which one common filter can't
    // satisfy.
    task.set(attribute::digitalFilterCutoffFrequency, 1000.0, {task.module->getName() + u"/ai" + lastInput});
    EXPECT_TRUE(task.verify().starts_with(reported(code::settingsDiffer)));
  }
}

TEST(Filters, ARefusalTellsWhatTheUserHasSet) {
  tMeasurement task("PXIe-R816");
  task.add(u"ai0:1");
  task.setClock(100, 10);
  task.set(attribute::digitalFilterEnable, 0u, {task.module->getName() + u"/ai1"});
  ASSERT_EQ(task.verify(), "0");
  // Until here the channels could differ in their filters; only the change of mode makes the
  // earlier setting of ai1 a conflict.
  task.setTiming(attribute::sampleMode, value::hardwareTimedSinglePoint);  // takes no other value than 1
  const std::string refusal =
      reported(code::settingsDiffer, {{report::attribute, attribute::digitalFilterEnable}, {report::value, 0}});
  // The report has to show the 0 that the user wrote, not the value that the driver would use
  // instead. Only the beginning is compared, as further details may follow.
  EXPECT_EQ(task.verify().substr(0, refusal.size()), refusal);
}

// The module or a factor in its constants gives back what each ready-made filter takes.
TEST(Filters, PassAConstant) {
  for (const std::string_view model : {"PXIe-R814", "PXIe-R815", "PXIe-R816", "PXIe-R817", "PXIe-R853"}) {
    for (const i32 mode : {value::finite, value::hardwareTimedSinglePoint}) {
      const bool isSinglePoint = mode == value::hardwareTimedSinglePoint;
      if (!isSinglePoint && model == "PXIe-R853") continue;  // has none
      for (const f64 cutoff : isSinglePoint ? std::vector<f64>{100, 200, 500, 1000, 2000} : std::vector<f64>{2, 2000}) {
        SCOPED_TRACE(std::string(model) + " up to " + std::to_string(cutoff) + " Hz, mode " + std::to_string(mode));
        tMeasurement task(model);
        for (const Wide input : {u"ai0", u"ai5"}) task.module->bench.terminals[input].dc = 4;
        task.add(u"ai0:5");
        task.set(attribute::digitalFilterCutoffFrequency, cutoff);
        task.setClock(100, 10, mode);
        // The first sample already has to show the full 4 V, even behind a cutoff of 2 Hz. The
        // tolerance of 50 µV allows a gain error of 12.5 ppm.
        const auto volts = task.read(1);
        EXPECT_NEAR(volts[0][0], 4, 5e-5);
        EXPECT_NEAR(volts[5][0], 4, 5e-5);
      }
    }
  }
}
