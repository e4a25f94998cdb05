/*
 * Reads and changes single values in a list of tagged records that lies in the caller's memory. A
 * getter or setter has findTag walk the list from the front, has findValue check the record's
 * length and its end, and then converts the bytes in the section's byte order. Setters overwrite a
 * value in place; records are not added, moved or resized. Errors gather in the one Status that is
 * passed through all steps.
 */
#include "qxmior/supervisors/customUserInformationSection.h"

#include <algorithm>

#include "platform/names.h"
#include "platform/qxmdbgu/errors.h"

namespace {
constexpr std::size_t headerSize = 2 * sizeof(u16);

void refuse(Status& status) { raise(status, {code::internalInconsistency, "tCustomUserInformationSection"}); }
}  // namespace

template <class T>
T tCustomUserInformationSection::readAt(std::size_t offset, Status& status) const {
  if (offset + sizeof(T) > section.size()) refuse(status);
  // Also stops an offset that was computed from the ~0u of a failed findTag. The operator ~ widens
  // a u16 to int, and the cast brings it back to 0xFFFF.
  if (status.isFatal()) return static_cast<T>(~T{});
  nQXORB100::tArrayObjectReader reader(section.subspan(offset), order);
  T value{};
  read(reader, value, status.code);
  return value;
}

u32 tCustomUserInformationSection::findTag(u16 tag, Status& status) const {
  // Steps over header and value: a record at 0 with length 2 puts the next one at 6, and a length
  // of 4 there leads on to 14. Even an empty value moves on by 4, so the walk ends.
  for (std::size_t at = 0; at < section.size(); at += headerSize + readAt<u16>(at + sizeof(u16), status)) {
    const u16 found = readAt<u16>(at, status);
    if (status.isFatal()) return ~0u;
    if (found == tag) return static_cast<u32>(at);
  }
  refuse(status);
  return ~0u;
}
u16 tCustomUserInformationSection::getTagLength(u16 tag, Status& status) const {
  return readAt<u16>(findTag(tag, status) + sizeof(u16), status);
}
// The stored length must match the type exactly: a u32 is not read from a record of length 2. The
// end is checked here as well because setValue copies without going through readAt.
std::size_t tCustomUserInformationSection::findValue(u16 tag, u32 length, Status& status) const {
  if (getTagLength(tag, status) != length) refuse(status);
  const std::size_t at = findTag(tag, status) + headerSize;
  if (at + length > section.size()) refuse(status);
  return at;
}

template <class T>
T tCustomUserInformationSection::getValue(u16 tag, Status& status) const {
  return readAt<T>(findValue(tag, sizeof(T), status), status);
}
template <class T>
void tCustomUserInformationSection::setValue(u16 tag, T value, Status& status) {
  const std::size_t at = findValue(tag, sizeof(T), status);
  // After an error the offset means nothing, and the section has to stay as it was.
  if (status.isFatal()) return;
  std::vector<std::byte> bytes;
  nQXORB100::tArrayObjectWriter writer(bytes, order);
  write(writer, value, status.code);
  std::ranges::copy(bytes, section.begin() + static_cast<std::ptrdiff_t>(at));
}

u16 tCustomUserInformationSection::getAutoUpdate(Status& status) const {
  return getValue<u16>(userInformation::autoUpdate, status);
}
void tCustomUserInformationSection::setAutoUpdate(u16 value, Status& status) {
  setValue(userInformation::autoUpdate, value, status);
}
u32 tCustomUserInformationSection::getSSVersion(Status& status) const {
  return getValue<u32>(userInformation::installedVersion, status);
}
void tCustomUserInformationSection::setSSVersion(u32 value, Status& status) {
  setValue(userInformation::installedVersion, value, status);
}
