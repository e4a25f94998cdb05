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
void unload(void* handle) {
  entryOf(handle)(handle, detach, nullptr);
  dlclose(handle);
}
std::weak_ptr<void> latest;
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
  // Its static objects register the classes.
  void* const library = dlopen(sharedObjectPath.c_str(), RTLD_NOW | RTLD_LOCAL);
  if (!library) {
    error = dlerror();
    return;
  }
  const tEntry entry = entryOf(library);
  if (entry && entry(library, attach, nullptr)) {
    handle = {library, unload};
    latest = handle;
    return;
  }
  error = entry ? sharedObjectPath + " refused to load" : sharedObjectPath + " has no entry";
  if (entry) entry(library, detach, nullptr);
  dlclose(library);
}

std::shared_ptr<void> tComponent::share() { return latest.lock(); }
bool tComponent::isLoaded() const { return handle != nullptr; }
const std::string& tComponent::getError() const { return error; }

std::string moduleFileName(const void* addressInModule) {
  Dl_info info{};
  return dladdr(addressInModule, &info) && info.dli_fname ? info.dli_fname : "";
}
}  // namespace os
