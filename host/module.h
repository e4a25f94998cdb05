#pragma once
// A module in its slot, with its driver running.
#include "platform/module/module.h"
#include "platform/qxmxdfu/deviceEntry.h"

class tHostModule : public modules::tPlugged {
 public:
  tHostModule(std::string_view model, Status& status, const Wide& name = u"Dev1")
      : tPlugged(
            model, [](auto&) {}, name),
        driver(module->getGUID(), status) {}

 private:
  const nQXMRL120::tDeviceHost driver;
};
