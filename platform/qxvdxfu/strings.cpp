#include "platform/qxvdxfu/strings.h"

#include <algorithm>

namespace nQXVDXS100 {
namespace {
struct tFolding {  // a zero unit ends it early
  char16_t units[3];
};

struct tRun {  // units first, first + step ... last fold to unit + distance
  char16_t first, last;
  u8 step;
  i16 distance;
};
constexpr tRun kRuns[]{
    {0x0041, 0x005A, 1, 32},   {0x00B5, 0x00B5, 1, 775},  {0x00C0, 0x00D6, 1, 32},   {0x00D8, 0x00DE, 1, 32},
    {0x0100, 0x012E, 2, 1},    {0x0132, 0x0136, 2, 1},    {0x0139, 0x0147, 2, 1},    {0x014A, 0x0176, 2, 1},
    {0x0178, 0x0178, 1, -121}, {0x0179, 0x017D, 2, 1},    {0x017F, 0x017F, 1, -268}, {0x0181, 0x0181, 1, 210},
    {0x0182, 0x0184, 2, 1},    {0x0186, 0x0186, 1, 206},  {0x0187, 0x0187, 1, 1},    {0x0189, 0x018A, 1, 205},
    {0x018B, 0x018B, 1, 1},    {0x018E, 0x018E, 1, 79},   {0x018F, 0x018F, 1, 202},  {0x0190, 0x0190, 1, 203},
    {0x0191, 0x0191, 1, 1},    {0x0193, 0x0193, 1, 205},  {0x0194, 0x0194, 1, 207},  {0x0196, 0x0196, 1, 211},
    {0x0197, 0x0197, 1, 209},  {0x0198, 0x0198, 1, 1},    {0x019C, 0x019C, 1, 211},  {0x019D, 0x019D, 1, 213},
    {0x019F, 0x019F, 1, 214},  {0x01A0, 0x01A4, 2, 1},    {0x01A6, 0x01A6, 1, 218},  {0x01A7, 0x01A7, 1, 1},
    {0x01A9, 0x01A9, 1, 218},  {0x01AC, 0x01AC, 1, 1},    {0x01AE, 0x01AE, 1, 218},  {0x01AF, 0x01AF, 1, 1},
    {0x01B1, 0x01B2, 1, 217},  {0x01B3, 0x01B5, 2, 1},    {0x01B7, 0x01B7, 1, 219},  {0x01B8, 0x01B8, 1, 1},
    {0x01BC, 0x01BC, 1, 1},    {0x01C4, 0x01C4, 1, 2},    {0x01C5, 0x01C5, 1, 1},    {0x01C7, 0x01C7, 1, 2},
    {0x01C8, 0x01C8, 1, 1},    {0x01CA, 0x01CA, 1, 2},    {0x01CB, 0x01DB, 2, 1},    {0x01DE, 0x01EE, 2, 1},
    {0x01F1, 0x01F1, 1, 2},    {0x01F2, 0x01F4, 2, 1},    {0x01F6, 0x01F6, 1, -97},  {0x01F7, 0x01F7, 1, -56},
    {0x01F8, 0x021E, 2, 1},    {0x0220, 0x0220, 1, -130}, {0x0222, 0x0232, 2, 1},    {0x1E00, 0x1E94, 2, 1},
    {0x1E9B, 0x1E9B, 1, -58},  {0x2160, 0x216F, 1, 16},   {0x24B6, 0x24CF, 1, 26},   {0xFF21, 0xFF3A, 1, 32},
};
constexpr struct {
  char16_t unit;
  tFolding folding;
} kExpansions[]{
    {0x00DF, {u's', u's'}},       {0x0130, {u'i', 0x0307}},     {0x0149, {0x02BC, u'n'}}, {0x01F0, {u'j', 0x030C}},
    {0x1E96, {u'h', 0x0331}},     {0x1E97, {u't', 0x0308}},     {0x1E98, {u'w', 0x030A}}, {0x1E99, {u'y', 0x030A}},
    {0x1E9A, {u'a', 0x02BE}},     {0xFB00, {u'f', u'f'}},       {0xFB01, {u'f', u'i'}},   {0xFB02, {u'f', u'l'}},
    {0xFB03, {u'f', u'f', u'i'}}, {0xFB04, {u'f', u'f', u'l'}}, {0xFB05, {u's', u't'}},   {0xFB06, {u's', u't'}},
};

template <char16_t first, char16_t last>
struct tTable {  // one folding for each unit of a range
  std::array<tFolding, last - first + 1> foldings{};
  constexpr tTable() {
    for (u32 unit = first; unit <= last; ++unit) foldings[unit - first] = {{static_cast<char16_t>(unit)}};
    for (const tRun& run : kRuns) {
      if (run.first < first || run.last > last) continue;
      for (u32 unit = run.first; unit <= run.last; unit += run.step)
        foldings[unit - first] = {{static_cast<char16_t>(unit + run.distance)}};
    }
    for (const auto& [unit, folding] : kExpansions)
      if (unit >= first && unit <= last) foldings[unit - first] = folding;
  }
  constexpr bool covers(char16_t unit) const { return unit >= first && unit <= last; }
  constexpr const tFolding& operator[](char16_t unit) const { return foldings[unit - first]; }
};
constexpr tTable<0x0041, 0x0232> kLatin;
constexpr tTable<0x1E00, 0x1E9B> kLatinAdditional;
constexpr tTable<0x2160, 0x216F> kRomanNumerals;
constexpr tTable<0x24B6, 0x24CF> kCircled;
constexpr tTable<0xFB00, 0xFB06> kLigatures;
constexpr tTable<0xFF21, 0xFF3A> kFullwidth;

constexpr tFolding fold(char16_t unit) {
  if (kLatin.covers(unit)) return kLatin[unit];
  if (kLatinAdditional.covers(unit)) return kLatinAdditional[unit];
  if (kRomanNumerals.covers(unit)) return kRomanNumerals[unit];
  if (kCircled.covers(unit)) return kCircled[unit];
  if (kLigatures.covers(unit)) return kLigatures[unit];
  if (kFullwidth.covers(unit)) return kFullwidth[unit];
  return {{unit}};
}

class tFoldedText {  // the folded form of a text, unit by unit
 public:
  explicit tFoldedText(std::u16string_view text) : rest(text) {}
  i32 next() {  // -1: the end
    if (used == 3 || current.units[used] == 0) {
      if (rest.empty()) return -1;
      current = fold(rest.front());
      rest.remove_prefix(1);
      used = 0;
    }
    return current.units[used++];
  }

