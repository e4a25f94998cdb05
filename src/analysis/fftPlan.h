#pragma once
// What a transform of one length needs. Plans of the lengths in use are shared by the whole process.
#include "platform/types.h"

namespace analysis {

struct FftPlan;
struct FftStage;

// The four passes of a stage. Strides count elements; m is the length of the stage's sub-transforms.
struct FftPasses {
  // count transforms of the length radix: element t of transform j stands at (j + t * count) * inStride, its bin k goes
  // to (j * radix + k) * outStride. Real input gives halfcomplex order.
  void (*realNoTwiddle)(const FftStage&, const f64* in, f64* out, i64 inStride, i64 outStride, i64 count) = nullptr;
  void (*complexNoTwiddle)(const FftStage&, const f64* inRe, const f64* inIm, f64* outRe, f64* outIm, i64 inStride,
                           i64 outStride, i64 count) = nullptr;
  // In place: joins radix spectra of the length m into one of the length radix * m.
  void (*realTwiddle)(const FftStage&, f64* data, i64 stride) = nullptr;
  void (*complexTwiddle)(const FftStage&, f64* dataRe, f64* dataIm, i64 stride) = nullptr;
};

struct FftStage {
  i32 radix = 0;
  i64 m = 0;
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
  std::vector<FftStage> stages;  // the first splits the whole length, the last transforms the shortest pieces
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
