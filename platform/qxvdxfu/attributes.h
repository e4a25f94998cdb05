#pragma once
// Attributes of experts: a value with its default, what was asked for and what is in force.
#include "platform/qxvdxfu/enumerations.h"
#include "platform/qxvdxfu/strings.h"

namespace nQXMEL200 {
struct iTaskFacade;
template <class T>
struct iRange;

enum : u32 { kDefault = 0, kUser = 1, kExpert = 2, kNever = 3 };  // value state; attributes are constructed in kNever

struct iAttribute {
  virtual ~iAttribute() = default;
  virtual i32 getID(Status&) const = 0;
  // The stream form of a value that the user set is its id, then the desired value; other attributes write nothing.
  // Import starts behind the id, which the caller needed to find the attribute.
  virtual void importUserDesiredValue(nQXORB100::iObjectReader&, Status&) = 0;
  virtual void exportUserDesiredValue(nQXORB100::iObjectWriter&, Status&) const = 0;
};
struct iAttributeRetrievalStrategy {
  virtual ~iAttributeRetrievalStrategy() = default;
  virtual void retrieve(iAttribute&, Status&) = 0;
};
struct iAttributeCommittalStrategy {
  virtual ~iAttributeCommittalStrategy() = default;
  virtual u32 commit(iAttribute&, Status&) = 0;  // 0: the value is in force
};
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
  i32 getID(Status&) const override { return id; }
  void _invokeRetrievalStrategy(Status&);  // nothing without a strategy
  u32 _invokeCommittalStrategy(Status&);   // 0 without a strategy; 1, unasked, while the runtime is not ready
  void setStatusAndDescription(i32 code, Status&) const;  // names the attribute
  virtual void resetToDefault(Status&) = 0;               // and commits
  virtual void restoreDesired(Status&) = 0;  // in force is what was asked for, no longer what was derived from it

  i32 id;
  iTaskFacade* owner = nullptr;                      // may refuse new values; null never does
  iAttributeCommittalStrategy* committal = nullptr;  // not owned, set and cleared at run time; so the next one
  iAttributeRetrievalStrategy* retrieval = nullptr;
  iAttributeObserver* observer = nullptr;  // of observable attributes, whose callers know them as tAttribute, too
  u32 verified = 0;                        // 1: code has dealt with the value
  u32 valueState = kNever;

 protected:
  bool isRefused(Status&) const;  // raises the error, too
};

struct tAttributeSerializationStrategy {};  // tags
struct tChannelNameAttributeSerializationStrategy {};

template <class T, class S = tAttributeSerializationStrategy>
class tAttribute : public tAttributeBase {
 public:
  using tAttributeBase::tAttributeBase;
  void initializeValues(const T&, Status&);             // all three values, both state words 0
  bool setValue(u32 state, const T&, Status&);          // -> changed
  u32 setValueAndCommit(u32 state, const T&, Status&);  // -> changed; nonzero: verify the task again
  bool setValue(const T&, Status&);                     // coerced only, when different; no state, no strategy
  void resetToDefault(Status&) override;
  void restoreDesired(Status&) override;
  void importUserDesiredValue(nQXORB100::iObjectReader&, Status&) override;
  void exportUserDesiredValue(nQXORB100::iObjectWriter&, Status&) const override;

  T defaultValue{}, desired{}, coerced{};
  const iRange<T>* range = nullptr;
  const void* rangeRecord = nullptr;  // what `range` checks against; never freed

 private:
  void restore(const tAttribute& before);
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
  explicit tAttributeObservable(const tAttribute<T, S>& other) : tAttribute<T, S>(other) {}
};

// Compiled once, in attributes.cpp.
extern template class tAttribute<i32>;
extern template class tAttribute<u32>;
extern template class tAttribute<u64>;
extern template class tAttribute<f64>;
extern template class tAttribute<Name>;
extern template class tAttribute<Name, tChannelNameAttributeSerializationStrategy>;
extern template class tAttribute<std::vector<f64>>;
extern template class tAttribute<std::vector<Name>>;
}  // namespace nQXMEL200
