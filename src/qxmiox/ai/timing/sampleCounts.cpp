/*
 * Checks whether the sample counts of a finite task fit the counters of the timing engine, which
 * count separately before and after a reference trigger. checkSampleCounts tests the ranges first
 * and then passes on to checkPostTriggerSamples, which can also be called alone. A failed range
 * check does not end the function, so the later ones still run.
 */
#include "qxmiox/ai/timing/sampleCounts.h"

#include "foundation/reportItems.h"

namespace nOSTRAX100 {
using namespace attribute;
constexpr auto& kSource = tSampleCountErrors::kSource;

static auto pretriggerItems(const tSampleCounts& counts) {
  return attributeItems(pretriggerSamples, counts.pretrigger);
}
static auto sampleItems(const tSampleCounts& counts) { return attributeItems(samplesPerChannel, counts.samples); }

void checkSampleCounts(const tSampleCounts& counts, Status& status, const tSampleCountErrors& errors) {
  const auto checkRange = [&](bool isValid, u64 highest, const tError& error) {
    if (isValid) return;
    raise(status, error, continuousRangeItems(samplesPerChannel, counts.samples, u64{kFewestSamples}, highest));
  };
  u64 highest = kMostSamples;
  if (counts.hasReferenceTrigger) {
    // Widened before adding, since the sum of two 32-bit counts could wrap.
    const u64 before = u64{counts.pretrigger} + counts.shift;
    checkRange(counts.pretrigger >= kFewestSamples && before <= kMostSamples, highest - counts.shift,
               errors.pretriggerTooLong);
    // With a reference trigger both counters add up, so the limit rises from 4294967295 to
    // 8589934590.
    highest += kMostSamples;
  }
  checkRange(counts.samples >= kFewestSamples && counts.samples <= highest, highest, errors.outOfRange);
  checkPostTriggerSamples(counts, status, errors);
}

void checkPostTriggerSamples(const tSampleCounts& counts, Status& status, const tSampleCountErrors& errors) {
  const u64 before = u64{counts.pretrigger} + counts.shift;
  // Must come before the subtraction below, which would wrap for fewer samples. With 100
  // pretrigger samples and a shift of 10, at least 112 are needed.
  if (counts.samples < before + kFewestSamples) {
    return raise(status, errors.tooFewAfterTrigger, pretriggerItems(counts), sampleItems(counts),
                 item(report::minimumSamples, u64{kFewestSamples} + counts.shift));
  }
  if (counts.samples - before <= kMostSamples) return;
  if (counts.pretrigger) {
    return raise(status, {code::tooManySamplesWithPretrigger, kSource}, pretriggerItems(counts),
                 item(report::maximumSamples, kMostSamples), sampleItems(counts),
                 item(report::maximum, u64{kMostSamples} + counts.pretrigger));
  }
  raise(status, {code::tooManyPostTriggerSamples, kSource}, sampleItems(counts), item(report::maximum, kMostSamples));
}

void checkRetrigger(const tAttribute<i32>& startTriggerType, tAttribute<i32>& sampleMode, tAttribute<u32>& retrigger,
                    Status& status) {
  if (!read(retrigger, status)) return;
  const bool hasTrigger = startTriggerType.coerced != value::none;
  if (hasTrigger && read(sampleMode, status) == value::finite) return;
  // Names the setting that stands in the way: the missing trigger first, then a mode that is not
  // finite.
  const tAttribute<i32>& obstacle = hasTrigger ? sampleMode : startTriggerType;
  raise(status, {code::valueOutOfRange, kSource}, header(report::header304),
        relatedItems(obstacle.id, obstacle.coerced), newline, relatedItems(retrigger.id, retrigger.coerced));
}
}  // namespace nOSTRAX100
