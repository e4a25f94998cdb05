/*
 * Implements a status record of fixed size and the proxy that forwards to whichever kind of status
 * it was made from. A new error enters the record through setCode, which asks the merge rule,
 * clears the old details and then stores the new ones, so code and place belong together. Access
 * to the details hangs on isFull, because a smaller record may end right after the code.
 */
#include "foundation/statusProxy.h"

#include <algorithm>

namespace {
// Joins several lambdas into one visitor. Where a lambda for i32* stands beside one for auto*, the
// exact one wins for a bare code and the generic one takes both records.
template <class... F>
struct tOverloaded : F... {
  using F::operator()...;
};
}  // namespace

bool tStatus::setCode(i32 newCode, std::string_view newComponent, std::string_view newFile, u32 newLine) {
  if (!nQXMDBG100::replaces(newCode, code)) return false;
  // The copies below write no terminator. The zeros from here end the texts, as each copy leaves
  // at least the last byte alone.
  clear();
  code = newCode;
  if (!isFull()) return true;
  newComponent.copy(component, sizeof(component) - 1);
  // The room is 100 characters: 49 from the front, two dots and 49 from the back. A name of 150
  // characters keeps its characters 0 to 48 and 101 to 149.
  constexpr std::size_t room = sizeof(file) - 1, half = 49;  // of a longer name both ends tell most
  if (newFile.size() <= room) {
    newFile.copy(file, room);
  } else {
    newFile.copy(file, half);
    std::fill_n(file + half, 2, '.');
    newFile.copy(file + half + 2, half, newFile.size() - half);
  }
  line = newLine;
  return true;
}

bool tStatus::merge(const tStatus& other) {
  const bool known = other.isFull();
  if (!setCode(other.code, known ? other.component : "", known ? other.file : "", known ? other.line : 0)) return false;
  if (known && isFull()) {
    // Without a zero entry all ten addresses are copied. Entries behind a shorter chain are
    // already zero, since setCode has cleared them.
    const auto end = std::find(std::begin(other.stack), std::end(other.stack), 0u);
    std::copy(std::begin(other.stack), end, stack);
  }
  return true;
}

i32 tStatus::toString(char* buffer, u32 length) const {
  std::size_t used = 0;
  // snprintf returns the length that the whole text would need, so used reaches length as soon as
  // something is cut. The callers then return at once, which keeps length - used from wrapping
  // around.
  const auto append = [&](const char* format, auto... values) {
    const int added = std::snprintf(buffer + used, length - used, format, values...);
    used += static_cast<std::size_t>(std::max(added, 0));
    return used < length;
  };
  if (!append("\ntStatus contents:\n\tcode = %d\n", code)) return -1;
  if (code == 0 || !isFull()) return static_cast<i32>(used);
  if (!append("\tcomponent name = %s\n\tfile name: %s\n\tline number = %u\n\tstack trace:\n", component, file, line)) {
    return -1;
  }
  for (const u64 address : stack) {
    if (!append("\t\t0x%016llx\n", static_cast<unsigned long long>(address))) return -1;
    // The check comes after the output, so the zero that ends a chain is printed as its last line.
    // A chain of ten has no such line.
    if (address == 0) break;
  }
  return static_cast<i32>(used);
}

void tStatus::clear() {
  code = 0;
  if (!isFull()) return;  // the creator may own no more than the code
  std::fill(std::begin(component), std::end(component), '\0');
  std::fill(std::begin(file), std::end(file), '\0');
  std::fill(std::begin(stack), std::end(stack), 0);
  line = 0;
}

i32 tStatusProxy::getCode() const {
  return std::visit(tOverloaded{[](i32* code) { return *code; }, [](auto* status) { return status->code; }}, kind);
}

std::string tStatusProxy::getComponent() const {
  return std::visit(tOverloaded{[](Status* s) { return s->getComponent(); },
                                [](tStatus* s) { return std::string(s->isFull() ? s->component : ""); },
                                [](i32*) { return std::string(); }},
                    kind);
}

std::string tStatusProxy::getFile() const {
  return std::visit(tOverloaded{[](Status* s) { return s->getFile(); },
                                [](tStatus* s) { return std::string(s->isFull() ? s->file : ""); },
                                [](i32*) { return std::string(); }},
                    kind);
}

u32 tStatusProxy::getLine() const {
  return std::visit(tOverloaded{[](Status* s) { return s->getLine(); },
                                [](tStatus* s) { return s->isFull() ? s->line : 0; }, [](i32*) { return 0u; }},
                    kind);
}

i32 tStatusProxy::toString(char* buffer, u32 length) const {
  // A bare code has no text: the result is 0 and the buffer is not touched, not even with a
  // terminator.
  return std::visit(tOverloaded{[](i32*) { return 0; }, [&](auto* status) { return status->toString(buffer, length); }},
                    kind);
}

bool tStatusProxy::setCode(i32 code, std::string_view component, std::string_view file, u32 line) const {
  // A bare code has no method to apply the merge rule, so it is applied here, and the place is
  // dropped. The records decide in their own setCode.
  return std::visit(tOverloaded{[&](i32* current) {
                                  const bool taken = nQXMDBG100::replaces(code, *current);
                                  if (taken) *current = code;
                                  return taken;
                                },
                                [&](auto* status) { return status->setCode(code, component, file, line); }},
                    kind);
}

void tStatusProxy::clear() const {
  std::visit(tOverloaded{[](i32* code) { *code = 0; }, [](auto* status) { status->clear(); }}, kind);
}
