/*
 * Gives the steps of a supervisor empty bodies, so that a derived class overrides only those it
 * needs.
 */
#pragma once
// The base of supervisors that have nothing to program: accepts every step and every action.
#include "platform/qxmxdfu/supervisor.h"

class tIdleSupervisor : public virtual nQXMRL100::iPrimitiveSupervisor {
 public:
  void initialize(const nQXMRL100::iPrimitiveSettings* settings, nQXMRL100::iRuntimeEnvironment&,
                  Status& status) override {
    // The call is virtual and reaches the override of a derived class, so a class that wants its
    // settings need only override setSettings. The environment isn't kept.
    setSettings(settings, status);
  }
  void setSettings(const nQXMRL100::iPrimitiveSettings*, Status&) override {}
  void resolvePeers(nQXMRL100::iPrimitiveSupervisorLookup&, Status&) override {}
  void acquireResources(Status&) override {}
  void program(Status&) override {}
  void unprogram(Status&) override {}
  void releaseResources(Status&) override {}
  void unresolvePeers(Status&) override {}
  void control(u32, Block*, Block*, Status&) override {}
  void abort(Status&) override {}
  void unwind(Status&) override {}
};
