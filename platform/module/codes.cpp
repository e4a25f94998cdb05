// Samples as a module codes them.
#include <cmath>

#include "platform/module/module.h"

namespace modules {
namespace {
// Works out what one sample code is worth and turns readings into codes. codingOf asks the family
// first and falls back on usualCoding, which spreads the span of the range over the number from
// codesOf; codeOf rounds a reading with the coding it is given. fullWeightOf starts from the same
// coding, but takes the bits lost to packing back out of it.
bool isPacked(const tModule& module, const tScanChannel& channel) {
  return module.model.packedBits && channel.setting(attribute::packedSamples, 0) != 0;
}
double codesOf(const tModule& module, const tScanChannel& channel) {  // over the span of the range
  const double all = std::ldexp(1, isPacked(module, channel) ? module.model.packedBits : module.model.resolution);
  if (module.isSimulated && module.family.simulatedCodes > 0) return module.family.simulatedCodes;
  if (module.family.codes > 0) return module.family.codes;
  return module.isSimulated ? all - 2 : all;
}
}  // namespace

double spanOf(const tScanChannel& channel, i32 high, i32 low) {
  return channel.setting(high, 10) - channel.setting(low, -10);
}

tCoding usualCoding(const tModule& module, const tScanChannel& channel) {
  const double span = spanOf(channel, attribute::inputRangeHigh, attribute::inputRangeLow);
  const double codes = codesOf(module, channel);
  // The end is half of the next power of two: 16777214 codes still end at 2^23, just as 16777216
  // do.
  return {span / codes * module.family.weightFactor, 0, std::exp2(std::ceil(std::log2(codes)) - 1)};
}

tCoding codingOf(const tModule& module, const tScanChannel& channel) {
  return module.family.coding ? module.family.coding(module, channel) : usualCoding(module, channel);
}

double fullWeightOf(const tModule& module, const tScanChannel& channel) {
  const i32 dropped = isPacked(module, channel) ? module.model.resolution - module.model.packedBits : 0;
  // 16 packed bits out of 24 drop 8, so the weight is divided by 256.
  return std::ldexp(codingOf(module, channel).weight, -dropped);
}

i32 codeOf(const tCoding& coding, double reading) {
  const double code = std::round((reading - coding.offset) / coding.weight);
  if (std::isnan(code)) return 0;  // 0 V on a range without width
  // An infinite quotient, from another reading on such a range, stops at a limit too.
  return static_cast<i32>(std::clamp(code, -coding.end, coding.end - 1));
}
}  // namespace modules
