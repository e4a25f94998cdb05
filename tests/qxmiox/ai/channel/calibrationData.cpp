// The constants by which the host scales samples.
#include "platform/qxmdbgu/create.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/ai/channel/calibrationDataRetriever.h"
#include "tests/platform/module/fixture.h"

using nOSTRAX100::iAICalibrationDataRetriever;

namespace {
constexpr u32 kChannelWords = 34;
const tInterval kTenVolts{{-10, 0, unit::volts}, {10, 0, unit::volts}};

struct tCalibrated {
  tPlugged module;
  nQXMHWCF100::tDeviceObjectRef device;
  std::unique_ptr<iAICalibrationDataRetriever> retriever;
  Status status;

  explicit tCalibrated(bool isSimulated) : module("PXIe-R812", [=](tModule& m) { m.isSimulated = isSimulated; }) {
    nQXMHWCF100::openStorage()->getDeviceObject(module->getGUID(), device);
    const auto* caps = nOSTRALP100::tCapsList::findCapsByName("PXIe-R812", status);
    retriever = createAs<iAICalibrationDataRetriever>(caps->calibration.inputRetriever, status);
    retriever->initialize(device, *caps, status);
  }
  void store(const std::vector<u32>& words) {
    Status own;
    std::shared_ptr<nQXMHWCF100::iCapability> capability;
    std::shared_ptr<nQXMHWCF100::iCalibrationData> data;
    nQXMHWCF100::tMHWConfiguration::getCapabilityByCLSID(*device, nQXMHWCF100::kCalibrationCapability, capability, own);
    capability->getInterface(calibrationBlobInterface, data);
    data->write(static_cast<u32>(words.size() * sizeof(u32)), words.data());
  }
  std::vector<f64> get(std::u16string_view channel, const tInterval& range = kTenVolts, u32 polynomial = 1) {
    std::vector<f64> coefficients;
    retriever->getScalingCoefficients(coefficients, range, polynomial, channel, status);
    return coefficients;
  }
};
u32 word(f32 value) { return std::bit_cast<u32>(value); }

std::vector<u32> makeBlob() {  // the first polynomial of all channels, and the widest range of ai3
  std::vector<u32> words(8 * kChannelWords);
  for (u32 channel = 0; channel < 8; ++channel) {
    u32* const first = &words[channel * kChannelWords];
    first[0] = 3;
    first[1] = word(0.5f), first[2] = word(1), first[3] = word(0.25f), first[4] = word(0.125f);
    first[32] = word(0.00030517578125f);  // 20 V / 2^16
  }
  words[3 * kChannelWords + 33] = word(0.0625f);
  return words;
}
}  // namespace

TEST(CalibrationData, PolynomialOfAChannel) {
  tCalibrated test(false);
  test.store(makeBlob());
  test.retriever->loadCalibrationData(test.status);
  ASSERT_EQ(test.status.code, 0);
  constexpr f64 gain = 20.0 / 65536;
  EXPECT_EQ(test.get(u"ai3"), (std::vector<f64>{gain / 2 + 0.0625, gain, gain / 4, gain / 8}));
  EXPECT_EQ(test.get(u"ai0")[0], gain / 2);
  EXPECT_EQ(test.status.code, 0);

  const struct {
    const char16_t* channel;
    u32 polynomial;
    i32 code;
    tInterval range = kTenVolts;
  } refused[] = {{u"ai8", 1, code::calibrationFailed},
                 {u"ai99999999999999999999", 1, code::calibrationFailed},
                 {u"ai0", 0, code::calibrationFailed},
                 {u"ai0", 5, code::calibrationFailed},
                 {u"3", 1, code::internalInconsistency},
                 {u"ai0", 1, code::calibrationFailed, {{-3, 0, unit::volts}, {3, 0, unit::volts}}}};
  for (const auto& query : refused) {
    SCOPED_TRACE(&query - refused);
    test.status.clear();
    EXPECT_TRUE(test.get(query.channel, query.range, query.polynomial).empty());
    EXPECT_EQ(test.status.code, query.code);
  }
}

TEST(CalibrationData, BadConstants) {
  tCalibrated test(false);
  test.store(std::vector<u32>(100));
  test.retriever->loadCalibrationData(test.status);
  EXPECT_EQ(test.status.code, code::calibrationFailed);

  auto blob = makeBlob();
  blob[33] = word(0.5f);  // an offset beyond its limit
  test.store(blob);
  test.status.clear();
  test.retriever->loadCalibrationData(test.status);
  EXPECT_EQ(test.get(u"ai0"), (std::vector<f64>{0, 20.0 / 65536, 0, 0}));
  EXPECT_EQ(test.status.code, code::coefficientReplaced);

  blob[33] = 0;
  for (const f32 lost : {std::numeric_limits<f32>::quiet_NaN(), std::numeric_limits<f32>::infinity()}) {
    blob[4] = word(lost);  // the highest term
    test.store(blob);
    test.status.clear();
    test.retriever->loadCalibrationData(test.status);
    constexpr f64 gain = 20.0 / 65536;
    EXPECT_EQ(test.get(u"ai0"), (std::vector<f64>{gain / 2, gain, 0, 0})) << lost;
    EXPECT_EQ(test.status.code, code::coefficientReplaced) << lost;
  }

  blob[5] = 0, blob[6] = word(2e3f);  // a second polynomial of one coefficient
  test.store(blob);
  test.status.clear();
  test.retriever->loadCalibrationData(test.status);
  EXPECT_EQ(test.get(u"ai0", kTenVolts, 2), std::vector<f64>{0});
  EXPECT_EQ(test.status.code, code::coefficientReplaced);

  blob[0] = 7;  // an order that nobody writes
  test.store(blob);
  test.status.clear();
  test.retriever->loadCalibrationData(test.status);
  EXPECT_EQ(test.status.code, code::orderReplaced);
  EXPECT_EQ(test.get(u"ai0").size(), 4u);
}

TEST(CalibrationData, OfASimulatedDevice) {
  tCalibrated test(true);
  test.retriever->loadCalibrationData(test.status);
  EXPECT_EQ(test.get(u"ai3"), (std::vector<f64>{0, 20.0 / 65534}));
  EXPECT_EQ(test.status.code, 0);
}
