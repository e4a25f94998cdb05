// Whole tasks on a simulated module.
#include "platform/qxvdxfu/task.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "foundation/taskAttributes.h"
#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"

using namespace nQXMSAI100;

namespace {
// Runs whole tasks through the public calls against a module whose input signals the tests choose.
// The fixture plugs the module in, create() makes the task and its channels, the setters change
// attributes, and read() returns volts to compare with the signal on the bench. Status is shared
// by all these steps, so a test has to check or clear it before it relies on the next one.
// Readings are judged against the width of a code, here 20 V / 65534 or about 0.3 mV.
constexpr f64 kCode = 20 / 65534.0;  // volts, in the range of 10 V

class tMeasurement : public testing::Test {
 protected:
  tMeasurement() {
    // Set before the module is plugged in. The member initialisers have already run, so the module
    // exists here.
    module->isSimulated = true;
    modules::plugIn(module);
  }
  ~tMeasurement() override {
    // A status of its own, so an error the test left in the shared one cannot hide a failed
    // destroy. The task goes before its module.
    Status dropped;
    MAPIDestroyTask(task, nullptr, dropped);
    EXPECT_EQ(dropped.code, 0);
    modules::unplug(module->getGUID());
  }
  // Returns void because the fatal assertions need it. They leave only this function, not the test
  // that called it.
  void create(const Wide& channels) {  // "ai0:3"
    std::vector<Wide> created;
    MAPICreateTask(task, u"", u"", u"", nullptr, u"", status);
    ASSERT_EQ(status.code, 0);
    MAPICreateChannel(*task, u"", module->getName() + u"/" + channels, value::voltage, value::analogInput, 0, u"",
                      created, status);
    ASSERT_EQ(status.code, 0);
  }
  // T follows the argument, so the type of a literal counts: callers write 1u or u64{1} to match
  // the attribute.
  template <class T>
  void setTiming(i32 id, const T& value) {
    setTimingAttribute(*task, id, value, status);
  }
  template <class T>
  void setChannels(i32 id, const T& value) {
    setChannelAttribute(*task, id, value, status);
  }
  // Sets all four timing attributes, so a further call also undoes what a test changed in between.
  void setClock(f64 rate, i32 mode, u64 samples) {
    setTiming(attribute::sampleTimingType, value::sampleClock);
    setTiming(attribute::sampleClockRate, rate);
    setTiming(attribute::sampleMode, mode);
    setTiming(attribute::samplesPerChannel, samples);
  }
  std::string describe() const {
    char text[1000];
    status.toString(text, sizeof(text));
    return text;
  }
  // With 2 channels and 1 sample, volts[0] is the first channel and volts[1] the second. The count
  // is per channel, hence compared with samples alone. The checks are EXPECT because a fatal
  // assertion cannot leave a function that returns a value.
  std::vector<f64> read(u32 samples, u32 channels = 1) {  // volts, channel by channel
    std::vector<f64> volts(samples * channels);
    nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), samples);
    u64 count = 0;
    task->getReader()->read(1, samples, strategy, count, 0, status);
    EXPECT_EQ(count, samples) << describe();
    return volts;
  }
  // What the supervisors of the module were told, in short: CI channel interface, DT transfer, TC timing controller.
  std::string takeTraffic() {
    static constexpr std::pair<std::string_view, std::string_view> kParts[] = {
        {"ChannelInterface", "CI"}, {"Transfer", "DT"}, {"TimingController", "TC"}};
    std::string text;
    // Empties the log while reading it, so the next call reports only what came later.
    for (const modules::tTraffic& one : std::exchange(module->traffic, {})) {
      for (const auto& [part, name] : kParts) {
        // Skips messages numbered 0 and receivers that match no part. The first match in the table
        // wins.
        if (!one.number || one.receiver.find(part) == std::string::npos) continue;
        text += (text.empty() ? "" : ", ") + std::string(name) + " ";
        text += one.number == action::timingArm ? "arm" : std::to_string(one.number);
        break;
      }
    }
    return text;
  }

  static Wide nextName() {  // the configuration remembers modules that are gone
    // Static, so the letter moves on from test to test: DevA, DevB and so on.
    static char16_t number = u'A';
    return Wide(u"Dev") + number++;
  }
  std::shared_ptr<modules::tModule> module = std::make_shared<modules::tModule>("PXIe-R812", nextName());
  tTask* task = nullptr;
  Status status;
};
}  // namespace

