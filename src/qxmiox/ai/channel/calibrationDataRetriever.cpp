/*
 * Supplies the polynomial coefficients that turn converter codes into volts, from one of two
 * classes registered by name. One appends zeros; the other reads constants from the host's store.
 * For that one, initialize must succeed first, then loadCalibrationData parses a record for each
 * converter, and getScalingCoefficients combines a channel's polynomial with the gain and offset
 * of a range. A simulated device skips the store and gets coefficients from the range and the
 * resolution alone.
 */
#include "qxmiox/ai/channel/calibrationDataRetriever.h"

#include <algorithm>
#include <cmath>

#include "foundation/configurationProperty.h"
#include "platform/names.h"
#include "platform/qxmdbgu/create.h"
#include "platform/qxmdbgu/errors.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRAX100 {
namespace {
using namespace nOSTRALP100;
using nQXMHWCF100::tMHWConfiguration;

// The exponent -3 scales the number to volts: 200 gives -0.2 V to 0.2 V.
constexpr tInterval plusMinus(i32 millivolts) {
  return {{-millivolts, -3, unit::volts}, {millivolts, -3, unit::volts}};
}
// A range's position here is also its index in gain and offset, and parse reads the stored pairs
// in this order, so entries must not be moved.
constexpr tInterval kRanges[] = {plusMinus(100),  plusMinus(200),  plusMinus(500),  plusMinus(1000),
                                 plusMinus(2000), plusMinus(5000), plusMinus(10000)};

// Constants of modules whose family reads them from its own calibration areas.
class tDummyAICalibrationDataRetriever : public virtual iAICalibrationDataRetriever {
 public:
  void initialize(nQXMHWCF100::tDeviceObjectRef device, const tDeviceCaps&, Status& status) override {
    if (!device) status.mergeCode(code::notFound);
  }
  void loadCalibrationData(Status&) override {}
  void getScalingCoefficients(std::vector<f64>& coefficients, const tInterval&, u32, std::u16string_view,
                              Status&) override {
    coefficients.insert(coefficients.end(), {0, 0});
  }
};

// Constants that the calibration leaves in the host's store: 34 words a channel.
class tHCalAICalibrationDataRetriever : public virtual iAICalibrationDataRetriever {
 public:
  void initialize(nQXMHWCF100::tDeviceObjectRef given, const tDeviceCaps& deviceCaps, Status& status) override {
    // Set capabilities mark an object that is initialized, so a second call is refused.
    if (caps) raise(status, {code::notSupported, kSource});
    const auto getProperty = [&](u32 id) { return getConfigurationPropertyU64(given, id, status); };
    if (!getProperty(deviceProperty::required23)) raise(status, {code::requiredPropertyZero, kSource});
    if (const u64 problem = getProperty(deviceProperty::deviceStatus))
      raise(status, {static_cast<i32>(problem), kSource});
    isNominal = getProperty(deviceProperty::simulated) != 0;
    if (status.isFatal()) return;
    // Stored only after all checks have passed: after a failure, the other methods still find null
    // and report notFound.
    caps = &deviceCaps;
    device = std::move(given);
  }

  void loadCalibrationData(Status& status) override {
    if (!caps) status.mergeCode(code::notFound);
    if (status.isFatal() || isNominal) return;
    std::shared_ptr<nQXMHWCF100::iCapability> capability;
    std::shared_ptr<nQXMHWCF100::iCalibrationData> data;
    if (!tMHWConfiguration::getCapabilityByCLSID(*device, nQXMHWCF100::kCalibrationCapability, capability, status))
      return raise(status, {code::selectorOutOfRange, kSource});
    check(capability->getInterface(calibrationBlobInterface, data), status);
    if (!data) raise(status, {code::noCalibrationCapability, kSource});
    if (status.isFatal()) return;

    // One record per converter: 8 converters take 272 words, or 1088 bytes.
    std::vector<u32> words(caps->input->converterCount * kWordsPerChannel);
    const u32 size = static_cast<u32>(words.size() * sizeof(u32));
    u32 received = 0;
    check(data->read(size, words.data(), received), status);
    if (received < size) raise(status, {code::calibrationFailed, kSource});
    if (status.isFatal()) return;
    // Old constants go only when a full new set has arrived, so a failed read leaves them in
    // place.
    channels.clear();
    for (size_t first = 0; first + kWordsPerChannel <= words.size(); first += kWordsPerChannel)
      channels.push_back(parse(&words[first], status));
  }

