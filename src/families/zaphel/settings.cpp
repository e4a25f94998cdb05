#include "families/zaphel/settings.h"

#include "platform/qxmdbgu/create.h"

namespace nOSTRA100 {
static const nQXORB100::tClassImplementation registrations[]{
    registered<tZaphelChannelConfigSettings>("nOSTRA100::tZaphelChannelConfigSettings"),
    registered<tZaphelCalAITimingEngineSettings>("nOSTRA100::tZaphelCalAITimingEngineSettings"),
};
}  // namespace nOSTRA100
