// The codes that simulated modules deliver for the signals at their terminals.
#include <cmath>
#include <numbers>
#include <numeric>
#include <thread>

#include "fixture.h"
#include "platform/qxtolk3ru/chip.h"
#include "platform/qxvdxfu/streams.h"

namespace {
using tSettings = std::map<i32, double>;
constexpr i32 mask = attribute::bypassCalibration;

// An id that the map lacks yields the fallback its caller passes. The tests here read type 4 as
// 16-bit codes, type 6 as 32-bit codes and type 10 as three packed bytes.
modules::tScanChannel channel(Wide name, tSettings settings = {}, u32 offset = 0, u32 type = 6) {
  return {.name = std::move(name),
          .setting =
              [settings](i32 id, double otherwise) {
                const auto found = settings.find(id);
                return found == settings.end() ? otherwise : found->second;
              },
          .byteOffset = offset,
          .dataType = type};
}

class tDescribed {  // a committed stream
 public:
  // The width is counted in the initializer list, before the body moves the channels away.
  tDescribed(const tPlugged& module, std::vector<modules::tScanChannel> channels, double rate = 0, bool output = false,
             bool repeats = false, tSupervised* task = nullptr)
      : width(channels.size()) {
    modules::describeStream(id, {module->getGUID(), output, repeats, rate, 0, std::move(channels), task});
  }
  // The calls of a stream share one status, which is checked here, so the tests need not look at
  // it after each call.
  ~tDescribed() {
    modules::forgetStream(id);
    EXPECT_EQ(status.code, 0);
  }
  void start() { modules::startStream(id, status); }
  void stop() { modules::stopStream(id, status); }
  std::vector<double> read(std::size_t scans) {
    std::vector<double> readings(scans * width);
    modules::readReadings(id, readings, status);
    return readings;
  }
  template <class T>
  std::vector<T> readCodes(std::size_t count) {
    std::vector<T> codes(count);
    modules::readScans(id, std::as_writable_bytes(std::span(codes)), status);
    return codes;
  }
  void write(const std::vector<double>& levels) { modules::writeLevels(id, levels, status); }
  const u32 id = ++lastID;
  Status status;

