#pragma once
// A module is updated by one manager at a time. The update thread, each client and the initializer have their own.
#include "platform/qxmdbgu/status.h"

namespace nOSTRA100 {
class tUpdateTurn {
 public:
  enum eKind { wait, whenFree };
  tUpdateTurn(const Guid& device, eKind kind);
  tUpdateTurn(const tUpdateTurn&) = delete;
  ~tUpdateTurn();
  explicit operator bool() const { return isHeld; }

 private:
  const Guid device;
  bool isHeld = false;
};
}  // namespace nOSTRA100
