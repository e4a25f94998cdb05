#pragma once
// Curves of minimum squared error through measured points.
#include "platform/types.h"

namespace analysis {

struct Line {
  f64 slope = 0, intercept = 0;
  f64 meanSquaredError = 0;
};
// Not a number for no points or equal x: limits that a fit must keep refuse that, too.
Line fitLine(std::span<const f64> x, std::span<const f64> y);

// coefficients[j] belongs to x^j; those of the left out powers become 0. Fewer points than coefficients are an error
// that leaves the coefficients as they are.
i32 fitPolynomial(std::span<const f64> x, std::span<const f64> y, std::span<f64> coefficients,
                  std::span<const u32> leftOut = {});

}  // namespace analysis
