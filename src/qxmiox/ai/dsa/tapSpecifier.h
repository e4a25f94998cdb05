#pragma once
// Device experts know the filters of their engine: 0 interpolates, 1 is the resampler, 2 decimates.
#include "platform/qxmdbgu/status.h"

namespace nOSTRAX100 {
struct iFIRFilterTapSpecifier {
  virtual ~iFIRFilterTapSpecifier() = default;
  // Taps of one of the `count` filters that a stage has at this sample rate.
  virtual u32 getTapCount(u32 stage, f64 rate, u32 index, u32 count, Status& status) = 0;
};
}  // namespace nOSTRAX100
