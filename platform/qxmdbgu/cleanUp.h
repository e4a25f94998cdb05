#pragma once
// A step that is done whatever happened before. Running out of memory is an error of the step: destructors take such
// steps, and nothing may leave them.
#include "platform/qxmdbgu/status.h"

template <class F>
void cleanUp(Status& status, F&& step) {
  nQXMDBG100::withOwnStatus(status, [&](Status& own) { nQXORB100::guarded(own.code, [&] { step(own); }); });
}
