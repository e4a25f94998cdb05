/*
 * Checks trigger sources against the channel names of a scanlist and packs its channel numbers
 * into a bit mask.
 */
#include "qxmiox/channels/scanlist.h"

namespace nOSTRAX100 {
void verifyChannelNamesInScanlist(tChannelNameAttribute* first, tChannelNameAttribute* second,
                                  iPXIe_QVScanlist& scanlist, Status& status) {
  for (tChannelNameAttribute* source : {first, second}) {
    // A failed search also finds nothing, so the status is tested to keep that failure from being
    // reported as a missing channel.
    if (!source || scanlist.findChannelByName(read(*source, status), status) || status.isFatal()) continue;
    std::vector<Wide> names;
    scanlist.getChannelNames(names, status);
    raise(status, {code::triggerSourceNotInTask}, valueOf(*source), item(report::allowedNames, names));
  }
}

u32 getChannelMask(iPXIe_QVScanlist& scanlist, Status& status) {
  std::vector<u32> numbers;
  scanlist.getChannelNumbers(numbers, status);
  // Channels 1 and 3 give binary 1010, which is 10. Numbers from 32 up are left out, as shifting a
  // 32-bit value that far is undefined.
  u32 mask = 0;
  for (const u32 number : numbers)
    if (number < 32) mask |= 1u << number;
  return mask;
}
}  // namespace nOSTRAX100
