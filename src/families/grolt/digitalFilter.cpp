/*
 * Holds five lowpass designs, one for each cutoff from 100 to 2000 Hz, and decides at commit
 * whether a task may use them. For single points the base class commits the settings and the
 * filter is switched on. Otherwise the settings a user made are refused and the filter is switched
 * off.
 */
#include "families/grolt/digitalFilter.h"

#include "foundation/reportItems.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tGroltHWTSPLowpassDigitalFilterSubExpert";
constexpr tFilterDesign kDesigns[] = {
    {100, 0, 0x42CA29F885, 0, {0x8007CFB7, 0x3FF830D9}, {0x00106171, 0xFFDF3DAB, 0x00106171}},
    {200, 0, 0x419FB889EF, 0, {0x800F9F9A, 0x3FF062A5}, {0x001060DC, 0xFFDF4080, 0x001060DC}},
    {500, 0, 0x4185E18D41, 0, {0x80271047, 0x3FD8FDC2}, {0x001060C7, 0xFFDF4C52, 0x001060C7}},
    {1000, 0, 0x4186627C7B, 0, {0x804E24C2, 0x3FB2134F}, {0x0010662C, 0xFFDF6B15, 0x0010662C}},
    {2000, 0, 0x4186AE779A, 0, {0x809C5A1C, 0x3F6485A0}, {0x001085A4, 0xFFDFD1E5, 0x001085A4}},
};
constexpr tFilterTable kTable{kDesigns, 2000};
}  // namespace

tGroltHWTSPLowpassDigitalFilterSubExpert::tGroltHWTSPLowpassDigitalFilterSubExpert()
    : tResamplingDSA_AIDigitalFilterSubExpert(&kTable, nullptr) {}

void tGroltHWTSPLowpassDigitalFilterSubExpert::commit(Status& status) {
  if (isSinglePoint(status)) {
    tResamplingDSA_AIDigitalFilterSubExpert::commit(status);
    // Follows the base commit, so the filter ends up enabled even if the user asked for 0.
    enable.setValue(1, status);
    return;
  }
  refuseSettings(status);
  // After a refusal the design and the enable value stay as they were.
  if (status.isFatal()) return;
  design = nullptr;
  enable.setValue(0, status);
}

void tGroltHWTSPLowpassDigitalFilterSubExpert::refuseSettings(Status& status) {
  const auto refuse = [&](const auto& setting) {
    if (isSet(setting)) raise(status, {code::needsSinglePoint, kSource}, attributeItems(setting.id, setting.desired));
  };
  // Asking explicitly for a disabled filter is harmless without single points, so 0 passes; the
  // four settings below are refused as soon as they are set.
  if (enable.desired) refuse(enable);
  refuse(type);
  refuse(response);
  refuse(order);
  refuse(cutoff);
}
}  // namespace nOSTRAX100
