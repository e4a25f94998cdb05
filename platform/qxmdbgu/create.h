#pragma once
// Registering classes and making objects of them.
#include "platform/qxmdbgu/status.h"

namespace nQXORB100 {
template <class T>
tClassImplementation registered(const char* name) {  // one static line next to each class
  return {name, [](i32& code) -> tObject* { return code < 0 ? nullptr : new T; },
          [](tObject* object, i32& code) {
            if (code >= 0) delete object;
          },
          classID<T>};
}
template <class T>
tClassImplementation registeredAbstract(const char* name) {
  return {name,
          [](i32& code) -> tObject* {
            if (code >= 0) code = code::abstractClass;
            return nullptr;
          },
          [](tObject*, i32& code) {
            if (code >= 0) code = code::abstractClass;
          },
          classID<T>};
}
}  // namespace nQXORB100
using nQXORB100::registered;
using nQXORB100::registeredAbstract;

template <class T>
std::unique_ptr<T> createAs(const Class& type, Status& status) {
  std::unique_ptr<Object> object(type.newInstance(status.code));
  T* wanted = dynamic_cast<T*>(object.get());
  if (!wanted) status.mergeCode(code::wrongClass);  // an earlier error stays
  if (status.isFatal()) return nullptr;
  object.release();
  return std::unique_ptr<T>(wanted);
}
template <class T>
std::unique_ptr<T> createAs(std::string_view className, Status& status) {
  return createAs<T>(Class::forName(className, status.code), status);
}

template <class T>
T* interfaceOf(auto& provider, Status& status) {  // null without an error: it has none
  return dynamic_cast<T*>(provider.getInterface(nQXORB100::classOf<T>(), status));
}
