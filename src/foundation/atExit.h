#pragma once
// A clean-up step on every way out of a scope. It runs with a status of its own, so it runs after an error, too.
#include "platform/qxmdbgu/status.h"

// Running out of memory is an error of the step: destructors take such steps, and nothing may leave them.
template <class F>
void cleanUp(Status& status, F&& step) {
  nQXMDBG100::withOwnStatus(status, [&](Status& own) { nQXORB100::guarded(own.code, [&] { step(own); }); });
}

template <class F>
class AtExit {
 public:
  AtExit(Status& status, F step) : status(status), step(std::move(step)) {}
  AtExit(const AtExit&) = delete;
  ~AtExit() { cleanUp(status, step); }

 private:
  Status& status;
  F step;
};
