#include "platform/os/registry.h"

#include <cstring>

#include "platform/os/system.h"

namespace os {
namespace {
struct tStoredValue {
  u32 type = regDWORD;
  std::vector<std::byte> bytes;
};
struct tKey {
  Wide name;  // last part of the path, with its letter case
  std::map<Wide, tStoredValue> values;
  i32 error = 0;
};
struct tTree {
  std::mutex guard;
  std::map<Wide, tKey> keys;  // by folded path
};
tTree& tree() {
  static tTree& keys = *new tTree;  // keys may be open when static objects go
  return keys;
}

tKey& makeKey(std::u16string_view path) {
  tTree& all = tree();
  for (std::size_t end = path.find(u'\\');; end = path.find(u'\\', end + 1)) {
    const std::u16string_view part = path.substr(0, end);
    tKey& key = all.keys[folded(part)];
    if (key.name.empty()) key.name = part.substr(part.rfind(u'\\') + 1);
    if (end == path.npos) return key;
  }
}

void setValue(std::u16string_view path, std::u16string_view name, u32 type, const void* data, std::size_t size) {
  const auto* bytes = static_cast<const std::byte*>(data);
  std::lock_guard lock(tree().guard);
  makeKey(path).values[folded(name)] = {type, {bytes, bytes + size}};
}
}  // namespace

i32 tRegistryKey::open(std::u16string_view path, u32 access) {
  close();
  Wide wanted = folded(path);
  const std::u16string_view software = u"software\\", view32 = u"software\\wow6432node\\";
  if ((access & wow64_32Key) && wanted.starts_with(software) && !wanted.starts_with(view32)) {
    wanted.replace(0, software.size(), view32);
  }
  std::lock_guard lock(tree().guard);
  const auto found = tree().keys.find(wanted);
  if (found == tree().keys.end()) return fileNotFound;
  if (found->second.error) return found->second.error;
  node = std::move(wanted);
  return 0;
}

i32 tRegistryKey::query(std::u16string_view name, u32& type, void* data, u32& size) const {
  std::lock_guard lock(tree().guard);
  const auto key = tree().keys.find(node);
  if (key == tree().keys.end()) return fileNotFound;
  const auto value = key->second.values.find(folded(name));
  if (value == key->second.values.end()) return fileNotFound;
  const std::vector<std::byte>& bytes = value->second.bytes;
  const u32 offered = std::exchange(size, static_cast<u32>(bytes.size()));
  type = value->second.type;
  if (!data) return 0;
  if (offered < bytes.size()) return moreData;
  std::memcpy(data, bytes.data(), bytes.size());
  return 0;
}

i32 tRegistryKey::enumerate(u32 index, Wide& subkey) const {
  if (node.empty()) return noMoreItems;
  const Wide prefix = node + u'\\';
  std::lock_guard lock(tree().guard);
  for (auto key = tree().keys.lower_bound(prefix); key != tree().keys.end() && key->first.starts_with(prefix); ++key) {
    if (key->first.find(u'\\', prefix.size()) != Wide::npos || index-- != 0) continue;
    subkey = key->second.name;
    return 0;
  }
  return noMoreItems;
}

void registry::set(std::u16string_view path, std::u16string_view name, u32 value) {
  setValue(path, name, regDWORD, &value, sizeof value);
}
void registry::set(std::u16string_view path, std::u16string_view name, std::u16string_view text) {
  const Wide terminated(text);
  setValue(path, name, regSZ, terminated.c_str(), (terminated.size() + 1) * sizeof(char16_t));
}
void registry::erase(std::u16string_view path) {
  const Wide top = folded(path);
  std::lock_guard lock(tree().guard);
  std::erase_if(tree().keys, [&](const auto& key) { return key.first == top || key.first.starts_with(top + u'\\'); });
}
void registry::fail(std::u16string_view path, i32 error) {
  std::lock_guard lock(tree().guard);
  makeKey(path).error = error;
}
}  // namespace os
