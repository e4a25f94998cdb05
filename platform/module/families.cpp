// The families that have listed themselves.
#include "platform/module/families.h"

#include "platform/module/supervisors.h"

namespace modules {
namespace {
std::vector<const tFamily*>& listed() {
  static std::vector<const tFamily*> all;
  return all;
}
}  // namespace

tListed::tListed(const tFamily& family) {
  listed().push_back(&family);
  addSupervisors(family.supervisors);
  install(family);
}
std::span<const tFamily* const> families() { return listed(); }
}  // namespace modules
