#include "families/corvik/settings.h"

#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tCorvikChannelInterfaceSettings>("nOSTRA100::tCorvikChannelInterfaceSettings"),
};

i32 translateTimingMode(i32 mode, Status& status) {
  if (mode >= 5 && mode <= 11) return mode - 3;
  raise(status, {code::internalInconsistency, "timingModeEnumTranslators"});
  return 2;
}
}  // namespace nOSTRA100
