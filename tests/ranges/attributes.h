/*
 * Builds sets of attributes from range tables and checks afterwards that a table has filled them.
 * The add method makes an attribute of the fitting type for each row id, the table under test
 * writes to them through the provider interface, and expectFilled walks the same rows again to
 * compare. Both walks use forEachRow, which unpacks the variant of a row so that the visitor sees
 * the concrete type.
 */
#pragma once
// Attributes for tables to fill, made from the rows of the tables.
#include <gtest/gtest.h>

#include <unordered_map>

#include "ranges/table.h"

struct tTestAttributes : nQXMEL200::iAttributeProvider {
  std::unordered_map<i32, std::unique_ptr<nQXMEL200::iAttribute>> all;

  tTestAttributes() = default;
  explicit tTestAttributes(const tRangeTable& table) { add(table); }
  void add(const tRangeTable& table) {  // an id that two rows share counts once
    forEachRow(table, [&](const ranges::tRow& row, const auto& content) {
      using A = typename ranges::tAttributeOf<std::decay_t<decltype(content.initial)>>::type;
      // The first row with an id decides the type of the attribute; a later one changes nothing.
      all.try_emplace(row.id, std::make_unique<A>(row.id));
    });
  }
  template <class T>
  nQXMEL200::tAttribute<T>& at(i32 id) {
    return dynamic_cast<nQXMEL200::tAttribute<T>&>(*all.at(id));
  }
  // An unknown id gives null without an error, which is how a table recognizes an attribute it has
  // to skip.
  nQXMEL200::iAttribute* getAttribute(i32 id, Status&) override {
    const auto found = all.find(id);
    return found == all.end() ? nullptr : found->second.get();
  }
  nQXMEL200::iAttribute* getAttributeWithContext(i32 id, const Wide&, Status& status) override {
    return getAttribute(id, status);
  }

  static void forEachRow(const tRangeTable& table, const auto& visit) {
    for (const auto& run : table.runs) {
      for (const ranges::tRow& row : run) {
        std::visit([&](const auto& content) { visit(row, content); }, row.content);
      }
    }
  }
};

// Every row of the table stands in its attribute: default, states and valid values.
inline void expectFilled(const tRangeTable& table, tTestAttributes& attributes) {
  tTestAttributes::forEachRow(table, [&](const ranges::tRow& row, const auto& content) {
    SCOPED_TRACE(row.id);
    using A = typename ranges::tAttributeOf<std::decay_t<decltype(content.initial)>>::type;
    const auto& attribute = dynamic_cast<const A&>(*attributes.all.at(row.id));
    // Converts the value of the row to the type of the attribute, so that a string literal is
    // compared as a string.
    const decltype(attribute.defaultValue) initial = content.initial;
    EXPECT_EQ(attribute.defaultValue, initial);
    EXPECT_EQ(attribute.desired, initial);
    EXPECT_EQ(attribute.coerced, initial);
    EXPECT_EQ(attribute.valueState, nQXMEL200::kDefault);
    EXPECT_EQ(attribute.verified, 0u);
    // The attribute points into the row instead of holding a copy, so addresses are compared and a
    // table has to outlive the attributes it filled. Index 0 of the variant means no valid values:
    // both pointers are then null.
    const void* record = std::visit([](const auto& valid) -> const void* { return &valid; }, content.valid);
    EXPECT_EQ(attribute.rangeRecord, content.valid.index() ? record : nullptr);
    EXPECT_EQ(attribute.range != nullptr, content.valid.index() != 0);
  });
}
