#pragma once
// One setting that all channels of a device share: read from the channel that represents the scanlist, written to all.
#include "qxmiox/attributes.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
template <class T>  // u32 or i32
class tPXIe_QVScanlistAttributeAccessor {
 public:
  tPXIe_QVScanlistAttributeAccessor(iPXIe_QVScanlist* scanlist, i32 id, Status& status) : scanlist(scanlist), id(id) {
    if (!scanlist) raise(status, {code::notFound, kSource, 24});
  }

  // The first flagged channel represents the scanlist, without one the first channel. No channel: null, no error.
  tAttribute<T>* getAttribute(Status& status) const {
    const u32 count = status.isFatal() ? 0 : scanlist->getNumberOfChannels();
    if (!count) return nullptr;
    u32 lead = 0;
    while (lead < count && !scanlist->isChannelFlagged(lead, status)) ++lead;
    return castAttribute<tAttribute<T>>(scanlist->getChannelAttribute(lead < count ? lead : 0, id, status), status);
  }
  T getValue(Status& status) const {
    tAttribute<T>* found = getAttribute(status);
    if (!found) raise(status, {code::internalInconsistency, kSource, 55});
    return found ? read(*found, status) : T{};
  }
  void setValue(T value, Status& status) const {
    for (u32 i = 0; status.isNotFatal() && i < scanlist->getNumberOfChannels(); ++i) {
      auto* own = castAttribute<tAttribute<T>>(scanlist->getChannelAttribute(i, id, status), status);
      if (own) own->setValue(value, status);
    }
  }

 private:
  static constexpr char kSource[] = "tPXIe_QVScanlistAttributeAccessor";
  iPXIe_QVScanlist* scanlist;
  i32 id;
};
}  // namespace nOSTRAX100
