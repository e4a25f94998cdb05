// Timing of the 32-channel modules. The engine wants the cold junction in a list of its own.
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/filteringTimingExpert.h"

namespace nOSTRAX100 {
class tLumikResamplingDSATimingExpert : public tFilteringDSATimingExpert {
 public:
  u32 getEngineMask(iPXIe_QVScanlist&, Status&) override { return 0xFFFFFFFF; }

 protected:
  void fillTimingEngineSettings(iPXIe_QVBaseDeviceExpertAccessor& device, Status& status) override {
    tFilteringDSATimingExpert::fillTimingEngineSettings(device, status);
    auto& engine = engineSettings.record.timing.engine;
    const size_t all = engine.channels.size();
    std::erase_if(engine.channels, [](u32 channel) { return channel >= 32; });
    engine.firstList.assign(all - engine.channels.size(), 0);
  }
};

static const auto registration =
    registered<tLumikResamplingDSATimingExpert>("nOSTRAX100::tLumikResamplingDSATimingExpert");
}  // namespace nOSTRAX100
