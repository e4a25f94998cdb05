// Which points of a calibration were taken.
#include <gtest/gtest.h>

#include "platform/names.h"
#include "qxmior/cal/pointGrid.h"

namespace nOSTRA100 {
namespace {
using enum tPointGrid::eState;

// Takes one range of a small grid, with 2 channels, 3 ranges and 2 points, from untouched to
// written and asks along the way whether the grid may be committed. An untouched range doesn't
// stand in the way, a half-taken one gives pointsMissing, and a complete one gives the caller's
// own code until its constants are marked as written.
TEST(PointGrid, IsReadyWithAllPointsOfARangeOrNone) {
  tPointGrid grid(2, 3, 2);
  Status status;
  const auto codeOf = [&] {
    Status own;
    const bool isReady = grid.isReadyToCommit(own, code::calibrationIncomplete);
    EXPECT_EQ(isReady, own.code == 0);
    return own.code;
  };
  EXPECT_EQ(codeOf(), 0);
  grid.at(1, 2, 0, status).state = prepared;
  EXPECT_TRUE(grid.isAnyPrepared(1));
  EXPECT_EQ(grid.count(1, 2, taken), 0u);
  grid.take(1, 2, 0, 5, 4.9, status);
  EXPECT_FALSE(grid.isAnyPrepared(1));
  EXPECT_EQ(codeOf(), code::pointsMissing);
  grid.take(1, 2, 1, 0, 0.1, status);
  EXPECT_TRUE(grid.isComplete(1, 2));

  EXPECT_EQ(codeOf(), code::calibrationIncomplete);  // its constants were never written
  grid.setWritten(1, 2, true, status);
  EXPECT_EQ(codeOf(), 0);
  EXPECT_EQ(status.code, 0);

  // A written range takes no further point: the reading 0.1 has to survive the refused 7.
  grid.take(1, 2, 1, 7, 7, status);
  EXPECT_EQ(status.code, code::calibrationFailed);
  status.clear();
  EXPECT_EQ(grid.getPoints(1, 2, status)[1].reading, 0.1);
  // Each triple exceeds just one dimension, by the first index that doesn't exist in it.
  for (const auto& [channel, range, point] : {std::array{2u, 0u, 0u}, {0u, 3u, 0u}, {0u, 0u, 2u}}) {
    Status own;
    grid.take(channel, range, point, 1, 1, own);
    EXPECT_EQ(own.code, code::selectorOutOfRange) << channel << ' ' << range << ' ' << point;
  }
  EXPECT_EQ(grid.count(0, 0, taken), 0u);
}
}  // namespace
}  // namespace nOSTRA100
