#include "platform/qxpalu/time.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <thread>

namespace {
class tRealClock : public iClock {
 public:
  tPALTime getTime() override {
    constexpr i64 billion = 1000000000;
    const i64 now = std::chrono::nanoseconds(std::chrono::system_clock::now().time_since_epoch()).count();
    return {static_cast<u64>(std::ldexp(static_cast<long double>(now % billion) / billion, 64)), now / billion};
  }
  u64 getMicroseconds() override {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return static_cast<u64>(std::chrono::duration_cast<std::chrono::microseconds>(now).count());
  }
  void sleep(u64 microseconds) override { std::this_thread::sleep_for(std::chrono::microseconds(microseconds)); }
};
tRealClock realClock;
std::atomic<iClock*> clockInUse = &realClock;
}  // namespace

void setClock(iClock* clock) { clockInUse = clock ? clock : &realClock; }
tPALTime tPALSysInfo::getTime() { return clockInUse.load()->getTime(); }
void tTimerTimebaseEfficient::start() { begun = clockInUse.load()->getMicroseconds(); }
u64 tTimerTimebaseEfficient::elapsed() const { return clockInUse.load()->getMicroseconds() - begun; }
void tTimerTimeWasterSleep::sleep(u64 microseconds) { clockInUse.load()->sleep(microseconds); }
