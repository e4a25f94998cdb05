#pragma once
// A clean-up step on every way out of a scope. It runs with a status of its own, so it runs after an error, too.
#include "platform/qxmdbgu/status.h"

template <class F>
class AtExit {
 public:
  AtExit(Status& status, F step) : status(status), step(std::move(step)) {}
  AtExit(const AtExit&) = delete;
  ~AtExit() { withOwnStatus(status, step); }

 private:
  Status& status;
  F step;
};
