#pragma once
// Tells a module where the timing of its task comes from.
#include "qxmior/settings/blocks.h"
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
struct tTimingSources {  // what a family's record knows
  struct tCode {
    i32 source = 0, code = 0;  // value of the attribute, and the record's code for it
  };
  std::span<const tCode> codes;
  bool refusesOthers = false;
};

// Tells the record where the timing of the task comes from. True: it says something else than before.
u32 updateTimingSource(nOSTRA100::tChannelSettingsTail& tail, const tTimingSources& sources,
                       iPXIe_QVTimingExpertAccessor& timing, Status& status);
}  // namespace nOSTRAX100
