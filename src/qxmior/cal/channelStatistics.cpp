/*
 * Splits a record into its channels and applies one measurement to each: mean, AC RMS or strongest
 * tone. The three public functions differ only in the measurement they hand to forEachChannel,
 * which checks the record, collects the results and discards them after an error.
 */
#include "qxmior/cal/channelStatistics.h"

#include "analysis/levels.h"
#include "analysis/powerSpectrum.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nOSTRA100 {
namespace {
// With 12 values and 3 channels each channel has 4 samples, and channel 1 gets the values 4 to 7.
std::vector<f64> forEachChannel(std::span<const f64> record, u32 channels, Status& status, auto&& measure) {
  // Zero channels must be tested first, otherwise the remainder would divide by zero.
  if (channels == 0 || record.empty() || record.size() % channels) raise(status, {code::internalInconsistency});
  std::vector<f64> results;
  for (u32 i = 0; i < channels && status.isNotFatal(); ++i) {
    const std::size_t samples = record.size() / channels;
    results.push_back(measure(record.subspan(i * samples, samples)));
  }
  // A failure in a later channel also drops the results of those before it.
  if (status.isFatal()) results.clear();
  return results;
}
}  // namespace

std::vector<f64> computeChannelMeans(std::span<const f64> record, u32 channels, Status& status) {
  return forEachChannel(record, channels, status, analysis::computeMean);
}
std::vector<f64> computeChannelAcRms(std::span<const f64> record, u32 channels, Status& status) {
  return forEachChannel(record, channels, status, analysis::computeAcRms);
}
std::vector<f64> computeChannelToneFrequencies(std::span<const f64> record, u32 channels, f64 sampleRate,
                                               Status& status) {
  return forEachChannel(record, channels, status, [&](std::span<const f64> samples) {
    f64 frequency = 0;
    // After a failure the 0 is still returned, but forEachChannel clears it with the rest.
    checkAnalysis(analysis::findStrongestTone(samples, sampleRate, frequency), status);
    return frequency;
  });
}

// The default place is that of the caller, so the error names the line that called the analysis.
void checkAnalysis(i32 result, Status& status, std::source_location place) {
  if (result == 0) return;
  const i32 error = result == code::analysisSelectorOutOfRange ? code::selectorOutOfRange
                    : result == code::analysisOutOfMemory      ? code::outOfMemory
                                                               : code::internalInconsistency;
  raise(status, {error, sourceName(place.file_name()), place.line()});
}
}  // namespace nOSTRA100
