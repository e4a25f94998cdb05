#include "platform/qxvdxfu/tokens.h"

#include <set>

#include "platform/names.h"

namespace nQXMSAI100 {
namespace {
std::mutex guard;
std::set<u32> tokens;
u32 latest = 0;
}  // namespace

u32 tTokenManager::addPointer(nQXCAL100::iCalibrationManager*, Status& status) {
  if (status.isFatal()) return 0;
  std::lock_guard lock(guard);
  do ++latest;
  while (latest == 0 || !tokens.insert(latest).second);
  return latest;
}

void tTokenManager::deleteToken(u32 token, Status& status) {  // a session closes with whatever status its caller has
  std::lock_guard lock(guard);
  if (tokens.erase(token) == 0) status.mergeCode(code::notFound);
}
}  // namespace nQXMSAI100
