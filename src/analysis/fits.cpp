/*
 * Least-squares fits of a straight line and of a polynomial with selectable powers. The line comes
 * in closed form from sums over the points, with a second pass for its error. The polynomial takes
 * one point at a time into a small triangle, so the memory grows with the number of powers and not
 * of points.
 */
#include "analysis/fits.h"

#include <algorithm>
#include <cmath>

#include "platform/names.h"

namespace analysis {

// y needs at least as many values as x. The points (0, 1) and (1, 3) give d = 1 - 2 = -1, slope (4
// - 6) / -1 = 2 and intercept (3 - 4) / -1 = 1.
Line fitLine(std::span<const f64> x, std::span<const f64> y) {
  f64 sx = 0, sy = 0, sxx = 0, sxy = 0;
  for (size_t i = 0; i < x.size(); i++) {
    sx += x[i];
    sy += y[i];
    sxx += x[i] * x[i];
    sxy += x[i] * y[i];
  }
  const f64 n = static_cast<f64>(x.size()), d = sx * sx - sxx * n;
  Line line{(sy * sx - sxy * n) / d, (sxy * sx - sy * sxx) / d};
  for (size_t i = 0; i < x.size(); i++) {
    const f64 error = x[i] * line.slope + line.intercept - y[i];
    line.meanSquaredError += error * error / n;
  }
  return line;
}

// Givens rotations turn the equations, one a point, into a triangle that is solved from its tip.
i32 fitPolynomial(std::span<const f64> x, std::span<const f64> y, std::span<f64> coefficients,
                  std::span<const u32> leftOut) {
  if (coefficients.empty() || x.size() < coefficients.size()) return code::analysisLengthTooSmall;
  std::vector<size_t> powers;
  for (size_t j = 0; j < coefficients.size(); j++)
    if (std::ranges::find(leftOut, j) == leftOut.end()) powers.push_back(j);
  const size_t columns = powers.size();

  std::vector<f64> row(columns + 1);  // the terms, then the value
  std::vector triangle(columns, row);
  for (size_t i = 0; i < x.size(); i++) {
    for (size_t j = 0; j < columns; j++) row[j] = std::pow(x[i], static_cast<f64>(powers[j]));
    row[columns] = y[i];
    for (size_t j = 0; j < columns; j++) {
      // Nothing to eliminate; going on would divide 0 by 0 while the diagonal is still 0.
      if (row[j] == 0) continue;
      const f64 radius = std::hypot(triangle[j][j], row[j]), c = triangle[j][j] / radius, s = row[j] / radius;
      for (size_t k = j; k <= columns; k++) {
        const f64 upper = triangle[j][k], lower = row[k];
        triangle[j][k] = upper * c + lower * s;
        row[k] = lower * c - upper * s;
      }
    }
  }
  std::ranges::fill(coefficients, 0.0);
  // From the highest power down, as each row needs the coefficients of the later columns.
  for (size_t j = columns; j-- > 0;) {
    f64 rest = triangle[j][columns];
    for (size_t k = j + 1; k < columns; k++) rest -= triangle[j][k] * coefficients[powers[k]];
    coefficients[powers[j]] = rest / triangle[j][j];
  }
  return 0;
}

}  // namespace analysis
