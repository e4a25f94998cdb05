// What only the host knows of a refusal, while task and modules are still there.
#include <algorithm>
#include <set>

#include "host/explain.h"
#include "host/models.h"
#include "host/task.h"
#include "host/text.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/zcs/store.h"

using namespace nQXMSAI100;

namespace {
constexpr auto listInputs = get231E, listOutputs = get231F;                         // of a module: "Dev1/ai0"
constexpr std::string_view kFollowers[] = {"PXIe-R812", "PXIe-R826", "PXIe-R869"};  // of others' sample clocks

// Gives an empty name, not an error, when the module has gone. No entry of kModelUses or
// kFollowers has an empty name, so callers that search those lists simply find nothing.
std::string_view modelOf(const Guid& device) {  // empty: another thread has just taken it out
  const auto module = modules::findModule(device);
  return module ? module->model.name : std::string_view();
}

// The texts are made with a status of their own, so a failure here can't overwrite the error that
// is being explained.
std::string join(const std::vector<Wide>& names) {  // "Dev1/ai0:7"
  Wide channels;
  Status own;
  cpVectorToStringWc(names, channels, own);
  combineChannelListUsingRangeSyntaxW(channels, own);
  return narrow(channels);
}

// Walks the whole store and skips the objects that no module stands behind. The set puts the
// entries in alphabetical order, whatever order the store has, and modules without channels are
// left out.
std::string listModules() {  // "Dev1/ai0:7 of a PXIe-R812"
  std::set<std::string> modules;
  for (const auto& [id, object] : zcs::tStore::open().read()) {
    const auto module = modules::findModule(id);
    if (!module) continue;
    std::vector<Wide> names;
    Status own;
    listInputs(module->getName(), names, own);
    listOutputs(module->getName(), names, own);
    if (!names.empty()) modules.insert(join(names) + " of a " + std::string(module->model.name));
  }
  std::string list;
  for (const std::string& one : modules) list += (list.empty() ? "" : ", ") + one;
  return list.empty() ? "nothing with channels" : list;
}
}  // namespace

// Goes through the names in their order and tells of the first mistake it can name. An empty
// string means that it found none, not that the names are right. Its own status keeps the failures
// of these questions away from the caller.
std::string tHostTask::findMistake(const std::vector<Wide>& names) const {
  Status own;
  for (Wide device, channel; const Wide& name : names) {
    // Takes `device` by reference, so it may only be called once the name has been parsed for this
    // round of the loop. It compares whole names, device included.
    const auto isAmong = [&](auto get) {
      std::vector<Wide> all;
      get(device, all, own);
      return std::ranges::find(all, name) != all.end();
    };
    parseNameToComponentsW(name, device, channel, own);
    // Comes before the questions about channels, which make sense only for a device that exists.
    if (nQXMHWCF100::findDevice(device).isZero()) return "there is no module " + narrow(device);
    if (channelType == value::analogOutput && isAmong(listInputs)) return narrow(name) + " is an input";
    if (channelType == value::analogInput && isAmong(listOutputs)) return narrow(name) + " is an output";
    if (channel.starts_with(u"_cjtemp")) return "host/coldJunction.h tells how to measure " + narrow(name);
  }
  return {};
}

// Adds hints only to an error; success and warnings stay as they are. Hints can pile up: a case
// that doesn't return at once may add several.
void tHostTask::addHints(Status& status) const {
  if (status.isNotFatal()) return;
  // A missing module is told first and alone, as the hints below assume that the modules are
  // there. `modules` is the task's own list here, while `modules::` still finds the namespace,
  // since a name before `::` is never looked up as a variable.
  for (const auto& [name, id] : modules)
    if (!modules::findModule(id))
      return addHint(status, narrow(name) + " is gone. When it is back, it needs a new task");
  switch (status.code) {
    case code::attributeLocked:
      return addHint(status, "stop it first: task.stop(status)");
    case code::accessoryDataInvalid:
      for (const auto& [name, id] : modules) {
        // If the module has been taken out since the check above, modelOf() is empty, the search
        // ends at end() and no hint is added.
        const auto use = std::ranges::find(kModelUses, modelOf(id), &tModelUse::model);
        if (use != kModelUses.end() && use->accessory)
          addHint(status, "a " + std::string(use->model) + " takes " + listTerminalBlocks(use->accessory));
      }
      return;
    case code::channelNotInTask:
      return addHint(status, "channels of the task: " + join(channels));
    case code::valueOutOfRange: {
      // The cast gives null both when there is no description and when it is of another class,
      // hence the test of `told` before its use.
      const auto* told = dynamic_cast<Description*>(status.getDescription());
      if (told && told->findMatchingUsageType(report::neededTriggerType))
        for (const auto& [name, id] : modules)
          if (std::ranges::count(kFollowers, modelOf(id)))
            addHint(status, narrow(name) + " takes no reference trigger beside other modules");
      // Asked whether or not a trigger was to blame, so an error can get both hints.
      const f64 measured = look(attribute::inputMeasurementType);
      if (measured == value::bridge || measured == value::strainGauge)
        addHint(status, "README.md tells which settings bridges need");
      return;
    }
    case code::notSupported:
    case code::internalInconsistency:
      // These hints are guesses at the cause, so they don't exclude each other, and the list of
      // modules below follows them in any case.
      if (modules.size() > 1) addHint(status, "README.md tells which models can share a task");
      if (channelType != value::analogInput && channelType != value::analogOutput)
        addHint(status, "a task is made with value::analogInput or value::analogOutput; what it measures comes last");
      [[fallthrough]];
    case code::unknownPhysicalChannel:
      addHint(status, "plugged in: " + listModules());
  }
}
