// The two generator outputs: what they have beside other delta-sigma outputs.
#include "families/zaphel/calibrationLoader.h"
#include "families/zaphel/ranges.h"
#include "families/zaphel/settings.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ao/dsa/outputChannelExpert.h"
#include "qxmiox/ao/dsa/outputFamilyExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tZaphelAOTimingExpert";

class tZaphelChannelExpert : public tResamplingDSABaseAOChannelExpert {
 protected:
  void registerAttributes(Status& status) override { initZaphelAOChannelAttributeRanges(map, status); }
};

class tZaphelAOTimingExpert : public tResamplingDSABaseAOTimingExpert {
 protected:
  f64 getFixedAnalogDelay() const override { return 7.68794e-6; }
  u32 getUpdateRateDelay(f64 rate, u32 isExtended, Status& status) override {
    static constexpr tUpdateRateDelay delays[] = {{5000, 64},  {10000, 66}, {14000, 68}, {19000, 70}, {24000, 72},
                                                  {29000, 74}, {35000, 76}, {39000, 78}, {44000, 80}, {51200, 83}};
    constexpr f64 lowestRate = 100;
    if (status.isFatal()) return 0;
    if (rate < lowestRate) return delays[1].samples;
    for (const tUpdateRateDelay& one : delays)
      if (rate <= one.rate) return one.samples;
    if (isExtended) return static_cast<u32>(rate * 0.0004 + 62);
    raise(status, {code::outsideTable, kSource, 62});
    return 0;
  }
};

struct tZaphelOutputs {
  using Base = tResamplingDSABaseAODeviceExpert;
  using Channel = tZaphelChannelExpert;
  using Settings = nOSTRA100::tZaphelChannelConfigSettings;
  using Loader = nOSTRA100::tZaphelCalibrationLoader;
  static constexpr bool readsStore = true;
  static constexpr const tRangeTable &deviceRanges = initZaphelAODeviceAttributeRanges,
                                     &timingRanges = initZaphelAOTimingAttributeRanges;
  static constexpr tCondition conditions[] = {
      {.flag = 12420, .list = 12421}, {.flag = 10728, .list = 10729}, {.flag = 12475, .list = 12476}};
};

class tZaphelDeviceExpert : public tOutputFamilyExpert<tZaphelOutputs> {
 public:
  f64 getChannelDelay(u32 channel, i32 terminalConfiguration, u16 rangeCode) override {
    Status dropped;
    if (isSimulated()) return 0;
    return loader.getPhaseOffsetConstant(value::selfCalibrationArea, channel, terminalConfiguration, rangeCode,
                                         dropped);
  }
};

static const nQXORB100::tClassImplementation registrations[]{
    registered<tZaphelDeviceExpert>("nOSTRAX100::tZaphelDeviceExpert"),
    registered<tZaphelChannelExpert>("nOSTRAX100::tZaphelChannelExpert"),
    registered<tZaphelAOTimingExpert>("nOSTRAX100::tZaphelAOTimingExpert"),
    registered<nOSTRA100::tZaphelChannelConfigSettings>("nOSTRA100::tZaphelChannelConfigSettings"),
    registered<tTopography<tZaphelOutputs, kEngineOutputs>>("nZaphel::tTopography"),
};
}  // namespace nOSTRAX100
