#include "platform/qxmdbgu/description.h"

#include <algorithm>
#include <charconv>

#include "platform/qxmdbgu/create.h"

namespace nQXMDBG100 {
namespace {
Wide widened(std::string_view digits) { return Wide(digits.begin(), digits.end()); }
template <class T>
Wide numberText(T value) {
  std::array<char, 32> digits{};
  const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), value).ptr;
  return widened({digits.data(), end});
}

Wide textOf(iReportableTranslator& translator, const auto& value) { return translator.toText(value); }
Wide textOf(iReportableTranslator& translator, const nQXORB100::tGUID& value) {
  Wide text = u"{";
  for (std::size_t i = 0; i < value.bytes.size(); ++i) {
    if (i == 4 || i == 6 || i == 8 || i == 10) text += u'-';
    text += u"0123456789abcdef"[value.bytes[i] >> 4];
    text += u"0123456789abcdef"[value.bytes[i] & 15];
  }
  return translator.toText(text + u"}");
}
Wide textOf(iReportableTranslator& translator, const tPropertyID& value) {
  return translator.toText(static_cast<u32>(value.id));
}
Wide textOf(iReportableTranslator& translator, const tPropertyValue& value) {
  return translator.toText(static_cast<u32>(value.value));
}

class tPlainTranslator : public iReportableTranslator {
 public:
  Object* getInterface(const Class&) override { return nullptr; }
  Wide toText(double value) override { return numberText(value); }
  Wide toText(u32 value) override { return numberText(value); }
  Wide toText(u64 value) override { return numberText(value); }
  Wide toText(const Wide& value) override { return value; }
  Wide getSeparator() override { return u", "; }
  Wide getOpening() override { return {}; }
  void begin(Wide&) override {}
};
}  // namespace

template <class T>
tIntrinsicTypeReportable<T>::tIntrinsicTypeReportable(T value, tStatus2& status) {
  if (!status.isFatal()) values.push_back(std::move(value));
}
template <class T>
tIntrinsicTypeReportable<T>::tIntrinsicTypeReportable(std::vector<T> values, tStatus2&) : values(std::move(values)) {}

template <class T>
void tIntrinsicTypeReportable<T>::translate(iReportableTranslator& translator, Wide& output, tStatus2& status) const {
  if (status.isFatal()) return;
  output += translator.getOpening();
  translator.begin(output);
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (i > 0) output += translator.getSeparator();
    output += textOf(translator, values[i]);
  }
  if (!values.empty()) return;
  Object* own = translator.getInterface(nQXORB100::classOf<iReportableTranslatorForEmptyContainers>());
  if (auto* empty = dynamic_cast<iReportableTranslatorForEmptyContainers*>(own)) output += empty->getEmptyText();
}

template <class T>
bool tIntrinsicTypeReportable<T>::isEqual(const iVariantReportable& other, tStatus2& status) const {
  const auto* same = dynamic_cast<const tIntrinsicTypeReportable*>(&other);
  return !status.isFatal() && same && values == same->values;
}
template <class T>
std::unique_ptr<nQXORB100::iCloneable> tIntrinsicTypeReportable<T>::clone(i32& code) const {
  return code < 0 ? nullptr : std::make_unique<tIntrinsicTypeReportable>(*this);
}
template <class T>
void tIntrinsicTypeReportable<T>::writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const {
  write(writer, values, code);
}
template <class T>
void tIntrinsicTypeReportable<T>::readExternal(nQXORB100::iObjectReader& reader, i32& code) {
  read(reader, values, code);
}

template class tIntrinsicTypeReportable<u32>;
template class tIntrinsicTypeReportable<u64>;
template class tIntrinsicTypeReportable<double>;
template class tIntrinsicTypeReportable<Wide>;
template class tIntrinsicTypeReportable<nQXORB100::tGUID>;
template class tIntrinsicTypeReportable<tPropertyID>;
template class tIntrinsicTypeReportable<tPropertyValue>;