  void getScalingCoefficients(std::vector<f64>& coefficients, const tInterval& range, u32 polynomial,
                              std::u16string_view channel, Status& status) override {
    if (!caps) status.mergeCode(code::notFound);
    if (status.isFatal()) return;
    const tCalRange* limits = tCalRanges::findRange(caps->calibration.ranges, range, status);
    if (!limits) return raise(status, {isNominal ? code::internalInconsistency : code::calibrationFailed, kSource});
    if (isNominal) {
      // For 16 bits and a range of -10 V to 10 V this is 65534 codes, and so a gain of 20 / 65534,
      // about 0.000305 V per code.
      const f64 codes = std::exp2(caps->input->resolution) - 2;
      coefficients.insert(coefficients.end(), {0, (range.high.toDouble() - range.low.toDouble()) / codes});
      return;
    }

    const size_t rangeIndex =
        std::ranges::find_if(kRanges, [&](const tInterval& known) { return isEqual(known, range, status); }) -
        std::begin(kRanges);
    const u32 number = getNumber(channel, status);
    if (status.isFatal()) return;
    // Polynomial 0 is refused too, since the unsigned subtraction wraps round to a large number. A
    // range that isn't in kRanges has the index past its end.
    if (polynomial - 1 >= kPolynomials || rangeIndex >= std::size(kRanges) || number >= channels.size()) {
      return raise(status, {code::calibrationFailed, kSource}, item(report::channel, Wide(channel)));
    }
    const tChannel& constants = channels[number];
    const tPolynomial& source = constants.polynomials[polynomial - 1];
    // The caller's vector may hold entries already; only those added here are corrected and
    // limited.
    const size_t first = coefficients.size();
    for (u32 power = 0; power <= source.order; ++power)
      coefficients.push_back(constants.gain[rangeIndex] * source.coefficients[power]);
    // Volts are gain * polynomial + offset, so the offset goes into the constant term alone: gain
    // 2, constant 0.1 and offset 0.5 give 0.7.
    coefficients[first] += constants.offset[rangeIndex];
    limit(std::span(coefficients).subspan(first), *limits, status);
  }

 private:
  static constexpr char kSource[] = "tHCalAICalibrationDataRetriever";
  // A record has 4 polynomials of one order word and 4 coefficients, then 7 pairs of gain and
  // offset: 4 * 5 + 7 * 2 = 34.
  static constexpr u32 kPolynomials = 4, kUsedPolynomials = 1, kOrder = 3, kWordsPerChannel = 34;

  struct tPolynomial {
    u32 order = 0;
    std::array<f64, kOrder + 1> coefficients{};
  };
  struct tChannel {
    std::array<tPolynomial, kPolynomials> polynomials;
    std::array<f64, std::size(kRanges)> gain{}, offset{};
  };

  static tChannel parse(const u32* word, Status& status) {
    const auto next = [&] { return std::bit_cast<f32>(*word++); };
    tChannel channel;
    for (u32 i = 0; i < kPolynomials; ++i) {
      tPolynomial& polynomial = channel.polynomials[i];
      // The order word must be read even for an unused polynomial, or all later values would
      // shift.
      const bool isUsed = i < kUsedPolynomials, isComplete = *word++ == kOrder;
      // The first polynomial always gets order 3, with orderReplaced raised if its stored order
      // differs. Another one with a different order keeps only its constant term.
      polynomial.order = isUsed || isComplete ? kOrder : 0;
      if (isUsed && !isComplete) raise(status, {code::orderReplaced, kSource});
      for (f64& coefficient : polynomial.coefficients) coefficient = next();
    }
    for (size_t range = 0; range < std::size(kRanges); ++range) {
      channel.gain[range] = next();
      channel.offset[range] = next();
    }
    return channel;
  }

  // Constants that no sound calibration gives are replaced by those of an ideal module.
  static void limit(std::span<f64> coefficients, const tCalRange& limits, Status& status) {
    const size_t limited = std::min<size_t>(2, coefficients.size());
    const auto higher = coefficients.subspan(limited);
    bool isSound = std::ranges::all_of(higher, [](f64 coefficient) { return std::isfinite(coefficient); });
    for (size_t i = 0; i < limited; ++i) {
      const auto& [maximum, nominal, minimum] = i == 0 ? limits.offset : limits.gain;
      // A NaN fails both comparisons and so is replaced as well.
      if (coefficients[i] >= minimum && coefficients[i] <= maximum) continue;
      coefficients[i] = nominal;
      isSound = false;
    }
    if (isSound) return;
    // Once a constant is replaced or a higher power isn't finite, all higher powers go, which
    // leaves a straight line.
    std::ranges::fill(higher, 0);
    raise(status, {code::coefficientReplaced, kSource});
  }

  static u32 getNumber(std::u16string_view channel, Status& status) {  // 5 of "ai5"; 0 without a number
    const size_t last = channel.find_last_not_of(u"0123456789");
    if (last == channel.npos) raise(status, {code::internalInconsistency, kSource});
    u64 number = 0;
    // The cap keeps a long row of digits from wrapping round to the number of a real channel.
    for (const char16_t digit : channel.substr(last + 1)) number = std::min<u64>(number * 10 + digit - u'0', kNone);
    return static_cast<u32>(number);
  }

  static void check(i32 result, Status& status) {
    if (result < 0) raise(status, {result == resultUnavailable ? code::calibrationStoreUnavailable : result, kSource});
  }

  const tDeviceCaps* caps = nullptr;
  nQXMHWCF100::tDeviceObjectRef device;
  std::vector<tChannel> channels;
  bool isNominal = false;
};

const auto kInterface = registeredAbstract<iAICalibrationDataRetriever>("nOSTRAX100::iAICalibrationDataRetriever");
const auto kDummy = registered<tDummyAICalibrationDataRetriever>("nOSTRAX100::tDummyAICalibrationDataRetriever");
const auto kHCal = registered<tHCalAICalibrationDataRetriever>("nOSTRAX100::tHCalAICalibrationDataRetriever");
}  // namespace
}  // namespace nOSTRAX100
