/*
 * Picks the digital filter designs for the converters and compensates for their loss of gain. The
 * constructor hands two design tables to the base class, one for single-point timing and one for
 * buffered timing. commit turns a buffered filter that was switched off into the pass-through
 * design, and getGainFactor then reads the gain of the design in use. Settings are compared
 * between experts in single-point mode only.
 */
#include "families/lumik/digitalFilter.h"

#include <algorithm>

namespace nOSTRAX100 {
namespace {
// The row with cutoff 0 has gain 1 and no delay, so it passes the signal unchanged. The others
// carry the factor that getGainFactor returns, such as 1.023293987108 at 200 Hz.
constexpr tFilterDesign kBuffered[] = {
    {0, 0, 0, 1, {0x00000000, 0x00000000}, {0x40000000, 0x00000000, 0x00000000}},
    {2, 1318050, 0, 1.029338310317, {0x80096917, 0x3FF697BA}, {0x0010614D, 0xFFDF3E34, 0x0010614D}},
    {20, 159270, 0, 1.023259535824, {0x805E25EA, 0x3FA22B6B}, {0x00106A60, 0xFFDF7BA7, 0x00106A60}},
    {200, 13010, 0, 1.023293987108, {0x83B14E45, 0x3C6DA795}, {0x00179211, 0xFFEF76FD, 0x00179211}},
    {1000, 2930, 0, 1.023292988487, {0x929E0547, 0x3014BE9B}, {0x00B8E361, 0x013914E8, 0x00B8E361}},
    {2000, 1410, 0, 1.023292988487, {0xA502838C, 0x2462D07A}, {0x025EB25D, 0x048C66B3, 0x025EB25D}},
};
// The gain column is 0 here, which is why getGainFactor must not read it in single-point mode.
constexpr tFilterDesign kSinglePoint[] = {
    {100, 0, 0x43257F715C, 0, {0x80075A15, 0x3FF8A66B}, {0x0010617C, 0xFFDF3D85, 0x0010617C}},
    {200, 0, 0x4191F12CCF, 0, {0x800EB450, 0x3FF14DAE}, {0x001060EA, 0xFFDF4024, 0x001060EA}},
    {500, 0, 0x418D3DE5C9, 0, {0x8024C3E8, 0x3FDB4886}, {0x001060AC, 0xFFDF4AF1, 0x001060AC}},
    {1000, 0, 0x4185A0D735, 0, {0x80498B8C, 0x3FB6A620}, {0x0010652E, 0xFFDF66BF, 0x0010652E}},
    {2000, 0, 0x418745154D, 0, {0x809325CF, 0x3F6DA06F}, {0x00108083, 0xFFDFC2F3, 0x00108083}},
    {3000, 0, 0x4186FA83C3, 0, {0x80DCCE65, 0x3F24EEA7}, {0x0010B424, 0xFFE04FAC, 0x0010B424}},
};
constexpr tFilterTable kBufferedTable{kBuffered, 0}, kSinglePointTable{kSinglePoint, 2000};
}  // namespace

tLumikDigitalFilterSubExpert::tLumikDigitalFilterSubExpert()
    : tResamplingDSA_AIDigitalFilterSubExpert(&kSinglePointTable, &kBufferedTable) {}

void tLumikDigitalFilterSubExpert::commit(Status& status) {
  // Keep the state before it may be overwritten below, because the base commit must see the
  // default while the caller's choice has to survive.
  const u32 wish = cutoff.valueState;
  if (!isSinglePoint(status) && status.isNotFatal() && isSet(enable) && !enable.desired) {
    enable.setValue(1, status);
    cutoff.valueState = kDefault;  // the design that lets all pass
  }
  tResamplingDSA_AIDigitalFilterSubExpert::commit(status);
  cutoff.valueState = wish;  // the user's cutoff holds again once the filter is on
}

void tLumikDigitalFilterSubExpert::checkSameFilterSettings(const tResamplingDSA_AIDigitalFilterSubExpert& other,
                                                           Status& status) const {
  if (isSinglePoint(status)) tResamplingDSA_AIDigitalFilterSubExpert::checkSameFilterSettings(other, status);
}

// The result is a multiplier, so 1 is the neutral answer when no design has been chosen yet.
f64 tLumikDigitalFilterSubExpert::getGainFactor(Status& status) const {
  return isSinglePoint(status) || !design ? 1 : design->gain;
}

// Compares by delay and not by row order, so rows may be added anywhere.
u32 tLumikDigitalFilterSubExpert::getLongestDelay() {
  return std::ranges::max(kBuffered, {}, &tFilterDesign::sampleDelay).sampleDelay;
}
}  // namespace nOSTRAX100
