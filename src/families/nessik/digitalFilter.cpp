/*
 * Prepares the digital filter for high sample rates and passes it on as whole-number words.
 * chooseFilter fills the words from the ready-made table or from the user's list, commit settles
 * whether the filter is on, and fillRecord copies the outcome into the settings record. A
 * symmetric filter needs just half of its coefficients, so words starts with the middle one.
 * initialize has to run first, because isNeeded goes through engine without testing it.
 */
#include "families/nessik/digitalFilter.h"

#include "families/nessik/timingExpert.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tNessikDigitalFilterSubExpert";
// Up to 36 coefficients fold into 18 words, the length of the ready-made half.
constexpr u32 kMostCoefficients = 36;
constexpr f64 kUnity = 16777215;   // a coefficient of 1.0
// Order 34 means 35 coefficients: the middle one and 17 on either side, hence 18 words. With those
// beside the middle counted twice they add up to 16774056, close to kUnity, so a constant level
// passes almost unchanged.
constexpr i32 kCoefficients[] = {  // of the ready-made filter: one half, that in the middle first
    3359178, 3104065, 2420708, 1519414, 650575, 8679,  -326542, -391086, -290896,
    -140896, -20118,  42278,   54860,   41400,  22709, 9252,    2625,    412};
constexpr tFilterDesign kDesigns[] = {{.cutoff = 2e6, .order = 34}};
constexpr tFilterTable kDesigned{kDesigns, 2e6};
}  // namespace

tNessikDigitalFilterSubExpert::tNessikDigitalFilterSubExpert()
    : tResamplingDSA_AIDigitalFilterSubExpert(nullptr, &kDesigned) {}

void tNessikDigitalFilterSubExpert::initialize(tMIOAttributeMap& map, iPXIe_QV_AIBaseDeviceExpertAccessor& device,
                                               Status& status) {
  tResamplingDSA_AIDigitalFilterSubExpert::initialize(map, device, status);
  map.registerAttribute(coefficients, status);
  engine = dynamic_cast<tNessikResamplingDSATimingExpert*>(timing);
  if (!engine) status.mergeCode(code::wrongClass);
}

bool tNessikDigitalFilterSubExpert::isNeeded(Status& status) const { return engine->isHighRateMode(status); }

void tNessikDigitalFilterSubExpert::chooseFilter(Status& status) {
  if (status.isFatal()) return;
  if (type.desired == value::custom) return useCoefficients(status);
  if (type.desired != value::designedFilter) return raise(status, {code::internalInconsistency, kSource});
  // The commit of the base class runs just for the ready-made filter; useCoefficients sets the
  // order itself.
  tResamplingDSA_AIDigitalFilterSubExpert::commit(status);
  words.assign(std::begin(kCoefficients), std::end(kCoefficients));
}

void tNessikDigitalFilterSubExpert::useCoefficients(Status& status) {
  if (!isUserSet(coefficients)) {
    return raise(status, {code::valueOutOfRange, kSource}, property(report::header86, type.id),
                 property(report::value, type.id, type.desired), property(report::header86, coefficients.id));
  }
  const std::vector<f64>& wanted = coefficients.desired;
  const u32 count = static_cast<u32>(wanted.size());
  if (count == 0 || count > kMostCoefficients) {
    return raise(status, {code::valueOutOfRange, kSource}, property(report::coefficientCount, coefficients.id),
                 item(report::coefficientCount, count),
                 count ? item(report::limit, kMostCoefficients) : item(report::minimum, 1u));
  }
  // An order set beside the coefficients has to agree with them: 35 coefficients go with order 34.
  if (isSet(order) && order.desired != count - 1) {
    return raise(status, {code::valueOutOfRange, kSource}, attributeItems(order.id, order.desired),
                 property(report::header86, coefficients.id));
  }

  std::vector<i32> all;
  const auto refuse = [&] { raise(status, {code::valueOutOfRange, kSource}, attributeItems(coefficients.id, wanted)); };
  for (const f64 one : wanted) {
    // The fraction is cut off: 0.5 becomes 8388607, not 8388608.
    const f64 word = std::trunc(one * kUnity);
    // Written as a negated range test so that NaN, which fails both comparisons, is refused as
    // well, before the cast that could not represent it.
    if (!(word >= INT32_MIN && word <= INT32_MAX)) return refuse();
    all.push_back(static_cast<i32>(word));
  }
  // The words are compared, not the given numbers, so a difference that truncation removes does no
  // harm.
  if (!std::equal(all.begin(), all.end(), all.rbegin())) return refuse();

  order.setValue(count - 1, status);
  // Of 5 coefficients this keeps numbers 2 to 4, counted from 0, and of 4 it keeps 2 and 3.
  words.assign(all.begin() + count / 2, all.end());
}

void tNessikDigitalFilterSubExpert::commit(Status& status) {
  const bool isWanted = isNeeded(status);
  // After an error isNeeded answers false, which must not pass for a low rate and switch the
  // filter off.
  if (status.isFatal()) return;
  if (!isUserSet(enable)) {
    enable.setValue(isWanted, status);
    return;
  }
  if (enable.desired == u32{isWanted}) return;
  constexpr f64 fastestWithoutFilter = 1.25e6;
  const f64 rate = readAttribute<f64>(engine->getAttributeByID(attribute::sampleClockRate, status), status);
  // The boundary rate is reported as a limit if the filter was refused at a high rate, and as a
  // minimum if it was demanded at a low one.
  raise(status, {code::valueOutOfRange, kSource}, property(report::header304, enable.id),
        item(report::value, enable.desired), property(report::header304, attribute::sampleClockRate),
        item(report::value, rate), item(isWanted ? report::limit : report::minimum, fastestWithoutFilter));
}

void tNessikDigitalFilterSubExpert::fillRecord(nOSTRA100::tWordListsEntry& record, Status& status) {
  if (!isNeeded(status)) return;
  record.enable = read(enable, status);
  record.secondWords = words;
  record.order = read(order, status);
}
}  // namespace nOSTRAX100
