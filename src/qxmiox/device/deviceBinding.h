#pragma once
// What a device expert knows of its device.
#include "platform/qxmru2u/routing.h"
#include "platform/qxvdxfu/experts.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRAX100 {
struct tDeviceBinding {
  struct tDestroyTerminals {
    void operator()(nQXMRU220::iTerminalUtilities* utilities) const {
      Status dropped;
      nQXMRU220::tTerminalUtilitiesFactory::destroyTerminalUtilities(utilities, dropped);
    }
  };

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  Guid device;
  Wide name;             // "Dev1"
  std::string hostname;  // of the task's runtime; empty on this computer
  bool isSimulated = false;
  std::unique_ptr<nQXMRU220::iTerminalUtilities, tDestroyTerminals> terminals;

  void open(nQXMEL200::iTaskFacade& context, const nQXMHWCF100::tDeviceObjectRef& object, Status& status);
};
}  // namespace nOSTRAX100
