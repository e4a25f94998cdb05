#pragma once
// Locks, events and threads.
#include "platform/qxmdbgu/status.h"

class iSyncObject {
 public:
  virtual ~iSyncObject() = default;
  virtual void acquire(i32& code) = 0;  // waits without limit
  virtual void release(i32& code) = 0;  // lock: gives it back; event: signals it
  virtual u64 getHandle() const = 0;    // events only; 0 for a lock
};
struct tSyncParameters {
  u32 kind = 1;  // {1} is a lock, {1, 3, 2} with a name an event
  u32 type = 0;
  u32 access = 0;
  const char* name = nullptr;
};
iSyncObject* syncOpen(const tSyncParameters& parameters, i32& code);  // null on failure
void syncClose(iSyncObject* object);                                  // null is allowed
void syncSignal(u64 handle);                                          // the kernel side's way to an event

class iThread {
 public:
  virtual ~iThread() = default;
  virtual void run() = 0;
};
class iThreadController {
 public:
  virtual ~iThreadController() = default;
  virtual void stop(Status&) = 0;  // returns only after run() has ended
};
struct tThreadParameters {
  u32 kind = 1;
  iThread* thread = nullptr;  // not owned
};
struct tThreadControllerFactory {  // the thread starts at once; destroy waits for it as well
  static iThreadController* create(const tThreadParameters& parameters, Status&);
  static void destroy(iThreadController* controller, Status&);
};
struct tThreadUtility {
  static void yield();
};
