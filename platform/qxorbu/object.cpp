#include "platform/qxorbu/object.h"

#include <algorithm>
#include <typeindex>

#include "platform/qxorbu/classNames.h"

namespace nQXORB100 {
namespace {
struct tClassTable {  // the newest registration of a name or type comes last and counts
  std::mutex guard;
  std::multimap<std::string, const tClassImplementation*, std::less<>> byName;
  std::multimap<std::type_index, const tClassImplementation*> byType;  // a key goes with the library that brought it
};
tClassTable& classes() {
  static tClassTable& table = *new tClassTable;  // components register before and after everything else
  return table;
}
template <class Map, class Key>
const tClassImplementation* findIn(const Map& map, const Key& key) {
  std::lock_guard lock(classes().guard);
  const auto [first, last] = map.equal_range(key);
  return first == last ? nullptr : std::prev(last)->second;
}
template <class Map, class Key>
void withdraw(Map& map, const Key& key, const tClassImplementation* record) {
  const auto [first, last] = map.equal_range(key);
  map.erase(std::find_if(first, last, [&](const auto& entry) { return entry.second == record; }));
}
}  // namespace

tClassImplementation::tClassImplementation(std::string name, tFactory factory, tDestroy destroy,
                                           const tClassID& identity)
    : name(std::move(name)), factory(std::move(factory)), destroy(std::move(destroy)), identity(identity) {
  std::lock_guard lock(classes().guard);
  classes().byName.emplace(this->name, this);
  classes().byType.emplace(*identity.type, this);
}
tClassImplementation::~tClassImplementation() {
  std::lock_guard lock(classes().guard);
  withdraw(classes().byName, name, this);
  withdraw(classes().byType, std::type_index(*identity.type), this);
}

std::vector<std::string> getClassNames() {
  std::lock_guard lock(classes().guard);
  std::vector<std::string> names;
  for (const auto& [name, record] : classes().byName) names.push_back(name);
  return names;
}

tClass tClass::forName(std::string_view name, i32& code) {
  if (code < 0) return {};
  if (const tClassImplementation* found = findIn(classes().byName, name)) return tClass(found->identity, found);
  code = code::notFound;
  return {};
}

tObject* tClass::newInstance(i32& code) const {
  if (code < 0) return nullptr;
  const tClassImplementation* found = record || isEmpty() ? record : findIn(classes().byType, *identity.type);
  if (found) return guarded(code, [&] { return found->factory(code); });
  code = code::notFound;
  return nullptr;
}

void tClass::deleteInstance(tObject* object, i32& code) const {
  const tClassImplementation* found = record || isEmpty() ? record : findIn(classes().byType, *identity.type);
  if (found) return found->destroy(object, code);
  if (code >= 0) code = code::notFound;
}

tClass tObject::getClass(i32& code) const {
  if (code < 0) return {};
  if (const tClassImplementation* found = findIn(classes().byType, typeid(*this)))
    return tClass(found->identity, found);
  code = code::notFound;
  return {};
}
}  // namespace nQXORB100
