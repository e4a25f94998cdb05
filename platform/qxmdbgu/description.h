#pragma once
// What an error tells beside its code.
#include "platform/qxmdbgu/status.h"

namespace nQXMDBG100 {
class iReportableTranslatorForEmptyContainers : public virtual Object {
 public:
  virtual Wide getEmptyText() = 0;
};

class iReportableTranslator {  // turns values into text
 public:
  virtual ~iReportableTranslator() = default;
  virtual Object* getInterface(const Class&) = 0;  // asked for the class above
  virtual Wide toText(double value) = 0;
  virtual Wide toText(u32 value) = 0;
  virtual Wide toText(u64 value) = 0;
  virtual Wide toText(const Wide& value) = 0;
  virtual Wide getSeparator() = 0;
  virtual Wide getOpening() = 0;
  virtual void begin(Wide& output) = 0;  // called once, after the opening text
};

class iVariantReportable : public virtual nQXORB100::iCloneableExternalizable {
 public:
  virtual void translate(iReportableTranslator& translator, Wide& output, tStatus2& status) const = 0;
  virtual bool isEqual(const iVariantReportable& other, tStatus2& status) const = 0;
};

template <class T>  // T: u32, u64, double, Wide and the three below
class tIntrinsicTypeReportable : public virtual iVariantReportable {
 public:
  tIntrinsicTypeReportable() = default;
  tIntrinsicTypeReportable(T value, tStatus2& status);                // stays empty on an errored status
  tIntrinsicTypeReportable(std::vector<T> values, tStatus2& status);  // taken on an errored status, too
  const std::vector<T>& getValues() const { return values; }
  void translate(iReportableTranslator& translator, Wide& output, tStatus2& status) const override;
  bool isEqual(const iVariantReportable& other, tStatus2& status) const override;
  std::unique_ptr<nQXORB100::iCloneable> clone(i32& code) const override;
  void writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const override;
  void readExternal(nQXORB100::iObjectReader& reader, i32& code) override;

 private:
  std::vector<T> values;
};
struct tPropertyID {
  i32 id = 0;
  bool operator==(const tPropertyID&) const = default;
  static auto fields(auto& p) { return std::tie(p.id); }  // stream form
};
struct tPropertyValue {  // an enumerated value of a property
  i32 id = 0, value = 0;
  bool operator==(const tPropertyValue&) const = default;
  static auto fields(auto& p) { return std::tie(p.id, p.value); }
};
using tGUIDReportable = tIntrinsicTypeReportable<nQXORB100::tGUID>;
using tPropertyIDReportable = tIntrinsicTypeReportable<tPropertyID>;
using tEnumPropertyReportable = tIntrinsicTypeReportable<tPropertyValue>;

class iStatus2Description : public virtual nQXORB100::iCloneableExternalizable {
 public:
  virtual void toString(Wide& output, tStatus2& status) const = 0;
};

class tStatus2Description : public virtual iStatus2Description {
 public:
  enum class eKind : u8 { item, header, newline };
  struct tEntry {
    eKind kind;
    i32 number;                                       // report key or header number
    std::shared_ptr<const iVariantReportable> value;  // only for an item
  };
  void addReportItem(i32 key, const iVariantReportable& item, tStatus2& status);  // keeps a clone
  void addHeader(i32 number);
  void addNewline();
  bool findMatchingUsageType(i32 key) const;                         // is there an item under this key?
  const std::vector<tEntry>& getEntries() const { return entries; }  // in the order of adding
  void toString(Wide& output, tStatus2& status) const override;
  std::unique_ptr<nQXORB100::iCloneable> clone(i32& code) const override;
  void writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const override;
  void readExternal(nQXORB100::iObjectReader& reader, i32& code) override;

 protected:
  std::vector<tEntry> entries;
};
}  // namespace nQXMDBG100
