/*
 * Measures the grounds that the channels of a scanlist refer to, and keeps for each the correction
 * to add. A run collects the grounds, builds an internal task if the present one lacks any of
 * them, copies the converter speed from the scanlist and then measures. The offsets map ties these
 * stages together: its order is also the channel order of the task.
 */
#include "families/corvik/autoZeroStep.h"

#include <algorithm>
#include <numeric>

#include "qxmiox/attributes.h"
#include "qxmiox/transfer/scanlistAttribute.h"

namespace nOSTRAX100 {
constexpr f64 kHighestRate = 80, kDuration = 0.5;  // samples a second, seconds
constexpr u32 kFewestSamples = 2;

tCorvikAutoZeroCalStep::~tCorvikAutoZeroCalStep() {
  Status dropped;
  withdraw(dropped);
}

void tCorvikAutoZeroCalStep::enroll(Status& status) {
  // Withdrawing first keeps a second call from adding the step twice.
  withdraw(status);
  owner.addCalibrationStep(this, status);
  isEnrolled = status.isNotFatal();
}
void tCorvikAutoZeroCalStep::withdraw(Status& status) {
  // The flag is cleared before the call, so the destructor doesn't repeat a removal that failed.
  if (std::exchange(isEnrolled, false)) owner.removeCalibrationStep(this, status);
}

f64 tCorvikAutoZeroCalStep::getOffset(const Name& ground) const {
  const auto found = offsets.find(ground);
  return found == offsets.end() ? 0 : found->second;
}

void tCorvikAutoZeroCalStep::runCalibrationStep(nQXMAS100::iTask& context, Status& status) {
  std::map<Name, f64> grounds = collectGrounds(status);
  if (status.isFatal() || grounds.empty()) return;
  // Grounds no longer referred to don't force a new task and go on being measured. A single
  // unknown ground replaces both the task and the map.
  const bool isKnown =
      task.exists() && std::ranges::all_of(grounds, [this](const auto& one) { return offsets.contains(one.first); });
  if (!isKnown) create(std::move(grounds), status);
  copySpeed(status);
  measure(status);
  auto* state = dynamic_cast<nQXMAS100::iAttributeStateFacade*>(
      context.getInterface(nQXORB100::classOf<nQXMAS100::iAttributeStateFacade>(), status));
  if (!state) return void(status.mergeCode(code::wrongClass));
  state->setNotVerified(status);
}

std::map<Name, f64> tCorvikAutoZeroCalStep::collectGrounds(Status& status) const {
  std::map<Name, f64> grounds;
  for (u32 i = 0; i < scanlist.getNumberOfChannels() && status.isNotFatal(); ++i) {
    const Name ground =
        readAttribute<Name>(scanlist.getChannelAttribute(i, attribute::autoZeroReference, status), status);
    // A ground that is already there is ignored, so channels that share one have it measured once.
    if (!ground.empty()) grounds.emplace(ground, 0);
  }
  return grounds;
}

void tCorvikAutoZeroCalStep::create(std::map<Name, f64> grounds, Status& status) {
  if (status.isFatal()) return;
  offsets = std::move(grounds);
  Wide channels;
  for (const auto& [ground, offset] : offsets) {
    if (!channels.empty()) channels += u',';
    channels += device.name + u'/' + ground;
  }
  nQXMRL120::tDriverProxy driver(device.device, device.hostname, status);
  task.create(driver, {.channels = channels}, status);
  const tInterval& range = device.caps->input->frontEnd.reference;
  task.setChannel(attribute::inputMaximum, range.high.toDouble(), status);
  task.setChannel(attribute::inputMinimum, range.low.toDouble(), status);
  task.setChannel(attribute::autoZeroMode, value::none, status);
  // A half-configured task must not be reused by the next run. Its removal has a status of its
  // own, which keeps the first error.
  if (status.isFatal()) withOwnStatus(status, [this](Status& own) { task.destroy(own); });
}

void tCorvikAutoZeroCalStep::copySpeed(Status& status) {
  const auto get = [&]<class T>(i32 id, T) {
    return tPXIe_QVScanlistAttributeAccessor<T>(&scanlist, id, status).getValue(status);
  };
  const i32 mode = get(attribute::converterMode, i32{});
  // Kept in every mode, because measure looks up the conversion time by it.
  speedNumber = get(attribute::converterEntry, u32{});
  const u32 bypass = get(attribute::bypassCalibration, u32{});
  task.setChannel(attribute::converterMode, mode, status);
  if (mode == value::custom) task.setChannel(attribute::converterEntry, speedNumber, status);
  task.setChannel(attribute::bypassCalibration, bypass, status);
}

void tCorvikAutoZeroCalStep::measure(Status& status) {
  const auto* speed = device.caps->input->getEntryByNumber(speedNumber, status);
  if (status.isFatal()) return;
  // The grounds share the conversions: 60 a second for two grounds allow a rate of 30, which makes
  // 15 samples each in half a second. The divisor isn't 0, since a run without grounds ends
  // earlier.
  const f64 reachable = nOSTRALP100::kMasterTimebase / speed->conversionTicks / static_cast<f64>(offsets.size());
  const f64 rate = std::min(reachable, kHighestRate);
  const u32 samples = std::max(static_cast<u32>(rate * kDuration), kFewestSamples);
  task.setTiming(attribute::sampleTimingType, value::sampleClock, status);
  task.setTiming(attribute::sampleClockRate, rate, status);
  task.setTiming(attribute::sampleMode, value::finite, status);
  task.setTiming(attribute::samplesPerChannel, u64{samples}, status);
  constexpr f64 timeout = 10;  // seconds
  const std::vector<f64> volts = task.read(samples, timeout, status);
  if (status.isFatal()) return;
  auto first = volts.begin();
  for (auto& [ground, offset] : offsets) {
    // The samples come grouped by channel, in the order of the map. The mean is negated because
    // the offset gets added: 0.002 V at the ground gives -0.002.
    offset = -std::accumulate(first, first + samples, 0.0) / samples;
    first += samples;
  }
}
}  // namespace nOSTRAX100
