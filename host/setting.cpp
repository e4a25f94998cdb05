#include "host/setting.h"

#include <cmath>
#include <optional>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

template <class T>
static std::optional<T> convert(const tSetting& wanted) {  // nothing: it does not fit
  const auto fit = []<class tGiven>(const tGiven& given) -> std::optional<T> {
    constexpr bool isWhole = std::is_same_v<tGiven, i64>;
    if constexpr (std::is_integral_v<T> && isWhole) {
      if (std::in_range<T>(given)) return static_cast<T>(given);
    } else if constexpr (std::is_same_v<T, f64> && std::is_same_v<tGiven, f64>) {
      if (std::isfinite(given)) return given;
    } else if constexpr (std::is_same_v<T, tGiven> || (std::is_same_v<T, f64> && isWhole)) {
      return static_cast<T>(given);
    } else if constexpr (std::is_same_v<T, std::vector<Name>> && std::is_same_v<tGiven, Name>) {
      return T{given};
    }
    return {};
  };
  return std::visit<std::optional<T>>(fit, wanted);
}

template <class T, class... Strategy>
static bool setAs(const char16_t* kind, nQXMEL200::iAttribute* attribute, const tSetting& wanted, Status& status) {
  auto* typed = dynamic_cast<nQXMEL200::tAttribute<T, Strategy...>*>(attribute);
  if (!typed) return false;
  if (const auto value = convert<T>(wanted)) return typed->setValueAndCommit(nQXMEL200::kUser, *value, status);
  raise(status, {code::wrongClass}, property(report::attribute, typed->id), item(report::neededValue, Wide(kind)));
  return false;
}

bool setAttribute(nQXMEL200::iAttribute* attribute, const tSetting& wanted, Status& status) {
  using tChannelName = nQXMEL200::tChannelNameAttributeSerializationStrategy;
  constexpr char16_t natural[] = u"a whole number, not below 0";
  return setAs<f64>(u"a number", attribute, wanted, status) ||
         setAs<i32>(u"a whole number", attribute, wanted, status) || setAs<u32>(natural, attribute, wanted, status) ||
         setAs<u64>(natural, attribute, wanted, status) || setAs<Name>(u"a name", attribute, wanted, status) ||
         setAs<Name, tChannelName>(u"a name", attribute, wanted, status) ||
         setAs<std::vector<Name>>(u"names", attribute, wanted, status) ||
         setAs<std::vector<f64>>(u"a list of numbers", attribute, wanted, status);
}
