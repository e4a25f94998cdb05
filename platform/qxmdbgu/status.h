#pragma once
// The status: a code with the place and the description of the first error.
//
// Nearly every function takes one last. When it holds an error already, the function does nothing and returns zero,
// null or an empty value, so that a caller can make many calls and look once. Functions that release or end something
// do their work all the same, under a status of their own (withOwnStatus).
#include "platform/qxorbu/fields.h"

namespace nQXMDBG100 {
class iStatus2Description;

// The merge rule: the first error stays, a warning replaces success alone, success replaces nothing.
constexpr bool replaces(i32 newCode, i32 code) { return code >= 0 && (newCode < 0 || (newCode > 0 && code == 0)); }

class tStatus2 {  // a value; copies are independent
 public:
  i32 code = 0;

  tStatus2();
  tStatus2(const tStatus2& other);
  tStatus2(tStatus2&& other) noexcept;
  tStatus2& operator=(const tStatus2& other);
  tStatus2& operator=(tStatus2&& other) noexcept;
  ~tStatus2();

  bool isFatal() const { return code < 0; }
  bool isNotFatal() const { return code >= 0; }

  // Merge rule; true when the code was taken. The description is copied.
  bool setCode(i32 newCode, std::string_view component, std::string_view file, u32 line,
               const iStatus2Description* description = nullptr);
  bool raise(i32 newCode, std::string_view file, u32 line,  // component "dedoza"
             const iStatus2Description* description = nullptr) {
    return setCode(newCode, "dedoza", file, line, description);
  }
  bool merge(const tStatus2& other);  // merge rule, with all details of the other status
  bool mergeCode(i32 newCode);        // merge rule, bare code without details
  // No merge rule: sets the code and replaces the details. Answers non-zero.
  u32 _allocateImplementationObject(i32 newCode, std::string_view component, std::string_view file, u32 line,
                                    const iStatus2Description* description = nullptr);
  void clear();  // code 0, no details

  std::string getComponent() const;  // empty, empty and 0 without details
  std::string getFile() const;
  u32 getLine() const;
  iStatus2Description* getDescription();  // the status's own copy, may be extended; null without one
  void attachDescription(const iStatus2Description& description);  // only while the code is an error
  i32 toString(char* buffer, u32 length) const;                    // answers 0; cut to the buffer

  void writeExternal(nQXORB100::iObjectWriter& writer, i32& streamCode) const;
  void readExternal(nQXORB100::iObjectReader& reader, i32& streamCode);

 private:
  struct tDetails;  // code, component, file, line, description
  std::unique_ptr<tDetails> details;
};

// Runs a step also after an error, and merges what goes wrong in it. Running out of memory is an error of the step:
// destructors take such steps, and nothing may leave them.
template <class F>
auto withOwnStatus(tStatus2& status, F&& step) {
  struct tMerger {
    tStatus2& status;
    tStatus2 own;
    ~tMerger() { status.merge(own); }
  } merger{status, {}};
  return nQXORB100::guarded(merger.own.code, [&] { return step(merger.own); });
}
}  // namespace nQXMDBG100

using Status = nQXMDBG100::tStatus2;
using Object = nQXORB100::tObject;
using Class = nQXORB100::tClass;
using Guid = nQXORB100::tGUID;
