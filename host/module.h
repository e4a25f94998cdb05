#pragma once
// A module in its slot, with its driver running. What its terminals carry stands in `bench`:
//   module->bench.terminals[u"ai0"].dc = 1.5;
// Copies are the same module, which leaves its slot with the last of them.
#include "platform/module/module.h"
#include "platform/os/library.h"
#include "platform/qxmxdfu/deviceEntry.h"

class tHostModule {
 public:
  tHostModule(std::string_view model, Status&, const Wide& name = u"Dev1", u16 terminalBlock = 0);  // accessory::tbR853
  tHostModule(const tHostModule&) = default;
  modules::tModule& operator*() const { return *module; }
  modules::tModule* operator->() const { return module.get(); }
  nQXMRL120::iDriverClient* getClient() const { return driver ? driver->getClient() : nullptr; }  // null: an error

 private:
  const std::shared_ptr<void> component = os::tComponent::share();  // stays loaded as long as the module needs it
  const std::shared_ptr<modules::tModule> module;
  std::shared_ptr<modules::tPlugged> slot;  // null after an error
  std::shared_ptr<nQXMRL120::tDeviceHost> driver;
};
