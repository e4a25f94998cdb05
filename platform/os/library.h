#pragma once
// Libraries by path, and how the host loads and unloads a component.
#include "platform/types.h"

namespace os {
using tSymbol = void (*)();
struct tLibrary;                                               // lives as long as the process
tLibrary* loadLibrary(std::u16string_view path);               // null when nothing is installed under that path
tSymbol findSymbol(tLibrary* library, std::string_view name);  // null when the library has no such entry
void installLibrary(std::u16string_view path, std::map<std::string, tSymbol, std::less<>> symbols);

class tComponent {  // how the host loads and unloads a component
 public:
  explicit tComponent(const std::string& sharedObjectPath);
  tComponent(const tComponent&) = delete;
  bool isLoaded() const;
  const std::string& getError() const;  // why not
  // Of the one that was loaded last. It is unloaded when nobody shares it any more.
  static std::shared_ptr<void> share();

 private:
  std::shared_ptr<void> handle;
  std::string error;
};
std::string moduleFileName(const void* addressInModule);  // empty = failure
}  // namespace os
extern "C" i32 DllMain(void* module, u32 reason, void* reserved);  // exported by the component
