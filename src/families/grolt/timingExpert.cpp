// Timing of the bridge module.
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/filteringTimingExpert.h"

namespace nOSTRAX100 {
class tGroltResamplingDSATimingExpert : public tFilteringDSATimingExpert {
 public:
  // The channels share a processor for buffered samples, and one for single points.
  u32 getEngineMask(iPXIe_QVScanlist&, Status& status) override { return isHardwareTimedSinglePoint(status) ? 2 : 1; }
  void fillResamplerSettings(nOSTRA100::tChannelGroupEntry& entry, Status& status) override {
    tFilteringDSATimingExpert::fillResamplerSettings(entry, status);
    entry.key = isHardwareTimedSinglePoint(status);
  }
};

static const auto registration =
    registered<tGroltResamplingDSATimingExpert>("nOSTRAX100::tGroltResamplingDSATimingExpert");
}  // namespace nOSTRAX100
