#pragma once
// Whether a module can give the others of a task their clock.
#include "platform/qxmdbgu/status.h"

namespace nOSTRAX100 {
struct iDeviceCanMasterChannelExpansion : virtual Object {
  QXORB_EXPORTS
  virtual bool canMasterChannelExpansion(const Class& strategy) = 0;  // under the strategy of this class
};
}  // namespace nOSTRAX100
