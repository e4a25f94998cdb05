#pragma once
// Modules in a host, and tasks on them as their users make them.
#include <gtest/gtest.h>

#include "host/task.h"
#include "host/text.h"
#include "platform/module/module.h"
#include "platform/qxmru2u/routing.h"
#include "platform/zcs/store.h"
#include "tests/report.h"

constexpr f64 kStep = 0.0006;  // volts, a little more than a code of any of the modules

struct tPlugged : modules::tPlugged {  // a simulated one needs no calibration constants
  explicit tPlugged(std::string_view model, const Wide& name = u"Dev1", bool isSimulated = true)
      : modules::tPlugged(
            model, [=](modules::tModule& module) { module.isSimulated = isSimulated; }, name) {}
};

// The source of each terminal that committed tasks have routed to: {"/Dev1/ai/StartTrigger", "not /Dev1/PFI0"}.
inline std::map<std::string, std::string> findSources() {
  std::map<std::string, std::string> sources;
  for (const nQXMRU220::tRoute& route : nQXMRU220::getRoutes()) {
    std::string& all = sources[narrow(route.destination)];
    if (route.isInverted) all += "not ";
    all += narrow(route.source);  // to another one, if there are two
  }
  return sources;
}
