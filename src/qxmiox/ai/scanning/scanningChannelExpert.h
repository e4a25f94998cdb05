#pragma once
// A channel of the modules whose converters scan their channels. All channels of a device share the speed of the scan.
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"

namespace nOSTRAX100 {
class tScanningChannelExpert : public tPXIe_QV_AIBaseChannelExpert {
 public:
  virtual u32 getConverter(Status& status) { return getChannelNumber(status) % caps->input->converterCount; }

 protected:
  void registerAttributes(Status& status) override;
  void copySharedAttributes(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;

  // What both channels want must be the same speed, else settingsDiffer. Some families take the automatic choice for
  // the slowest speed, others for a wish of its own; these report custom speeds that differ by their entry alone.
  void checkSpeed(iPXIe_QVChannelExpertAccessor& lead, bool isAutomaticSlowest, Status& status);
  void fillEntry(nOSTRA100::tChannelInterfaceEntry& entry, Status& status);  // and commits

  tAttribute<i32> converterMode{attribute::converterMode};
  tAttribute<u32> converterEntry{attribute::converterEntry};
};
}  // namespace nOSTRAX100
