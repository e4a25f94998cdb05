// One task over several modules, each of which starts late by a time of its own.
#include <cmath>
#include <numbers>

#include "tests/families/measurement.h"

namespace {
constexpr f64 kLag = 1.3e-3;  // seconds from one module to the next

struct tShared : tMeasurement {
  explicit tShared(const std::vector<std::string_view>& models, f64 rate = 10000)
      : tMeasurement(models[0], true), sine{.dc = 0.1, .amplitude = 0.4, .frequency = rate / 100} {
    connect(*module, 0);
    add(u"ai0");
    f64 lag = 0;
    for (const auto model : std::span(models).subspan(1)) connect(addModule(model, u"ai0"), lag += kLag);
    setClock(rate, 200);
  }
  void connect(modules::tModule& to, f64 lag) {
    to.bench.terminals[u"ai0"] = sine;
    to.startLag = lag;
  }
  template <class T>
  T getTiming(u32 device, i32 id) {
    std::vector<nQXMEL200::iTimingExpert*> timings;
    task->getTimingExperts(timings, status);
    return dynamic_cast<nQXMEL200::tAttribute<T>&>(*timings.at(device)->getAttribute(id, status)).coerced;
  }
  void expectAligned(f64 lag) {  // of the module that starts all
    const auto volts = read(200);
    for (u32 channel = 0; channel < volts.size(); ++channel) {
      for (u32 i = 0; i < 200; ++i) {
        const f64 turn = 2 * std::numbers::pi * (i / 100.0 + sine.frequency * lag);
        ASSERT_NEAR(volts[channel][i], sine.dc + sine.amplitude * std::sin(turn), 1e-3) << channel << " at " << i;
      }
    }
  }

  const modules::tSignal sine;
};
}  // namespace

TEST(Synchronization, AlignsTheSamplesOfSeveralModules) {
  const struct {
    std::vector<std::string_view> models;
    u32 master = 0;  // its place among them
    f64 rate = 10000;
  } kCombinations[] = {
      {{"PXIe-R572", "PXIe-R572"}},        {{"PXIe-R594", "PXIe-R573", "PXIe-R572"}},
      {{"PXIe-R572", "PXIe-R812"}},        {{"PXIe-R812", "PXIe-R826", "PXIe-R853"}, 2},
      {{"PXIe-R869", "PXIe-R815"}, 1, 50},
  };
  for (const auto& [models, master, rate] : kCombinations) {
    std::string name;
    for (const auto model : models) name += std::string(model) + " ";
    SCOPED_TRACE(name);
    tShared shared(models, rate);
    shared.expectAligned(master * kLag);
    shared.setTiming(attribute::samplesPerChannel, u64{200});  // verifies again
    shared.expectAligned(master * kLag);
    if (HasFatalFailure()) return;
  }
}

TEST(Synchronization, RefusesModulesThatDoNotFitTogether) {
  const struct {
    std::vector<std::string_view> models;
    i32 told = code::notSupported;
    i32 measurementType = value::voltage;  // of the last one
    f64 rate = 100;
  } kCombinations[] = {
      {{"PXIe-R812", "PXIe-R826"}},  // nobody gives a clock
      {{"PXIe-R572", "PXIe-R872"}, code::notSupported, value::resistance},
      {{"PXIe-R572", "PXIe-R869"}},  // thermocouples go with isolated inputs alone
      {{"PXIe-R815", "PXIe-R812", "PXIe-R869"}},
      {{"PXIe-R815", "PXIe-R869"}, code::rateNotAccepted, value::voltage, 1000},  // too fast for the second
  };
  for (const auto& [models, told, measurementType, rate] : kCombinations) {
    tMeasurement all(models[0], true);
    all.add(u"ai0");
    for (const auto model : std::span(models).subspan(1)) {
      all.addModule(model, u"ai0", model == models.back() ? measurementType : value::voltage);
    }
    Status refused;
    setTimingAttribute(*all.task, attribute::sampleTimingType, value::sampleClock, refused);
    setTimingAttribute(*all.task, attribute::sampleClockRate, rate, refused);
    all.task->verify(refused);
    EXPECT_EQ(refused.code, told) << models[0] << " and " << models.back();
  }
}

TEST(Synchronization, RefusesSettingsThatCannotBeShared) {
  using tSet = void (*)(tShared&);
  const struct {
    std::string_view second;
    tSet set;
    std::string told;
  } kCases[] = {
      {"PXIe-R572", [](tShared& all) { all.setTiming(attribute::sampleTimingType, value::onDemand); }, "-201444"},
      {"PXIe-R572", [](tShared& all) { all.setTiming(attribute::syncPulseMode, value::syncPulseReceiver); },
       "-201350 [166] 5011"},
      {"PXIe-R572",
       [](tShared& all) {
         all.setTiming(attribute::syncPulseMode, value::syncPulseReceiver);
         all.setTiming(attribute::startTriggerType, value::digitalEdge);
       },
       "-201346"},
      {"PXIe-R572", [](tShared& all) { all.setTiming(attribute::referenceTriggerType, value::digitalEdge); },
       "-200853"},
      {"PXIe-R812",
       [](tShared& all) {
         all.setTiming(attribute::referenceTriggerType, value::digitalEdge);
         all.setTiming(attribute::referenceTriggerSource, Name(u"/" + all.module->getName() + u"/PFI0"));
       },
       "-200077 [166] 5145 [36] 10150 [387] 10230"},
  };
  for (const auto& [second, set, told] : kCases) {
    tShared all({"PXIe-R572", second});
    set(all);
    EXPECT_EQ(all.verify(), told);
  }
}
