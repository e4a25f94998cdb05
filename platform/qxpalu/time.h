#pragma once
// Time, behind one clock that can be replaced.
#include "platform/types.h"

struct tPALTime {  // seconds + fraction / 2^64
  u64 fraction = 0;
  i64 seconds = 0;
  friend bool operator==(const tPALTime&, const tPALTime&) = default;
};
using Time128 = tPALTime;
struct tPALSysInfo {
  static tPALTime getTime();  // since 1970-01-01 UTC
};
class tTimerTimebaseEfficient {  // monotonic stopwatch, resolution unit: microseconds
 public:
  void start();
  u64 elapsed() const;

 private:
  u64 begun = 0;
};
struct tTimerTimeWasterSleep {
  static void sleep(u64 microseconds);  // never shorter; can always sleep
};
class iClock {  // behind all of the above; a test can have one of its own
 public:
  virtual ~iClock() = default;
  virtual tPALTime getTime() = 0;
  virtual u64 getMicroseconds() = 0;  // monotonic
  virtual void sleep(u64 microseconds) = 0;
};
void setClock(iClock* clock);  // null: the usual one
