#pragma once
// Defaults and valid values of attributes, as tables that an expert applies once to the attributes it has registered.
#include "platform/qxvdxfu/ranges.h"

namespace ranges {
struct tChannelName {  // default of an attribute that holds a channel name
  const char16_t* text = u"";
  operator Name() const { return text; }
};
struct tNameList {  // one empty name
  operator std::vector<Name>() const { return std::vector<Name>(1); }
};
struct tNumberList {  // empty
  operator std::vector<f64>() const { return {}; }
};

template <class T>
struct tAttributeOf {  // the host's attribute for a default of type T
  using type = nQXMEL200::tAttribute<T>;
};
template <>
struct tAttributeOf<const char16_t*> {
  using type = nQXMEL200::tAttribute<Name>;
};
template <>
struct tAttributeOf<tChannelName> {
  using type = nQXMEL200::tAttribute<Name, nQXMEL200::tChannelNameAttributeSerializationStrategy>;
};
template <>
struct tAttributeOf<tNameList> {
  using type = nQXMEL200::tAttribute<std::vector<Name>>;
};
template <>
struct tAttributeOf<tNumberList> {
  using type = nQXMEL200::tAttribute<std::vector<f64>>;
};

template <class T>
struct tContent {
  T initial{};  // written as it stands, even when it is none of the valid values
  std::variant<std::monostate, nQXMEL200::tDiscreteRangeFlyweight<T>, nQXMEL200::tContinuousRangeFlyweight<T>,
               nQXMEL200::tIntervalRangeFlyweight<T>>
      valid{};
};

struct tRow {
  i32 id = 0;
  std::variant<tContent<i32>, tContent<u32>, tContent<u64>, tContent<f64>, tContent<const char16_t*>,
               tContent<tChannelName>, tContent<tNameList>, tContent<tNumberList>>
      content{};
  bool isGuarded = false;  // the attribute's observer may act on the default or refuse it

  constexpr tRow() = default;
  template <class T>
  constexpr tRow(i32 id, T initial) : id(id), content(tContent<T>{initial}) {}
  template <class T, template <class> class tRecord>
  constexpr tRow(i32 id, T initial, const tRecord<T>& valid) : id(id), content(tContent<T>{initial, valid}) {}
  template <class T>  // the first valid value is the default
  constexpr tRow(i32 id, const nQXMEL200::tDiscreteRangeFlyweight<T>& valid) : tRow(id, *valid.values, valid) {}
};
}  // namespace ranges

// Attributes that the expert has not registered are skipped. The first error ends the table.
struct tRangeTable {
  std::span<const ranges::tRow> runs[5];  // some belong to several tables
  void operator()(nQXMEL200::iAttributeProvider&, Status&) const;
};

void initStringAttribute(nQXMEL200::iAttributeProvider&, i32 id, const char16_t* initial, Status&);