TEST_F(tMeasurement, OnDemand) {
  // A whole number of codes, about 5 V, so it must come back exactly. The -3 V below fall between
  // two codes and may be off by half a code.
  module->bench.terminals[u"ai0"].dc = 16384 * kCode;
  module->bench.terminals[u"ai1"].dc = -3;
  create(u"ai0:1");
  setTiming(attribute::sampleTimingType, value::onDemand);
  const auto volts = read(1, 2);
  ASSERT_EQ(status.code, 0);
  EXPECT_DOUBLE_EQ(volts[0], 16384 * kCode);
  EXPECT_NEAR(volts[1], -3, kCode / 2);
  // Comes before the traffic is taken, so that the log also holds the undoing: it opens with CI 1,
  // DT 1, TC 1 and closes in reverse with TC 4, DT 4, CI 4.
  task->uncommit(status);
  EXPECT_EQ(takeTraffic(),
            "CI 1, DT 1, TC 1, TC 4100, CI 4100, CI 2, TC arm, DT 2, DT 3, CI 3, CI 4101, TC 4101, TC 4, DT 4, CI 4");
}

TEST_F(tMeasurement, CalibrationMendsTheFrontEnd) {
  constexpr f64 gainError = 0.02, offsetError = 0.03, weight = 20 / 65536.0;
  module->isSimulated = false;  // calibration data count
  // The constructor plugged the module in as simulated; this repeats it with the flag off.
  modules::plugIn(module);
  module->bench.terminals[u"ai1"].dc = 7;
  module->bench.errors[{u"ai1", 10}] = {gainError, offsetError};

  std::vector<f32> blob(272);  // 34 words a channel: four polynomials, then gain and offset of each range
  for (u32 channel = 0; channel < 8; ++channel) {
    f32* const words = &blob[34 * channel];
    // An integer stored by its bits in a float slot; a plain 3.0f would have other bits.
    words[0] = std::bit_cast<f32>(3u);  // order
    // The linear coefficient. With the others left at 0 the polynomial returns its input
    // unchanged.
    words[2] = 1;
    // Gain and offset undo the errors of the bench: 7 V become 7 * 1.02 + 0.03 = 7.17 V, and (7.17
    // - 0.03) / 1.02 is 7 again. Without them the reading would be 0.17 V off, far outside the
    // tolerance of one code.
    words[32] = static_cast<f32>(weight / (1 + gainError));
    words[33] = static_cast<f32>(-offsetError / (1 + gainError));
  }
  nQXMHWCF100::tDeviceObjectRef object;
  std::shared_ptr<nQXMHWCF100::iCapability> capability;
  std::shared_ptr<nQXMHWCF100::iCalibrationData> data;
  nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), object);
  nQXMHWCF100::tMHWConfiguration::getCapabilityByCLSID(*object, nQXMHWCF100::kCalibrationCapability, capability,
                                                       status);
  capability->getInterface(calibrationBlobInterface, data);
  // 272 words of 4 bytes are 1088 bytes. Written before the task exists, so that it finds the
  // data.
  data->write(static_cast<u32>(blob.size() * sizeof blob[0]), blob.data());

  create(u"ai1");
  setTiming(attribute::sampleTimingType, value::onDemand);
  EXPECT_NEAR(read(1)[0], 7, weight);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tMeasurement, FiniteAndContinuous) {
  module->bench.terminals[u"ai1"] = {.amplitude = 4, .frequency = 100};
  create(u"ai1");
  for (const i32 mode : {value::finite, value::continuous}) {
    setClock(10000, mode, 1000);
    for (const u32 first : {0u, 1000u}) {  // a finite task starts again for the second read
      const auto volts = read(1000);
      ASSERT_EQ(status.code, 0);
      // A continuous task counts on from the first read, a finite one begins at sample 0 again.
      const u32 origin = mode == value::continuous ? first : 0;
      for (u32 i = 0; i < 1000; ++i) {
        // 100 samples make one period, so i = 25 expects the crest of 4 V. Half a code covers the
        // rounding to codes, 1e-9 that of the arithmetic.
        ASSERT_NEAR(volts[i], 4 * std::sin(2 * std::numbers::pi * 100 * (origin + i) / 10000), kCode / 2 + 1e-9) << i;
      }
    }
    // The same task is used for the next mode, so it must stop before its timing changes.
    task->stop(status);
  }
  ASSERT_EQ(status.code, 0);
}

