// How long the numeric library takes.
#include <benchmark/benchmark.h>

#include <cmath>

#include "analysis/convolution.h"
#include "analysis/fft.h"
#include "analysis/tone.h"

namespace analysis {
namespace {

// The same n gives the same samples, so runs can be compared. A step of 0.1234 radians makes a
// period about 51 samples long.
std::vector<f64> signal(i64 n) {
  std::vector<f64> x(n);
  for (i64 i = 0; i < n; i++) x[i] = std::sin(0.1234 * static_cast<f64>(i));
  return x;
}

// The customary count: 5 n log2 n operations for a complex transform, half of them for a real one.
void setRate(benchmark::State& state, f64 factor, i64 n) {
  // For n = 1024 and a factor of 5 these are 5 * 1024 * 10 = 51200 operations.
  const f64 operations = factor * static_cast<f64>(n) * std::log2(n);
  // The counter multiplies by the iterations and divides by the time, so it must be given the
  // operations of a single iteration.
  state.counters["Flop/s"] = benchmark::Counter(operations, benchmark::Counter::kIsIterationInvariantRate);
}

void realForward(benchmark::State& state) {
  const auto n = static_cast<i32>(state.range());
  // Made before the loop, so that the cost of the plan stays out of the measured time.
  const FftPlanHolder plan(acquireFftPlan(n));
  const auto x = signal(n);
  std::vector<f64> out(n);
  for (auto _ : state) forwardRealFft(*plan, x.data(), out.data(), 1, 1, n);
  setRate(state, 2.5, n);
}

void realInverse(benchmark::State& state) {
  const auto n = static_cast<i32>(state.range());
  const FftPlanHolder plan(acquireFftPlan(n));
  const auto spectrum = signal(n);
  std::vector<f64> work(n), out(n);
  for (auto _ : state) {
    // The transform gets work as writable memory, so each round starts from a fresh copy. The copy
    // is part of the measured time.
    work = spectrum;
    inverseRealFft(*plan, work.data(), out.data(), 1, 1, n);
  }
  setRate(state, 2.5, n);
}

// The inverse is the same transform with real and imaginary parts exchanged.
void complexForward(benchmark::State& state) {
  const auto n = static_cast<i32>(state.range());
  const FftPlanHolder plan(acquireFftPlan(n));
  const auto re = signal(n), im = signal(n);
  std::vector<f64> outRe(n), outIm(n);
  for (auto _ : state) complexFft(*plan, re.data(), im.data(), outRe.data(), outIm.data(), 1, 1, n);
  setRate(state, 5, n);
}

void convolution(benchmark::State& state) {
  const auto n = static_cast<i32>(state.range());
  const auto x = signal(n);
  // The full convolution of two sequences of n has 2n - 1 values, 237 for n = 119.
  std::vector<f64> out(2 * n - 1);
  for (auto _ : state) convolveSequences(x.data(), n, x.data(), n, ConvolutionMethod::fft, out.data());
}

void toneExtraction(benchmark::State& state) {
  const auto n = static_cast<i32>(state.range());
  const auto x = signal(n);
  Tone tone;
  for (auto _ : state) extractSingleTone(x.data(), n, 1, nullptr, tone);
}

void lengths(benchmark::internal::Benchmark* benchmark) {
  // Powers of two, then 44100 and 125000 with no prime factor above 7, and the primes 1009 and
  // 1000003, which cannot be split into smaller transforms.
  for (const i64 n : {1024, 4096, 44100, 65536, 125000, 1 << 20, 1009, 1000003}) benchmark->Arg(n);
}

BENCHMARK(realForward)->Apply(lengths);
BENCHMARK(realInverse)->Apply(lengths);
BENCHMARK(complexForward)->Apply(lengths);
BENCHMARK(convolution)->Arg(119)->Arg(10000);
BENCHMARK(toneExtraction)->Arg(3968)->Arg(125000);

}  // namespace
}  // namespace analysis
