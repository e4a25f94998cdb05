#include "host/module.h"

#include <algorithm>

#include "host/explain.h"
#include "host/models.h"
#include "platform/module/accessories.h"
#include "platform/names.h"

static void connect(modules::tModule& module, u16 terminalBlock) {
  if (!terminalBlock) return;
  const auto& known = std::ranges::find(kModelUses, module.model.name, &tModelUse::model)->accessory;
  module.setAccessory(modules::accessoryImage(1, terminalBlock, 7, known.name, known.family));
}

tHostModule::tHostModule(std::string_view model, Status& status, const Wide& name, u16 terminalBlock)
    : tPlugged(
          model, [=](modules::tModule& module) { connect(module, terminalBlock); }, name),
      driver(module->getGUID(), status) {
  if (status.code == code::notFound) addHint(status, "perhaps libdedoza.so is not loaded");
}
