// Names that compare without letter case.
#include "platform/qxvdxfu/strings.h"

#include <gtest/gtest.h>

using namespace nQXVDXS100;

// Checks comparing and searching of names by folded text, where one unit may become several, as
// with the sharp s that equals ss. The tables give the expected order or position, and each
// comparison is also made the other way round. Another test runs through every 16-bit unit to show
// that folding twice changes nothing.
TEST(Strings, CompareByFullFolding) {
  // A sorts after the underscore because it folds to the small letter, 0x61 against 0x5F. The
  // texts with an embedded zero are built with their length, since the comparison has to go on
  // behind it.
  const struct {
    Wide a, b;
    int order;
  } cases[]{
      {u"Stra\u00DFe", u"STRASSE", 0},
      {u"\uFB03", u"FFI", 0},
      {u"\u216B", u"\u217B", 0},
      {u"\u24B6\uFF21", u"\u24D0\uFF41", 0},
      {u"\u0130", u"i\u0307", 0},
      {u"\u0130", u"i", 1},
      {u"\u00B5", u"\u03BC", 0},
      {u"\u01C4", u"\u01C5", 0},
      {u"\u1E9B", u"\u1E60", 0},
      {u"\u0391", u"\u03B1", -1},  // Greek is not folded
      {u"", u"", 0},
      {u"", u"x", -1},
      {u"abc", u"AB", 1},
      {u"A", u"_", 1},
      {u"a", u"B", -1},
      {Wide(u"a\0b", 3), Wide(u"A\0C", 3), -1},
  };
  for (const auto& [a, b, order] : cases) {
    SCOPED_TRACE(testing::PrintToString(a + u" " + b));
    EXPECT_EQ(compareFolded(a, b), order);
    EXPECT_EQ(compareFolded(b, a), -order);
  }
}

TEST(Strings, FoldingsAreFinal) {  // a folded unit that folds again would make equality depend on the order of steps
  for (u32 unit = 0; unit <= 0xFFFF; ++unit) {
    // Three units are needed for a ligature such as U+FB03, which folds to ffi.
    char16_t folded[3], again[3];
    const u32 length = foldCodeUnit(static_cast<char16_t>(unit), folded);
    for (u32 i = 0; i < length; ++i) {
      ASSERT_EQ(foldCodeUnit(folded[i], again), 1u) << unit;
      ASSERT_EQ(again[0], folded[i]) << unit;
    }
  }
}

TEST(Strings, Find) {
  // Positions count units of the text as given, not of its folded form. An empty part is not
  // found.
  const struct {
    Wide text, part;
    size_t from, at;
  } cases[]{
      {u"xSSy", u"\u00DF", 0, 1},   {u"x\u00DFy", u"s", 0, Wide::npos},
      {u"x\u00DFy", u"ss", 0, 1},   {u"a\u00DF", u"as", 0, 0},
      {u"ABC", u"bc", 0, 1},        {u"abc", u"a", 3, Wide::npos},
      {u"abc", u"", 0, Wide::npos}, {u"abab", u"AB", 1, 2},
      {u"aab", u"AB", 0, 1},        {u"ab", u"abc", 0, Wide::npos},
  };
  for (const auto& [text, part, from, at] : cases)
    EXPECT_EQ(findFolded(text, part, from), at) << testing::PrintToString(text + u" " + part);
}

TEST(Strings, NamesCompareWithAnyText) {
  const Name name(u"Dev1/ai0");
  const Wide plain(u"DEV1/AI0");
  EXPECT_TRUE(name == plain && plain == name && name == u"dev1/Ai0" && std::u16string_view(plain) == name);
  EXPECT_TRUE(name != u"Dev1/ai1" && name < u"DEV1/AI1");
  // The map orders its keys by the same folding, so both spellings are one key.
  EXPECT_EQ((std::map<Name, int>{{u"a", 1}, {u"A", 2}}.size()), 1u);
}
