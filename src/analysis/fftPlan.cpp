#include "analysis/fftPlan.h"

#include <algorithm>
#include <limits>

#include "analysis/roots.h"

namespace analysis {
namespace {

// Large radices first: fewer passes over the data. 23 and 47 have codelets for the lengths that need them, but no
// length is chosen for their sake.
constexpr std::array kRadixPreference{10, 43, 41, 37, 32, 31, 29, 19, 18, 17, 16, 14, 13, 11, 9, 8, 7, 5, 4, 3, 2};

std::mutex cacheLock;
std::map<i32, FftPlan> cache;

// Calls take(radix) for every preferred radix in n and returns what is left of n.
template <class F>
i64 divideByPreferred(i64 n, F take) {
  for (const i32 radix : kRadixPreference)
    for (; n % radix == 0; n /= radix) take(radix);
  return n;
}

const FftPasses& passesOf(i32 radix) {
  static const CodeletTable& codelets =
      __builtin_cpu_supports("avx2") && __builtin_cpu_supports("fma") ? avx2Codelets : plainCodelets;
  return radix < static_cast<i32>(codelets.size()) ? codelets[radix] : raderPasses;
}

// roots has the order step * radix * m.
void fillTwiddles(FftStage& stage, const Roots& roots, i64 step) {
  stage.twiddleRe.resize((stage.radix - 1) * stage.m);
  stage.twiddleIm.resize(stage.twiddleRe.size());
  for (i64 t = 1, at = 0; t < stage.radix; t++) {
    for (i64 j = 0; j < stage.m; j++, at++) {
      const auto root = roots(t * j * step);
      stage.twiddleRe[at] = root.real();
      stage.twiddleIm[at] = root.imag();
    }
  }
}

void fillPlaces(FftPlan& plan) {
  plan.places = {0};
  for (const FftStage& stage : plan.stages) {
    if (stage.m == 1) break;
    const size_t count = plan.places.size();
    for (i64 j = 1; j < stage.radix; j++)
      for (size_t i = 0; i < count; i++) plan.places.push_back(static_cast<i32>(plan.places[i] + j * stage.m));
  }
}

// Of all stages, from the first one on.
std::vector<i32> stageRadices(i32 n) {
  std::vector<i32> radices;
  if (n % 2 == 0) radices.push_back(2);
  i32 m = n % 2 ? n : n / 2;
  for (i32 radix : factorFftSize(m)) {
    m /= radix;
    // Pieces at distances of whole pages compete for few lines of the cache: better join four of them at a time.
    constexpr i32 page = 4096 / sizeof(f64);
    if (m % page == 0)
      for (; radix % 8 == 0; radix /= 4) radices.push_back(4);
    radices.push_back(radix);
  }
  return radices;
}

void build(FftPlan& plan) {
  const Roots roots(plan.size);
  i64 length = plan.size;
  for (const i32 radix : stageRadices(plan.size)) {
    FftStage& stage = plan.stages.emplace_back();
    stage.radix = radix;
    stage.m = length / radix;
    stage.passes = &passesOf(radix);
    if (stage.m > 1) fillTwiddles(stage, roots, plan.size / length);
    if (stage.passes == &raderPasses) setUpRaderStage(stage);
    length = stage.m;
  }
  fillPlaces(plan);
}

}  // namespace

std::vector<i32> factorFftSize(i32 n) {
  std::vector<i32> factors;
  const auto take = [&](i64 radix) { factors.push_back(static_cast<i32>(radix)); };
  i64 rest = divideByPreferred(n, take);
  for (i64 prime = 23; prime * prime <= rest; prime += 2)
    for (; rest % prime == 0; rest /= prime) take(prime);
  if (rest > 1) take(rest);
  std::ranges::sort(factors);
  return factors;
}

i32 nextFastFftSize(i64 n) {
  for (n = std::max<i64>(n, 1); n <= std::numeric_limits<i32>::max(); n++)
    if (divideByPreferred(n, [](i32) {}) == 1) return static_cast<i32>(n);
  return 0;
}

FftPlan* createOrFindFftPlan(i32 n) {
  if (n < 1) return nullptr;
  FftPlan* plan = nullptr;
  try {
    plan = &cache[n];
    if (plan->referenceCount++) return plan;
    plan->size = n;
    build(*plan);
    return plan;
  } catch (const std::bad_alloc&) {
    releaseFftPlan(plan);
    return nullptr;
  }
}

void releaseFftPlan(FftPlan* plan) {
  if (!plan || --plan->referenceCount) return;
  for (const FftStage& stage : plan->stages) releaseFftPlan(stage.raderPlan);
  cache.erase(plan->size);
}

FftPlan* acquireFftPlan(i32 n) {
  const std::scoped_lock lock(cacheLock);
  return createOrFindFftPlan(n);
}

void releaseFftPlanLocked(FftPlan* plan) {
  const std::scoped_lock lock(cacheLock);
  releaseFftPlan(plan);
}

}  // namespace analysis
