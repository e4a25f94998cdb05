#include "families/orlin/calibrator.h"

#include <algorithm>
#include <cmath>

#include "platform/qxmdbgu/errors.h"
#include "qxmior/cal/channelStatistics.h"
#include "qxmior/cal/deviceChannels.h"

namespace nOSTRA100 {
namespace {
constexpr f64 kRates[] = {12850, 25600, 102400};  // samples a second, one for each rate point of the constants
// Two give the gain, the third one the offset.
constexpr i32 kSignals[] = {calibrationPoint::high, calibrationPoint::low, calibrationPoint::zero};
constexpr f64 kLowestGain = 0.991, kHighestGain = 1.009;
constexpr f64 kLargestOffset = 0.00124, kTolerance = 1e-7;  // volts; volts a volt
constexpr u32 kSamples = 10000;
constexpr f64 kTimeout = 2;  // seconds
}  // namespace

tOrlinCalibrator::tOrlinCalibrator(nQXMRL120::tDriverProxy& driver, const nOSTRALP100::tDeviceCaps& caps,
                                   tOrlinCalibrationLoader& loader)
    : driver(driver), loader(loader) {
  std::ranges::copy_if(kRates, std::back_inserter(rates), [&](f64 rate) { return rate <= caps.dsa->maximumRate; });
}

bool tOrlinCalibrator::isReadyToCommit(Status& status) const {
  const auto taken = static_cast<u32>(std::ranges::count_if(signals, [](const auto& one) { return one.has_value(); }));
  if (taken != 0 && taken < signals.size()) setCalibrationStepStatus(taken, signals.size(), {}, status);
  if (taken == signals.size() && !isWritten) raise(status, {code::calibrationFailed});
  return status.isNotFatal();
}

void tOrlinCalibrator::beginExcitation(const Wide& list, const std::vector<u32>& numbers, f64 wanted, Status& status) {
  if (!isReadyToCommit(status)) return;
  signals = {};
  isWritten = false;
  channels.clear();
  createTask(list, wanted, status);
  if (status.isFatal()) return;
  task->verify(status);
  volts = task.getChannel<f64>(attribute::excitationValue, status);
  excitation = tOrlinCalibrationLoader::getExcitationIndex(volts, status);
  const f64 highest = task.getChannel<f64>(attribute::inputRangeHigh, status);
  codeWeight = std::ldexp(highest - task.getChannel<f64>(attribute::inputRangeLow, status), -24);
  if (status.isNotFatal()) task->commit(status);  // the bridges get their excitation
  if (status.isNotFatal()) channels = numbers;
}

void tOrlinCalibrator::createTask(const Wide& list, f64 wanted, Status& status) {
  task.create(driver,
              {.channels = list, .measurement = value::voltageWithExcitation, .rate = 25600, .samples = kSamples},
              status);
  task.setChannel(attribute::bypassCalibration, u32{1}, status);
  task.setChannel(attribute::autoZeroMode, value::none, status);
  task.setChannel(attribute::bridgeConfiguration, value::fullBridge, status);
  task.setChannel(attribute::excitationValue, wanted, status);
  task.setChannel(attribute::shuntCalibrationEnable, u32{0}, status);
  task.setChannel(attribute::excitationSource, value::internal, status);
  task.setChannel(attribute::excitedMeasurement, u32{1}, status);
}

void tOrlinCalibrator::measureSignal(i32 signal, f64 ratio, Status& status) {
  const auto place = static_cast<std::size_t>(std::ranges::find(kSignals, signal) - kSignals);
  if (channels.empty() || isWritten || !std::isfinite(ratio)) raise(status, {code::calibrationFailed});
  if (place == signals.size()) raise(status, {code::selectorOutOfRange});
  if (status.isNotFatal() && signals[place]) raise(status, {code::calibrationFailed});
  tSignal measured{.ratio = ratio};
  for (const f64 rate : rates) {
    task.setTiming(attribute::sampleClockRate, rate, status);
    const std::vector<f64> samples = task.read(kSamples, kTimeout, status);
    if (status.isFatal()) return;
    measured.means.push_back(computeChannelMeans(samples, task.getChannelCount(), status));
  }
  if (status.isFatal()) return;
  signals[place] = std::move(measured);
  if (std::ranges::all_of(signals, [](const auto& one) { return one.has_value(); })) writeConstants(status);
}

void tOrlinCalibrator::writeConstants(Status& status) {
  const auto& [first, second, third] = signals;
  for (u32 point = 0; point < rates.size(); ++point) {
    for (u32 i = 0; i < channels.size(); ++i) {
      const f64 difference = first->means[point][i] - second->means[point][i];
      if (difference == 0) raise(status, {code::adjustmentFailed});
      const f64 gain = (first->ratio - second->ratio) / difference;
      const f64 offset = third->ratio - third->means[point][i] * gain;
      const bool isGood = kLowestGain <= gain && gain <= kHighestGain &&
                          std::abs(offset) - kLargestOffset / volts < kTolerance;  // a quotient may be no number
      if (!isGood) raise(status, {code::calibrationFailed});
      if (status.isFatal()) return;
      loader.setAIGainConstant(static_cast<f32>(gain), channels[i], excitation, point, status);
      loader.setAIOffsetConstant(static_cast<i32>(offset / (gain * codeWeight)), channels[i], excitation, point,
                                 status);
    }
  }
  isWritten = status.isNotFatal();
}
}  // namespace nOSTRA100
