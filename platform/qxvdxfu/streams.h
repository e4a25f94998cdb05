#pragma once
// Streams of samples between a task and its devices.
#include "platform/names.h"
#include "platform/qxpalu/time.h"
#include "platform/qxvdxfu/expressions.h"
#include "platform/qxvdxfu/scaling.h"
#include "platform/qxvdxfu/terminals.h"

namespace nQXMSRL100 {
struct iTimingSink {
  virtual ~iTimingSink() = default;
  virtual void setStartTime(Time128) = 0;
  virtual void setInterval(Time128) = 0;
};
struct iInputStream {
  virtual ~iInputStream() = default;
  virtual u32 read(u32 scans, u32 timeoutMs, void* buffer, u32 bufferBytes, iTimingSink*, Status&) = 0;  // whole scans
  virtual u32 secondOperation(Status& status) {                                                          // never called
    status.mergeCode(code::notSupported);
    return 0;
  }
};
struct iOutputStream {
  virtual ~iOutputStream() = default;
  virtual u32 write(u32 scans, u32 unused, const i16* samples, u64 unused2,
                    Status&) = 0;                // raw scans; -> scans written
  virtual u32 secondOperation(Status& status) {  // never called
    status.mergeCode(code::notSupported);
    return 0;
  }
};
struct iInputStreamPrimitiveSupervisor : virtual nQXMRL100::iPrimitiveSupervisor {
  virtual iInputStream* getInputStream() = 0;
};
struct iOutputStreamPrimitiveSupervisor : virtual nQXMRL100::iPrimitiveSupervisor {
  virtual iOutputStream* getOutputStream() = 0;
};
}  // namespace nQXMSRL100
