#pragma once
// Inputs need time after a change of their coupling. Goes between commit and start of a measurement.
#include "platform/qxmdbgu/errors.h"
#include "platform/qxpalu/time.h"
#include "qxmior/cal/internalTask.h"

namespace nOSTRA100 {
struct tSettlingTimes {  // milliseconds
  u32 toDC = 0, toAC = 0, unchanged = 0;
};

class tCouplingSettling {
 public:
  void forget() { last = 0; }  // with a new task
  void wait(tInternalTask& task, const tSettlingTimes& times, Status& status) {
    const i32 coupling = task.getChannel<i32>(attribute::coupling, status);
    if (coupling != value::dc && coupling != value::ac) raise(status, {code::selectorOutOfRange});
    if (status.isFatal()) return;
    const u32 change = coupling == value::ac ? times.toAC : times.toDC;
    tTimerTimeWasterSleep::sleep(u64{1000} * (coupling == last ? times.unchanged : change));
    last = coupling;
  }

 private:
  i32 last = 0;
};
}  // namespace nOSTRA100
