#include "qxmior/cal/pointGrid.h"

#include <algorithm>
#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/deviceChannels.h"

namespace nOSTRA100 {
tPointGrid::tPointGrid(u32 channels, u32 ranges, u32 points)
    : channels(channels),
      ranges(ranges),
      points(points),
      grid(channels * ranges * points),
      written(channels * ranges) {}

bool tPointGrid::contains(u32 channel, u32 range, Status& status) const {
  if (channel >= channels || range >= ranges) raise(status, {code::selectorOutOfRange});
  return status.isNotFatal();
}

tPointGrid::tPoint& tPointGrid::at(u32 channel, u32 range, u32 point, Status& status) {
  if (point >= points) raise(status, {code::selectorOutOfRange});
  return contains(channel, range, status) ? grid[(channel * ranges + range) * points + point] : outside = {};
}
std::span<const tPointGrid::tPoint> tPointGrid::getPoints(u32 channel, u32 range, Status& status) const {
  if (!contains(channel, range, status)) return {};
  return std::span(grid).subspan((channel * ranges + range) * points, points);
}

void tPointGrid::begin(u32 channel, u32 range, Status& status) {
  setWritten(channel, range, false, status);
  for (u32 point = 0; point < points && status.isNotFatal(); ++point) {
    at(channel, range, point, status) = {.state = eState::prepared};
  }
}
void tPointGrid::take(u32 channel, u32 range, u32 point, f64 reference, f64 reading, Status& status) {
  tPoint& place = at(channel, range, point, status);
  if (place.state == eState::taken || !std::isfinite(reference + reading)) raise(status, {code::calibrationFailed});
  if (status.isNotFatal()) place = {eState::taken, reference, reading};
}

u32 tPointGrid::count(u32 channel, u32 range, eState state) const {
  Status dropped;
  return static_cast<u32>(std::ranges::count(getPoints(channel, range, dropped), state, &tPoint::state));
}
bool tPointGrid::isAnyPrepared(u32 channel) const {
  for (u32 range = 0; range < ranges; ++range)
    if (count(channel, range, eState::prepared) > 0) return true;
  return false;
}

bool tPointGrid::isBegun(std::span<const u32> channels, u32 range) const {
  const auto isIdle = [&](u32 channel) { return count(channel, range, eState::idle) > 0; };
  return !channels.empty() && std::ranges::none_of(channels, isIdle);
}
analysis::Line tPointGrid::fitReadings(u32 channel, u32 range) const {
  Status dropped;
  std::vector<f64> references, readings;
  for (const tPoint& point : getPoints(channel, range, dropped)) {
    references.push_back(point.reference);
    readings.push_back(point.reading);
  }
  return analysis::fitLine(references, readings);
}

void tPointGrid::setWritten(u32 channel, u32 range, bool isWritten, Status& status) {
  if (contains(channel, range, status)) written[channel * ranges + range] = isWritten;
}
bool tPointGrid::isAllWritten() const { return std::ranges::count(written, false) == 0; }

bool tPointGrid::isReadyToCommit(Status& status, i32 notWritten) const {
  bool isAnyLeftOut = false;
  for (u32 channel = 0; channel < channels; ++channel) {
    for (u32 range = 0; range < ranges; ++range) {
      const u32 taken = count(channel, range, eState::taken);
      if (taken != 0 && taken != points) setCalibrationStepStatus(taken, points, {}, status);
      isAnyLeftOut |= taken == points && !written[channel * ranges + range];
    }
  }
  if (isAnyLeftOut) raise(status, {notWritten});
  return status.isNotFatal();
}
}  // namespace nOSTRA100
