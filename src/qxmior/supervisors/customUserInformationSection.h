#pragma once
// The user information in a module's memory: records of u16 tag, u16 length and value, one behind the other to the end
// of the section. The owner reads the section from the module and writes it back.
#include "platform/qxmdbgu/status.h"

class tCustomUserInformationSection {
 public:
  explicit tCustomUserInformationSection(std::span<std::byte> section, std::endian order = std::endian::little)
      : section(section), order(order) {}

  // After an error all bits of a result are set, and the section is as it was.
  u16 getAutoUpdate(Status& status) const;  // 0: switched off
  void setAutoUpdate(u16 value, Status& status);
  u32 getSSVersion(Status& status) const;  // of the firmware that was installed last
  void setSSVersion(u32 value, Status& status);

  u32 findTag(u16 tag, Status& status) const;  // offset of the record
  u16 getTagLength(u16 tag, Status& status) const;

 private:
  template <class T>
  T readAt(std::size_t offset, Status& status) const;
  template <class T>
  T getValue(u16 tag, Status& status) const;
  template <class T>
  void setValue(u16 tag, T value, Status& status);
  std::size_t findValue(u16 tag, u32 length, Status& status) const;

  std::span<std::byte> section;
  std::endian order;
};
