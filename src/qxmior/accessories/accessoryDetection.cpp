#include "qxmior/accessories/accessoryDetection.h"

#include <algorithm>
#include <atomic>

#include "foundation/atExit.h"
#include "foundation/kernelCall.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmxdfu/block.h"
#include "platform/qxpalu/sync.h"

namespace nOSTRA100 {
using nQXORB100::guarded;

namespace {
constexpr u8 kMostRetries = 21;

struct tAccessoryEvent {
  u32 kind = 0;
  Guid device = {};  // zero: none
  u8 retryCount = 0;
  static auto fields(auto& r) { return std::tie(r.kind, r.device, r.retryCount); }
};
constexpr u32 kEventSize = 21;

// The events lie in a queue on the kernel side.
void callQueue(u32 function, std::span<const std::byte> input, std::span<std::byte> output, Status& status) {
  const auto library = libLoad("//localhost/dedozak", status);
  if (!library) return;
  library->createObject("nOSTRA100::tAccEventQueueDispatcher", status);
  callKernel(*library, function, input, output, status);
  Status dropped;
  library->releaseObject(dropped);
}
void postEvent(const tAccessoryEvent& event, Status& status) {
  std::array<std::byte, kEventSize> bytes{};
  nQXMRL100::tFixedSizeControlParameterBlock block(bytes.data(), kEventSize);
  write(block, event, status.code);
  callQueue(accessoryQueue::postEvent, bytes, {}, status);
}
tAccessoryEvent fetchEvent(Status& status) {
  std::array<std::byte, kEventSize> bytes{};
  callQueue(accessoryQueue::fetchEvent, {}, bytes, status);
  nQXMRL100::tFixedSizeControlParameterBlock block(bytes.data(), kEventSize);
  tAccessoryEvent event;
  read(block, event, status.code);
  return event;
}

// An accessory may still be on its way into the connector, so its memory gets several chances.
void handleEvent(const tAccessoryEvent& event) {
  Status scan, status;
  if (guarded(scan.code, [&] { return runAccessoryScan(event.device, {}, scan); }) == 1) return;
  guarded(status.code, [&] {
    if (event.retryCount >= kMostRetries) return handleAccessoryEvent(event.device, {}, status);
    tAccessoryEvent again = event;
    ++again.retryCount;
    postEvent(again, status);
  });
}
}  // namespace

class tAccDetectionThread : public virtual Object, public iThread {
 public:
  ~tAccDetectionThread() override;  // waits for the thread
  void start(Status& status);
  void run() override;

  std::vector<Guid> devices;

 private:
  iSyncObject* wakeUp = nullptr;
  iThreadController* controller = nullptr;
  std::atomic<bool> isStopping = false;
};

void tAccDetectionThread::start(Status& status) {
  if (status.isFatal()) return;
  wakeUp = syncOpen({1, 3, 2, "nOSTRA100::AccThreadEvent"}, status.code);
  if (!wakeUp) return;
  const u64 handle = wakeUp->getHandle();
  callQueue(accessoryQueue::registerWakeUpEvent, std::as_bytes(std::span(&handle, 1)), {}, status);
  controller = tThreadControllerFactory::create({1, this}, status);
}

tAccDetectionThread::~tAccDetectionThread() {
  if (controller) {
    isStopping = true;
    Status begun, posted, ended;  // a step that fails must not keep the others from being done
    withOwnStatus(begun, [](Status& own) { callQueue(accessoryQueue::beginStop, {}, {}, own); });
    withOwnStatus(posted, [](Status& own) { postEvent({.kind = accessoryQueue::stopThread}, own); });
    i32 signalled = 0;
    if (posted.isFatal()) wakeUp->release(signalled);
    tThreadControllerFactory::destroy(controller, ended);
  }
  if (!wakeUp) return;
  Status dropped;
  withOwnStatus(dropped, [](Status& own) { callQueue(accessoryQueue::unregisterWakeUpEvent, {}, {}, own); });
  syncClose(wakeUp);
}

void tAccDetectionThread::run() {
  for (u32 due = 1;; ++due) {  // events that were signalled, but not yet fetched
    i32 waited = 0;
    wakeUp->acquire(waited);
    Status status;
    for (; due > 0; --due) {
      if (isStopping) return;
      const auto event = guarded(status.code, [&] { return fetchEvent(status); });
      if (status.isFatal()) break;  // the next signal is a new chance
      if (!event.device.isZero()) handleEvent(event);
      if (event.kind == accessoryQueue::stopThread) return;
    }
    if (status.isFatal() && waited < 0) return;  // it would spin
  }
}

static const auto registration = registered<tAccDetectionThread>("nOSTRA100::tAccDetectionThread");

namespace {
bool hasEnded = false;  // with the process, in which other objects may still give back a device
struct tDetection {
  ~tDetection() { hasEnded = true; }
  std::mutex guard;  // the thread must never take it: whoever stops the thread holds it
  std::unique_ptr<tAccDetectionThread> thread;
};
// Made when it is first used, so it goes before everything that the thread needs when the component is unloaded.
tDetection& detection() {
  static tDetection only;
  return only;
}
}  // namespace

void addAccessoryDetectionDevice(const Guid& device, Status& status) {
  if (status.isFatal()) return;
  auto& [guard, thread] = detection();
  std::lock_guard lock(guard);
  if (!thread) {
    auto created = std::make_unique<tAccDetectionThread>();
    created->start(status);
    if (status.isFatal()) return;
    thread = std::move(created);
  }
  if (std::ranges::count(thread->devices, device)) return raise(status, {code::internalInconsistency});
  thread->devices.push_back(device);
}

void removeAccessoryDetectionDevice(const Guid& device, Status& status) {
  if (status.isFatal() || hasEnded) return;
  auto& [guard, thread] = detection();
  std::lock_guard lock(guard);
  if (!thread) return;
  std::erase(thread->devices, device);
  if (thread->devices.empty()) thread.reset();
}

void postDeviceInitialized(const Guid& device, Status& status) {
  postEvent({.kind = accessoryQueue::deviceInitialized, .device = device}, status);
}
}  // namespace nOSTRA100
