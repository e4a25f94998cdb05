#pragma once
// What every expert does with its attributes: find, read and report them.
#include <unordered_map>

#include "foundation/reportItems.h"
#include "platform/qxvdxfu/attributes.h"

namespace nOSTRAX100 {
using namespace nQXMEL200;

template <class T, class S>
const T& read(tAttribute<T, S>& a, Status& status) {  // refreshed, then the value in force
  a._invokeRetrievalStrategy(status);
  return a.coerced;
}
inline bool isSet(const tAttributeBase& a) { return a.valueState != kDefault && a.valueState != kNever; }
inline bool isUserSet(const tAttributeBase& a) { return a.valueState == kUser; }

template <class A>
A* castAttribute(iAttribute* found, Status& status) {
  A* a = dynamic_cast<A*>(found);
  if (!a) status.mergeCode(code::wrongClass);
  return a;
}
// The value in force of another expert's attribute; T{} when it is missing or of another type.
template <class T>
T readAttribute(iAttribute* found, Status& status) {
  if (status.isFatal()) return {};
  auto* a = castAttribute<tAttribute<T>>(found, status);
  return a ? read(*a, status) : T{};
}

template <class T, class S>
auto valueOf(const tAttribute<T, S>& a) {  // the value in force, in an error
  return attributeItems(a.id, a.coerced);
}

// Finds an expert's attributes by id. The attributes are members of the expert. Values are exported in the order of the
// list that experts of one kind share, then those that only this family has, as they were registered.
class tMIOAttributeMap : public iAttributeProvider {
 public:
  void initialize(iTaskFacade* owner, std::span<const i32> exportOrder);
  void registerAttribute(tAttributeBase& a, Status& status);
  template <class... A>
  void registerAttributes(Status& status, A&... a) {
    (registerAttribute(a, status), ...);
  }
  void restoreDesired(Status& status);             // what a module tells itself stays
  void markAllAttributesModified(Status& status);  // dealt with: a later set clears the mark
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) const;
  iAttribute* getAttribute(i32 id, Status& status) override;
  iAttribute* getAttributeWithContext(i32 id, const Wide&, Status& status) override { return getAttribute(id, status); }

 private:
  iTaskFacade* owner = nullptr;
  std::span<const i32> order;
  std::vector<tAttributeBase*> own;  // which the order lacks
  std::unordered_map<i32, tAttributeBase*> attributes;
};
}  // namespace nOSTRAX100
