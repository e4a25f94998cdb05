#pragma once
// Settings that the channels of a device share. What counts is what the user wants: the value in force may be one that
// the last run derived.
#include "foundation/reportItems.h"
#include "qxmiox/attributes.h"

namespace nOSTRAX100 {
template <class T>
const tAttribute<T>* findIn(auto& channel, const tAttribute<T>& a, Status& status) {
  return status.isFatal() ? nullptr : castAttribute<tAttribute<T>>(channel.getAttribute(a.id, status), status);
}

// The first attribute that the lead channel wants otherwise is the error.
template <class... A>
void mustAgree(auto& lead, const tError& place, Status& status, A&... own) {
  const auto compare = [&](const auto& a) {
    const auto* wanted = findIn(lead, a, status);
    if (wanted && a.desired != wanted->desired) raise(status, place, attributeItems(a.id, a.desired));
  };
  (compare(own), ...);
}

template <class... A>
void copyFrom(auto& lead, Status& status, A&... own) {
  const auto copy = [&](auto& a) {
    const auto* wanted = findIn(lead, a, status);
    if (wanted && isSet(*wanted)) a.setValue(wanted->valueState, wanted->desired, status);
  };
  (copy(own), ...);
}
}  // namespace nOSTRAX100
