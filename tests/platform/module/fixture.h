/*
 * Lets a test create one supervisor by class name, initialise it with a record that names its
 * device, component and instance, and send it numbered messages. Typed values pass through
 * exchange into the supervisor's control method, and the answers come back as a tuple or, where
 * only the outcome matters, as a status code. The wrapper owns the supervisor and can serve as the
 * lookup that a stream is given for its task.
 */
#pragma once
// What a simulated module's supervisors are told, for tests of the module itself.
#include <gtest/gtest.h>

#include "platform/module/module.h"
#include "platform/module/supervisors.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/exchange.h"
#include "platform/qxmxdfu/settingsRecord.h"

using modules::tModule;
using modules::tPlugged;

struct tDeviceRecord : tSettingsRecord<tDeviceRecord> {  // what most records come down to for the device side
  u32 before = 7;
  nQXMRL100::tGeneralIdentifier identifier;
  static auto fields(auto& r) { return std::tie(r.before, r.identifier); }
};

struct tEnvironment : nQXMRL100::iRuntimeEnvironment {
  Object* getInterface(const Class&, Status&) override { return nullptr; }
};

class tSupervised : public nQXMRL100::iPrimitiveSupervisorLookup {  // the only one of its task, made by name
 public:
  tSupervised(std::string_view name, const Guid& device, std::string component = "any", u32 instance = 0, u32 id = 1) {
    Status status;
    supervisor = createAs<nQXMRL100::iPrimitiveSupervisor>("nOSTRA100::" + std::string(name), status);
    if (!supervisor) throw std::invalid_argument("no class " + std::string(name));
    tDeviceRecord record;
    record.identifier = {device, std::move(component), instance};
    record.setRuntimePrimitiveID(id);
    tEnvironment environment;
    // Record and environment end with this constructor, so the supervisor must not keep pointers
    // to them.
    supervisor->initialize(&record, environment, status);
    EXPECT_EQ(status.code, 0);
  }
  template <class... Out, class... In>
  auto send(u32 number, Status& status, const In&... in) {
    return exchange<Out...>([&](Block* i, Block* o, Status& s) { supervisor->control(number, i, o, s); }, status,
                            in...);
  }
  template <class... In>
  i32 codeOf(u32 number, const In&... in) {
    Status status;
    send<>(number, status, in...);
    return status.code;
  }
  // Gives the same supervisor for whatever id is asked.
  nQXMRL100::iPrimitiveSupervisor* find(u32, Status&) override { return supervisor.get(); }
  std::unique_ptr<nQXMRL100::iPrimitiveSupervisor> supervisor;
};
