/*
 * Turns the status of the driver into text for people, and puts text of our own into it. explain
 * looks up the code and then goes through the entries of the description; writeList finds out
 * which type an entry holds, and an overload of write puts each value into words with the help of
 * the name tables. refuse and addHint work in the other direction: they store sentences as context
 * entries, which explain prints without a label.
 */
#include "host/explain.h"

#include <algorithm>
#include <cfloat>
#include <cmath>

#include "host/text.h"
#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmhwcfu/configuration.h"

namespace {
using namespace nQXMDBG100;

struct tName {
  i32 number;
  std::string_view name, meaning;
};
#include "names.inc"  // attributes, values and so on, made from platform/names.h

// A number without a name is written in digits, so nothing is lost when a table does not know it.
std::string find(std::span<const tName> names, i32 number, std::string (*write)(const tName&)) {
  const auto found = std::ranges::find(names, number, &tName::number);
  return found == names.end() ? std::to_string(number) : write(*found);
}
std::string name(const tName& one) { return std::string(one.name); }
std::string meaning(const tName& one) { return std::string(one.meaning); }
std::string both(const tName& one) { return meaning(one) + " (" + name(one) + ")"; }

std::string write(std::integral auto number) { return std::to_string(number); }
std::string write(f64 number) {
  // The smallest normal positive number serves as the limit of settings that must be greater than
  // zero.
  if (number == DBL_MIN) return "above 0";
  const f64 whole = std::round(number);  // limits have a little room for rounded values: 90.000009
  // The room grows with the value: 90.000009 is off by 0.000009, less than 90 * 2e-7 = 0.000018,
  // and becomes 90. At zero and below the room is not positive, so the number is written as it is.
  return text("%.10g", std::abs(number - whole) < 2e-7 * whole ? whole : number);
}
std::string write(const Wide& name) { return narrow(name); }
std::string write(const Guid& device) {  // nothing when it is gone
  Wide name;
  Status gone;
  nQXMHWCF100::tDeviceConfiguration().getDeviceIdentifier(device, name, gone);
  return write(name);
}
std::string write(const tPropertyID& setting) {
  // The keys of calibration steps are searched first, and what is not among them is taken for an
  // attribute.
  const bool isOfStep = std::ranges::find(calibrationKeys, setting.id, &tName::number) != std::end(calibrationKeys);
  return isOfStep ? find(calibrationKeys, setting.id, both) : find(attributes, setting.id, both);
}
std::string write(const tPropertyValue& value) { return find(values, value.value, name); }

// Tries each type in turn; the casts to types that the item does not have give null and add
// nothing. An item of none of these types gives an empty list, which explain skips.
template <class... T>
std::string writeList(const iVariantReportable& item) {
  std::string list;
  const auto append = [&](const auto* typed) {
    if (!typed) return;
    for (const auto& value : typed->getValues()) list += (list.empty() ? "" : ", ") + write(value);
  };
  (append(dynamic_cast<const tIntrinsicTypeReportable<T>*>(&item)), ...);
  return list;
}
}  // namespace

std::string explain(Status status) {
  if (status.code == 0) return "no error";
  std::string all = find(codes, status.code, both);
  const auto* description = dynamic_cast<Description*>(status.getDescription());
  if (!description) return all;
  bool isAttribute = false;  // its value follows in the same line
  f64 asked = NAN;           // of two limits only the one that it breaks is told
  for (const auto& [kind, key, item] : description->getEntries()) {
    if (kind != Description::eKind::item) continue;
    const std::string list = writeList<u32, u64, f64, Wide, Guid, tPropertyID, tPropertyValue>(*item);
    if (list.empty()) continue;
    const bool isValue = key == report::value || key == report::requestedValue || key == report::conflictingValue;
    // Must be found before the next line, while isAttribute still tells about the entry before
    // this one. The value then follows its attribute after a colon.
    const bool isItsValue = isAttribute && isValue;
    isAttribute = dynamic_cast<const tPropertyIDReportable*>(item.get()) != nullptr;
    const std::string what = find(reports, key, meaning);
    // Reads the leading number of the list; text without one gives 0.
    const f64 number = std::atof(list.c_str());
    if (isValue) asked = number;
    // With 12 asked, a highest of 10 is told and a lowest of 0 is left out. As long as nothing was
    // asked, the comparisons with NAN are false and both limits are told.
    if ((what == "highest allowed" && asked < number) || (what == "lowest allowed" && asked > number)) continue;
    all += isItsValue ? ": " : "\n  " + (isAttribute || key == report::context ? "" : what + ": ");
    all += list;
  }
  return all;
}

std::string listTerminalBlocks(u32 one) {
  const auto* const found = std::ranges::find(accessories, static_cast<i32>(one), &tName::number);
  if (found == std::end(accessories)) return {};
  const std::string_view known = found->name;
  // In "tbR814C" the model starts at 2 and ends at 6, which gives "R814". Without a letter after
  // the digits end is npos, and substr then takes the rest.
  const std::size_t model = known.find('R'), end = known.find_first_not_of("0123456789", model + 1);
  std::string list;
  for (const tName& other : accessories)
    if (other.name.find(known.substr(model, end - model)) != std::string_view::npos)  // "R814" of "tbR814C"
      list += (list.empty() ? "accessory::" : ", ") + name(other);
  return list;
}

void refuse(Status& status, i32 code, const std::string& why) {
  raise(status, {code}, item(report::context, wide(why)));
}
void addHint(Status& status, const std::string& hint) {
  // A status may carry a code alone, so it first gets an empty description to which the line can
  // be added.
  if (!status.getDescription()) status.attachDescription(Description());
  // Takes errors of adding the line, so that they do not mix with the one being explained.
  Status own;
  if (auto* description = dynamic_cast<Description*>(status.getDescription()))
    item(report::context, wide(hint))(*description, own);
}
