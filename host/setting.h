#pragma once
// Sets an attribute. A whole number serves where a fraction is expected, and a text where a name is.
#include <optional>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxvdxfu/attributes.h"

template <class T, class tWanted>
std::optional<T> convert(const tWanted& wanted) {  // nothing: it does not fit
  if constexpr (std::is_integral_v<T> && std::is_integral_v<tWanted>) {
    if (std::in_range<T>(+wanted)) return static_cast<T>(wanted);
  } else if constexpr (std::is_convertible_v<tWanted, T> && !std::is_integral_v<T>) {
    return static_cast<T>(wanted);
  } else if constexpr (std::is_convertible_v<tWanted, Name> && std::is_same_v<T, std::vector<Name>>) {
    return T{Name(wanted)};
  }
  return {};
}

template <class T, class... Strategy>
bool setAs(const char16_t* kind, nQXMEL200::iAttribute* attribute, const auto& wanted, Status& status) {
  auto* typed = dynamic_cast<nQXMEL200::tAttribute<T, Strategy...>*>(attribute);
  if (!typed) return false;
  const std::optional<T> value = convert<T>(wanted);
  if (value) return typed->setValueAndCommit(nQXMEL200::kUser, *value, status);
  raise(status, {code::wrongClass}, property(report::attribute, typed->id), item(report::neededValue, Wide(kind)));
  return false;
}

inline bool setAttribute(nQXMEL200::iAttribute* attribute, const auto& wanted, Status& status) {  // -> changed
  using tChannelName = nQXMEL200::tChannelNameAttributeSerializationStrategy;
  constexpr char16_t natural[] = u"a whole number, not below 0";
  return setAs<f64>(u"a number", attribute, wanted, status) ||
         setAs<i32>(u"a whole number", attribute, wanted, status) || setAs<u32>(natural, attribute, wanted, status) ||
         setAs<u64>(natural, attribute, wanted, status) || setAs<Name>(u"a name", attribute, wanted, status) ||
         setAs<Name, tChannelName>(u"a name", attribute, wanted, status) ||
         setAs<std::vector<Name>>(u"names", attribute, wanted, status) ||
         setAs<std::vector<f64>>(u"a list of numbers", attribute, wanted, status);
}
