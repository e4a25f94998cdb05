// The modules that keep each calibration constant by itself. Their copy in the configuration store has a fixed layout:
// for each input four polynomials and seven ranges, then for each of four further channels one polynomial and the four
// upper ranges.
#include "platform/qxmdbgu/create.h"
#include "qxmior/cal/calibrationBlob.h"
#include "qxmior/cal/eepromRuntimeManager.h"
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRA100 {
namespace {
constexpr u32 kInputs = 1, kFurtherChannels = 2;  // subsystems

constexpr tInterval plusMinus(i32 mantissa, i16 exponent) {
  return {{-mantissa, exponent, unit::volts}, {mantissa, exponent, unit::volts}};
}
constexpr tInterval kNoRange = plusMinus(0, 0);
constexpr tInterval kRanges[] = {plusMinus(100, -3), plusMinus(200, -3), plusMinus(500, -3), plusMinus(1, 0),
                                 plusMinus(2, 0),    plusMinus(5, 0),    plusMinus(10, 0)};

struct tReader {
  tMIOEEPROMRuntimeManager& storage;
  Status& status;
  std::vector<u32> words = {};  // numbers as the device stores them

  void addPolynomial(u32 subsystem, u32 channel, u32 mode) {
    words.push_back(storage.readCalConstant<u8>(storage::linearityOrder, subsystem, channel, kNoRange, mode, status));
    std::array<u32, 4> terms{};  // read from the highest, stored from the lowest
    for (u32 i = 0; i < terms.size(); ++i) {
      terms[3 - i] = storage.readCalConstant<u32>(storage::linearityC3 + i, subsystem, channel, kNoRange, mode, status);
    }
    words.insert(words.end(), terms.begin(), terms.end());
  }
  void addRanges(u32 subsystem, u32 channel, std::span<const tInterval> ranges) {
    for (const tInterval& range : ranges) {
      for (const u32 kind : {storage::linearityC1OrGain, storage::linearityC0OrOffset}) {
        words.push_back(storage.readCalConstant<u32>(kind, subsystem, channel, range, 0, status));
      }
    }
  }
};
}  // namespace

class tHCalZCSLoader : public virtual iZCSCalBlobUpdater {
 public:
  void updateCalibrationBlob(const Guid& device, std::string_view host, tMIOEEPROMRuntimeManager& storage,
                             const nOSTRALP100::tDeviceCaps& caps, Status& status) override {
    storage.selectArea(value::selfCalibrationArea, status);
    tReader reader{storage, status};
    for (u32 channel = 0; channel < caps.input->converterCount; ++channel) {
      for (u32 mode = 1; mode <= 4; ++mode) reader.addPolynomial(kInputs, channel, mode);
      reader.addRanges(kInputs, channel, kRanges);
    }
    for (u32 channel = 0; channel < 4; ++channel) {
      reader.addPolynomial(kFurtherChannels, channel, 1);
      reader.addRanges(kFurtherChannels, channel, std::span(kRanges).last(4));
    }
    writeCalBlob(device, host, std::as_bytes(std::span(reader.words)), status);
  }
};

static const auto registration = registered<tHCalZCSLoader>("nOSTRA100::tHCalZCSLoader");
}  // namespace nOSTRA100
