#include "foundation/packageEntry.h"

#include "foundation/logPrefix.h"
#include "platform/os/library.h"
#include "platform/qxpalu/log.h"

namespace {
enum eReason : u32 { processDetach, processAttach, threadAttach, threadDetach };
constexpr i32 kErrorSeverity = 10;
constexpr u32 kThreadComes = 4, kThreadGoes = 5;

struct tStage {
  u32 begin, end;  // package events, and what the callback gets
  bool isReached = false;
};
std::array<tStage, 2> stages{{{0, 1}, {2, 3}}};
std::array<char, 260> fileName;  // of this library, once it failed to load

void reportEvent(u32 event) {
  pkgModulePackageEventLog(event, "dedoza.dll", "built with " __VERSION__, "ssMain", moduleCallback);
}

i32 refuse(const char* reason, i32 status) {
  _palLogEvent("sspkg32u", logPrefix().c_str(), kErrorSeverity, "", "DllMain(%s) of %s failed with status %d\n", reason,
               fileName.data(), status);
  return 0;
}

i32 attach() {
  for (tStage& stage : stages) stage.isReached = false;
  for (tStage& stage : stages) {
    reportEvent(stage.begin);
    if (const i32 status = moduleCallback(stage.begin); status < 0) {
      const std::string name = os::moduleFileName(&stages);
      std::snprintf(fileName.data(), fileName.size(), "%s", name.empty() ? "Unknown" : name.c_str());
      return refuse("DLL_PROCESS_ATTACH", status);
    }
    stage.isReached = true;
  }
  return 1;
}

void detach() {
  for (auto stage = stages.rbegin(); stage != stages.rend(); ++stage) {
    if (!std::exchange(stage->isReached, false)) continue;
    moduleCallback(stage->end);
    reportEvent(stage->end);
  }
}
}  // namespace

extern "C" i32 DllMain(void*, u32 reason, void*) {
  switch (reason) {
    case processAttach:
      return attach();
    case processDetach:
      detach();
      return 1;
    case threadAttach: {
      const i32 status = moduleCallback(kThreadComes);
      return status < 0 ? refuse("DLL_THREAD_ATTACH", status) : 1;
    }
    case threadDetach:
      moduleCallback(kThreadGoes);
      return 1;
    default:
      return 1;
  }
}
