#pragma once
// Settings that the channels of a device share.
#include "foundation/reportItems.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
// -200106, unless the place names another code, with the attribute and its value in force.
template <class T, class S>
void raiseAttributeValueError(Status& status, tAttribute<T, S>& a, const tError& place = {code::settingsDiffer}) {
  Status dropped;
  raise(status, place, attributeItems(a.id, read(a, dropped)));
}

// Each attribute must have the value that the lead channel has. The first difference is the error.
template <class... A>
void mustAgree(auto& lead, const tError& place, Status& status, A&... own) {
  const auto compare = [&](auto& a) {
    const auto wanted = readAttribute<decltype(a.coerced)>(lead.getAttribute(a.id, status), status);
    if (status.isNotFatal() && read(a, status) != wanted) raiseAttributeValueError(status, a, place);
  };
  (compare(own), ...);
}

template <class... A>
void copyFrom(auto& lead, Status& status, A&... own) {  // the values in force
  (own.setValue(readAttribute<decltype(own.coerced)>(lead.getAttribute(own.id, status), status), status), ...);
}
}  // namespace nOSTRAX100
