// The component goes while it updates the firmware of modules that the host has not removed.
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "platform/module/module.h"
#include "platform/os/library.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/deviceEntry.h"

namespace {
// Takes the component away at several points of a running firmware update and checks that the
// update is nevertheless complete. The modules start with this old version in their memory, and
// initializing their devices sets off the updates. Slowed commands leave time to reset the
// component in the middle.
constexpr u32 oldVersion = 0x00090000;

struct tSlowModule : modules::tModule {
  // Atomic, because the test reads it while an update may be sending commands from another thread.
  std::atomic<u32> commands = 0;
  explicit tSlowModule(std::string_view model) : tModule(model, Wide(model.begin(), model.end())) {
    std::memcpy(&memory.bytes[0x1A], &oldVersion, sizeof oldVersion);
  }
  void control(u32 command, Block* input, Block* output, Status& status) override {
    ++commands;
    std::this_thread::sleep_for(std::chrono::microseconds(300));
    tModule::control(command, input, output, status);
  }
};

TEST(Unloading, WaitsForUpdates) {
  const auto programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  for (const u32 commands : {0, 10, 20}) {  // of the update, before the component goes
    SCOPED_TRACE(commands);
    auto component = std::make_unique<os::tComponent>(programs.parent_path() / "lib/libdedoza.so");
    ASSERT_TRUE(component->isLoaded()) << component->getError();
    // The test shares ownership, so it can look into the modules after the component is gone.
    const std::shared_ptr<tSlowModule> modules[] = {std::make_shared<tSlowModule>("PXIe-R869"),
                                                    std::make_shared<tSlowModule>("PXIe-R821")};
    Status status;
    for (const auto& module : modules) {
      modules::plugIn(module);
      nQXMRL120::tDriverProxy driver(module->getGUID(), status);
      const auto initializer = createAs<nQXMRL100::iDriverInitializer>("nOSTRA100::tDriverInitializer", status);
      initializer->initializeDevice(driver, status);
    }
    EXPECT_EQ(status.code, 0);
    // Counts from what the initialization has already used: after 5 commands and with 10 to wait
    // for, the loop ends at 15.
    const u32 last = modules[1]->commands + commands;
    while (modules[1]->commands < last) std::this_thread::yield();
    // Must not return before both updates are over, as the checks below follow without waiting.
    component.reset();
    for (const auto& module : modules) {
      SCOPED_TRACE(module->model.name);
      EXPECT_FALSE(module->isInUpdateMode());
      EXPECT_EQ(module->memory.get<u32>(0x1A), modules::kInstalledVersion);
      modules::unplug(module->getGUID());
    }
  }
}
}  // namespace
