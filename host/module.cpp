/*
 * Builds a simulated module from a model's name, plugs it in and starts its driver, in that order.
 * Each stage reports through the status and the next ones are skipped after an error, but the
 * module object itself is made in any case, so `*` and `->` of tHostModule work even then.
 */
#include "host/module.h"

#include <algorithm>

#include "host/explain.h"
#include "host/models.h"
#include "host/text.h"
#include "platform/module/accessories.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

// After an error it is one that a program may use all the same, but that nobody plugs in.
static std::shared_ptr<modules::tModule> make(std::string_view model, const Wide& name, u16 terminalBlock,
                                              Status& status) {
  auto use = std::ranges::find(kModelUses, model, &tModelUse::model);
  if (use == kModelUses.end()) {
    std::vector<Wide> known;
    for (const tModelUse& one : kModelUses) known.push_back(wide(one.model));
    // Lists all known names in the error and goes on with the first model, as the caller needs an
    // object to hold.
    raise(status, {code::unknownModel}, item(report::value, wide(model)), item(report::allowedNames, known));
    use = kModelUses.begin();
  }
  // 0 means no terminal block and needs no check. A refusal only sets the status; the module is
  // made all the same.
  if (terminalBlock && (!use->accessory || listTerminalBlocks(terminalBlock).empty()))
    refuse(status, code::accessoryDataInvalid,
           "a " + std::string(use->model) + " takes " +
               (use->accessory ? listTerminalBlocks(use->accessory) : "no terminal block"));
  auto module = std::make_shared<modules::tModule>(use->model, name);
  if (terminalBlock) module->setAccessory(modules::accessoryImage(terminalBlock));
  return module;
}

// Also stops here if the status was already fatal when it came in. The slot and the driver are
// then null, and getClient() gives null.
tHostModule::tHostModule(std::string_view model, Status& status, const Wide& name, u16 terminalBlock)
    : module(make(model, name, terminalBlock, status)) {
  if (status.isFatal()) return;
  try {
    slot = std::make_shared<modules::tPlugged>(module);
  } catch (const std::invalid_argument& refusal) {  // another module has this name
    // Turns the exception into an error in the status, so callers have one place to look at.
    raise(status, {code::valueOutOfRange}, item(report::device, name), item(report::context, wide(refusal.what())));
    return;
  }
  // Needs the module in its slot. The driver is declared last in the class and so is destroyed
  // first, before the module leaves its slot.
  driver = std::make_shared<nQXMRL120::tDeviceHost>(module->getGUID(), status);
  if (status.code == code::notFound) addHint(status, "perhaps libdedoza.so is not loaded");
}
