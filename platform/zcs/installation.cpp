// The store's libraries as a component finds them: a directory from the registry, two files, entries by name.
#include "platform/os/library.h"
#include "platform/os/registry.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/zcs/store.h"

namespace zcs {
i32 zcsInitialize(u32) { return 0; }
i32 zcsGetConfiguration(const char16_t*, u32, std::shared_ptr<nQXMHWCF100::IzcsStorage>& storage) {
  storage = nQXMHWCF100::openStorage();  // one store serves every host
  return 0;
}

namespace {
const bool installed = [] {
  os::installLibrary(u"C:\\Halcyra\\zcs.dll",
                     {{"zcsGetConfiguration", reinterpret_cast<os::tSymbol>(&zcsGetConfiguration)},
                      {"zcsInitialize", reinterpret_cast<os::tSymbol>(&zcsInitialize)}});
  os::installLibrary(u"C:\\Halcyra\\zcsutils.dll", {});
  os::registry::set(u"Software\\Korvalen\\Halcyra", u"CurrentZcsPath", u"C:\\Halcyra\\");
  return true;
}();
}  // namespace
}  // namespace zcs
