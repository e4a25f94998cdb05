/*
 * Drives supervisors either by hand, with peers that the test plays, or through a real runtime
 * with a module plugged in. tStage is lookup and environment in one: bringUp passes it to the
 * supervisor, which finds its chips and tHostActions through it, and bringDown takes the opposite
 * steps. In between, the free function control sends commit, start or stop. tHost instead collects
 * settings in a change list with add, and program applies them before its own control can send
 * actions.
 */
#pragma once
// Takes one supervisor through its life, in the order of a runtime.
#include <gtest/gtest.h>

#include "platform/module/module.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/runtime.h"
#include "platform/qxtolk3ru/mappedIO.h"

// held is what was acquired less what was released, so zero after bringDown means that everything
// was given back. done counts the done events that arrive without a fatal status.
struct tHostActions : nQXMRL110::iSoftwareActionStreamWritable {
  int held = 0, done = 0;
  i32 acquireCode = 0;
  void notify(const nQXMRL110::tSoftwareAction& action, Status& status) override {
    done += status.isNotFatal() && dynamic_cast<const nQXMRL110::tSoftwareActionForIsDoneEvent*>(&action);
  }
  void acquire(u32 count, Status& status) override {
    status.mergeCode(acquireCode);
    // A failed acquire takes nothing, so nothing has to be released for it.
    if (status.isNotFatal()) held += static_cast<int>(count);
  }
  void release(u32 count, Status&) override { held -= static_cast<int>(count); }
};

// A peer whose registers the test plays.
struct tChip : nQXMRL100::tPassiveSupervisor, nQXTOLK3R100::iMappedIOSupervisor, nQXTOLK3R100::iRegisterBus {
  // When false, both getters of a bus return null.
  bool isProgrammed = true;
  iRegisterBus* getRegisterBus() override { return isProgrammed ? this : nullptr; }
  iRegisterBus* getDataWindowBus() override { return getRegisterBus(); }
  // The narrow reads take the low bits of read32, so a chip that overrides read32 answers all
  // widths.
  u8 read8(u32 address, Status& status) override { return static_cast<u8>(read32(address, status)); }
  u16 read16(u32 address, Status& status) override { return static_cast<u16>(read32(address, status)); }
  u32 read32(u32, Status&) override { return 0; }
  void write32(u32, u32, Status&) override {}
};

struct tStage : nQXMRL100::iPrimitiveSupervisorLookup, nQXMRL100::iRuntimeEnvironment {
  using iSupervisor = nQXMRL100::iPrimitiveSupervisor;
  // The peers are not owned and have to outlive the supervisor's use of them.
  std::map<u32, iSupervisor*> peers;
  tHostActions actions;
  bool hasActions = true;

  // Asks contains first, as the operator would add an empty entry for an unknown ID. The status
  // stays untouched; null is the only answer.
  iSupervisor* find(u32 id, Status&) override { return peers.contains(id) ? peers[id] : nullptr; }
  Object* getInterface(const Class& type, Status&) override {
    return hasActions && type == nQXORB100::classOf<nQXMRL110::iSoftwareActionStreamWritable>() ? &actions : nullptr;
  }

  i32 bringUp(iSupervisor& supervisor, const nQXMRL100::iPrimitiveSettings& settings) {
    Status status;
    supervisor.initialize(&settings, *this, status);
    // One status goes through all steps without a return in between, so a supervisor is also tried
    // on how it takes the steps after a failure.
    supervisor.resolvePeers(*this, status);
    supervisor.acquireResources(status);
    supervisor.program(status);
    return status.code;
  }
  i32 bringDown(iSupervisor& supervisor) {
    Status status;
    for (const auto step : {&iSupervisor::unwind, &iSupervisor::unprogram, &iSupervisor::releaseResources,
                            &iSupervisor::unresolvePeers}) {
      // Each step has a status of its own, so a failure in one does not keep the later ones from
      // releasing what they hold.
      nQXMDBG100::withOwnStatus(status, [&](Status& own) { (supervisor.*step)(own); });
    }
    return status.code;
  }
};

// The same by the host's own runtime, with a module in its slot.
struct tHost {
  std::shared_ptr<modules::tModule> module;
  // Has to stay ahead of runtime and changes, whose initializers use it.
  Status status;
  nQXMRL110::iRuntime* runtime = nQXMRL110::tRuntimeFactory::createRuntime(status);
  nQXMRL100::iRuntimeSpecificationChangeList* changes =
      nQXMRL100::tRuntimeSpecificationChangeListFactory::createChangeList(status);

  explicit tHost(std::string_view model) : module(std::make_shared<modules::tModule>(model, u"Dev1")) {
    modules::plugIn(module);
  }
  ~tHost() {
    // An error left by the test must not hinder the cleaning up, and the check at the end should
    // speak of the cleaning up alone. The module leaves its slot after the runtime is gone.
    status.clear();
    nQXMRL110::tRuntimeFactory::destroyRuntime(runtime, status);
    nQXMRL100::tRuntimeSpecificationChangeListFactory::destroyChangeList(changes, status);
    modules::unplug(module->getGUID());
    EXPECT_EQ(status.code, 0);
  }
  u32 add(nQXMRL100::iPrimitiveSettings& record, std::string_view supervisorClass) {
    // Writes the new ID into the caller's settings; other settings can name this primitive as a
    // peer by the ID returned.
    record.setRuntimePrimitiveID(runtime->reservePrimitiveID(status));
    changes->addPrimitive(record, supervisorClass, eEnvironment::hostProcess, status);
    return record.getRuntimePrimitiveID();
  }
  u32 addMappedIO(std::string_view component) {
    nQXTOLK3R100::tMappedIOSettings mapped;
    mapped.identifier = {module->getGUID(), std::string(component), 0};
    return add(mapped, "nQXTOLK3R100::tMappedIOSupervisor");
  }
  i32 program() {  // after a change, too
    // Changes are applied while nothing is programmed, and the list is emptied afterwards so that
    // the next call brings only what was added since.
    runtime->unprogram(status);
    runtime->applyChangeList(*changes, status);
    changes->clear(status);
    runtime->reserve(status);
    runtime->program(status);
    return std::exchange(status, {}).code;
  }
  i32 control(u32 id, u32 action) {
    runtime->control({id, action}, nullptr, nullptr, status);
    return std::exchange(status, {}).code;
  }
};

// before lets a test hand over a status that is already errored, as for a stop after a failure.
inline i32 control(nQXMRL100::iPrimitiveSupervisor& supervisor, u32 action, i32 before = 0) {
  Status status;
  status.code = before;
  supervisor.control(action, nullptr, nullptr, status);
  return status.code;
}
