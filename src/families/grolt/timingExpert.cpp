// Timing of the bridge module.
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/filteringTimingExpert.h"

namespace nOSTRAX100 {
class tGroltResamplingDSATimingExpert : public tFilteringDSATimingExpert {
 public:
  void fillResamplerSettings(nOSTRA100::tChannelGroupEntry& entry, Status& status) override {
    tFilteringDSATimingExpert::fillResamplerSettings(entry, status);
    entry.key = isHardwareTimedSinglePoint(status);
  }
};

static const auto registration =
    registered<tGroltResamplingDSATimingExpert>("nOSTRAX100::tGroltResamplingDSATimingExpert");
}  // namespace nOSTRAX100
