// Mezzik: four inputs for vibration sensors.
#include "families/mezzik/calibrationLoader.h"
#include "families/mezzik/ranges.h"
#include "families/mezzik/settings.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/excitedDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
namespace excitation = nOSTRALP100::excitation;

// What sets this family apart, in the form the shared templates expect. The channel expert and the
// topography take it as it is, and the device expert takes it through tMezzikDevice.
struct tMezzik {
  using Entry = nOSTRA100::tMezzikChannelEntry;
  using Loader = nOSTRA100::tMezzikCalibrationLoader;
  static constexpr f64 scalingFactor = 1.078;
  // The codes do not follow the current: 4, 10 and 20 mA are 0, 1 and 2, while no excitation is 3.
  // A zeroed code would therefore mean 4 mA, not off.
  static constexpr tExcitationCode excitationCodes[] = {{&excitation::none, 3},
                                                        {&excitation::milliamperes4, 0},
                                                        {&excitation::milliamperes10, 1},
                                                        {&excitation::milliamperes20, 2}};
  static constexpr auto internalTerminals = tInternalTerminals::sameSignal;
  static constexpr const tRangeTable& channelRanges = initMezzikChannelAttributeRanges;

  // Bridges the template's call to this loader, which wants the channel number and not the whole
  // entry. readOffset does the same.
  static u32 readGain(Loader& constants, u32 area, u32 range, const Entry& entry, Status& status) {
    return constants.getAIGainConstant(area, entry.channel, range, status);
  }
  static i32 readOffset(Loader& constants, u32 area, u32 range, const Entry& entry, Status& status) {
    return constants.getAIOffsetConstant(area, entry.channel, range, status);
  }
};
class tMezzikChannelExpert : public tExcitedChannelExpert<tMezzik> {};

// Inherits the channel traits and adds those of the device, so that both experts share one set of
// codes and constants.
struct tMezzikDevice : tMezzik {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tMezzikChannelExpert;
  using Settings = nOSTRA100::tMezzikChannelConfigSettings;
  static constexpr const tRangeTable &deviceRanges = initMezzikDeviceAttributeRanges,
                                     &timingRanges = initMezzikTimingAttributeRanges;
};
class tMezzikDeviceExpert : public tExcitedDeviceExpert<tMezzikDevice> {};

// Built at program start. The texts are the names under which the classes are asked for, so
// renaming a class does not allow changing its text. The settings record is registered here as
// well, for want of a source file of its own.
const nQXORB100::tClassImplementation registrations[]{
    registered<tMezzikChannelExpert>("nOSTRAX100::tMezzikChannelExpert"),
    registered<tMezzikDeviceExpert>("nOSTRAX100::tMezzikDeviceExpert"),
    registered<nOSTRA100::tMezzikChannelConfigSettings>("nOSTRA100::tMezzikChannelConfigSettings"),
    registered<tTopography<tMezzik, kEngineInputs>>("nMezzik::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