// In a stream an item is told by its place here.
static const nQXORB100::tClassImplementation registrations[]{
    registered<tIntrinsicTypeReportable<u32>>("nQXMDBG100::tIntrinsicTypeReportable<u32>"),
    registered<tIntrinsicTypeReportable<u64>>("nQXMDBG100::tIntrinsicTypeReportable<u64>"),
    registered<tIntrinsicTypeReportable<double>>("nQXMDBG100::tIntrinsicTypeReportable<f64>"),
    registered<tIntrinsicTypeReportable<Wide>>("nQXMDBG100::tIntrinsicTypeReportable<text>"),
    registered<tGUIDReportable>("nQXMDBG100::tGUIDReportable"),
    registered<tPropertyIDReportable>("nQXMDBG100::tPropertyIDReportable"),
    registered<tEnumPropertyReportable>("nQXMDBG100::tEnumPropertyReportable"),
};

void tStatus2Description::addReportItem(i32 key, const iVariantReportable& item, tStatus2& status) {
  if (status.isFatal()) return;
  std::shared_ptr<nQXORB100::iCloneable> copy = item.clone(status.code);
  if (auto value = std::dynamic_pointer_cast<const iVariantReportable>(copy)) {
    entries.push_back({eKind::item, key, std::move(value)});
  }
}
void tStatus2Description::addHeader(i32 number) { entries.push_back({eKind::header, number, nullptr}); }
void tStatus2Description::addNewline() { entries.push_back({eKind::newline, 0, nullptr}); }
bool tStatus2Description::findMatchingUsageType(i32 key) const {
  return std::any_of(entries.begin(), entries.end(),
                     [&](const tEntry& entry) { return entry.kind == eKind::item && entry.number == key; });
}

void tStatus2Description::toString(Wide& output, tStatus2& status) const {
  tPlainTranslator translator;
  for (const tEntry& entry : entries) {
    if (entry.kind == eKind::header) output += u"(" + numberText(entry.number) + u")";
    if (entry.kind == eKind::item) {
      output += u"[" + numberText(entry.number) + u"] ";
      entry.value->translate(translator, output, status);
    }
    output += u'\n';
  }
}

std::unique_ptr<nQXORB100::iCloneable> tStatus2Description::clone(i32& code) const {
  if (code < 0) return nullptr;
  auto copy = std::make_unique<tStatus2Description>();
  copy->entries = entries;  // the items themselves never change
  return copy;
}

void tStatus2Description::writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const {
  writer.writeU32(static_cast<u32>(entries.size()), code);
  for (const tEntry& entry : entries) {
    writer.writeU8(static_cast<u8>(entry.kind), code);
    writer.writeI32(entry.number, code);
    if (entry.kind != eKind::item) continue;
    const auto type = std::find_if(std::begin(registrations), std::end(registrations),
                                   [&](const auto& row) { return *row.identity.type == typeid(*entry.value); });
    writer.writeU8(static_cast<u8>(type - registrations), code);
    entry.value->writeExternal(writer, code);
  }
}
void tStatus2Description::readExternal(nQXORB100::iObjectReader& reader, i32& code) {
  const u32 count = reader.readU32(code);
  if (code >= 0 && count > reader.bytesLeft()) code = code::outOfMemory;
  std::vector<tEntry> read;
  for (u32 i = 0; i < count && code >= 0; ++i) {
    const u8 kind = reader.readU8(code);
    tEntry entry{static_cast<eKind>(kind), reader.readI32(code), nullptr};
    if (kind > static_cast<u8>(eKind::newline)) code = code::internalInconsistency;
    if (entry.kind == eKind::item) {
      const u8 type = reader.readU8(code);
      if (code >= 0 && type >= std::size(registrations)) code = code::internalInconsistency;
      if (code < 0) return;
      const std::shared_ptr<Object> object(registrations[type].factory(code));
      const auto item = std::dynamic_pointer_cast<iVariantReportable>(object);
      item->readExternal(reader, code);
      entry.value = item;
    }
    read.push_back(std::move(entry));
  }
  if (code >= 0) entries = std::move(read);
}
}  // namespace nQXMDBG100
