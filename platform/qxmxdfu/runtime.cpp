#include "platform/qxmxdfu/runtime.h"

#include <algorithm>
#include <atomic>
#include <ranges>

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/changeList.h"
#include "platform/qxmxdfu/driverProxy.h"

namespace nQXMRL110 {
namespace {
using nQXMRL100::iPrimitiveSupervisor, nQXMRL100::tChange, nQXMRL100::tKeptRecord;

class tEnvironment : public nQXMRL100::iRuntimeEnvironment {
 public:
  Object* getInterface(const Class& type, Status& status) override {
    return !status.isFatal() && type == nQXORB100::classOf<iSoftwareActionStreamWritable>() ? &actions : nullptr;
  }

 private:
  tSoftwareActionStream actions;
};

enum class eStage { absent, created, resolved, acquired, programmed };

struct tDestroyer {
  Class type;
  void operator()(iPrimitiveSupervisor* supervisor) const {
    i32 dropped = 0;
    type.deleteInstance(supervisor, dropped);
  }
};

struct tPrimitive {
  std::shared_ptr<const tKeptRecord> record;
  std::string supervisorClass;
  std::unique_ptr<nQXMRL100::iPrimitiveSettings> settings;  // the supervisor's own copy, lives as long as it
  std::unique_ptr<iPrimitiveSupervisor, tDestroyer> supervisor;
  eStage begun = eStage::absent;  // the furthest stage that was tried: a step that failed halfway is taken back, too
};
using tGroup = std::vector<tPrimitive*>;  // in the order of adding

struct tBackwardStep {
  eStage from;
  void (iPrimitiveSupervisor::*step)(Status&);
  eStage to;
};
constexpr tBackwardStep kWayDown[] = {
    {eStage::programmed, &iPrimitiveSupervisor::unwind, eStage::programmed},
    {eStage::programmed, &iPrimitiveSupervisor::unprogram, eStage::acquired},
    {eStage::acquired, &iPrimitiveSupervisor::releaseResources, eStage::resolved},
    {eStage::resolved, &iPrimitiveSupervisor::unresolvePeers, eStage::created},
};

template <class Call>
void callOn(tPrimitive& primitive, Status& status, const Call& call) {
  nQXORB100::guarded(status.code, [&] { call(*primitive.supervisor, status); });
}
template <class Call>
void callWithOwnStatus(tPrimitive& primitive, Status& status, const Call& call) {
  withOwnStatus(status, [&](Status& own) { callOn(primitive, own, call); });
}

// One forward step with each primitive of the group; the first error ends it.
template <class Step>
void bringUp(const tGroup& group, eStage stage, Status& status, const Step& step) {
  for (tPrimitive* primitive : group) {
    if (status.isFatal()) return;
    primitive->begun = stage;
    step(*primitive);
  }
}

bool endsNothing(u32 action) {  // a device must come to rest whatever happened to the others
  return action == action::stop || action == action::uncommit || action == action::timingStop;
}

std::atomic<u32> lastPrimitiveID = 0;

class tRuntime : public iRuntime {
 public:
  iPrimitiveSupervisor* find(u32 primitiveID, Status& status) override {
    const auto found = status.isFatal() ? primitives.end() : place(primitiveID);
    return found == primitives.end() ? nullptr : (*found)->supervisor.get();
  }

  void applyChangeList(const nQXMRL100::iRuntimeSpecificationChangeList& list, Status& status) override {
    if (status.isFatal()) return;
    const auto* changes = dynamic_cast<const nQXMRL100::tChangeList*>(&list);
    if (!changes) {
      status.mergeCode(code::wrongClass);
      return;
    }
    const u64 unplugs = modules::countUnplugs();  // one that comes from here on is still to be seen
    if (isDeviceLost()) {
      Status dropped;  // the module that would have to answer is gone
      unreserve(dropped);
    }
    unplugsSeen = std::max(unplugsSeen, unplugs);
    for (const tChange& change : changes->getChanges()) {  // all of them: callers clear the list whatever happened
      withOwnStatus(status, [&](Status& own) { apply(change, own); });
    }
  }

