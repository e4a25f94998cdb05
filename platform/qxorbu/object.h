#pragma once
// Classes by name and casts by identity.
#include "platform/names.h"

namespace nQXORB100 {
class tObject;

struct tClassID {  // the identity of a class or interface: classID<T>
  const std::type_info* type = nullptr;
  void* (*cast)(tObject*) = nullptr;
  friend bool operator==(const tClassID& a, const tClassID& b) {
    return a.type == b.type || (a.type && b.type && *a.type == *b.type);
  }
};

using tFactory = std::function<tObject*(i32& code)>;
using tDestroy = std::function<void(tObject* object, i32& code)>;

class tClassImplementation {  // registers a class while it lives; one static object a class
 public:
  tClassImplementation(std::string name, tFactory factory, tDestroy destroy, const tClassID& identity);
  ~tClassImplementation();
  tClassImplementation(const tClassImplementation&) = delete;
  const std::string name;
  const tFactory factory;
  const tDestroy destroy;
  const tClassID identity;
};

class tClass {  // a value that names a class; empty by default
 public:
  tClass() = default;
  explicit tClass(const tClassID& identity, const tClassImplementation* record = nullptr)
      : identity(identity), record(record) {}
  static tClass forName(std::string_view name, i32& code);  // unknown: notFound, empty class
  tObject* newInstance(i32& code) const;                    // the caller owns it
  void deleteInstance(tObject* object, i32& code) const;
  bool isEmpty() const { return !identity.type; }
  friend bool operator==(const tClass& a, const tClass& b) { return a.identity == b.identity; }

 private:
  tClassID identity;
  const tClassImplementation* record = nullptr;  // null: it is looked up by the identity
};

class tObject {  // virtual base of every broker class and interface
 public:
  virtual ~tObject() = default;
  void* ___CPPKRLDynamicCast(const tClassID& id) { return id.cast ? id.cast(this) : nullptr; }
  tClass getClass(i32& code) const;  // the registered class of the complete object
  tObject* ___ORBGetTObject() { return this; }
};

template <class T>
inline constexpr tClassID classID{&typeid(T), [](tObject* o) -> void* { return dynamic_cast<T*>(o); }};
template <class T>
tClass classOf() {
  return tClass(classID<T>);
}

template <class F>  // running out of memory is an error, not an exception, wherever host and component call each other
auto guarded(i32& code, F&& f) -> decltype(f()) {
  try {
    return f();
  } catch (const std::bad_alloc&) {
  } catch (const std::length_error&) {
  }
  if (code >= 0) code = code::outOfMemory;
  if constexpr (!std::is_void_v<decltype(f())>) return {};
}
}  // namespace nQXORB100

// For classes that other components link to: the first inside the class, the second in its source file.
#define QXORB_EXPORTS                            \
  static const nQXORB100::tClassID ___classID;   \
  static nQXORB100::tClass staticGetClass(i32&); \
  static void* ___CPPKRLCast(nQXORB100::tObject* object, const nQXORB100::tClassID& identity);
#define QXORB_EXPORTS_OF(T)                                                                 \
  const nQXORB100::tClassID T::___classID = nQXORB100::classID<T>;                          \
  nQXORB100::tClass T::staticGetClass(i32&) { return nQXORB100::classOf<T>(); }             \
  void* T::___CPPKRLCast(nQXORB100::tObject* object, const nQXORB100::tClassID& identity) { \
    return object ? object->___CPPKRLDynamicCast(identity) : nullptr;                       \
  }
