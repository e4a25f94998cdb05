#include "platform/os/library.h"

#include <dlfcn.h>

#include "platform/os/system.h"

namespace os {
struct tLibrary {
  std::map<std::string, tSymbol, std::less<>> symbols;
};

namespace {
struct tLibraries {
  std::mutex guard;
  std::map<Wide, tLibrary> byPath;
};
tLibraries& libraries() {
  static tLibraries& all = *new tLibraries;
  return all;
}

using tEntry = i32 (*)(void*, u32, void*);
constexpr u32 attach = 1, detach = 0;
tEntry entryOf(void* handle) { return reinterpret_cast<tEntry>(dlsym(handle, "DllMain")); }
}  // namespace

tLibrary* loadLibrary(std::u16string_view path) {
  std::lock_guard lock(libraries().guard);
  const auto found = libraries().byPath.find(folded(path));
  return found == libraries().byPath.end() ? nullptr : &found->second;
}

tSymbol findSymbol(tLibrary* library, std::string_view name) {
  std::lock_guard lock(libraries().guard);
  const auto found = library->symbols.find(name);
  return found == library->symbols.end() ? nullptr : found->second;
}

void installLibrary(std::u16string_view path, std::map<std::string, tSymbol, std::less<>> symbols) {
  std::lock_guard lock(libraries().guard);
  libraries().byPath[folded(path)].symbols = std::move(symbols);
}

tComponent::tComponent(const std::string& sharedObjectPath) {
  handle = dlopen(sharedObjectPath.c_str(), RTLD_NOW | RTLD_LOCAL);  // its static objects register the classes
  if (!handle) {
    error = dlerror();
    return;
  }
  const tEntry entry = entryOf(handle);
  if (entry && entry(handle, attach, nullptr)) return;
  error = entry ? sharedObjectPath + " refused to load" : sharedObjectPath + " has no entry";
  if (entry) entry(handle, detach, nullptr);
  dlclose(std::exchange(handle, nullptr));
}

tComponent::~tComponent() {
  if (!handle) return;
  entryOf(handle)(handle, detach, nullptr);
  dlclose(handle);
}

bool tComponent::isLoaded() const { return handle != nullptr; }
const std::string& tComponent::getError() const { return error; }

std::string moduleFileName(const void* addressInModule) {
  Dl_info info{};
  return dladdr(addressInModule, &info) && info.dli_fname ? info.dli_fname : "";
}
}  // namespace os
