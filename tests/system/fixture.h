#pragma once
// Modules in a host, and tasks on them as their users make them.
#include <gtest/gtest.h>

#include "host/task.h"
#include "platform/module/module.h"
#include "platform/zcs/store.h"
#include "tests/report.h"

constexpr f64 kStep = 0.0006;  // volts, a little more than a code of any of the modules

struct tPlugged : modules::tPlugged {  // a simulated one needs no calibration constants
  explicit tPlugged(std::string_view model, const Wide& name = u"Dev1", bool isSimulated = true)
      : modules::tPlugged(
            model, [=](modules::tModule& module) { module.isSimulated = isSimulated; }, name) {}
};
