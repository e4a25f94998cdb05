#include "qxmiox/channels/scanlist.h"

namespace nOSTRAX100 {
void verifyChannelNamesInScanlist(tChannelNameAttribute* first, tChannelNameAttribute* second,
                                  iPXIe_QVScanlist& scanlist, Status& status) {
  for (tChannelNameAttribute* source : {first, second}) {
    if (!source || scanlist.findChannelByName(read(*source, status), status) || status.isFatal()) continue;
    std::vector<Wide> names;
    scanlist.getChannelNames(names, status);
    raise(status, {code::triggerSourceNotInTask}, valueOf(*source), item(report::allowedNames, names));
  }
}
}  // namespace nOSTRAX100
