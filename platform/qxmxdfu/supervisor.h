#pragma once
// What the runtime asks of a supervisor.
#include <atomic>

#include "platform/qxmxdfu/block.h"
#include "platform/qxmxdfu/identifiers.h"

namespace nQXMRL100 {
class iPrimitiveSupervisor;
class iPrimitiveSupervisorLookup {
 public:
  virtual ~iPrimitiveSupervisorLookup() = default;
  virtual iPrimitiveSupervisor* find(u32 primitiveID, Status&) = 0;  // null: none, no error
};
class iRuntimeEnvironment {
 public:
  virtual ~iRuntimeEnvironment() = default;
  virtual Object* getInterface(const Class&, Status&) = 0;
};
class iPrimitiveSupervisor : public virtual Object {
 public:
  // initialize applies the settings, too
  virtual void initialize(const iPrimitiveSettings* settings, iRuntimeEnvironment& environment, Status&) = 0;
  virtual void setSettings(const iPrimitiveSettings* settings, Status&) = 0;
  virtual void resolvePeers(iPrimitiveSupervisorLookup& lookup, Status&) = 0;
  virtual void acquireResources(Status&) = 0;
  virtual void program(Status&) = 0;
  virtual void unprogram(Status&) = 0;
  virtual void releaseResources(Status&) = 0;
  virtual void unresolvePeers(Status&) = 0;
  virtual void control(u32 action, Block* input, Block* output, Status&) = 0;
  virtual void abort(Status&) = 0;   // from any thread
  virtual void unwind(Status&) = 0;  // back to the programmed state
};
class tPassiveSupervisor : public virtual iPrimitiveSupervisor {  // accepts everything: the base of the host's own
 public:
  void initialize(const iPrimitiveSettings* settings, iRuntimeEnvironment&, Status& status) override {
    setSettings(settings, status);
  }
  void setSettings(const iPrimitiveSettings*, Status&) override {}
  void resolvePeers(iPrimitiveSupervisorLookup&, Status&) override {}
  void acquireResources(Status&) override {}
  void program(Status&) override {}
  void unprogram(Status&) override {}
  void releaseResources(Status&) override {}
  void unresolvePeers(Status&) override {}
  void control(u32, Block*, Block*, Status&) override {}
  void abort(Status&) override {}
  void unwind(Status&) override {}
};
}  // namespace nQXMRL100

namespace nQXMRL110 {
struct tSoftwareAction {
  virtual ~tSoftwareAction() = default;
};
struct tSoftwareActionForIsDoneEvent : tSoftwareAction {};
class iSoftwareActionStreamWritable : public virtual Object {
 public:
  virtual void notify(const tSoftwareAction& action, Status&) = 0;
  virtual void acquire(u32 count, Status&) = 0;
  virtual void release(u32 count, Status&) = 0;
};
class tSoftwareActionStream : public iSoftwareActionStreamWritable {  // the one that every runtime offers
 public:
  void notify(const tSoftwareAction& action, Status& status) override {
    if (!status.isFatal() && dynamic_cast<const tSoftwareActionForIsDoneEvent*>(&action)) ++done;
  }
  void acquire(u32, Status&) override {}
  void release(u32, Status&) override {}
  u32 getDoneCount() const { return done; }

 private:
  std::atomic<u32> done = 0;  // supervisors may finish on a thread of their own
};
}  // namespace nQXMRL110
