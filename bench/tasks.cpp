// What a task costs its user: committing it, and the samples that it delivers.
#include <benchmark/benchmark.h>

#include "bench/acquisition.h"
#include "families/vondra/ranges.h"
#include "platform/module/terminals.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace {
using namespace nQXMSAI100;

void connect(modules::tModule& module) {  // eight constant voltages
  module.isSimulated = true;
  // Input i gets i volts, so ai0 has 0 V and ai7 has 7 V, and the channels can be told apart.
  for (u32 i = 0; i < 8; ++i) module.bench.terminals[modules::inputName(i)].dc = i;
}

struct tEightChannels : tAcquisition {
  tEightChannels() : tAcquisition(plugIn()) {}

 private:
  // Static because it runs to make the argument of the base class, before this object has been
  // constructed.
  static Wide plugIn() {
    // Made at the first call and kept until the program ends, so that all tasks of this type share
    // one module and plugging it in is paid once.
    static const modules::tPlugged module("PXIe-R812", connect, u"Dev0");  // stays beside those of other benchmarks
    return u"Dev0/ai0:7";
  }
};

void firstCommit(benchmark::State& state) {
  for (auto _ : state) {
    // A task can be committed for the first time only once, so each round makes a new one while
    // the clock stands still.
    state.PauseTiming();
    auto fresh = std::make_unique<tEightChannels>();
    state.ResumeTiming();
    fresh->task->commit(fresh->status);
    state.PauseTiming();
    fresh->check();
    // Destroyed before the clock goes on, or the next round would count it.
    fresh.reset();
    state.ResumeTiming();
  }
}

void secondCommit(benchmark::State& state) {  // of unchanged settings
  tEightChannels measurement;
  // This first commit happens outside the loop, so that the timed ones find settings that were
  // committed before.
  measurement.task->commit(measurement.status);
  for (auto _ : state) {
    state.PauseTiming();
    // Takes the commit back without a change of settings, so that the next one has something to
    // do.
    measurement.task->uncommit(measurement.status);
    state.ResumeTiming();
    measurement.task->commit(measurement.status);
  }
  measurement.check();
}

void scaledSamples(benchmark::State& state) {
  constexpr u32 kScans = 100000;
  tEightChannels measurement;
  std::vector<f64> volts(8 * kScans);
  nQXMSRL100::tNoninterleavedInputScalingStrategy<f64> strategy(volts.data(), kScans);
  u64 count = 0;
  for (auto _ : state) measurement.task->getReader()->read(1, kScans, strategy, count, 0, measurement.status);
  measurement.check();
  // Counts the samples of all channels, not scans: 8 * 100000 = 800000 an iteration.
  state.SetItemsProcessed(static_cast<i64>(state.iterations() * volts.size()));
}

class tTimingAttributes {  // as the timing expert of a task keeps them
 public:
  // Follows the path from the task to its first device, that device's timing expert and the
  // attribute provider behind it. With no device, at(0) throws.
  tTimingAttributes() {
    std::vector<nQXMEL200::iDeviceExpertAccessor*> devices;
    measurement.task->getDeviceExperts(devices, status);
    auto* timing = interfaceOf<nQXMEL200::iTimingExpert>(*devices.at(0), status);
    provider = dynamic_cast<nOSTRAX100::iPXIe_QVTimingExpertAccessor&>(*timing).getAttributeProvider();
  }
  // The provider is a plain pointer that was reached through this task, so the two are kept
  // together.
  tEightChannels measurement;
  nQXMEL200::iAttributeProvider* provider = nullptr;
  Status status;
};

void readAttribute(benchmark::State& state) {
  tTimingAttributes attributes;
  for (auto _ : state) {
    // The search for the attribute and the typed read are timed together. DoNotOptimize keeps the
    // compiler from dropping a result that nobody uses.
    auto* found = attributes.provider->getAttribute(attribute::sampleClockRate, attributes.status);
    benchmark::DoNotOptimize(nOSTRAX100::readAttribute<f64>(found, attributes.status));
  }
}

void fillAttributes(benchmark::State& state) {  // with defaults and valid values
  tTimingAttributes attributes;
  // Each round fills the same provider again, so from the second one on the attributes have been
  // filled before.
  for (auto _ : state) initVondraTimingAttributeRanges(*attributes.provider, attributes.status);
}

BENCHMARK(firstCommit)->Unit(benchmark::kMicrosecond);
BENCHMARK(secondCommit)->Unit(benchmark::kMicrosecond);
BENCHMARK(scaledSamples)->Unit(benchmark::kMillisecond);
BENCHMARK(readAttribute);
BENCHMARK(fillAttributes)->Unit(benchmark::kMicrosecond);
}  // namespace