  void reserve(Status& status) override {
    if (status.isFatal()) return;
    const tGroup added = select([](const tPrimitive& p) { return p.begun == eStage::absent; });
    bringUp(added, eStage::created, status, [&](tPrimitive& p) { create(p, status); });
    bringUp(added, eStage::created, status, [&](tPrimitive& p) {
      p.settings = p.record->make(status);
      if (status.isFatal()) return;
      callOn(p, status, [&](auto& supervisor, Status& s) { supervisor.initialize(p.settings.get(), environment, s); });
    });
    bringUp(added, eStage::resolved, status, [&](tPrimitive& p) {
      callOn(p, status, [&](auto& supervisor, Status& s) { supervisor.resolvePeers(*this, s); });
    });
    bringUp(added, eStage::acquired, status, [&](tPrimitive& p) {
      callOn(p, status, [](auto& supervisor, Status& s) { supervisor.acquireResources(s); });
    });
    if (status.isFatal()) return bringDown(added, eStage::absent, status);
    state = runtimeState::reserved;
  }

  void program(Status& status) override {
    if (status.isFatal()) return;
    if (state == runtimeState::notReserved) {
      status.mergeCode(code::internalInconsistency);
      return;
    }
    const tGroup waiting = select([](const tPrimitive& p) { return p.begun == eStage::acquired; });
    bringUp(waiting, eStage::programmed, status,
            [&](tPrimitive& p) { callOn(p, status, [](auto& supervisor, Status& s) { supervisor.program(s); }); });
    if (status.isFatal()) return bringDown(waiting, eStage::acquired, status);
    state = runtimeState::committed;
  }

  void unprogram(Status& status) override {
    if (status.isFatal() || state == runtimeState::notReserved) return;
    bringDownAll(eStage::acquired, status);
    state = runtimeState::reserved;
  }
  void unreserve(Status& status) override {
    if (status.isFatal()) return;
    bringDownAll(eStage::absent, status);
    state = runtimeState::notReserved;
    unplugsSeen = modules::countUnplugs();  // the next supervisors find their modules anew
  }

  void run(const std::vector<nQXMRL100::tControlOperation>& operations, Status& status) override {
    if (status.isFatal()) return;
    for (const auto& operation : operations) {
      Status own;
      control(operation, nullptr, nullptr, own);
      status.merge(own);
      if (own.isFatal() && !endsNothing(operation.action)) return;
    }
  }
  void control(const nQXMRL100::tControlOperation& operation, Block* input, Block* output, Status& status) override {
    if (status.isFatal()) return;
    const auto found = place(operation.primitiveID);
    if (found == primitives.end() || (*found)->begun != eStage::programmed) {
      status.mergeCode(code::notFound);
      return;
    }
    callOn(**found, status,
           [&](auto& supervisor, Status& s) { supervisor.control(operation.action, input, output, s); });
  }

  i32 getState(Status& status) override {
    if (status.isFatal()) return 0;
    return isDeviceLost() ? runtimeState::invalid : state;
  }
  void start(Status& status) override {
    for (const auto& primitive : primitives) {
      control({primitive->record->getPrimitiveID(), action::start}, nullptr, nullptr, status);
    }
  }

  u32 reservePrimitiveID(Status& status) override {
    if (status.isFatal()) return 0;
    const u32 id = ++lastPrimitiveID;
    return id == 0xFFFFFFFF ? reservePrimitiveID(status) : id;
  }
  void releasePrimitiveID(u32 id, Status& status) override {
    if (!status.isFatal()) remove(id, status);
  }

  void abort(Status& status) override {
    if (status.isFatal()) return;
    std::lock_guard lock(living);
    for (const auto& primitive : primitives) {
      if (!primitive->supervisor) continue;
      callWithOwnStatus(*primitive, status, [](auto& supervisor, Status& own) { supervisor.abort(own); });
    }
  }
  void unwind(Status& status) override {
    if (status.isFatal()) return;
    for (const auto& primitive : primitives | std::views::reverse) {
      if (!primitive->supervisor) continue;
      callWithOwnStatus(*primitive, status, [](auto& supervisor, Status& own) { supervisor.unwind(own); });
    }
  }

