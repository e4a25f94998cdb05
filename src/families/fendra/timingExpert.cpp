// Timing of the module for position sensors. Its demodulator works at a rate that follows the excitation, so that the
// channels of a task can have different delays.
#include "families/fendra/excitationCodes.h"
#include "families/fendra/settings.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/dsa/filteringTimingExpert.h"

namespace nOSTRAX100 {
namespace {
constexpr f64 kSkewWindow = 1024;  // sample periods

class tFendraResamplingDSATimingExpert : public tFilteringDSATimingExpert {
 public:
  u32 getEngineMask(iPXIe_QVScanlist& channels, Status& status) override {
    const u32 first = isHardwareTimedSinglePoint(status) ? nOSTRA100::kSinglePointProcessors : 0;
    return getChannelMask(channels, status) << first;
  }

 protected:
  tDecimation computeDecimation(f64 baseRate) const override {
    return tDecimation::byOctaves(static_cast<u32>(std::max(0, std::ilogb(baseRate / rate.coerced))) + 2);
  }
  void computeFilterDelay(f64 baseRate, iFIRFilterTapSpecifier& taps, Status& status) override;
  tFilterDelay getFilterDelay(u32 channel) const override { return filterDelays[channel]; }
  u32 getResamplerMode(Status& status) override { return isHardwareTimedSinglePoint(status) ? 5 : 0; }
  f64 getSkewWindow() const override { return kSkewWindow / rate.coerced; }

 private:
  tFilterDelay computeChannelFilterDelay(u32 channel, f64 baseRate, iFIRFilterTapSpecifier& taps, Status& status);

  std::vector<tFilterDelay> filterDelays;  // of each channel
};

void tFendraResamplingDSATimingExpert::computeFilterDelay(f64 baseRate, iFIRFilterTapSpecifier& taps, Status& status) {
  filterDelay = {};
  filterDelays.assign(channelDelays.size(), {});
  if (isHardwareTimedSinglePoint(status)) return;
  for (u32 i = 0; i < filterDelays.size() && status.isNotFatal(); ++i) {
    filterDelays[i] = computeChannelFilterDelay(i, baseRate, taps, status);
  }
  // The engine takes back whole samples, which can be more than the filters hold: the longest delay may be negative.
  if (!filterDelays.empty()) filterDelay = *std::ranges::max_element(filterDelays, {}, &tFilterDelay::seconds);
}

tFilterDelay tFendraResamplingDSATimingExpert::computeChannelFilterDelay(u32 channel, f64 baseRate,
                                                                         iFIRFilterTapSpecifier& taps, Status& status) {
  constexpr u32 lastOrder = 34, order = 14;  // of the filters that halve the rate before the demodulator
  constexpr f64 demodulator = 97;            // samples
  const f64 excitation = readChannel<f64>(channel, attribute::excitationFrequency, status);
  const u32 halvings = nFendraCalToPrim::computeFrequencyClass(excitation, status);
  f64 demodulated = baseRate, sum = 0;
  for (u32 i = 1; i <= halvings; ++i, demodulated /= 2) sum += (i == halvings ? lastOrder : order) * 0.5 / demodulated;
  sum += demodulator / demodulated;

  const tFilterChain chain{.rate = rate.coerced,
                           .baseRate = demodulated,
                           .decimation = decimation,
                           .ratio = ratio,
                           .interpolators = halvings};
  tFilterDelay delay = nOSTRAX100::computeFilterDelay(chain, caps->dsa->input.fixedDelay, taps, status);
  delay.seconds += sum;
  return delay;
}

const auto registration = registered<tFendraResamplingDSATimingExpert>("nOSTRAX100::tFendraResamplingDSATimingExpert");
}  // namespace
}  // namespace nOSTRAX100
