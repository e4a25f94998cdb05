/*
 * Answers the calls for accessories as if there were none: the device notifications do nothing,
 * the scan returns 0 and the retriever gives null, all without touching the status. The using
 * directives make the names visible in nOSTRA100 without a qualifier.
 */
#pragma once
// TEMPORARY: until the accessories are there.
#include "platform/qxmdbgu/status.h"
namespace nOSTRA100::untilAccessoriesAreThere {
inline void addAccessoryDetectionDevice(const Guid&, Status&) {}
inline void removeAccessoryDetectionDevice(const Guid&, Status&) {}
inline void postDeviceInitialized(const Guid&, Status&) {}
inline u32 runAccessoryScan(const Guid&, std::string_view, Status&) { return 0; }
}  // namespace nOSTRA100::untilAccessoriesAreThere
namespace nOSTRA100 {
using namespace untilAccessoriesAreThere;
}
#include "platform/qxmxdfu/services.h"
#include "qxmiorlp/attributeReflector.h"
namespace nOSTRA100::untilAccessoriesAreThere {
struct tAccessoryRetriever : iAccessoryRetriever {
  tAccessoryRetriever(std::string_view, const Guid&, Status&) {}
  const nOSTRALP100::tAccessory* retrieveAccessory(Status&) override { return nullptr; }
};
// Abstract: the driver client creates the concrete class by the name in the caps and initializes
// it before use.
struct tTEDSRuntimeManager : virtual nQXDCL100::iTEDSCommunicator {
  virtual void initialize(const nOSTRALP100::tDeviceCaps&, const Guid&, std::string_view, Status&) = 0;
};
}  // namespace nOSTRA100::untilAccessoriesAreThere
namespace nOSTRA100 {
using namespace untilAccessoriesAreThere;
}
