#pragma once
// The digital filter of a delta-sigma input channel: one of the ready-made filters of its module family.
#include "qxmior/settings/blocks.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tResamplingDSABaseTimingExpert;

struct tFilterDesign {
  f64 cutoff = 0;            // Hz
  u32 sampleDelay = 0;       // in buffered tasks
  u64 singlePointDelay = 0;  // in hardware-timed single point
  f64 gain = 0;
  std::array<u32, 2> first{};  // coefficients, as the hardware takes them; so is the next one
  std::array<u32, 3> second{};
  u32 order = 4;
};
struct tFilterTable {
  std::span<const tFilterDesign> designs;
  f64 defaultCutoff = 0;  // when the user chose none
};

class tResamplingDSA_AIDigitalFilterSubExpert {
 public:
  // Null: the family has no filter for such tasks.
  tResamplingDSA_AIDigitalFilterSubExpert(const tFilterTable* singlePoint, const tFilterTable* buffered)
      : singlePoint(singlePoint), buffered(buffered) {}

  // The device is that of a resampling module.
  void initialize(tMIOAttributeMap& map, iPXIe_QV_AIBaseDeviceExpertAccessor& device, Status& status);
  void commit(Status& status);
  // All channels of a task run the same filter: what is set here must be asked for there.
  void checkSameFilterSettings(const tResamplingDSA_AIDigitalFilterSubExpert& other, Status& status) const;
  // Single points of all channels get the correction of the lead's filter: the others run it, too.
  void follow(const tResamplingDSA_AIDigitalFilterSubExpert& lead, Status& status);

  // Of the filter that the last commit chose; a record without one stays as it is
  u64 getSinglePointDelay() const { return design ? design->singlePointDelay : 0; }
  void fillRecord(nOSTRA100::tWordListsEntry& record, Status& status);

 protected:
  bool isSinglePoint(Status& status) const;

  tResamplingDSABaseTimingExpert* timing = nullptr;
  const tFilterDesign* design = nullptr;  // chosen by the last commit
  tAttribute<u32> enable{attribute::digitalFilterEnable};
  tAttributeEnum<nQXVDXA100::tFilterType> type{attribute::digitalFilterType};
  tAttributeEnum<nQXVDXA100::tFilterResponse> response{attribute::digitalFilterResponse};
  tAttribute<u32> order{attribute::digitalFilterOrder};
  tAttribute<f64> cutoff{attribute::digitalFilterCutoffFrequency};

 private:
  const tFilterDesign* select(const tFilterTable* table, Status& status);

  const tFilterTable *singlePoint, *buffered;
};
}  // namespace nOSTRAX100
