#pragma once
// A stretch of work that the driver must know of: one command in front of it, one behind it, after an error, too.
#include "foundation/atExit.h"
#include "platform/names.h"
#include "platform/qxmxdfu/exchange.h"

namespace nOSTRA100 {
class tDriverScope {
 public:
  tDriverScope(nQXMRL120::tDriverProxy& driver, u32 begin, u32 end, Status& status)
      : driver(driver), end(end), status(status) {
    send<>(driver, begin, status);
    hasBegun = status.isNotFatal();
  }
  tDriverScope(const tDriverScope&) = delete;
  ~tDriverScope() {
    if (hasBegun) withOwnStatus(status, [&](Status& own) { send<>(driver, end, own); });
  }

 private:
  nQXMRL120::tDriverProxy& driver;
  const u32 end;
  Status& status;
  bool hasBegun = false;
};

struct tStorageWriteScope : tDriverScope {
  tStorageWriteScope(nQXMRL120::tDriverProxy& driver, Status& status)
      : tDriverScope(driver, kDriverCmdBeginStorageWrite, kDriverCmdEndStorageWrite, status) {}
};
}  // namespace nOSTRA100