 private:
  std::u16string_view rest;
  tFolding current{};
  u32 used = 3;
};
}  // namespace

u32 foldCodeUnit(char16_t unit, char16_t (&folded)[3]) {
  const tFolding folding = fold(unit);
  std::copy_n(folding.units, 3, folded);
  return folded[1] == 0 ? 1 : folded[2] == 0 ? 2 : 3;
}

int compareFolded(std::u16string_view a, std::u16string_view b) {
  const auto lower = [](char16_t unit) { return unit >= u'A' && unit <= u'Z' ? unit + 32 : unit; };
  size_t same = 0;  // nearly all names are plain ASCII, where a unit folds to one unit
  for (const size_t common = std::min(a.size(), b.size()); same < common; ++same) {
    if (a[same] == b[same]) continue;
    if (a[same] > 0x7F || b[same] > 0x7F) break;
    if (lower(a[same]) != lower(b[same])) return lower(a[same]) < lower(b[same]) ? -1 : 1;
  }
  tFoldedText left(a.substr(same)), right(b.substr(same));
  for (;;) {
    const i32 x = left.next(), y = right.next();
    if (x != y) return x < y ? -1 : 1;
    if (x < 0) return 0;
  }
}

size_t findFolded(std::u16string_view text, std::u16string_view part, size_t from) {
  if (part.empty()) return text.npos;
  for (size_t start = from; start < text.size(); ++start) {
    char16_t first[3];
    const u32 needed = foldCodeUnit(text[start], first);  // the part must cover the whole first unit
    tFoldedText here(text.substr(start)), wanted(part);
    for (u32 matched = 0;; ++matched) {
      const i32 unit = wanted.next();
      if (unit < 0 && matched >= needed) return start;
      if (unit < 0 || unit != here.next()) break;
    }
  }
  return text.npos;
}
}  // namespace nQXVDXS100
