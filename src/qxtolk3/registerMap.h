#pragma once
// Registers of the timing chip and their bit fields. Fields are numbered from bit 0 up; field 0 is the whole register.
// Unused bits between two fields have a number, too, but no value.
#include <optional>

#include "platform/qxtolk3ru/chip.h"

namespace nQXTOLK3100 {
struct tField {
  u8 shift = 0, width = 0;  // width 0: unused bits
  constexpr u32 getLargest() const { return width ? ~0u >> (32 - width) : 0; }
  constexpr u32 getMask() const { return getLargest() << shift; }
};

struct tFieldLayout {
  u8 width;  // of the register, in bits
  u8 count = 1;
  std::array<tField, 33> fields{};

  // The widths of the fields from bit 0 up; a negative one stands for unused bits.
  consteval tFieldLayout(int width, std::initializer_list<int> runs) : width(static_cast<u8>(width)) {
    fields[0].width = this->width;
    int low = 0;
    for (const int run : runs) {
      if (run > 0) fields[count] = {static_cast<u8>(low), static_cast<u8>(run)};
      low += run < 0 ? -run : run;
      ++count;
    }
    if (low > width) throw "the fields do not fit into the register";
  }
};

struct tFieldDescriptor {
  const tFieldLayout& layout;
  std::string_view file;  // the block's name in errors
  u32 getFieldMask(u32 field, Status* status) const;
  u32 getFieldShift(u32 field, Status* status) const;

 private:
  const tField* find(u32 field, Status* status) const;
};

enum class eAccess : u8 { none, read, write };

struct tRegisterRow {  // one register, or an array of equal ones at consecutive addresses
  u32 id = 0;          // place in the map
  tFieldLayout fields;
  eAccess access = eAccess::none;
  u32 address = 0;  // byte offset in the map
  bool hasSoftCopy = true;
  std::optional<u32> reset{};  // without it a reset leaves the soft copy alone
  u32 elements = 1;
};

// A soft copy and its way to the hardware. A missing status counts as success.
class tRegister {
 public:
  tRegister(const tRegisterRow& row, std::string_view file, nQXTOLK3R100::iRegisterBus* bus, u32 address)
      : row(&row), file(file), bus(bus), address(address) {}

  void setField(u32 field, u32 value, Status* status);                   // soft copy
  u32 getField(u32 field, Status* status) const;                         // soft copy
  void flush(Status* status, u32 force = 0);                             // soft copy to hardware, when it changed
  void refresh(Status* status);                                          // hardware to soft copy
  void writeField(u32 field, u32 value, Status* status, u32 force = 0);  // through to the hardware
  u32 readField(u32 field, Status* status);                              // from the hardware, if it can be read
  void writeWord(u32 word, Status& status) const { bus->write32(address, word, status); }  // unchecked: for samples
  bool isWritable() const { return row->access == eAccess::write; }
  bool isReadable() const { return row->access == eAccess::read; }
  u32 getAddress() const { return address; }
  tFieldDescriptor getDescriptor() const { return {row->fields, file}; }

 private:
  friend class tRegisterMap;
  u32 getAllOnes() const { return row->fields.fields[0].getMask(); }
  const tField* find(u32 field, Status* status) const;  // null: refused
  const tField* find(u32 field, u32 value, Status* status) const;
  void store(const tField& field, u32 value);
  void reset();
  bool write(u32 value, Status* status) const;
  u32 read(Status* status) const;

  const tRegisterRow* row;
  std::string_view file;
  nQXTOLK3R100::iRegisterBus* bus;
  u32 address;
  u32 softCopy = 0;
  bool dirty = false;
};

class tRegisterMap {
 public:
  tRegisterMap(std::string_view name, std::span<const tRegisterRow> rows, nQXTOLK3R100::iRegisterBus* bus, u32 base,
               Status* status);
  void reset(Status* status);
  tRegister& operator[](u32 id) { return registers[id]; }
  std::size_t size() const { return registers.size(); }

 private:
  std::vector<tRegister> registers;
};

consteval bool isComplete(std::span<const tRegisterRow> rows) {  // each row stands in its place
  u32 next = 0;
  for (const auto& row : rows) {
    if (row.id != next) return false;
    next += row.elements;
  }
  return true;
}
}  // namespace nQXTOLK3100