 private:
  std::vector<std::unique_ptr<tPrimitive>>::iterator place(u32 primitiveID) {
    return std::ranges::find_if(primitives, [&](const auto& p) { return p->record->getPrimitiveID() == primitiveID; });
  }
  template <class Condition>
  tGroup select(const Condition& condition) const {
    tGroup group;
    for (const auto& primitive : primitives) {
      if (condition(*primitive)) group.push_back(primitive.get());
    }
    return group;
  }

  bool isDeviceLost() const {
    return modules::countUnplugs() != unplugsSeen && std::ranges::any_of(primitives, [&](const auto& primitive) {
             return std::ranges::any_of(primitive->record->getDevices(),
                                        [&](const Guid& device) { return modules::lastUnplug(device) > unplugsSeen; });
           });
  }

  void apply(const tChange& change, Status& status) {
    if (change.kind == tChange::eKind::remove) return remove(change.primitiveID, status);
    if (change.kind == tChange::eKind::add) {
      remove(change.primitiveID, status);
      auto primitive = std::make_unique<tPrimitive>();
      primitive->record = change.record;
      primitive->supervisorClass = change.supervisorClass;
      std::lock_guard lock(living);
      primitives.push_back(std::move(primitive));
      return;
    }
    const auto found = place(change.primitiveID);
    if (found == primitives.end()) {
      status.mergeCode(code::notFound);
      return;
    }
    tPrimitive& primitive = **found;
    primitive.record = change.record;
    if (!primitive.supervisor) return;
    auto settings = primitive.record->make(status);
    if (status.isFatal()) return;
    callOn(primitive, status, [&](auto& supervisor, Status& s) { supervisor.setSettings(settings.get(), s); });
    primitive.settings = std::move(settings);
  }

  void remove(u32 primitiveID, Status& status) {
    const auto found = place(primitiveID);
    if (found == primitives.end()) return;
    bringDown(std::array{found->get()}, eStage::absent, status);
    std::lock_guard lock(living);
    primitives.erase(found);
  }

  void create(tPrimitive& primitive, Status& status) {
    const Class type = Class::forName(primitive.supervisorClass, status.code);
    auto made = createAs<iPrimitiveSupervisor>(type, status);
    if (!made) return;
    std::lock_guard lock(living);
    primitive.supervisor = {made.release(), tDestroyer{type}};
  }

  void bringDownAll(eStage to, Status& status) {  // takes no memory: clean-up begins with it
    bringDown(primitives | std::views::transform([](const auto& p) { return p.get(); }), to, status);
  }
  void bringDown(const auto& group, eStage to, Status& status) {
    for (const tBackwardStep& step : kWayDown) {
      if (step.from <= to) return;
      for (tPrimitive* primitive : group | std::views::reverse) {
        if (primitive->begun < step.from) continue;
        callWithOwnStatus(*primitive, status, [&](auto& supervisor, Status& own) { (supervisor.*step.step)(own); });
        primitive->begun = step.to;
      }
    }
    for (tPrimitive* primitive : group | std::views::reverse) {
      const auto settings = std::move(primitive->settings);  // goes after the supervisor
      const auto supervisor = [&] {
        std::lock_guard lock(living);
        return std::move(primitive->supervisor);
      }();
      primitive->begun = eStage::absent;
    }
  }

  tEnvironment environment;
  std::vector<std::unique_ptr<tPrimitive>> primitives;  // in the order of adding
  std::mutex living;  // held while the list or a supervisor comes or goes: abort arrives on any thread
  i32 state = runtimeState::notReserved;
  u64 unplugsSeen = modules::countUnplugs();
};
}  // namespace

iRuntime* tRuntimeFactory::createRuntime(Status& status) { return status.isFatal() ? nullptr : new tRuntime; }
iRuntime* tRuntimeFactory::createRuntime(std::string_view, Status& status) {  // all modules are in this process
  return createRuntime(status);
}
void tRuntimeFactory::destroyRuntime(iRuntime*& runtime, Status& status) {
  if (!runtime) return;
  withOwnStatus(status, [&](Status& own) { runtime->unreserve(own); });
  delete std::exchange(runtime, nullptr);
}
}  // namespace nQXMRL110
