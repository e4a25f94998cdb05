#include "qxtolk3/registerMap.h"

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace nQXTOLK3100 {
namespace {
constexpr u32 notReadable = 0xDEADBEEF;

bool isFatal(const Status* status) { return status && status->isFatal(); }
void refuse(i32 code, std::string_view file, Status* status) {
  if (status) raise(*status, {code, file});
}
auto withStatus(Status* status, auto&& access) {
  if (status) return access(*status);
  Status dropped;
  return access(dropped);
}
}  // namespace

const tField* tFieldDescriptor::find(u32 field, Status* status) const {
  if (isFatal(status)) return nullptr;
  if (field < layout.count) return &layout.fields[field];
  refuse(code::selectorOutOfRange, file, status);
  return nullptr;
}
u32 tFieldDescriptor::getFieldMask(u32 field, Status* status) const {
  const tField* found = find(field, status);
  return found ? found->getMask() : 0xFFFFFFFF;
}
u32 tFieldDescriptor::getFieldShift(u32 field, Status* status) const {
  const tField* found = find(field, status);
  return found ? found->shift : 0xFFFFFFFF;
}

const tField* tRegister::find(u32 field, Status* status) const {
  const tFieldLayout& layout = row->fields;
  if (field < layout.count && layout.fields[field].width) return &layout.fields[field];
  refuse(code::selectorOutOfRange, file, status);
  return nullptr;
}
const tField* tRegister::find(u32 field, u32 value, Status* status) const {
  const tField* found = find(field, status);
  if (!found || value <= found->getLargest()) return found;
  refuse(code::valueTooLarge, file, status);
  return nullptr;
}

void tRegister::store(const tField& field, u32 value) {
  const u32 changed = (softCopy & ~field.getMask()) | value << field.shift;
  dirty |= isWritable() && changed != softCopy;
  softCopy = changed;
}
void tRegister::setField(u32 field, u32 value, Status* status) {
  if (!row->hasSoftCopy) return refuse(code::registerNotWritable, file, status);
  if (isFatal(status)) return;
  if (const tField* found = find(field, value, status)) store(*found, value);
}
u32 tRegister::getField(u32 field, Status* status) const {
  if (!row->hasSoftCopy) {
    refuse(code::registerNotReadable, file, status);
    return notReadable;
  }
  if (isFatal(status)) return 0xFFFFFFFF;
  const tField* found = find(field, status);
  return found ? softCopy >> found->shift & found->getLargest() : getAllOnes();
}

void tRegister::flush(Status* status, u32 force) {
  if (!row->hasSoftCopy || !isWritable()) return refuse(code::registerNotWritable, file, status);
  if (isFatal(status) || !(force || dirty)) return;
  if (write(softCopy, status)) dirty = false;
}
void tRegister::refresh(Status* status) {
  if (!row->hasSoftCopy || !isReadable()) return refuse(code::registerNotReadable, file, status);
  softCopy = isFatal(status) ? getAllOnes() : read(status);
}
void tRegister::writeField(u32 field, u32 value, Status* status, u32 force) {
  if (!isWritable()) return refuse(code::registerNotWritable, file, status);
  if (isFatal(status)) return;
  const tField* found = find(field, value, status);
  if (!found) return;
  if (!row->hasSoftCopy) {  // a strobe: all other bits are 0
    write(value << found->shift, status);
    return;
  }
  store(*found, value);
  flush(status, force);
}
u32 tRegister::readField(u32 field, Status* status) {
  if (!isReadable()) return getField(field, status);
  if (isFatal(status)) return 0xFFFFFFFF;
  const tField* found = find(field, status);
  if (!found) return getAllOnes();
  const u32 value = read(status);
  if (row->hasSoftCopy) softCopy = value;
  return value >> found->shift & found->getLargest();
}

bool tRegister::write(u32 value, Status* status) const {
  return withStatus(status, [&](Status& s) {
    writeWord(value, s);
    return s.isNotFatal();
  });
}
u32 tRegister::read(Status* status) const {
  return withStatus(status, [&](Status& s) -> u32 {
    if (row->fields.width == 8) return bus->read8(address, s);
    if (row->fields.width == 16) return bus->read16(address, s);
    return bus->read32(address, s);
  });
}
void tRegister::reset() {
  softCopy = row->reset.value_or(softCopy);
  dirty |= row->hasSoftCopy && isWritable();
}

tRegisterMap::tRegisterMap(std::string_view name, std::span<const tRegisterRow> rows, nQXTOLK3R100::iRegisterBus* bus,
                           u32 base, Status* status) {
  for (const auto& row : rows) {
    for (u32 i = 0; i < row.elements; ++i) {
      registers.emplace_back(row, name, bus, base + row.address + i * row.fields.width / 8);
    }
  }
  reset(status);
}
void tRegisterMap::reset(Status* status) {
  if (isFatal(status)) return;
  for (auto& one : registers) one.reset();
}
}  // namespace nQXTOLK3100