 private:
  // Ids start at 101, apart from the fixed ones that tests below use: 1 for a stream that does not
  // exist and 1000 upwards for the threads.
  static inline u32 lastID = 100;
  std::size_t width;
};
// insert leaves keys that are already there, so a limit given in more wins over high.
tSettings range(double high, tSettings more = {}) {
  more.insert({{attribute::inputRangeHigh, high}, {attribute::inputRangeLow, -high}});
  return more;
}

TEST(ModuleSignals, codesOfEveryFamily) {
  struct tCase {
    std::string_view model;
    Wide name;
    tSettings settings;
    std::map<u32, u32> sources;  // as a record tells them
    double outside;              // at the terminal
    i32 code;
    bool isSimulated = false;
  };
  // Many rows scale the level by the range: 2.5 of 10 V times 2^23 is 2097152, and 5 V of a 20 V
  // span times 65534 is 16383.5, rounded to 16384. Packed samples have 24 bits: where 1 V gives
  // 1054756205, 0.5 V packed gives 2060071, half of it divided by 256. On the R853, levels outside
  // the range stop at 8388607 or -8388608; with a range of zero 1 V already does so, while 0 V
  // stays 0.
  const tCase cases[] = {
      {"PXIe-R812", u"ai0", range(10), {}, 16384 * 20 / 65534.0, 16384},
      {"PXIe-R812", u"ai3", range(10), {{3, 3}}, 0, 16384},  // 5 V
      {"PXIe-R812", u"ai3", range(10), {{3, 3}}, 0, 16384, true},
      {"PXIe-R821", u"ai0", range(10), {}, 1.025, 225485807},  // with the converter's offset of 50 mV
      {"PXIe-R821", u"ai0", range(10), {}, 10, 131071, true},
      {"PXIe-R821", u"_7VRef_vs_aignd3", range(10), {{0, 43}}, 0, 1477319282},
      {"PXIe-R814", u"ai5", range(10), {}, 2.5, 2097152},
      {"PXIe-R814", u"_cjtemp", {}, {}, 0, 400},
      {"PXIe-R845", u"ai5", range(0.1, {{attribute::packedSamples, 1}}), {}, 0.05, 4194304},
      {"PXIe-R869", u"ai1", range(0.08), {{0, 1}}, 0.07, 7340032},
      {"PXIe-R869",
       u"_cjtemp2",
       {{attribute::inputRangeHigh, 1.024}, {attribute::inputRangeLow, 0}},
       {{0, 36}},
       30000,
       7190235},
      {"PXIe-R869", u"_cjtemp3", {{attribute::inputRangeHigh, 1.024}, {attribute::inputRangeLow, 0}}, {{0, 37}}, 0, 0},
      {"PXIe-R872", u"ai19", range(412.5), {}, 100, 2033602},
      {"PXIe-R572", u"ai0", range(10), {}, 1.078, 1677722},
      {"PXIe-R572", u"ai0", range(10), {{0, 11}}, 0, -15563280},
      {"PXIe-R573", u"ai0", range(10), {}, 1.25, 6710886},
      {"PXIe-R573", u"InternalReadBackAo0_ADC_Rate", {}, {}, 0, 0},
      {"PXIe-R594", u"ai0", range(1), {}, 1, 1054756205},
      {"PXIe-R594", u"ai0", range(1, {{attribute::packedSamples, 1}}), {}, 0.5, 2060071},
      {"PXIe-R571", u"_calADC", {}, {{0, 4}}, 0, 45901},
      {"PXIe-R857", u"ai1", {}, {}, 0.25, 16777216},
      {"PXIe-R857", u"_ai1pri", {}, {}, 1, 699228},
      {"PXIe-R853", u"ai0", range(10), {}, 5, 4194304},
      {"PXIe-R853", u"ai0", range(10), {}, 50, 8388607},
      {"PXIe-R853", u"ai0", range(10), {}, -50, -8388608},
      {"PXIe-R853", u"ai0", range(0), {}, 0, 0},
      {"PXIe-R853", u"ai0", range(0), {}, 1, 8388607},
  };
  for (const tCase& c : cases) {
    const tPlugged module(c.model, [&](tModule& m) {
      m.isSimulated = c.isSimulated;
      m.bench.terminals[c.name] = {.dc = c.outside};
      m.signals.sources = c.sources;
    });
    tDescribed stream(module, {channel(c.name, c.settings)});
    EXPECT_EQ(stream.readCodes<i32>(1)[0], c.code)
        << c.model << ' ' << std::string(c.name.begin(), c.name.end()) << (c.isSimulated ? " simulated" : "");
  }
}

TEST(ModuleSignals, scansKeepPlacesAndSaturate) {
  const tPlugged module("PXIe-R812", [](tModule& m) {
    m.bench.terminals = {{u"ai0", {.dc = 12}}, {u"ai1", {.dc = -1}}};
  });
  // The byte offset, not the order of the list, sets the place in a scan, so ai0 comes first. Its
  // 12 V stop at 32767, and -1 V times 65534 / 20 is -3276.7, hence -3277.
  tDescribed stream(module, {channel(u"ai1", range(10), 2, 4), channel(u"ai0", range(10), 0, 4)}, 1000);
  stream.start();
  EXPECT_EQ(stream.readCodes<i16>(4), (std::vector<i16>{32767, -3277, 32767, -3277}));

  const tPlugged packed("PXIe-R845", u"Dev2");
  packed->bench.terminals[u"ai0"] = {.dc = -0.2};
  tDescribed three(packed, {channel(u"ai0", range(0.1), 0, 10)});
  // -0.2 V stops at the lowest 24-bit code, 0x800000, stored with its low byte first.
  EXPECT_EQ(three.readCodes<u8>(3), (std::vector<u8>{0, 0, 0x80}));
}

TEST(ModuleSignals, hardwareErrorShowsOnlyUncorrected) {
  const tPlugged module("PXIe-R869", [](tModule& m) {
    m.bench.terminals[u"ai0"] = {.dc = 0.05};
    m.bench.errors[{u"ai0", 0.08}] = {.gain = 0.01, .offset = 0.001};
  });
  // Errors are kept by terminal and upper limit. With the correction in force the error cancels
  // out; with the bypass it shows as 0.05 * 1.01 + 0.001 = 0.0515. The last stream uses a range of
  // 1, for which no error was set.
  EXPECT_DOUBLE_EQ(tDescribed(module, {channel(u"ai0", range(0.08))}).read(1)[0], 0.05);
  EXPECT_DOUBLE_EQ(tDescribed(module, {channel(u"ai0", range(0.08, {{mask, 1}}))}).read(1)[0], 0.0515);
  EXPECT_DOUBLE_EQ(tDescribed(module, {channel(u"ai0", range(1, {{mask, 1}}))}).read(1)[0], 0.05);
}

TEST(ModuleSignals, recordTellsCorrectionsAsAWhole) {
  const tPlugged module("PXIe-R572", [](tModule& m) {
    m.bench.terminals = {{u"ai0", {.dc = 4}}, {u"ai1", {.dc = 4}}};
  });
  std::vector<u32> words(6 + 1);  // a header and no resamplers
  words.push_back(2);
  // Eleven words for each input, the first its index; 0x400000 is half of 2^23, and 4 V will read
  // as 2 V.
  for (const u32 input : {0, 1}) words.insert(words.end(), {input, 0, 0, 0, 0, 0, 0, 0, 0, 0x400000, 0});
  std::vector<std::byte> record;
  nQXORB100::tArrayObjectWriter writer(record);
  i32 code = 0;
  for (const u32 word : words) writer.writeU32(word, code);
  tDescribed stream(module, {channel(u"ai0", range(10)), channel(u"ai1", range(10))});
  // First the record lacks its last byte, and neither input is corrected, although the entry for
  // ai0 is complete. The whole record then halves both, on a stream described before it came.
  for (const std::size_t missing : {1u, 0u}) {
    keepCorrections(*module, "tMezzikChannelConfig", std::span(record).first(record.size() - missing));
    const double volts = missing ? 4 : 2;
    EXPECT_EQ(stream.read(1), (std::vector{volts, volts}));
  }
}

TEST(ModuleSignals, inputRunsInStepWithOutput) {
  const tPlugged module("PXIe-R573");
  module->signals.sources[0] = 20;  // both legs of ao0
  tDescribed output(module, {channel(u"ao0")}, 1000, true, true);
  tDescribed input(module, {channel(u"ai0")}, 2000), late(module, {channel(u"ai0")}, 2000);
  input.start();
  output.write({1, 2});
  EXPECT_EQ(module->bench.level(u"ao0"), 0);  // not yet started
  output.start();
  // The input runs at twice the output's rate, so each level is read twice. The 3 written while
  // the output runs joins the waveform as its third level.
  output.write({3});
  EXPECT_EQ(input.read(4), (std::vector<double>{1, 1, 2, 2}));
  output.stop();
  EXPECT_EQ(module->bench.level(u"ao0"), 3);
  EXPECT_EQ(input.read(4), (std::vector<double>{3, 3, 3, 3}));  // it heard all of it
  late.start();
  EXPECT_EQ(late.read(2), (std::vector<double>{3, 3}));

  output.write({-4, -5});  // a new waveform
  output.start();
  // late has already taken two samples, which is 1 ms at 2000 a second. It therefore goes on at
  // the second level: -5 twice, then the repeat starts with -4. The restarted input below begins
  // at the first level again.
  EXPECT_EQ(late.read(3), (std::vector<double>{-5, -5, -4}));
  input.start();
  EXPECT_EQ(input.read(2), (std::vector<double>{-4, -4}));

  output.stop();
  output.start();  // the same once more
  input.start();
  EXPECT_EQ(input.read(3), (std::vector<double>{-4, -4, -5}));
}

TEST(ModuleSignals, runningOutputPlaysWhatItGets) {
  const tPlugged module("PXIe-R573");
  module->signals.sources[0] = 21;  // both legs of ao1
  tDescribed output(module, {channel(u"ao0"), channel(u"ao1", {}, 4)}, 1000, true, true);
  tDescribed input(module, {channel(u"ai0")}, 1000), late(module, {channel(u"ai0")}, 1000);
  constexpr int blocks = 3000, scans = 700;
  const auto levelsOf = [](int block) {  // of ao1
    std::vector<double> levels(scans);
    std::iota(levels.begin(), levels.end(), scans * block);
    return levels;
  };
  const auto write = [&](int block) {
    std::vector<double> both;
    for (const double level : levelsOf(block)) both.insert(both.end(), {0, level});
    output.write(both);
  };
  write(0);
  output.start();
  input.start();
  // The output stays one block ahead of the input, so the waveform does not repeat before the
  // input has read on.
  for (int block = 1; block < blocks; ++block) {
    write(block);
    ASSERT_EQ(input.read(scans), levelsOf(block - 1));  // lags behind
  }
  late.start();
  for (int time = 0; time < 2; ++time) EXPECT_EQ(late.read(scans), levelsOf(blocks - 1));
  // 3000 blocks of 700 scans for two outputs make the 4.2 million; old levels have to go while the
  // output runs.
  EXPECT_LT(module->signals.playing.at(u"ao1").waveform->levels.size(), 1100000u);  // of 4.2 million
}

TEST(ModuleSignals, outputThatPlaysItsSamplesOnceForgetsThem) {
  const tPlugged module("PXIe-R573");
  module->signals.sources[0] = 20;  // both legs of ao0
  constexpr int rate = 100000, ahead = 20;
  tDescribed output(module, {channel(u"ao0")}, rate, true);
  tDescribed input(module, {channel(u"ai0")}, 1), late(module, {channel(u"ai0")}, 1);
  output.start();
  input.start();
  for (int second = 0; second < 200; ++second) {
    // Each write is one second of a constant level equal to its number, and the input takes one
    // sample a second. With 20 seconds in hand it reads 0 at second 20 and 179 at second 199.
    output.write(std::vector<double>(rate, second));
    if (second < ahead) continue;
    ASSERT_EQ(input.read(1)[0], second - ahead);
  }
  late.start();
  EXPECT_EQ(late.read(2), (std::vector<double>{199, 199}));
  EXPECT_LT(module->signals.playing.at(u"ao0").waveform->levels.size(), 11000000u);  // of 20 million
}

TEST(ModuleSignals, finiteOutputEndsOnItsLastSample) {
  const tPlugged module("PXIe-R573");
  tDescribed output(module, {channel(u"ao0"), channel(u"ao1", {}, 4)}, 1000, true);
  // Each leg is the common mode plus or minus half the level: 10 V gives 2 + 5 = 7 and 2 - 5 = -3,
  // 20 V gives 12 and -8. The third scan lies past the two written and repeats the second.
  module->signals.commonModes[u"ao1"] = 2;
  module->signals.sources = {{0, 17}, {1, 23}};  // its legs against ground
  tDescribed input(module, {channel(u"ai0"), channel(u"ai1")}, 1000);
  output.write({1, 10, 2, 20});
  output.start();
  input.start();
  const double divider = 1.002387413;
  const std::vector<double> expected{7 / divider, -3 / divider, 12 / divider, -8 / divider, 12 / divider, -8 / divider};
  const auto readings = input.read(3);
  for (std::size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(readings[i], expected[i], 1e-12) << i;
}

TEST(ModuleSignals, clockPullsOutsideFrequencies) {
  const tPlugged module("PXIe-R572",
                        [](tModule& m) { m.bench.terminals[u"ai0"] = {.dc = 1, .amplitude = 2, .frequency = 90e3}; });
  // At 200000 a second the 200001st sample falls exactly 1 s after the first. A 90 kHz sine has
  // then completed whole cycles and is 0, which leaves the 1 V of direct voltage, or nothing when
  // AC coupled.
  const auto lateSample = [&](double code, i32 coupling) {
    module->signals.acCoupled[u"ai0"] = coupling == value::ac;
    tDescribed input(module, {channel(u"ai0", {{attribute::vcxoDacCode, code}})}, 200e3);
    input.start();
    return input.read(200001).back();  // after a second
  };
  const double turn = 2 * std::numbers::pi * 90e3;
  EXPECT_NEAR(lateSample(2264, value::dc), 1, 1e-6);
  EXPECT_NEAR(lateSample(2264, value::ac), 0, 1e-6);
  // 100 codes more make the clock 5e-6 faster, so the sample comes early and the sine is 90000 *
  // 5e-6 = 0.45 cycles short of its zero.
  EXPECT_NEAR(lateSample(2364, value::ac), 2 * std::sin(turn / (1 + 5e-6)), 1e-6);
  module->signals.acCoupled.clear();
  tDescribed untuned(module, {channel(u"ai0")}, 200e3);  // the code stays in force
  untuned.start();
  EXPECT_NEAR(untuned.read(200001).back(), 1 + 2 * std::sin(turn / (1 + 5e-6)), 1e-6);
}

TEST(ModuleSignals, calibrationSources) {
  const tPlugged vondra("PXIe-R812");
  tSupervised pulses("tCalSourceSupervisor", vondra->getGUID(), "CalSource", 0);
  vondra->signals.sources = {{5, 4}, {6, 5}};  // the source against ground, and the other way round
  tDescribed high(vondra, {channel(u"ai5"), channel(u"ai6")});
  EXPECT_EQ(high.read(1), (std::vector<double>{0, 0}));
  EXPECT_EQ(pulses.codeOf(kRuntimeMsgWriteSourceOutput, 3u << 16 | 1u), 0);
  EXPECT_EQ(high.read(1), (std::vector<double>{5, -5}));

  const tPlugged halvek("PXIe-R821", u"Dev2");
  // One step is 24 V over 2^32 - 1. The cast goes through i32 because a negative double has no
  // defined conversion to u32; -1 V becomes -178956970. Levels must stay within 12 V either way to
  // fit.
  const auto code = [](double volts) { return static_cast<u32>(static_cast<i32>(volts / (24 / 4294967295.0))); };
  tSupervised level("tCalSourceSupervisor", halvek->getGUID(), "CalSource", 2),
      waveform("tCalSourceSupervisor", halvek->getGUID(), "CalSource", 17);
  tDescribed sources(
      halvek,
      {channel(u"_calSrcHi_vs_aignd2"), channel(u"_calSrcLo_vs_aignd2", {}, 4), channel(u"_calSrcHi_vs_aignd3", {}, 8)},
      1000);
  halvek->signals.sources = {{0, 58}, {1, 50}, {2, 59}};
  EXPECT_EQ(level.codeOf(kRuntimeMsgWriteSourceOutput, code(-1)), 0);
  // 500 writes of 9 V, then a staircase that rises by 10 mV at every fourth write, since the
  // division is in whole numbers. The 9 V are not heard: 1 ms after the start the reading is 0.01
  // V, the level of writes 504 to 507.
  for (int i = 0; i < 2500; ++i)
    waveform.codeOf(kRuntimeMsgWriteSourceOutput, code(i < 500 ? 9 : (i - 500) / 4 * 0.01));
  EXPECT_EQ(waveform.codeOf(kRuntimeMsgEnableSourceOutput, 1u), 0);
  sources.start();
  sources.read(1);
  EXPECT_EQ(level.codeOf(kRuntimeMsgEnableSourceOutput, 1u), 0);
  const auto readings = sources.read(1);  // one millisecond later, and with the constant level
  // -1 V and 0.01 V add up to -0.99 V. The low side sits at 0.005 of that, and the last channel
  // sees the waveform alone.
  EXPECT_NEAR(readings[0], -0.99, 2e-7);
  EXPECT_NEAR(readings[1], -0.99 * 0.005, 1e-7);
  EXPECT_NEAR(readings[2], 0.01, 1e-7);
}

TEST(ModuleSignals, excitationIsSeenByTheNeighbour) {
  const tPlugged module("PXIe-R853", [](tModule& m) { m.bench.terminals[u"ai2"] = {.dc = 0.5}; });
  module->signals.sources[3] = 3;
  // Code 70 gives 70 * 0.039063 = 2.73441 V, not the 2.5 V asked for. The bridge reading must
  // divide by what the neighbour measures.
  module->signals.excitationCodes[2] = 70;
  tDescribed bridge(
      module,
      {channel(u"ai2",
               {{attribute::excitationValue, 2.5}, {mask, 1}, {attribute::inputMeasurementType, value::bridge}})});
  EXPECT_DOUBLE_EQ(tDescribed(module, {channel(u"ai3", {{mask, 1}})}).read(1)[0], 70 * 0.039063);
  EXPECT_DOUBLE_EQ(bridge.read(1)[0], 0.5 / (70 * 0.039063));
}

TEST(ModuleSignals, sensorWithACExcitation) {
  const tPlugged module("PXIe-R857", [](tModule& m) { m.bench.terminals[u"ai1"] = {.dc = 0.3}; });
  tDescribed sensor(
      module, {channel(u"ai1", {{attribute::excitationValue, 7}, {attribute::excitationFrequency, 1000}})}, 25600);
  EXPECT_EQ(sensor.read(1)[0], 0.3);
  {
    module->signals.sources = {{2, 2}, {3, 2}};  // both sides look at the excitation
    tDescribed both(module, {channel(u"_ai1pri"), channel(u"_ai1sec")}, 200e3);
    // The sensor reads the secondary over the primary: equal inputs give 1, and a grounded
    // secondary gives 0 further down.
    EXPECT_EQ(sensor.read(1)[0], 1);
    both.start();
    double sum = 0, squares = 0;
    // 200 scans at 200000 a second span 1 ms, one whole cycle at 1000 Hz, so the mean of the 400
    // values is 0 and their root mean square the 7 V of excitation.
    for (const double volts : both.read(200)) {
      sum += volts;
      squares += volts * volts;
    }
    EXPECT_NEAR(sum / 400, 0, 1e-9);
    EXPECT_NEAR(std::sqrt(squares / 400), 7, 1e-9);
  }
  module->signals.sources[3] = 3;  // ground
  tDescribed grounded(module, {channel(u"_ai1pri"), channel(u"_ai1sec")});
  EXPECT_EQ(sensor.read(1)[0], 0);
}

TEST(ModuleSignals, streamsOfAModuleThatComesAndGoes) {
  const tPlugged module("PXIe-R573");
  const Guid device = module->getGUID();
  std::vector<std::thread> threads;
  for (const u32 place : {0u, 1u, 2u}) {
    threads.emplace_back([&, place] {
      // Three ranges of a hundred ids, from 1000, 2000 and 3000, keep the threads from sharing a
      // stream; the middle one writes.
      const bool output = place == 1;
      for (u32 id = 1000 * (place + 1); id % 1000 < 100; ++id) {
        Status status;  // any call may find the slot empty
        std::array<std::byte, 40> scans{};
        modules::describeStream(id, {device, output, false, 1000, 4, {channel(output ? u"ao0" : u"ai0")}});
        if (output) modules::writeScans(id, scans, status);
        modules::startStream(id, status);
        if (!output) modules::readScans(id, scans, status);
        modules::stopStream(id, status);
        modules::forgetStream(id);
      }
    });
  }
  // The last round leaves the module plugged in for the fixture. Put no ASSERT between here and
  // the joins: an early return would destroy threads that are not joined, which ends the process.
  for (int i = 0; i < 100; ++i) {
    modules::unplug(device);
    modules::plugIn(module.module);
  }
  for (std::thread& thread : threads) thread.join();
  // Forgetting a stream has to clean up even if the module was out of its slot at that moment.
  EXPECT_TRUE(module->signals.streams.empty());
  EXPECT_TRUE(module->signals.playing.empty());
}

TEST(ModuleSignals, unknownStream) {
  Status status;
  modules::startStream(1, status);
  EXPECT_EQ(status.code, code::notFound);
}

TEST(ModuleSignals, divisorChangesTheRateOnTheWay) {
  const tPlugged module("PXIe-R812",
                        [](tModule& m) { m.bench.terminals[u"ai0"] = {.amplitude = 1, .frequency = 250}; });
  tSupervised timing("tInputTimingControllerSupervisor", module->getGUID());
  tDescribed input(module, {channel(u"ai0")}, 1000, false, false, &timing);
  Status status;
  input.start();
  EXPECT_NEAR(input.read(2)[1], 1, 1e-12);
  EXPECT_EQ(timing.send<u32>(kRuntimeMsgChangeInputDivisor, status, 0u), std::tuple(0u));
  EXPECT_EQ(timing.send<u32>(kRuntimeMsgChangeInputDivisor, status, 50000u), std::tuple(1u));
  const auto readings = input.read(3);  // 2000 a second from 2 ms on
  EXPECT_NEAR(readings[0], 0, 1e-12);
  // Samples fall at 2, 2.5 and 3 ms; the last is three quarters through the cycle, hence -1. At
  // the old rate it would come at 4 ms and be 0.
  EXPECT_NEAR(readings[2], -1, 1e-12);
}

TEST(ChipWindows, samplesAndDirectOutputs) {
  Status status;
  std::optional<tPlugged> output("PXIe-R838"), input(std::in_place, "PXIe-R812", u"Dev2");
  auto* ao = nQXTOLK3R100::getChipWindow((*output)->getGUID(), 2, status);
  // 1962 codes make a volt here: 4905 / 1962 = 2.5. The second output sits four bytes on.
  ao->write32(0, 4905, status);
  ao->write32(4, static_cast<u32>(-4905), status);
  EXPECT_NEAR((*output)->bench.level(u"ao0"), 2.5, 1e-4);
  EXPECT_NEAR((*output)->bench.level(u"ao1"), -2.5, 1e-4);
  EXPECT_EQ(ao->read32(0, status), 4905u);
  {
    // While a stream describes ao0 as a current output, the code written sets amperes instead of
    // volts: 31393 gives 0.02.
    tDescribed current(*output, {channel(u"ao0", {{attribute::outputType, value::current}})}, 0, true);
    ao->write32(0, 31393, status);
    EXPECT_NEAR((*output)->bench.level(u"ao0"), 0.02, 1e-6);
  }

  auto* ai = nQXTOLK3R100::getChipWindow((*input)->getGUID(), 0, status);
  auto* data = nQXTOLK3R100::getChipWindow((*input)->getGUID(), 1, status);
  (*input)->bench.terminals = {{u"ai0", {.dc = 1}}, {u"ai1", {.dc = -1}}};
  // Bit 12 is set while there is nothing to read. It clears once a conversion has run and comes
  // back when the codes are taken.
  EXPECT_EQ(ai->read32(0x40, status), 1u << 12);
  ai->write32(0x40, 1, status);  // nobody reads yet: the converter gives 0
  EXPECT_EQ(ai->read32(0x40, status), 0u);
  EXPECT_EQ(data->read16(0, status), 0u);
  tDescribed stream(*input, {channel(u"ai0", range(10), 0, 4), channel(u"ai1", range(10), 2, 4)});
  // One write converts a whole scan: 1 V gives 3277 and -1 V gives -3277, after which the window
  // is empty again.
  ai->write32(0x40, 0x40000, status);
  EXPECT_EQ(data->read16(0, status), 3277);
  EXPECT_EQ(static_cast<i16>(data->read16(0, status)), -3277);
  EXPECT_EQ(ai->read32(0x40, status), 1u << 12);
  EXPECT_EQ(status.code, 0);

  const Guid gone = (*output)->getGUID();
  output.reset();
  // The window outlives its module: this write and the read after it report no error, and the read
  // gives 0. Asking for a new window does fail.
  ao->write32(0, 1, status);
  EXPECT_EQ(ao->read32(0, status), 0u);
  EXPECT_EQ(status.code, 0);
  EXPECT_EQ(nQXTOLK3R100::getChipWindow(gone, 2, status), nullptr);
  EXPECT_EQ(status.code, code::notFound);
}

TEST(StreamSupervisors, readAndWriteTheirStream) {
  const tPlugged input("PXIe-R812", [](tModule&m) { m.bench.terminals[u"ai0"] = {.dc = 1}; }),
      output("PXIe-R838", u"Dev2");
  tDescribed read(input, {channel(u"ai0", range(10), 0, 4)}), written(output, {channel(u"ao3", {}, 0, 4)}, 0, true);
  // The supervisors find their stream by its id alone, passed as the runtime primitive id.
  tSupervised reader("tInputImmediateTransferSupervisor", {}, "", 0, read.id);  // its record names no device
  tSupervised writer("tAOImmedTransferSupervisor", {}, "", 0, written.id);
  Status status;
  i16 codes[3] = {};
  auto* in = dynamic_cast<nQXMSRL100::iInputStreamPrimitiveSupervisor*>(reader.supervisor.get())->getInputStream();
  EXPECT_EQ(reader.codeOf(action::start), 0);
  // Five scans are asked for, but the buffer has room for three 16-bit codes, so three come back.
  EXPECT_EQ(in->read(5, 0, codes, sizeof codes, nullptr, status), 3u);
  EXPECT_EQ(codes[2], 3277);
  EXPECT_EQ(input->traffic.front().receiver, "nOSTRA100::tInputImmediateTransferSupervisor");
  const i16 level = 4905;
  auto* out = dynamic_cast<nQXMSRL100::iOutputStreamPrimitiveSupervisor*>(writer.supervisor.get())->getOutputStream();
  EXPECT_EQ(out->write(1, 0, &level, 0, status), 1u);
  EXPECT_NEAR(output->bench.level(u"ao3"), 2.5, 1e-4);
  EXPECT_EQ(status.code, 0);
}
}  // namespace
