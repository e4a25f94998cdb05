#pragma once
// Attributes of experts: a value with its default, what was asked for and what is in force.
#include "platform/qxvdxfu/strings.h"

namespace nQXMEL200 {
struct iTaskFacade;
template <class T>
struct iRange;
}  // namespace nQXMEL200
namespace nQXMEL200 {
enum : u32 { kDefault = 0, kUser = 1, kExpert = 2, kNever = 3 };  // value state; constructed in 3

struct iAttribute {
  virtual ~iAttribute() = default;

  virtual i32 getID(Status&) const = 0;
  virtual void importUserDesiredValue(nQXORB100::iObjectReader&, Status&) = 0;
  virtual void exportUserDesiredValue(nQXORB100::iObjectWriter&,
                                      Status&) const = 0;  // state 1: id, then desired value; else nothing
};
struct iAttributeRetrievalStrategy {
  virtual ~iAttributeRetrievalStrategy() = default;
  virtual void retrieve(iAttribute&, Status&) = 0;
};
struct iAttributeCommittalStrategy {
  virtual ~iAttributeCommittalStrategy() = default;
  virtual u32 commit(iAttribute&, Status&) = 0;
};  // 0 = the value is in force
struct iAttributeObserver {
  virtual ~iAttributeObserver() = default;
  virtual void attributeChanged(iAttribute& before, iAttribute& after, Status&) = 0;
};
struct iAttributeProvider {
  virtual ~iAttributeProvider() = default;
  virtual iAttribute* getAttributeWithContext(i32 id, const Wide& context, Status&) = 0;
  virtual iAttribute* getAttribute(i32 id, Status&) = 0;  // unknown id: null, no error
};

class tAttributeBase : public iAttribute {
 public:
  explicit tAttributeBase(i32 id) : id(id) {}
  i32 id;
  iTaskFacade* owner = nullptr;  // null never refuses
  iAttributeCommittalStrategy* committal = nullptr;
  iAttributeRetrievalStrategy* retrieval = nullptr;  // not owned, set and cleared at run time
  iAttributeObserver* observer =
      nullptr;  // of observable attributes; here, because setters are called through tAttribute<T>
  u32 verified = 0;
  u32 valueState = kNever;
  void _invokeRetrievalStrategy(Status&);  // nothing without a strategy
  u32 _invokeCommittalStrategy(Status&);   // 0 without a strategy; 1, unasked, while the runtime is not ready
  void setStatusAndDescription(i32 code, Status&) const;  // description: item 43 = id
};
struct tAttributeSerializationStrategy {};
struct tChannelNameAttributeSerializationStrategy {};  // tags only

template <class T, class S = tAttributeSerializationStrategy>
class tAttribute : public tAttributeBase {
 public:
  using tAttributeBase::tAttributeBase;
  T defaultValue{}, desired{}, coerced{};
  const iRange<T>* range = nullptr;
  const void* rangeRecord = nullptr;                    // never freed
  void initializeValues(const T&, Status&);             // all three values, both state words 0
  bool setValue(u32 state, const T&, Status&);          // -> changed
  u32 setValueAndCommit(u32 state, const T&, Status&);  // -> changed; nonzero = verify the task again
  bool setValue(const T&, Status&);                     // coerced only, when different; no state, no strategy
  void resetToDefault(Status&);                         // state 0, verified 0, desired = coerced = default, committal
};
template <class E>
class tAttributeEnum : public tAttribute<i32> {
 public:
  using tAttribute::tAttribute;
};
template <class T, class S = tAttributeSerializationStrategy>
class tAttributeObservable : public tAttribute<T, S> {
 public:
  using tAttribute<T, S>::tAttribute;
};
template <class A>
class tSafeAttribute : public A {
 public:
  using A::A;
};
}  // namespace nQXMEL200
