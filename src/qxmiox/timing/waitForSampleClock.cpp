#include "qxmiox/timing/waitForSampleClock.h"

#include <cmath>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/exchange.h"

namespace nOSTRAX100 {
namespace {
constexpr u32 kLate = 0x33380;  // bits of the codes, errors and warnings, that tell of missed sample clocks

const auto kClass = registered<tWaitForNextSampleClockExpert>("nOSTRAX100::tWaitForNextSampleClockExpert");
}  // namespace

u32 convertTimeout(f64 seconds, Status& status) {
  if (status.isFatal()) return 0;
  if (seconds == -1 || seconds == std::numeric_limits<f64>::infinity()) return 0xFFFFFFFF;
  const f64 milliseconds = std::ceil(seconds * 1000);
  if (seconds >= 0 && milliseconds < 0xFFFFFFFF) return static_cast<u32>(milliseconds);
  raise(status, {code::timeoutInvalid, "convertTimeout", 47}, item(report::timeout, seconds));
  return 0;
}

void tWaitForNextSampleClockExpert::bind(nQXMEL200::iTaskFacade* givenRuntime, u32 streamPrimitiveID) {
  runtime = givenRuntime;
  stream = streamPrimitiveID;
  timeout.reset();
}

void tWaitForNextSampleClockExpert::waitForNextSampleClock(f64 seconds, u32& isLate, Status& status) {
  if (!runtime) status.mergeCode(code::notFound);
  if (status.isFatal()) return;
  if (timeout == seconds) {
    runtime->control({stream, kRuntimeMsgWaitForSampleClock}, nullptr, nullptr, status);
  } else {
    const u32 milliseconds = convertTimeout(seconds, status);
    if (status.isFatal()) return;
    const auto send = [this](Block* in, Block* out, Status& s) {
      runtime->control({stream, kRuntimeMsgSetTimeoutAndWait}, in, out, s);
    };
    exchange<>(send, status, milliseconds);
    if (status.isFatal() && status.code != code::runtimeWaitTimedOut) return;
    timeout = seconds;
  }
  if (status.code == code::runtimeWaitTimedOut) {
    status.clear();
    return raise(status, {code::waitTimedOut, "tWaitForNextSampleClockExpert", 109});
  }
  const u32 code = static_cast<u32>(status.code);
  isLate = (code & kLate) == kLate || (-code & kLate) == kLate;
}
}  // namespace nOSTRAX100
