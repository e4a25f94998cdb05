#pragma once
// What a user gives for a setting. A whole number serves where a fraction is expected, and one name where several are.
#include "platform/qxvdxfu/attributes.h"

class tSetting : public std::variant<i64, f64, Name, std::vector<Name>, std::vector<f64>> {
 public:
  using variant::variant;
  tSetting(std::size_t count) : variant(static_cast<i64>(count)) {}
};

bool setAttribute(nQXMEL200::iAttribute* attribute, const tSetting& wanted, Status&);  // -> changed
