#pragma once
// A module in its slot, with its driver running. What its terminals carry stands in `bench`:
//   module->bench.terminals[u"ai0"].dc = 1.5;
#include "platform/module/module.h"
#include "platform/qxmxdfu/deviceEntry.h"

class tHostModule : public modules::tPlugged {
 public:
  tHostModule(std::string_view model, Status&, const Wide& name = u"Dev1", u16 terminalBlock = 0);  // accessory::tbR853

 private:
  const nQXMRL120::tDeviceHost driver;
};
