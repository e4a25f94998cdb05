#include "foundation/configurationStore.h"

#include "foundation/registryUtils.h"
#include "platform/names.h"
#include "platform/os/library.h"

namespace {
constexpr std::size_t kLongestDirectory = 259;  // that the installer writes; a longer value counts as missing

struct tStoreLibrary {
  decltype(&zcs::zcsGetConfiguration) getConfiguration = nullptr;
  decltype(&zcs::zcsInitialize) initialize = nullptr;
};
// Without code at load and unload: other objects of the component may need the store until the very end.
constinit std::mutex guard;
constinit bool isLoadAttempted = false, isInitialized = false;
constinit tStoreLibrary store;

Wide findDirectory() {
  constexpr std::u16string_view path = u"Software\\Korvalen\\Halcyra";
  os::tRegistryKey native, narrow;
  if (native.open(path, os::keyQueryValue) != 0) return {};
  const bool hasNarrow = narrow.open(path, os::keyQueryValue | os::wow64_32Key) == 0;
  const auto read = [&](std::u16string_view name) {
    const auto fitting = [&](const os::tRegistryKey& key) {
      std::optional<Wide> text = readRegistryText(key, name);
      return text && text->size() <= kLongestDirectory ? text : std::nullopt;
    };
    const std::optional<Wide> text = fitting(native);
    return text || !hasNarrow ? text : fitting(narrow);
  };
  const auto firstOf = [&](std::u16string_view first, std::u16string_view second) {
    const std::optional<Wide> text = read(first);
    return text ? *text : read(second).value_or(Wide());
  };
  const Wide directory = firstOf(u"SelfRegisteredZcsPath", u"CurrentZcsPath");
  return directory.empty() ? firstOf(u"SelfRegisteredPath", u"CurrentPath") : directory;
}

void loadOnce() {  // with the guard held
  if (std::exchange(isLoadAttempted, true)) return;
  const Wide directory = findDirectory();  // ends with a separator
  if (directory.empty()) return;
  os::tLibrary* library = os::loadLibrary(directory + u"zcs.dll");
  if (!library || !os::loadLibrary(directory + u"zcsutils.dll")) return;
  store.getConfiguration =
      reinterpret_cast<decltype(store.getConfiguration)>(os::findSymbol(library, "zcsGetConfiguration"));
  store.initialize = reinterpret_cast<decltype(store.initialize)>(os::findSymbol(library, "zcsInitialize"));
}
}  // namespace

i32 initializeConfigurationStore() {
  std::lock_guard lock(guard);
  if (std::exchange(isInitialized, true)) return 0;
  loadOnce();
  return store.initialize ? store.initialize(0) : 0;
}

std::shared_ptr<nQXMHWCF100::IzcsStorage> getConfiguration(u32 flags, const char16_t* host, i32* result) {
  {
    std::lock_guard lock(guard);
    loadOnce();
  }
  std::shared_ptr<nQXMHWCF100::IzcsStorage> storage;
  i32 outcome = resultFailed;
  if (store.getConfiguration) outcome = store.getConfiguration(host, flags, storage);
  if (!storage && outcome >= 0) outcome = resultFailed;
  if (result) *result = outcome;
  return storage;
}
