#pragma once
// Time that goes by only for those who wait: calibrations do for many seconds.
#include "platform/qxpalu/time.h"

struct tFastClock : iClock {
  u64 now = 0;
  tFastClock() { setClock(this); }
  ~tFastClock() override { setClock(nullptr); }
  tPALTime getTime() override { return {0, 1'800'000'000 + static_cast<i64>(now / 1'000'000)}; }
  u64 getMicroseconds() override { return now; }
  void sleep(u64 microseconds) override { now += microseconds; }
};
