// The inputs of the R573 and R574, for vibration sensors.
#include "families/r573/calibrationLoader.h"
#include "families/r573/ranges.h"
#include "families/r573/settings.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/excitedDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
namespace excitation = nOSTRALP100::excitation;

struct tR573 {
  using Entry = nOSTRA100::tPXIe_R573AIChannelEntry;
  using Loader = nOSTRA100::tPXIe_R573CalibrationLoader;
  static constexpr f64 scalingFactor = 1.25;
  static constexpr tExcitationCode excitationCodes[] = {{&excitation::none, 0},
                                                        {&excitation::milliamperes4, 1},
                                                        {&excitation::milliamperes10, 2},
                                                        {&excitation::milliamperes20, 3}};
  static constexpr auto internalTerminals = tInternalTerminals::allOrNone;
  static constexpr const tRangeTable& channelRanges = initR573AIChannelAttributeRanges;

  static u32 readGain(Loader& constants, u32 area, u32 range, const Entry& entry, Status& status) {
    return constants.getAIGainConstant(area, entry.channel, range, static_cast<u32>(entry.terminalConfiguration),
                                       status);
  }
  static i32 readOffset(Loader& constants, u32 area, u32 range, const Entry& entry, Status& status) {
    return constants.getAIOffsetConstant(area, entry.channel, range, static_cast<u32>(entry.terminalConfiguration),
                                         entry.acCoupled ? value::ac : value::dc, status);
  }
};
class tPXIe_R573AIChannelExpert : public tExcitedChannelExpert<tR573> {};

struct tR573Device : tR573 {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tPXIe_R573AIChannelExpert;
  using Settings = nOSTRA100::tPXIe_R573AIChannelConfigSettings;
  static constexpr bool readsStore = true;
  static constexpr const tRangeTable &deviceRanges = initR573AIDeviceAttributeRanges,
                                     &timingRanges = initR573AITimingAttributeRanges;
};

constexpr tCondition kConditions[] = {{.list = 12741}, {.list = 12742}, {.list = 12743}, {.list = 12744},
                                      {.list = 12745}, {.list = 12746}, {.list = 12747}};
class tPXIe_R573AIDeviceExpert : public tExcitedDeviceExpert<tR573Device> {
 public:
  tPXIe_R573AIDeviceExpert() { conditions.add(kConditions); }
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tPXIe_R573AIChannelExpert>("nOSTRAX100::tPXIe_R573AIChannelExpert"),
    registered<tPXIe_R573AIDeviceExpert>("nOSTRAX100::tPXIe_R573AIDeviceExpert"),
    registered<nOSTRA100::tPXIe_R573AIChannelConfigSettings>("nOSTRA100::tPXIe_R573AIChannelConfigSettings"),
    registered<tTopography<tR573, kEngineInputsAndOutputs>>("nPXIe_R573::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
