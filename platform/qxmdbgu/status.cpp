#include "platform/qxmdbgu/status.h"

#include <algorithm>
#include <cstring>

#include "platform/os/system.h"
#include "platform/qxmdbgu/description.h"

namespace nQXMDBG100 {
struct tStatus2::tDetails {
  i32 code = 0;  // the code that the rest belongs to
  std::string component, file;
  u32 line = 0;
  std::unique_ptr<iStatus2Description> description;
};

namespace {
std::unique_ptr<iStatus2Description> copyOf(const iStatus2Description* description) {
  if (!description) return nullptr;
  i32 code = 0;
  const auto copy = description->clone(code);
  auto* own = dynamic_cast<tStatus2Description*>(copy.get());
  return own ? std::make_unique<tStatus2Description>(std::move(*own)) : nullptr;
}
}  // namespace

tStatus2::tStatus2() = default;
tStatus2::~tStatus2() = default;
tStatus2::tStatus2(tStatus2&& other) noexcept = default;
tStatus2& tStatus2::operator=(tStatus2&& other) noexcept = default;
tStatus2::tStatus2(const tStatus2& other) { *this = other; }
tStatus2& tStatus2::operator=(const tStatus2& other) {
  if (this == &other) return *this;
  code = other.code;
  details.reset();
  if (const tDetails* theirs = other.details.get(); theirs && theirs->code == code) {
    details = std::make_unique<tDetails>(
        tDetails{code, theirs->component, theirs->file, theirs->line, copyOf(theirs->description.get())});
  }
  return *this;
}

bool tStatus2::setCode(i32 newCode, std::string_view component, std::string_view file, u32 line,
                       const iStatus2Description* description) {
  return replaces(newCode, code) && _allocateImplementationObject(newCode, component, file, line, description);
}
bool tStatus2::merge(const tStatus2& other) {
  if (!replaces(other.code, code)) return false;
  i32 dropped = 0;  // without memory for the details the code comes alone: clean-up steps end with this
  nQXORB100::guarded(dropped, [&] { *this = other; });
  return true;
}
bool tStatus2::mergeCode(i32 newCode) {
  if (!replaces(newCode, code)) return false;
  code = newCode;
  details.reset();
  return true;
}
u32 tStatus2::_allocateImplementationObject(i32 newCode, std::string_view component, std::string_view file, u32 line,
                                            const iStatus2Description* description) {
  details = std::make_unique<tDetails>(
      tDetails{newCode, std::string(component), std::string(file), line, copyOf(description)});
  code = newCode;
  return 1;
}
void tStatus2::clear() {
  code = 0;
  details.reset();
}

std::string tStatus2::getComponent() const { return details && details->code == code ? details->component : ""; }
std::string tStatus2::getFile() const { return details && details->code == code ? details->file : ""; }
u32 tStatus2::getLine() const { return details && details->code == code ? details->line : 0; }
iStatus2Description* tStatus2::getDescription() {
  return details && details->code == code ? details->description.get() : nullptr;
}
void tStatus2::attachDescription(const iStatus2Description& description) {
  if (code >= 0) return;
  if (!details || details->code != code) details = std::make_unique<tDetails>(tDetails{code, {}, {}, 0, {}});
  details->description = copyOf(&description);
}

i32 tStatus2::toString(char* buffer, u32 length) const {
  std::string text = std::to_string(code);
  if (details && details->code == code) {
    text += " (" + details->component + ", " + details->file + ", line " + std::to_string(details->line) + ")";
    if (details->description) {
      Wide wide;
      tStatus2 dropped;
      details->description->toString(wide, dropped);
      std::string narrow(wide.size() * 3, '\0');
      narrow.resize(
          static_cast<std::size_t>(os::wideToMultiByte(wide, narrow.data(), static_cast<i32>(narrow.size()))));
      text += "\n" + narrow;
    }
  }
  if (length == 0) return 0;
  const std::size_t count = std::min<std::size_t>(text.size(), length - 1);
  std::memcpy(buffer, text.data(), count);
  buffer[count] = '\0';
  return 0;
}

void tStatus2::writeExternal(nQXORB100::iObjectWriter& writer, i32& streamCode) const {
  const bool hasDetails = details && details->code == code;
  writer.writeI32(code, streamCode);
  writer.writeU8(hasDetails, streamCode);
  if (!hasDetails) return;
  writer.writeString(details->component, streamCode);
  writer.writeString(details->file, streamCode);
  writer.writeU32(details->line, streamCode);
  if (details->description) return details->description->writeExternal(writer, streamCode);
  writer.writeU32(0, streamCode);  // a description without entries
}
void tStatus2::readExternal(nQXORB100::iObjectReader& reader, i32& streamCode) {
  const i32 newCode = reader.readI32(streamCode);
  const bool hasDetails = reader.readU8(streamCode) != 0;
  if (streamCode < 0) return;
  if (!hasDetails) {
    clear();
    code = newCode;
    return;
  }
  const std::string component = reader.readString(streamCode), file = reader.readString(streamCode);
  const u32 line = reader.readU32(streamCode);
  tStatus2Description description;
  description.readExternal(reader, streamCode);
  if (streamCode < 0) return;
  _allocateImplementationObject(newCode, component, file, line,
                                description.getEntries().empty() ? nullptr : &description);
}
}  // namespace nQXMDBG100