TEST_F(tMeasurement, SmallestRangeThatHoldsTheLimits) {
  module->bench.terminals[u"ai0"].dc = 0.5;
  create(u"ai0");
  setTiming(attribute::sampleTimingType, value::onDemand);
  struct {
    f64 low, high, code;  // volts a code; 0: refused
  } const cases[]{{0, 1, 2 / 65534.0}, {-1.5, 1.5, 4 / 65534.0}, {0, 5, 10 / 65534.0}, {-20, 20, 0}, {1, 0, 0}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.high);
    setChannels(attribute::inputMinimum, c.low);
    setChannels(attribute::inputMaximum, c.high);
    if (c.code == 0) {
      // Keeps the expected error out of the shared status.
      Status refused;
      task->verify(refused);
      EXPECT_LT(refused.code, 0);
      continue;
    }
    const f64 volts = read(1)[0];
    ASSERT_EQ(status.code, 0);
    EXPECT_NEAR(volts, 0.5, c.code / 2);
    // The reading must be a multiple of the code width, which shows the range in use. For limits 0
    // and 5, 0.5 V are 3276.7 codes, so 3277 codes or about 0.50005 V are read.
    EXPECT_NEAR(std::remainder(volts, c.code), 0, 1e-12);
  }
}

TEST_F(tMeasurement, RefusesConflictingSettings) {
  create(u"ai0");
  struct {
    i32 code;
    std::function<void()> set;
  } const cases[]{
      {code::valueOutOfRange, [&] { setTiming(attribute::sampleClockRate, 1e9); }},
      {code::valueOutOfRange, [&] { setTiming(attribute::samplesPerChannel, u64{1}); }},
      {code::cutoffNotSupported,
       [&] {
         setChannels(attribute::lowpassEnable, 1u);
         setChannels(attribute::lowpassCutoffFrequency, 200000.0);
       }},
  };
  for (const auto& c : cases) {
    // Back to valid timing, so each case breaks one thing. Channel settings are not reset: the
    // filter case stays last, or later cases would inherit its low-pass.
    setClock(1000, value::finite, 100);
    c.set();
    task->verify(status);
    EXPECT_EQ(status.code, c.code);
    status.clear();
  }
}

TEST_F(tMeasurement, SinglePointWaitsForTheSampleClock) {
  module->bench.terminals[u"ai0"].dc = 1;
  create(u"ai0");
  setClock(100, value::hardwareTimedSinglePoint, 1);
  task->start(status);
  ASSERT_EQ(status.code, 0);
  std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
  task->getDeviceExperts(devices, status);
  auto* clock = interfaceOf<nQXMEL200::iWaitForNextSampleClockExpert>(*devices.at(0), status);
  ASSERT_NE(clock, nullptr);
  for (int i = 0; i < 3; ++i) {
    // Starts at 1, so a 0 afterwards proves that the call wrote it.
    u32 isLate = 1;
    clock->waitForNextSampleClock(1, isLate, status);
    EXPECT_EQ(isLate, 0u);
    EXPECT_NEAR(read(1)[0], 1, kCode / 2);
  }
  task->stop(status);
  EXPECT_EQ(status.code, 0);
}

TEST_F(tMeasurement, ModuleLeavesWhileItsTaskRuns) {
  create(u"ai0:7");
  setClock(1000, value::continuous, 1000);
  task->start(status);
  ASSERT_EQ(status.code, 0);
  // The task is still running. The fixture keeps its own pointer, so the module object itself
  // lives on.
  modules::unplug(module->getGUID());
  // 8 channels of 10 samples. The read() helper is no use here, as it expects a full count.
  std::array<f64, 80> volts;
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), 10);
  u64 count = 0;
  task->getReader()->read(0, 10, strategy, count, 0, status);
  EXPECT_LT(status.code, 0);
  EXPECT_EQ(count, 0u);
}
