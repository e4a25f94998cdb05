#include "platform/qxorbu/object.h"

#include <algorithm>
#include <typeindex>

namespace nQXORB100 {
namespace {
struct tClassTable {  // the newest registration of a name or type comes last and counts
  std::mutex guard;
  std::map<std::string, std::vector<const tClassImplementation*>, std::less<>> byName;
  std::map<std::type_index, std::vector<const tClassImplementation*>> byType;
};
tClassTable& classes() {
  static tClassTable& table = *new tClassTable;  // components register before and after everything else
  return table;
}
template <class Map, class Key>
const tClassImplementation* findIn(const Map& map, const Key& key) {
  std::lock_guard lock(classes().guard);
  const auto found = map.find(key);
  return found == map.end() ? nullptr : found->second.back();
}
template <class Map, class Key>
void withdraw(Map& map, const Key& key, const tClassImplementation* record) {
  const auto found = map.find(key);
  std::erase(found->second, record);
  if (found->second.empty()) map.erase(found);
}
}  // namespace

tClassImplementation::tClassImplementation(std::string name, tFactory factory, tDestroy destroy,
                                           const tClassID& identity)
    : name(std::move(name)), factory(std::move(factory)), destroy(std::move(destroy)), identity(identity) {
  std::lock_guard lock(classes().guard);
  classes().byName[this->name].push_back(this);
  classes().byType[*identity.type].push_back(this);
}
tClassImplementation::~tClassImplementation() {
  std::lock_guard lock(classes().guard);
  withdraw(classes().byName, name, this);
  withdraw(classes().byType, std::type_index(*identity.type), this);
}

tClass tClass::forName(std::string_view name, i32& code) {
  if (code < 0) return {};
  if (const tClassImplementation* found = findIn(classes().byName, name)) return tClass(found->identity, found);
  code = -50004;
  return {};
}

tObject* tClass::newInstance(i32& code) const {
  if (code < 0) return nullptr;
  const tClassImplementation* found = record || isEmpty() ? record : findIn(classes().byType, *identity.type);
  if (found) return guarded(code, [&] { return found->factory(code); });
  code = -50004;
  return nullptr;
}

void tClass::deleteInstance(tObject* object, i32& code) const {
  const tClassImplementation* found = record || isEmpty() ? record : findIn(classes().byType, *identity.type);
  if (found) return found->destroy(object, code);
  if (code >= 0) code = -50004;
}

tClass tObject::getClass(i32& code) const {
  if (code < 0) return {};
  if (const tClassImplementation* found = findIn(classes().byType, typeid(*this)))
    return tClass(found->identity, found);
  code = -50004;
  return {};
}
}  // namespace nQXORB100
