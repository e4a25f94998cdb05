#pragma once
// The points that an outside tool has a calibration take: of each channel so many ranges with so many points each. A
// range counts when all of its points are taken. The grid goes with the calibrator when its session ends.
#include "analysis/fits.h"
#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
class tPointGrid {
 public:
  enum class eState : u8 { idle, prepared, taken };
  struct tPoint {
    eState state = eState::idle;
    f64 reference = 0, reading = 0;
  };

  tPointGrid(u32 channels, u32 ranges, u32 points);

  // An index outside the grid gives selectorOutOfRange. The result is a point or range of no meaning then.
  tPoint& at(u32 channel, u32 range, u32 point, Status& status);
  std::span<const tPoint> getPoints(u32 channel, u32 range, Status& status) const;
  void begin(u32 channel, u32 range, Status& status);  // all points are prepared; what was taken is forgotten
  // Taken before, or no numbers: an error. The point is not changed then.
  void take(u32 channel, u32 range, u32 point, f64 reference, f64 reading, Status& status);

  u32 count(u32 channel, u32 range, eState state) const;
  bool isComplete(u32 channel, u32 range) const { return count(channel, range, eState::taken) == points; }
  bool isAnyPrepared(u32 channel) const;
  bool isBegun(std::span<const u32> channels, u32 range) const;  // on all of them; false for none
  analysis::Line fitReadings(u32 channel, u32 range) const;      // over the references, of a complete range

  void setWritten(u32 channel, u32 range, bool isWritten, Status& status);  // its constants, from these points
  bool isAllWritten() const;
  // Every range has all of its points or none, else pointsMissing with both counts; those with points have their
  // constants, else the given error.
  bool isReadyToCommit(Status& status, i32 notWritten) const;

 private:
  bool contains(u32 channel, u32 range, Status& status) const;

  u32 channels, ranges, points;
  std::vector<tPoint> grid;
  std::vector<bool> written;  // of each range
  tPoint outside;
};
}  // namespace nOSTRA100
