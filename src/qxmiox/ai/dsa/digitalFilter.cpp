/*
 * Chooses one ready-made filter for a channel at commit and later copies its coefficients and
 * delay into the record. initialize has to run first, because the timing expert it fetches decides
 * whether the single-point or the buffered table is searched. The chosen design is the state that
 * the methods share: commit or follow sets it, and fillRecord reads it.
 */
#include "qxmiox/ai/dsa/digitalFilter.h"

#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"

namespace nOSTRAX100 {
constexpr char kSource[] = "tResamplingDSA_AIDigitalFilterSubExpert";

void tResamplingDSA_AIDigitalFilterSubExpert::initialize(tMIOAttributeMap& map,
                                                         iPXIe_QV_AIBaseDeviceExpertAccessor& device, Status& status) {
  auto* module = dynamic_cast<tResamplingDSA_AIDeviceExpert*>(&device);
  // A device of another class gives a null module, so the error is merged before the check that
  // guards its use.
  if (!module) status.mergeCode(code::wrongClass);
  if (status.isFatal()) return;
  timing = module->getTimingExpert();
  map.registerAttributes(status, enable, type, response, order, cutoff);
}

bool tResamplingDSA_AIDigitalFilterSubExpert::isSinglePoint(Status& status) const {
  if (!timing) status.mergeCode(code::wrongClass);
  return status.isNotFatal() && timing->isHardwareTimedSinglePoint(status);
}

void tResamplingDSA_AIDigitalFilterSubExpert::commit(Status& status) {
  if (status.isFatal()) return;
  const bool single = isSinglePoint(status);
  // Only an enable explicitly set to 0 is refused; one left unset passes.
  if (single && isSet(enable) && !enable.desired) {
    raise(status, {code::valueOutOfRange, kSource, 48}, property(report::relatedAttribute, enable.id),
          item(report::requestedValue, enable.desired), item(report::neededValue, 1u),
          property(report::attribute, attribute::sampleMode),
          property(report::value, attribute::sampleMode, value::hardwareTimedSinglePoint));
  }
  const tFilterDesign* chosen = select(single ? singlePoint : buffered, status);
  if (!chosen) return;
  // Reached only with a match, so a failed choice leaves the earlier design in place.
  design = chosen;
  type.setValue(value::designedFilter, status);
  order.setValue(chosen->order, status);
}

const tFilterDesign* tResamplingDSA_AIDigitalFilterSubExpert::select(const tFilterTable* table, Status& status) {
  if (status.isFatal()) return nullptr;
  if (!table) {
    raise(status, {code::notSupported, kSource, 190});
    return nullptr;
  }
  const f64 wanted = isSet(cutoff) ? cutoff.desired : table->defaultCutoff;
  std::vector<f64> cutoffs;
  for (const tFilterDesign& candidate : table->designs) {
    // The first design close enough wins, so table order decides between neighbouring cutoffs. The
    // design's own cutoff is then stored, not the number asked for.
    if (near(candidate.cutoff, wanted, 1)) {
      cutoff.setValue(candidate.cutoff, status);
      cutoff.verified = 1;
      // Points into the table's data, which must outlive this object.
      return &candidate;
    }
    cutoffs.push_back(candidate.cutoff);
  }
  raise(status, {code::valueOutOfRange, kSource, 284}, discreteRangeItems(cutoff.id, cutoff.desired, cutoffs));
  return nullptr;
}

void tResamplingDSA_AIDigitalFilterSubExpert::checkSameFilterSettings(
    const tResamplingDSA_AIDigitalFilterSubExpert& other, Status& status) const {
  const auto check = [&](const auto& mine, const auto& theirs, u32 line) {
    // Compares one way: a value set only in the other channel is found only by calling the check
    // from there.
    if (isSet(mine) && mine.desired != theirs.desired) {
      raise(status, {code::settingsDiffer, kSource, line}, attributeItems(mine.id, mine.desired));
    }
  };
  check(enable, other.enable, 147);
  check(type, other.type, 153);
  check(response, other.response, 159);
  check(order, other.order, 165);
  check(cutoff, other.cutoff, 172);
}

void tResamplingDSA_AIDigitalFilterSubExpert::follow(const tResamplingDSA_AIDigitalFilterSubExpert& lead,
                                                     Status& status) {
  // Takes over results, not requests, so the lead must have been committed before.
  design = lead.design;
  cutoff.setValue(lead.cutoff.coerced, status);
}

void tResamplingDSA_AIDigitalFilterSubExpert::fillRecord(nOSTRA100::tWordListsEntry& record, Status& status) {
  if (!design) return;
  record.design = design->sampleDelay;
  record.enable = read(enable, status);
  record.firstWords.assign(design->first.begin(), design->first.end());
  record.secondWords.assign(design->second.begin(), design->second.end());
}
}  // namespace nOSTRAX100
