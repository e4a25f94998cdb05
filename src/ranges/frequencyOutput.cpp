#include "ranges/frequencyOutput.h"

#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxtolk3ru/chip.h"
#include "ranges/shared.h"

using namespace ranges;

constexpr tRow frequencyChannel[] = {
    {665, oneOf<0.0>},
    {4464, oneOf<levelAsIs>},
    {4470, oneOf<0.5>},
    {4472, 20e6, between(0.0, 20e6)},
    {channelType, oneOf<counterOutput>},
    {6325, oneOf<10119>},
    {6357, oneOf<10373>},
    {6369, u""},
    {6438, u""},
};
constexpr tRangeTable initTOLK3FREQOUTChannelAttributeRanges{{frequencyChannel}};

constexpr tRow frequencyTiming[] = {
    {sampleMode, oneOf<continuous>},
    {samplesPerChannel, 1000ul},
    {sampleTimingType, oneOf<10451>},
};
constexpr tRangeTable initTOLK3FREQOUTShortTimingAttributeRanges{{frequencyTiming}};

constexpr tRow frequencyClock[] = {
    {referenceClockRate, 0.0, any},
    {referenceClockSource, u"None"},
    {referenceClock10MHzOutputTerminals, names},
};
constexpr tRangeTable initTOLK3FREQOUTTimingAttributeRanges{{frequencyTiming, frequencyClock}};

namespace nOSTRAX100 {
class tTOLK3FREQOUT_RVIInitializer : public nQXTOLK3X100::iFREQOUTRVIInitializer {
  static constexpr std::string_view source = "qxmiox/tolk3/rvi/tTOLK3FREQOUT_RVIInitializer";
  using Chip = const nQXTOLK3X100::tChipDescription*;

 public:
  void initializeDeviceRanges(Status&) override {}
  void initializeChannelRanges(Chip chip, iAttributeProvider& map, Status& status) override {
    if (!chip || !chip->names || !chip->names->frequencyOutput) return raise(status, {code::notFound, source});
    initTOLK3FREQOUTChannelAttributeRanges(map, status);
    initStringAttribute(map, 6369, widenString(chip->names->frequencyOutput).c_str(), status);
  }
  void initializeTimingRanges(Chip chip, iAttributeProvider& map, Status& status) override {
    if (!chip || !chip->caps) return raise(status, {code::notFound, source});
    const bool hasClock = chip->caps->hasReferenceClock;
    (hasClock ? initTOLK3FREQOUTTimingAttributeRanges : initTOLK3FREQOUTShortTimingAttributeRanges)(map, status);
  }
};

static const auto frequencyOutputClass =
    registered<tTOLK3FREQOUT_RVIInitializer>("nOSTRAX100::tTOLK3FREQOUT_RVIInitializer");
}  // namespace nOSTRAX100
