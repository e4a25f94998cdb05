#pragma once
// Calibration dates are whole seconds: the closest one, from halfway the even one.
#include "platform/qxpalu/time.h"

constexpr i64 timeToSeconds(const tPALTime& time) {
  constexpr u64 half = u64{1} << 63;
  const bool isUp = time.fraction > half || (time.fraction == half && time.seconds % 2 != 0);
  return isUp && time.seconds != INT64_MAX ? time.seconds + 1 : time.seconds;
}
inline i64 getCurrentTimeSeconds() { return timeToSeconds(tPALSysInfo::getTime()); }
