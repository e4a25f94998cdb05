#include "foundation/registryUtils.h"

#include "platform/names.h"

std::optional<Wide> readRegistryText(const os::tRegistryKey& key, std::u16string_view name) {
  u32 type = 0, size = 0;  // in bytes, with the terminator
  if (key.query(name, type, nullptr, size) != 0 || type != os::regSZ) return {};
  Wide text((size + 1) / sizeof(char16_t), u'\0');
  if (key.query(name, type, text.data(), size) != 0) return {};
  text.resize(text.find_last_not_of(u'\0') + 1);
  return text;
}

Wide readDriverInstallPath(tStatusProxy status) {
  if (status.isFatal()) return {};
  os::tRegistryKey key;
  if (key.open(u"SOFTWARE\\Wow6432Node\\Korvalen\\QX-Vandex\\CurrentVersion", os::keyRead) != 0) {
    status.raise(code::fileOrKeyNotOpened, "nRegistryUtils", 168);
    return {};
  }
  const std::optional<Wide> path = readRegistryText(key, u"Path");
  if (!path) status.raise(code::fileOrKeyNotOpened, "nRegistryUtils", 181);
  return path.value_or(Wide());
}
