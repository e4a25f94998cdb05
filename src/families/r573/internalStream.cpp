// The diagnostic stream of the R573 and R574: read-backs of the outputs, and the vectors that the control of the
// outputs computes. A name ends in the converter at whose rate its signal runs.
#include "families/r573/ranges.h"
#include "families/r573/settings.h"
#include "foundation/folding.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/internal/streamChannelExpert.h"
#include "qxmiox/ai/internal/streamDeviceExpert.h"

namespace nOSTRAX100 {
namespace {
constexpr f64 kInputRate = 253906.25, kOutputRate = 1e6;  // signals a second
constexpr u8 kFirstChannelSource = 4, kOtherSource = 12;
constexpr u32 kCommonSignals = 4;  // not of one of the channels

class tPXIe_R573InternalTimingExpert : public tInternalStreamTimingExpert {};

class tPXIe_R573InternalChannelExpert : public tInternalStreamChannelExpert {
 public:
  // The rate follows from the name alone: InternalReadBackAo0_ADC_Rate runs at 253906.25 signals a
  // second, and a name without ADC_Rate at 1e6. A new signal therefore needs the right ending.
  f64 getStreamRate() const override { return contains(u"ADC_Rate") ? kInputRate : kOutputRate; }
  void fillStreamEntry(nOSTRA100::tInternalChannelEntry& entry, Status& status) override;

 private:
  void registerAttributes(Status& status) override {
    map.registerAttribute(attribute12753, status);
    initR573InternalChannelAttributeRanges(map, status);
  }
  // Splits the span of the channel's limits into 2^24 codes: -10 to 10 gives 20 / 16777216, about
  // 1.19e-6 per code.
  f64 getCodeWeight(Status& status) override { return std::ldexp(read(maximum, status) - read(minimum, status), -24); }
  bool contains(std::u16string_view part) const { return findFoldedWide(getPhysicalName(), part) >= 0; }

  // Goes unchanged into word2 of the stream entry. The calibration of the output delays sets it to
  // 1 by its number.
  tAttribute<u32> attribute12753{12753};
};

// Translates a channel into its place in the stream. Without a signal the entry is left as it was.
void tPXIe_R573InternalChannelExpert::fillStreamEntry(nOSTRA100::tInternalChannelEntry& entry, Status& status) {
  const nOSTRALP100::tChannelCaps* signal = getSignal(status);
  if (!signal) return;
  const auto& signals = caps->connector.internals;  // the same signal of both channels has one place
  // Finds the first signal with the same hardware number, so signals of the two channels that
  // share a number also share an index.
  const auto place = std::ranges::find(signals, signal->hardware, &nOSTRALP100::tChannelCaps::hardware);
  entry.signal = static_cast<u8>(place - signals.begin());
  entry.word2 = read(attribute12753, status);
  // Signals that belong to no channel take the same source as those of the second channel, since
  // only the name part Channel0 is tested.
  entry.source = contains(u"Channel0") ? kFirstChannelSource : kOtherSource;
  // Counts from the end of the common signals: place 6 with hardware number 6 gives 2. Places up
  // to 4 give 0.
  entry.subIndex = entry.signal > kCommonSignals ? static_cast<u8>(signal->hardware - kCommonSignals) : 0;
}

struct tR573Internal {
  struct Base : tInternalStreamBaseDeviceExpert {
    // The name has to equal the one under which the timing class is registered below.
    Base() : tInternalStreamBaseDeviceExpert(5, "nOSTRAX100::tPXIe_R573InternalTimingExpert") {}
    const tControlOrder& getControlOrder() override {  // the transfer ends with the runtime
      // Replaces only the uncommit sequence, which here consists of the channels' step alone;
      // commit, start and stop are taken over from the base.
      static constexpr tControlStep uncommitting[] = {{tControlStep::channels, action::uncommit}};
      // Both are static because a reference to own is returned, and common is declared first
      // because own is built from it.
      static const tControlOrder common = tInternalStreamBaseDeviceExpert::getControlOrder(),
                                 own{common.commit, common.start, common.stop, uncommitting};
      return own;
    }
  };
  using Channel = tPXIe_R573InternalChannelExpert;
  using Settings = nOSTRA100::tPXIe_R573InternalStreamSettings;
  static constexpr std::string_view supervisor = "nOSTRA100::tPXIe_R573InternalStreamSupervisor";
  static constexpr const tRangeTable &deviceRanges = initR573InternalDeviceAttributeRanges,
                                     &timingRanges = initR573InternalTimingAttributeRanges;
};
class tPXIe_R573InternalDeviceExpert : public tInternalStreamDeviceExpert<tR573Internal> {};

// Ties each class to the name by which it is created, so a renamed class needs its string changed
// here and wherever else it is quoted.
const nQXORB100::tClassImplementation registrations[]{
    registered<tPXIe_R573InternalTimingExpert>("nOSTRAX100::tPXIe_R573InternalTimingExpert"),
    registered<tPXIe_R573InternalChannelExpert>("nOSTRAX100::tPXIe_R573InternalChannelExpert"),
    registered<tPXIe_R573InternalDeviceExpert>("nOSTRAX100::tPXIe_R573InternalDeviceExpert"),
    registered<nOSTRA100::tPXIe_R573InternalStreamSettings>("nOSTRA100::tPXIe_R573InternalStreamSettings"),
};
}  // namespace
}  // namespace nOSTRAX100
