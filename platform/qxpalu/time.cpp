#include "platform/qxpalu/time.h"

#include <atomic>
#include <chrono>
#include <cmath>

namespace {
class tUsualClock : public iClock {  // waits end at once, since simulated hardware has settled by then
 public:
  tPALTime getTime() override {
    constexpr i64 billion = 1000000000;
    const i64 now = std::chrono::nanoseconds(std::chrono::system_clock::now().time_since_epoch()).count();
    return {static_cast<u64>(std::ldexp(static_cast<long double>(now % billion) / billion, 64)), now / billion};
  }
  u64 getMicroseconds() override {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return skipped + static_cast<u64>(std::chrono::duration_cast<std::chrono::microseconds>(now).count());
  }
  void sleep(u64 microseconds) override { skipped += microseconds; }

 private:
  std::atomic<u64> skipped = 0;
};
tUsualClock usualClock;
std::atomic<iClock*> clockInUse = &usualClock;
}  // namespace

void setClock(iClock* clock) { clockInUse = clock ? clock : &usualClock; }
tPALTime tPALSysInfo::getTime() { return clockInUse.load()->getTime(); }
void tTimerTimebaseEfficient::start() { begun = clockInUse.load()->getMicroseconds(); }
u64 tTimerTimebaseEfficient::elapsed() const { return clockInUse.load()->getMicroseconds() - begun; }
void tTimerTimeWasterSleep::sleep(u64 microseconds) { clockInUse.load()->sleep(microseconds); }
