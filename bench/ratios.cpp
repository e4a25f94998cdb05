// What things cost beside a yardstick that is measured in the same run, so that a busy machine changes little.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cmath>
#include <numeric>

#include "bench/acquisition.h"
#include "platform/module/terminals.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxvdxfu/task/scalers.h"

namespace {
using namespace nQXMEL200;
using namespace nQXMSEL200;
using namespace nQXMSRL100;

// Calls the work once. The steady clock does not jump when the time of day is set.
f64 secondsOf(const auto& work) {
  const auto begin = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<f64>(std::chrono::steady_clock::now() - begin).count();
}

// Both answer their seconds. The best of each count, for the others were disturbed.
void compare(benchmark::State& state, const auto& work, const auto& yardstick) {
  // Infinity lets the first round replace both, whatever it measures.
  f64 best = INFINITY, least = INFINITY;
  for (auto _ : state) {
    const f64 seconds = work();
    // This is the time that a benchmark with UseManualTime reports. The yardstick runs in the same
    // round but is not counted.
    state.SetIterationTime(seconds);
    best = std::min(best, seconds);
    least = std::min(least, yardstick());
  }
  // The minima may come from different rounds: 30 us at best beside 10 us at best gives 3.
  state.counters["ratio"] = best / least;
}

// Goes from the task to its channel expert and from there to the provider of expressions, of which
// it takes the first. A cast to a reference throws std::bad_cast when the object lacks the
// interface.
const iInputExpression& expressionOf(tAcquisition& measurement, const Wide& channel) {
  Status& status = measurement.status;
  auto& channels = dynamic_cast<iChannelTaskFacade&>(*interfaceOf<iTaskFacade>(*measurement.task, status));
  auto* provider = channels.getChannelExpert(channel, status)
                       ->getInterfaceOrAskProvider(nQXORB100::classOf<iInputProviderExpert>(), status);
  u32 count = 0;
  return *dynamic_cast<iInputProviderExpert&>(*provider).getInputExpressions(count, status);
}

// Beside one multiply-add and one store a sample.
void scaledScans(benchmark::State& state, const char* model) {
  constexpr u32 kChannels = 32, kScans = 512;
  // Declared before the acquisition and so destroyed after it: the module is there as long as the
  // task.
  const modules::tPlugged module(model, [](modules::tModule& plugged) { plugged.isSimulated = true; });
  tAcquisition measurement(u"Dev1/ai0:31");
  measurement.task->commit(measurement.status);
  measurement.check();

  std::vector<i32> codes(kChannels * kScans);
  std::iota(codes.begin(), codes.end(), 0);
  // Covers one scan of 32 codes. The number of scans is told to scaleScans separately.
  const auto firstScan = std::as_writable_bytes(std::span(codes).first(kChannels));
  tRawScan first;
  std::vector<std::unique_ptr<iScaler>> owned;
  std::vector<iScaler*> scalers;
  std::vector<u32> positions;
  for (u32 i = 0; i < kChannels; ++i) {
    const iInputExpression& expression = expressionOf(measurement, u"Dev1/" + modules::inputName(i));
    first.streams = {{expression.source().getStream(), firstScan}};
    // owned keeps the scalers alive, while the strategy works with plain pointers to them in the
    // same order.
    owned.push_back(std::make_unique<nQXMSAI100::tInputScaler>(expression, 1));
    scalers.push_back(owned.back().get());
    positions.push_back(i);
  }
  std::vector<f64> volts(kChannels * kScans);
  tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), kScans);
  strategy.setScalerVtr(scalers), strategy.setChannelIDVtr(positions);

  const auto scale = [&] { nQXMSAI100::scaleScans(strategy, 0, first, kScans, measurement.status); };
  const auto multiplyAdd = [&, slope = 1e-6, offset = 1e-3] {
    // The codes lie scan by scan, the volts channel by channel: for channel 2 of scan 3 it reads
    // codes[3 * 32 + 2 = 98] and writes volts[2 * 512 + 3 = 1027].
    for (u32 i = 0; i < kChannels; ++i)
      for (u32 k = 0; k < kScans; ++k) volts[i * kScans + k] = slope * codes[k * kChannels + i] + offset;
    // Makes the stores count as seen, or the compiler could drop them.
    benchmark::ClobberMemory();
  };
  compare(
      state, [&] { return secondsOf(scale); }, [&] { return secondsOf(multiplyAdd); });
}

f64 secondsToCommit(const Wide& channels) {
  tAcquisition measurement(channels);
  // Only the commit is timed. The task is made before and checked and destroyed after.
  const f64 seconds = secondsOf([&] { measurement.task->commit(measurement.status); });
  measurement.check();
  return seconds;
}

// Beside as many commits over one module.
void commitOverModules(benchmark::State& state) {
  std::vector<std::unique_ptr<modules::tPlugged>> plugged;
  Wide channels;
  for (u32 i = 0; i < state.range(); ++i) {
    // Counting from 1 means that Dev1, which the yardstick needs, exists for each count. Two
    // modules give "Dev1/ai0:31,Dev2/ai0:31".
    const Wide name = modules::numbered(u"Dev", i + 1);
    plugged.push_back(std::make_unique<modules::tPlugged>(
        "PXIe-R814", [](modules::tModule& module) { module.isSimulated = true; }, name));
    channels += (i ? u"," : u"") + name + u"/ai0:31";
  }
  compare(
      state, [&] { return secondsToCommit(channels); },
      [&] { return secondsToCommit(u"Dev1/ai0:31") * static_cast<f64>(state.range()); });
}

BENCHMARK_CAPTURE(scaledScans, line, "PXIe-R814")->UseManualTime();
BENCHMARK_CAPTURE(scaledScans, polynomial, "PXIe-R821")->UseManualTime();
BENCHMARK(commitOverModules)->Arg(1)->Arg(4)->Arg(16)->UseManualTime()->Unit(benchmark::kMicrosecond);
}  // namespace
