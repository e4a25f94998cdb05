#pragma once
// Objects of the component: made by class name, destroyed through their class.
#include "platform/qxmdbgu/create.h"

struct tClassDeleter {
  Class type = {};
  void operator()(Object* object) const {
    i32 dropped = 0;
    type.deleteInstance(object, dropped);
  }
};
template <class T>
using tOwned = std::unique_ptr<T, tClassDeleter>;

template <class T>
tOwned<T> makeOwned(std::string_view className, Status& status) {
  const Class type = Class::forName(className, status.code);
  return {createAs<T>(type, status).release(), {type}};
}
