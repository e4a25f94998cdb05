#pragma once
// The input ranges that a device reports, and the orders in which ranges are tried.
#include "qxmiorlp/deviceCaps.h"

namespace nOSTRALP100 {
// Without letter case; unknown: null and attributeNotSupported.
const tChannelCaps* findInputChannelRecord(const tDeviceCaps& caps, wtext channel, Status& status);
const tChannelCaps* findOutputChannelRecord(const tDeviceCaps& caps, wtext channel, Status& status);

// The ranges that a channel allows, whatever it measures.
std::vector<const tRange*> getAllowedRanges(const tDeviceCaps& caps, const tChannelCaps& channel, u32 flag,
                                            Status& status);
// {low, high, low, high ...} of all ranges of the unit that any input allows, cut to the limits of the front end:
// those from zero first, then the others, each from the narrowest to the widest.
std::vector<double> listFrontEndRanges(const tDeviceCaps& caps, u32 flag, i32 unit, Status& status);

struct tSpan {  // what a range shall hold
  double low = 0, high = 0;
  i32 unit = unit::volts;
  double tolerance = 1e-7;
};
bool compareIntervalCoverage(const tSpan& span, const tInterval& a, const tInterval& b);  // b is the closer fit
bool lessIntervalByPolarityAndCoverage(const tSpan& span, const tInterval& a, const tInterval& b);
}  // namespace nOSTRALP100
