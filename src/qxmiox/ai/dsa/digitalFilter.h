#pragma once
// The digital filter of a delta-sigma input channel: one of the ready-made filters of its module family.
#include "qxmiox/ai/channel/subExpert.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
class tResamplingDSABaseTimingExpert;

struct tFilterDesign {
  f64 cutoff = 0;            // Hz
  u32 sampleDelay = 0;       // in buffered tasks
  u64 singlePointDelay = 0;  // in hardware-timed single point
  f64 gain = 0;
  std::span<const u32> first = {}, second = {};  // coefficients, as the hardware takes them
  u32 order = 0;
};
struct tFilterTable {
  std::span<const tFilterDesign> designs;
  f64 defaultCutoff = 0;  // when the user chose none
};

class tResamplingDSA_AIDigitalFilterSubExpert : public iPXIe_QV_AIChannelSubExpert {
 public:
  // Null: the family has no filter for such tasks.
  tResamplingDSA_AIDigitalFilterSubExpert(const tFilterTable* singlePoint, const tFilterTable* buffered)
      : singlePoint(singlePoint), buffered(buffered) {}

  virtual void initialize(tMIOAttributeMap& map, tResamplingDSABaseTimingExpert* timing, Status& status);
  void commit(Status& status) override;
  // All channels of a task run the same filter: what is set here must be asked for there.
  virtual bool checkSameFilterSettings(const tResamplingDSA_AIDigitalFilterSubExpert& other, Status& status) const;

 protected:
  bool isSinglePoint(Status& status) const;

  tResamplingDSABaseTimingExpert* timing = nullptr;
  const tFilterDesign* design = nullptr;  // chosen by the last commit
  bool isChanged = true;                  // by that commit
  tAttribute<u32> enable{attribute::digitalFilterEnable};
  tAttributeEnum<nQXVDXA100::tFilterType> type{attribute::digitalFilterType};
  tAttributeEnum<nQXVDXA100::tFilterResponse> response{attribute::digitalFilterResponse};
  tAttribute<u32> order{attribute::digitalFilterOrder};
  tAttribute<f64> cutoff{attribute::digitalFilterCutoffFrequency};
  tAttribute<std::vector<f64>> coefficients{attribute::digitalFilterCoefficients};  // registered by families with them

 private:
  const tFilterDesign* select(const tFilterTable* table, Status& status);

  const tFilterTable *singlePoint, *buffered;
};
}  // namespace nOSTRAX100
