#include "platform/qxvdxfu/channelLists.h"

#include <algorithm>

namespace nQXMSAI100 {
namespace {
using tView = std::u16string_view;
constexpr size_t mostDigits = 5;  // of a channel number; a longer one would only fill the memory with names

bool isDigit(char16_t unit) { return unit >= u'0' && unit <= u'9'; }

u32 toNumber(tView digits) {
  u32 number = 0;
  for (const char16_t digit : digits) number = number * 10 + (digit - u'0');
  return number;
}

struct tNumberedName {
  tView prefix, digits;  // no digits: the name has no number
  explicit tNumberedName(tView name) {
    size_t start = name.size();
    while (start > 0 && name.size() - start < mostDigits && isDigit(name[start - 1])) --start;
    while (start + 1 < name.size() && name[start] == u'0') ++start;  // leading zeros stay in the name
    prefix = name.substr(0, start), digits = name.substr(start);
  }
};

Wide numbered(tView prefix, u32 number) {
  const std::string digits = std::to_string(number);
  return Wide(prefix).append(digits.begin(), digits.end());
}

tView trimmed(tView text) {
  const size_t first = text.find_first_not_of(u" \t"), last = text.find_last_not_of(u" \t");
  return first == text.npos ? tView() : text.substr(first, last + 1 - first);
}

void expand(tView entry, std::vector<Wide>& names) {
  const size_t colon = entry.find(u':');
  const tNumberedName first(trimmed(entry.substr(0, colon)));
  const tView last = colon == entry.npos ? tView() : trimmed(entry.substr(colon + 1));
  if (first.digits.empty() || last.empty() || last.size() > mostDigits ||
      !std::all_of(last.begin(), last.end(), isDigit))
    return void(names.emplace_back(entry));  // no range; whoever looks the name up reports it
  const u32 end = toNumber(last);
  for (u32 number = toNumber(first.digits);; number < end ? ++number : --number) {
    names.push_back(numbered(first.prefix, number));
    if (number == end) return;
  }
}
}  // namespace

void parseColonSyntaxStringToVectorW(const Wide& text, std::vector<Wide>& names, Status& status) {
  if (status.isFatal()) return;
  for (tView rest = text; !rest.empty();) {
    const size_t comma = std::min(rest.find(u','), rest.size());
    if (const tView entry = trimmed(rest.substr(0, comma)); !entry.empty()) expand(entry, names);
    rest.remove_prefix(std::min(comma + 1, rest.size()));
  }
}

void cpVectorToStringWc(const std::vector<Wide>& names, Wide& text, Status& status) {
  if (status.isFatal()) return;
  text.clear();
  for (const Wide& name : names) (text.empty() ? text : text += u',') += name;
}

void combineChannelListUsingRangeSyntaxW(Wide& text, Status& status) {
  std::vector<Wide> names, ranges;
  parseColonSyntaxStringToVectorW(text, names, status);
  for (size_t first = 0, next; first < names.size(); first = next) {
    const tNumberedName start(names[first]);
    u32 number = toNumber(start.digits);
    for (next = first + 1; !start.digits.empty() && next < names.size(); ++next, ++number)
      if (names[next] != numbered(start.prefix, number + 1)) break;
    ranges.push_back(next - first > 1 ? numbered(names[first] + u':', number) : names[first]);
  }
  cpVectorToStringWc(ranges, text, status);
}

void parseNameToComponentsW(const Wide& name, Wide& device, Wide& channel, Status& status) {
  if (status.isFatal()) return;
  const Wide whole = name;  // the name may be one of the two results
  const size_t slash = std::min(whole.find(u'/'), whole.size());
  device = whole.substr(0, slash);
  channel = whole.substr(std::min(slash + 1, whole.size()));
}
}  // namespace nQXMSAI100
