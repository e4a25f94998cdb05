#pragma once
// What a transform of one length needs. Plans of the lengths in use are shared by the whole process.
#include "platform/types.h"

namespace analysis {

struct FftPlan;
struct FftStage;

// Complex input stands in pairs of real and imaginary part, everything else in two arrays.
struct FftPasses {
  // count transforms of the length radix: element t of transform j is pair j + t * count, its spectrum goes to
  // places[j * placeStep].
  void (*transformLeaves)(const FftStage&, const f64* in, i64 count, f64* outRe, f64* outIm, const i32* places,
                          i64 placeStep) = nullptr;
  // In place: makes radix spectra of the length m into one of the length radix * m.
  void (*join)(const FftStage&, f64* re, f64* im) = nullptr;
  // In place: makes the spectrum of m pairs of real samples into the halfcomplex spectrum of all samples.
  void (*joinEvenAndOdd)(const FftStage&, f64* data) = nullptr;
};

struct FftStage {
  i32 radix = 0;
  i64 m = 0;  // the length of the stage's sub-transforms
  const FftPasses* passes = nullptr;

  std::vector<f64> twiddleRe, twiddleIm;  // exp(-2 pi i t j / (radix * m)) at (t - 1) * m + j; none in the last stage

  // For primes without a codelet: the transform as a cyclic convolution of the length of raderPlan.
  FftPlan* raderPlan = nullptr;
  std::vector<f64> raderKernelRe, raderKernelIm;
  std::vector<i32> raderInputOrder, raderOutputOrder;
};

struct FftPlan {
  i32 size = 0;
  i32 referenceCount = 0;
  // The first splits the whole length, the last transforms the shortest pieces. Even lengths begin with radix 2, which
  // real transforms replace by the split into real and imaginary parts.
  std::vector<FftStage> stages;
  std::vector<i32> places;  // where the spectrum of each shortest piece goes, in the order of their first elements
};

// Each plan taken is given back once. Null: no such length, or out of memory.
FftPlan* acquireFftPlan(i32 n);
void releaseFftPlanLocked(FftPlan* plan);

struct FftPlanRelease {
  void operator()(FftPlan* plan) const { releaseFftPlanLocked(plan); }
};
using FftPlanHolder = std::unique_ptr<FftPlan, FftPlanRelease>;

// The same for callers that hold the lock of the plans.
FftPlan* createOrFindFftPlan(i32 n);
void releaseFftPlan(FftPlan* plan);

// Radices of a length in ascending order.
std::vector<i32> factorFftSize(i32 n);

// The smallest length from n on with preferred radices only; 0 when none is below 2^31.
i32 nextFastFftSize(i64 n);

using CodeletTable = std::array<FftPasses, 48>;  // by radix, empty where a radix has no codelet
extern const CodeletTable plainCodelets;         // for every x86-64
extern const CodeletTable avx2Codelets;          // for processors with AVX2 and FMA

extern const FftPasses raderPasses;
void setUpRaderStage(FftStage& stage);  // holds the lock of the plans; throws std::bad_alloc

}  // namespace analysis
