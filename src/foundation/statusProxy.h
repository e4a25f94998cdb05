#pragma once
// Routines that serve callers with any kind of status take a tStatusProxy. It is made from each kind on its own, and
// all of them follow the merge rule: the first error stays, a warning replaces only success.
#include "platform/qxmdbgu/status.h"

struct tStatus {  // for places where nothing may be allocated; a record that states a smaller size holds only its code
  static constexpr u32 fullSize = 208;

  u32 structSize = fullSize;
  i32 code = 0;
  char component[10] = {};
  char file[101] = {};
  u32 line = 0;
  u64 stack[10] = {};  // addresses of the raising call chain; a zero entry ends it

  bool isFull() const { return structSize >= fullSize; }
  bool setCode(i32 newCode, std::string_view newComponent, std::string_view newFile, u32 newLine);
  bool merge(const tStatus& other);
  i32 toString(char* buffer, u32 length) const;  // length of the text, -1 when it was cut
  void clear();
};
static_assert(sizeof(tStatus) == tStatus::fullSize);

class tStatusProxy {  // borrows the status
 public:
  tStatusProxy(Status& status) : kind(&status) {}
  tStatusProxy(tStatus& status) : kind(&status) {}
  tStatusProxy(i32& code) : kind(&code) {}

  i32 getCode() const;
  std::string getComponent() const;  // the details are empty for a bare code
  std::string getFile() const;
  u32 getLine() const;
  i32 toString(char* buffer, u32 length) const;
  bool isFatal() const { return getCode() < 0; }
  bool isNotFatal() const { return getCode() >= 0; }
  bool isWarning() const { return getCode() > 0; }
  bool isNotWarning() const { return getCode() <= 0; }
  bool isSuccess() const { return getCode() == 0; }
  bool setCode(i32 code, std::string_view component, std::string_view file, u32 line) const;
  bool raise(i32 code, std::string_view file, u32 line) const { return setCode(code, "dedoza", file, line); }
  void clear() const;

 private:
  std::variant<Status*, tStatus*, i32*> kind;
};
