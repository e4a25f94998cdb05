#pragma once
// What all ways of moving samples share.
#include "qxmiox/transfer/dataTransfer.h"
#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
// Which samples the chip lets the host read through mapped memory. It is the same chip in every model.
struct tMemoryMapping {
  bool buffered = true, singlePoint = false, onDemand = false;
  bool chipWaitMode = false;  // the chip itself can tell a reader that there is a sample
};

class tDataTransferExpert : public iPXIe_QVDataTransferSubExpert {
 public:
  void initialize(iTaskFacade& context, iPXIe_QVBaseDeviceExpertAccessor& ownDevice,
                  iPXIe_QVTimingExpertAccessor& ownTiming, Status& status) final {
    if (status.isFatal()) return;
    store = &context;
    device = &ownDevice;
    timing = &ownTiming;
    auto* manager = dynamic_cast<nQXMRU220::iPrimitiveSettingsManager*>(store);
    isRemote = manager && manager->isRemote(status);
    bind(status);
  }

  tMemoryMapping memoryMapping;

 protected:
  virtual void bind(Status& status) = 0;  // the rest of initialize

  template <class T>
  tAttribute<T>* findInDevice(i32 id, Status& status) const {
    return castAttribute<tAttribute<T>>(device->getAttribute(id, status), status);
  }
  template <class T>
  tAttribute<T>* findInTiming(i32 id, Status& status) const {
    return castAttribute<tAttribute<T>>(timing->getAttributeByID(id, status), status);
  }
  template <class T>
  T readFromTiming(i32 id, Status& status) const {
    return readAttribute<T>(timing->getAttributeByID(id, status), status);
  }
  template <class T>
  tPXIe_QVScanlistAttributeAccessor<T> ofChannels(i32 id, Status& status) const {
    return {device->getScanlist(), id, status};
  }

  iTaskFacade* store = nullptr;
  iPXIe_QVBaseDeviceExpertAccessor* device = nullptr;
  iPXIe_QVTimingExpertAccessor* timing = nullptr;
  bool isRemote = false;  // a runtime on another host: nothing can be mapped into this process
};
}  // namespace nOSTRAX100
