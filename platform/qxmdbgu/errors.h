#pragma once
// An error with all its report items, raised in one expression. Items are added in the order of the arguments.
#include "platform/qxmdbgu/description.h"

using Description = nQXMDBG100::tStatus2Description;

template <class T>
auto item(i32 key, const T& value) {  // u32, u64, double, Wide, Guid or a std::vector of one
  return [key, value](Description& d, Status& s) {
    d.addReportItem(key, nQXMDBG100::tIntrinsicTypeReportable(value, s), s);
  };
}
inline auto property(i32 key, i32 id) { return item(key, nQXMDBG100::tPropertyID{id}); }  // the id itself
inline auto property(i32 key, i32 id, i32 value) {                                        // an enumerated value of it
  return item(key, nQXMDBG100::tPropertyValue{id, value});
}
inline auto header(i32 number) {
  return [number](Description& d, Status&) { d.addHeader(number); };
}
inline constexpr auto newline = [](Description& d, Status&) { d.addNewline(); };

constexpr std::string_view sourceName(std::string_view path) {  // ".../src/foundation/statusUtils.cpp": "statusUtils"
  path.remove_prefix(path.rfind('/') + 1);
  return path.substr(0, path.rfind('.'));
}
// File and line are what the report shows to users and tools, which know many errors by them. A given place is such a
// fixed name, not one in these sources: it stays when code moves. Without one it is that of the raise call.
struct tError {
  i32 code;
  std::string_view file = sourceName(std::source_location::current().file_name());
  u32 line = std::source_location::current().line();
};

template <class... Items>
void raise(Status& status, const tError& error, const Items&... items) {
  if (status.isFatal()) return;
  Description description;
  (items(description, status), ...);
  status.raise(error.code, error.file, error.line, sizeof...(Items) ? &description : nullptr);
}
