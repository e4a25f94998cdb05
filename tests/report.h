#pragma once
// What an error tells, in short, and the same written from names:
//   EXPECT_EQ(describe(status), reported(code::valueOutOfRange, {{report::attribute, attribute::coupling},
//                                                                {report::requestedValue, value::ac}}));
#include <charconv>
#include <cmath>
#include <cstdlib>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

struct tReportText : nQXMDBG100::iReportableTranslator {
  int digits = 17;  // of numbers with a fraction
  explicit tReportText(int digits) : digits(digits) {}

  static std::string write(const auto& value) {
    if constexpr (std::is_arithmetic_v<std::decay_t<decltype(value)>>) {
      std::array<char, 32> text{};
      return {text.data(), std::to_chars(text.data(), text.data() + text.size(), value).ptr};
    } else {
      return std::string(std::begin(value), std::end(value));
    }
  }
  static Wide widen(const std::string& text) { return Wide(text.begin(), text.end()); }

  Object* getInterface(const Class&) override { return nullptr; }
  Wide toText(double value) override {
    std::array<char, 32> rounded{};
    std::snprintf(rounded.data(), rounded.size(), "%.*g", digits, value);
    const double shown = std::strtod(rounded.data(), nullptr);
    return widen(write(std::isinf(shown) ? value : shown));  // the largest number stays one
  }
  Wide toText(u32 value) override { return widen(write(value)); }
  Wide toText(u64 value) override { return widen(write(value)); }
  Wide toText(const Wide& value) override { return value; }
  Wide getSeparator() override { return u", "; }
  Wide getOpening() override { return {}; }
  void begin(Wide&) override {}
};

// The code, then "[key] value" for each item, "(number)" for a header and "|" for a new line.
inline std::string describe(const Status& status, int digits = 17) {
  std::string all = tReportText::write(status.code);
  Status copy = status, dropped;
  const auto* description = dynamic_cast<Description*>(copy.getDescription());
  if (!description) return all;
  tReportText translator(digits);
  for (const auto& entry : description->getEntries()) {
    using enum Description::eKind;
    Wide text;
    if (entry.kind == item) entry.value->translate(translator, text, dropped);
    const std::string number = std::to_string(entry.number);
    all += entry.kind == newline ? " |" : entry.kind == header ? " (" + number + ")" : " [" + number + "] ";
    all.append(text.begin(), text.end());
  }
  return all;
}

struct tReported {  // one part of a report
  std::string text;
  tReported(i32 key, const auto& first, const auto&... more) : text(" [" + std::to_string(key) + "] ") {
    text += write(first);
    ((text += ", " + write(more)), ...);
  }
  static tReported newLine() { return tReported(" |"); }
  static tReported header(i32 number) { return tReported(" (" + std::to_string(number) + ")"); }

 private:
  explicit tReported(std::string text) : text(std::move(text)) {}
  static std::string write(std::string_view text) { return std::string(text); }
  template <class T>
  requires std::is_arithmetic_v<T>
  static std::string write(T value) { return tReportText::write(value); }
};
inline std::string reported(i32 code, std::initializer_list<tReported> parts = {}) {
  std::string all = tReportText::write(code);
  for (const tReported& part : parts) all += part.text;
  return all;
}
