#include "platform/qxpalu/sync.h"

#include <condition_variable>
#include <system_error>
#include <thread>

#include "platform/names.h"

namespace {
class tLock : public iSyncObject {
 public:
  void acquire(i32& code) override {
    if (code >= 0) mutex.lock();
  }
  void release(i32&) override { mutex.unlock(); }
  u64 getHandle() const override { return 0; }

 private:
  std::recursive_mutex mutex;
};

struct tEventState {  // each signal lets one waiter through
  std::mutex guard;
  std::condition_variable signalled;
  u32 count = 0;
  void signal() {
    std::lock_guard lock(guard);
    ++count;
    signalled.notify_one();
  }
};

struct tEvents {  // everybody who opens a name gets the same event
  std::mutex guard;
  std::map<std::string, std::weak_ptr<tEventState>, std::less<>> byName;
  std::map<u64, std::weak_ptr<tEventState>> byHandle;
  u64 lastHandle = 0;
};
tEvents& events() {
  static tEvents& all = *new tEvents;
  return all;
}

class tEvent : public iSyncObject {
 public:
  explicit tEvent(std::string_view name) {
    std::lock_guard lock(events().guard);
    if (!name.empty()) state = events().byName[std::string(name)].lock();
    if (!state) state = std::make_shared<tEventState>();
    if (!name.empty()) events().byName[std::string(name)] = state;
    handle = ++events().lastHandle;
    events().byHandle[handle] = state;
  }
  ~tEvent() override {
    std::lock_guard lock(events().guard);
    events().byHandle.erase(handle);
  }
  void acquire(i32& code) override {
    if (code < 0) return;
    std::unique_lock lock(state->guard);
    state->signalled.wait(lock, [&] { return state->count > 0; });
    --state->count;
  }
  void release(i32& code) override {
    if (code >= 0) state->signal();
  }
  u64 getHandle() const override { return handle; }

 private:
  std::shared_ptr<tEventState> state;
  u64 handle = 0;
};

class tController : public iThreadController {
 public:
  explicit tController(iThread* work) : thread([work] { work->run(); }) {}
  ~tController() override { join(); }
  void stop(Status&) override { join(); }

 private:
  void join() {
    if (thread.joinable()) thread.join();
  }
  std::thread thread;
};
}  // namespace

iSyncObject* syncOpen(const tSyncParameters& parameters, i32& code) {
  if (code < 0) return nullptr;
  if (parameters.kind == 1 && parameters.type == 0) return new tLock;
  if (parameters.kind == 1 && parameters.type == 3 && parameters.access == 2 && parameters.name) {
    return new tEvent(parameters.name);
  }
  code = code::selectorOutOfRange;
  return nullptr;
}
void syncClose(iSyncObject* object) { delete object; }
void syncSignal(u64 handle) {
  std::shared_ptr<tEventState> state;
  {
    std::lock_guard lock(events().guard);
    if (const auto found = events().byHandle.find(handle); found != events().byHandle.end())
      state = found->second.lock();
  }
  if (state) state->signal();
}

iThreadController* tThreadControllerFactory::create(const tThreadParameters& parameters, Status& status) {
  if (status.isFatal()) return nullptr;
  try {
    return new tController(parameters.thread);
  } catch (const std::system_error&) {
    status.mergeCode(code::threadCallFailed);
    return nullptr;
  }
}
void tThreadControllerFactory::destroy(iThreadController* controller, Status&) { delete controller; }
void tThreadUtility::yield() { std::this_thread::yield(); }
