/*
 * Turns the few timing choices of a diagnostic stream into the fields of its record. The device
 * expert passes the signals' rate to fillRecord, which finds the code of the reference clock,
 * settles the rate and works out the number of samples. The rate is never chosen here: a user's
 * value can only confirm what the signals dictate. initialize must come first, as it ties the
 * attributes to the map.
 */
#include "qxmiox/ai/internal/streamTimingExpert.h"

#include "foundation/folding.h"

namespace nOSTRAX100 {
namespace {
constexpr i32 kAttributes[] = {attribute::sampleClockRate,
                               attribute::sampleTimingType,
                               attribute::sampleMode,
                               attribute::samplesPerChannel,
                               attribute::referenceClockSource,
                               attribute::retrigger,
                               attribute::referenceTriggerType,
                               attribute::pretriggerSamples,
                               attribute::inputSecondSize,
                               9554,
                               9555};

struct tClock {
  std::u16string_view source;
  i32 code;
};
// Two names share code 0, so the record does not tell them apart. A source that is not in this
// table is refused.
constexpr tClock kClocks[] = {{u"None", 0}, {u"OnboardClock", 0}, {u"PXIe_Clk100", 11}};
}  // namespace

void tInternalStreamTimingExpert::initialize(iTaskFacade* owner, nQXMHWCF100::tDeviceObjectRef,
                                             nQXMRU220::iTerminalUtilities&, const Guid&,
                                             const nOSTRALP100::tDeviceCaps&, Status& status) {
  map.initialize(owner, kAttributes);
  map.registerAttributes(status, rate, sampleTimingType, sampleMode, samplesPerChannel, referenceClockSource, retrigger,
                         referenceTriggerType, pretriggerSamples, secondSize, attribute9554, attribute9555);
}

f64 tInternalStreamTimingExpert::getMaximumSampleClockRate(Status& status) {
  raise(status, {code::notSupported});
  return 0;
}

void tInternalStreamTimingExpert::fillRecord(nOSTRA100::tInternalStreamBlock& record, f64 streamRate, Status& status) {
  const i32 clock = getClockCode(status);
  settleRate(streamRate, status);
  const u32 samples = getSampleCount(status);
  // Both fields are written after this check, so a failed choice cannot leave the record half
  // changed.
  if (status.isFatal()) return;
  record.clockSource = clock;
  record.samples = samples;
}

i32 tInternalStreamTimingExpert::getClockCode(Status& status) {
  const Name& source = read(referenceClockSource, status);
  for (const tClock& clock : kClocks) {
    if (compareFoldedWide(clock.source, source) == 0) return clock.code;
  }
  // The 0 below is also the code of a valid clock; only the status tells the two apart.
  raise(status, {code::attributeNotAvailable}, valueOf(referenceClockSource));
  return 0;
}

// A user's rate may differ by less than 1e-7. With signals at 1000, a wish of 1000.00000005 passes
// and is replaced by 1000, while 1000.001 raises valueOutOfRange and names 1000 as the one rate
// possible.
void tInternalStreamTimingExpert::settleRate(f64 streamRate, Status& status) {
  if (isUserSet(rate) && std::abs(rate.desired - streamRate) >= 1e-7) {
    raise(status, {code::valueOutOfRange}, discreteRangeItems(rate.id, rate.desired, std::vector{streamRate}));
  }
  if (status.isNotFatal()) rate.setValue(streamRate, status);
}

u32 tInternalStreamTimingExpert::getSampleCount(Status& status) {  // 0: until it is stopped
  const i32 mode = read(sampleMode, status);
  if (mode == value::continuous) return 0;
  if (mode != value::finite) raise(status, {code::attributeNotAvailable}, valueOf(sampleMode));
  const u64 samples = read(samplesPerChannel, status);
  // The attribute has 64 bits, the record's count 32. 4294967295 still passes; 4294967296 would be
  // cut to 0 by the cast and so turn a finite task into an endless one.
  if (samples > 0xFFFFFFFF) raise(status, {code::internalInconsistency}, valueOf(samplesPerChannel));
  return static_cast<u32>(samples);
}
}  // namespace nOSTRAX100
