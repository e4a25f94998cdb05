// The diagnostic stream of the module for position sensors: raw codes of the converters on both sides of each sensor,
// and of one more that looks at supplies and excitation currents.
#include "families/fendra/ranges.h"
#include "families/fendra/settings.h"
#include "foundation/channelIndex.h"
#include "foundation/folding.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/internal/streamChannelExpert.h"
#include "qxmiox/ai/internal/streamDeviceExpert.h"

namespace nOSTRAX100 {
namespace {
constexpr u32 kSelfTest = 8;  // index of that converter; of the others the even ones are on the primary side

// A signal by its name and the code that selects it on a converter; the same name can have another
// code on the other side.
struct tSignal {
  std::u16string_view name;
  u8 code;
};
// The external channel has to stay first: fillStreamEntry recognizes it by its place, not by its
// name.
constexpr tSignal kPrimary[] = {{u"_external_channel", 1}, {u"_exc", 2}, {u"_aignd_vs_aignd", 3}};
// _exc is 1 here but 2 on the primary side, so a code means something only together with the
// converter.
constexpr tSignal kSecondary[] = {
    {u"_external_channel", 0}, {u"_exc", 1}, {u"_aignd_vs_aignd", 2}, {u"_gnd_vs_gnd", 3}};
constexpr tSignal kSelfTests[] = {{u"_SelfTestPos15V", 0},         {u"_SelfTestPos3_75VWrtNeg15V", 1},
                                  {u"_SelfTestPos8V", 2},          {u"_SelfTestPos3_75VWrtNeg8V", 3},
                                  {u"_SelfTestRef5V", 4},          {u"_SelfTestPos5_3VA", 5},
                                  {u"_SelfTestDac0_5VRef", 6},     {u"_SelfTestDac1_5VRef", 7},
                                  {u"_SelfTestVcmBuf", 8},         {u"_SelfTestGnd", 9},
                                  {u"_SelfTestPos3_3V_Clk", 10},   {u"_SelfTestPos3_3V_Io", 11},
                                  {u"_SelfTestPos2_5V", 12},       {u"_SelfTestPos1_8V", 13},
                                  {u"_SelfTestPos1_2V", 14},       {u"_SelfTestPos1_0V", 15},
                                  {u"_CurrentSenseCh0ExPos", 100}, {u"_CurrentSenseCh0ExNeg", 101},
                                  {u"_CurrentSenseCh1ExPos", 102}, {u"_CurrentSenseCh1ExNeg", 103},
                                  {u"_CurrentSenseCh2ExPos", 104}, {u"_CurrentSenseCh2ExNeg", 105},
                                  {u"_CurrentSenseCh3ExPos", 106}, {u"_CurrentSenseCh3ExNeg", 107}};

// The self test is looked for first, because 8 is even and would otherwise get the primary
// signals.
std::span<const tSignal> signalsOf(u32 index) {
  if (index == kSelfTest) return kSelfTests;
  if (index % 2) return kSecondary;
  return kPrimary;
}

class tFendraRawInternalTimingExpert : public tInternalStreamTimingExpert {};

class tFendraRawInternalChannelExpert : public tInternalStreamChannelExpert {
 public:
  // Has to agree with the only sampleClockRate that the timing ranges allow.
  f64 getStreamRate() const override { return 195312.5; }
  void fillStreamEntry(nOSTRA100::tInternalChannelEntry& entry, Status& status) override;
  bool isSpecial(Status& status) { return read(specialChannel, status) != 0; }

 private:
  void registerAttributes(Status& status) override {
    map.registerAttributes(status, sense, specialChannel);
    initFendraRawInternalChannelAttributeRanges(map, status);
  }
  // The same step as kStep in excitationCodes.cpp, 11.99696445 / 2^23 volts.
  f64 getCodeWeight(Status&) override { return 1.4301496089e-6; }

  tAttributeEnum<nQXVDXA100::tSense> sense{attribute::sense};
  tAttribute<u32> specialChannel{attribute::specialChannel};
};

// Finds the converter of the channel, then looks the wanted source up among the signals of that
// converter. The entry is written only after a match, so an error leaves it as it was.
void tFendraRawInternalChannelExpert::fillStreamEntry(nOSTRA100::tInternalChannelEntry& entry, Status& status) {
  const nOSTRALP100::tChannelCaps* converter = getSignal(status);
  // Without a converter the index is 0, which keeps the null pointer from being read.
  const u32 index = converter ? getDenseChannelIndex(converter->hardware, status) : 0;
  const Name& wanted = read(source, status);
  if (status.isFatal()) return;
  const std::span<const tSignal> signals = signalsOf(index);
  const auto found =
      std::ranges::find_if(signals, [&](const tSignal& signal) { return compareFoldedWide(signal.name, wanted) == 0; });
  // The ranges accept every internal name whatever the converter, so a mismatch shows only here:
  // _gnd_vs_gnd on converter 2 is refused, on converter 3 it gives code 3.
  if (found == signals.end()) return raise(status, {code::attributeNotAvailable}, valueOf(source));
  entry.signal = static_cast<u8>(index);
  entry.setting = found->code;
  // Compares addresses, which tells the primary table from the others. With sense set, converter 2
  // gets 0 instead of 1 for _external_channel; the secondary side has 0 either way.
  const bool isOutside = signals.data() == kPrimary && found == signals.begin();
  if (isOutside && read(sense, status) == value::senseSet) entry.setting = 0;
  entry.source = entry.subIndex = 0;
}

struct tFendraRawInternal {
  struct Base : tInternalStreamBaseDeviceExpert {
    // The name has to be the one under which the timing expert is registered below.
    Base() : tInternalStreamBaseDeviceExpert(33, "nOSTRAX100::tFendraRawInternalTimingExpert") {}
  };
  using Channel = tFendraRawInternalChannelExpert;
  using Settings = nOSTRA100::tFendraRawInternalStreamSettings;
  static constexpr std::string_view supervisor = "nOSTRA100::tFendraRawInternalStreamSupervisor";
  static constexpr const tRangeTable &deviceRanges = initFendraRawInternalDeviceAttributeRanges,
                                     &timingRanges = initFendraRawInternalTimingAttributeRanges;
};
class tFendraRawInternalDeviceExpert : public tInternalStreamDeviceExpert<tFendraRawInternal> {
  bool fillChannels(Status& status) override {
    // Set before the base fills the channels, and for the task as a whole: one special channel is
    // enough, and an empty scanlist gives false.
    channelInterface.record.hasSpecialChannel =
        std::ranges::any_of(scanlist, [&](const auto& channel) { return channel->isSpecial(status); });
    return tInternalStreamDeviceExpert<tFendraRawInternal>::fillChannels(status);
  }
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tFendraRawInternalTimingExpert>("nOSTRAX100::tFendraRawInternalTimingExpert"),
    registered<tFendraRawInternalChannelExpert>("nOSTRAX100::tFendraRawInternalChannelExpert"),
    registered<tFendraRawInternalDeviceExpert>("nOSTRAX100::tFendraRawInternalDeviceExpert"),
    registered<nOSTRA100::tFendraRawInternalStreamSettings>("nOSTRA100::tFendraRawInternalStreamSettings"),
};
}  // namespace
}  // namespace nOSTRAX100
