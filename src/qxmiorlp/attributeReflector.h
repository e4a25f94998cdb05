#pragma once
// Answers the read-only attributes of a device from what its model can do.
#include "platform/qxmxdfu/services.h"
#include "qxmiorlp/accessoryCatalogue.h"

namespace nOSTRA100 {
struct iAccessoryRetriever {
  virtual ~iAccessoryRetriever() = default;
  virtual const nOSTRALP100::tAccessory* retrieveAccessory(Status& status) = 0;  // null: the device carries none
};

class tAttributeReflector : public virtual nQXDCL100::iReadableDeviceAttributes {
 public:
  // The retriever is borrowed and may be null.
  void initialize(const nOSTRALP100::tDeviceCaps* newCaps, const Guid& newDevice, iAccessoryRetriever* newRetriever);
  // The context is the name of a channel where the attribute belongs to one.
  void getAttribute(const u32& id, std::u16string_view context, nQXAVL100::iValue& value, Status& status) override;

 private:
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  Guid device;
  iAccessoryRetriever* retriever = nullptr;
};
}  // namespace nOSTRA100
