#include "families/grolt/digitalFilter.h"

#include "foundation/reportItems.h"

namespace nOSTRAX100 {
namespace {
constexpr char kSource[] = "tGroltHWTSPLowpassDigitalFilterSubExpert";
constexpr i32 kResponse = 10191;
constexpr u32 kOrder = 4;

struct tWords {
  u32 first[3], second[2];
};
constexpr tWords kWords[] = {
    {{0x00106171, 0xFFDF3DAB, 0x00106171}, {0x8007CFB7, 0x3FF830D9}},
    {{0x001060DC, 0xFFDF4080, 0x001060DC}, {0x800F9F9A, 0x3FF062A5}},
    {{0x001060C7, 0xFFDF4C52, 0x001060C7}, {0x80271047, 0x3FD8FDC2}},
    {{0x0010662C, 0xFFDF6B15, 0x0010662C}, {0x804E24C2, 0x3FB2134F}},
    {{0x001085A4, 0xFFDFD1E5, 0x001085A4}, {0x809C5A1C, 0x3F6485A0}},
};
constexpr tFilterDesign design(f64 cutoff, u64 delay, const tWords& words) {
  return {.cutoff = cutoff, .singlePointDelay = delay, .first = words.first, .second = words.second, .order = kOrder};
}
constexpr tFilterDesign kDesigns[] = {
    design(100, 0x42CA29F885, kWords[0]),  design(200, 0x419FB889EF, kWords[1]),  design(500, 0x4185E18D41, kWords[2]),
    design(1000, 0x4186627C7B, kWords[3]), design(2000, 0x4186AE779A, kWords[4]),
};
constexpr tFilterTable kTable{kDesigns, 2000};
}  // namespace

tGroltHWTSPLowpassDigitalFilterSubExpert::tGroltHWTSPLowpassDigitalFilterSubExpert()
    : tResamplingDSA_AIDigitalFilterSubExpert(&kTable, nullptr) {}

void tGroltHWTSPLowpassDigitalFilterSubExpert::commit(Status& status) {
  if (isSinglePoint(status)) {
    tResamplingDSA_AIDigitalFilterSubExpert::commit(status);
    enable.setValue(1, status);
    response.setValue(kResponse, status);
    order.setValue(kOrder, status);
    return;
  }
  refuseSettings(status);
  if (status.isFatal()) return;
  design = nullptr;
  enable.setValue(0, status);
}

void tGroltHWTSPLowpassDigitalFilterSubExpert::refuseSettings(Status& status) {
  const auto refuse = [&](const auto& setting) {
    if (isSet(setting)) raise(status, {code::needsSinglePoint, kSource}, attributeItems(setting.id, setting.desired));
  };
  if (enable.desired) refuse(enable);
  refuse(type);
  refuse(response);
  refuse(order);
  refuse(cutoff);
}

void tGroltHWTSPLowpassDigitalFilterSubExpert::fillFilterRecord(nOSTRA100::tWordListsEntry& record, Status& status) {
  record.enable = read(enable, status);
  if (!design) {
    if (record.enable) raise(status, {code::internalInconsistency, kSource});
    return;
  }
  record.firstWords.assign(design->second.begin(), design->second.end());
  record.secondWords.assign(design->first.begin(), design->first.end());
}
}  // namespace nOSTRAX100
