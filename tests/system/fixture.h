#pragma once
// Modules in a host, and tasks on them as their users make them.
#include <gtest/gtest.h>

#include "host/task.h"
#include "platform/module/module.h"
#include "platform/zcs/store.h"
#include "tests/report.h"

constexpr f64 kStep = 0.0006;  // volts, a little more than a code of any of the modules

struct tPlugged {
  std::shared_ptr<modules::tModule> module;
  explicit tPlugged(std::string_view model, const Wide& name = u"Dev1", bool isSimulated = true)
      : module(std::make_shared<modules::tModule>(model, name)) {
    module->isSimulated = isSimulated;  // a simulated one needs no calibration constants
    modules::plugIn(module);
  }
  tPlugged(const tPlugged&) = delete;
  ~tPlugged() {  // for good: the host's configuration would remember it by its name
    modules::unplug(module->getGUID());
    zcs::tStore::open().remove(module->getGUID());
  }
  modules::tModule* operator->() const { return module.get(); }
};
