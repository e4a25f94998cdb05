// Terminal names: whose they are, when two are the same, and numbers for them.
#include "platform/qxmdbgu/errors.h"
#include "platform/qxmhwcfu/configuration.h"
#include "platform/qxmru2u/routing.h"
#include "platform/zcs/store.h"

namespace nQXMRU220 {
namespace {
void reportUnknownOwner(const Wide& terminal, Status& status) {
  raise(status, {code::terminalOwnerUnknown}, item(report::terminal, terminal));
}

// Converts unit by unit, which keeps the text only for ASCII names.
std::string narrow(std::u16string_view text) { return std::string(text.begin(), text.end()); }

// True for names that are used as they stand: empty ones, full ones with a leading slash, and the
// three that stand for no device's terminal.
bool belongsToNoDevice(const Wide& terminal) {
  if (terminal.empty() || terminal.front() == u'/') return true;
  const Name name(terminal);
  return name == u"None" || name == u"OnboardClock" || name == u"Software";
}

// Numbers hold for the whole process: experts of several devices compare them.
class tTerminalIDs {
 public:
  // The first request for a pair gives it the next number, counted from 1, and later requests find
  // the same one. The reference stays good after the lock is released, since entries are neither
  // erased nor renumbered.
  const u32& get(const Guid& device, const std::string& localName) {
    std::lock_guard lock(guard);
    const auto [entry, isNew] = ids.try_emplace({device, Name(Wide(localName.begin(), localName.end()))}, 0u);
    if (isNew) {
      names.push_back(&entry->first.second);
      entry->second = static_cast<u32>(names.size());
    }
    return entry->second;
  }
  const Name* findName(u32 id) {
    std::lock_guard lock(guard);
    // Number 1 is at index 0. The number 0 and those not yet given out yield null.
    return id >= 1 && id <= names.size() ? names[id - 1] : nullptr;
  }

 private:
  std::mutex guard;
  std::map<std::pair<Guid, Name>, u32> ids;
  // These point at the keys in ids. A std::map doesn't move its entries when it grows, but erasing
  // one would leave a dangling pointer here.
  std::vector<const Name*> names;  // by number
};
tTerminalIDs& terminalIDs() {
  static tTerminalIDs ids;
  return ids;
}

class tTerminalUtilities : public iTerminalUtilities {
 public:
  // With a device named Dev1, "PFI0" becomes "/Dev1/PFI0". On an error out keeps its value, which
  // getRoutes relies on.
  void getFullName(const Wide& terminal, const Guid& device, Wide& out, Status& status) override {
    if (status.isFatal()) return;
    if (belongsToNoDevice(terminal)) return void(out = terminal);
    const auto owner = zcs::tStore::open().find(device);
    if (!owner) return reportUnknownOwner(terminal, status);
    out = u"/" + owner->name + u"/" + terminal;
  }

  void resolve(const Wide& terminal, const Guid& device, Guid& owner, std::string& localName, Status& status) override {
    if (status.isFatal()) return;
    if (terminal.starts_with(u'/')) return resolveOwner(terminal, owner, localName, status);
    // A short name is taken to be the given device's, without a look whether that device exists.
    owner = device, localName = narrow(terminal);
  }

  void resolveOwner(const Wide& terminal, Guid& owner, std::string& localName, Status& status) override {
    if (status.isFatal()) return;
    // The search starts behind the leading slash. In "/Dev1/PFI0" it finds position 5, so the
    // device is the 4 units from 1 and the local name starts at 6. "/Dev1" has no second slash and
    // is refused.
    const size_t end = terminal.find(u'/', 1);
    if (!terminal.starts_with(u'/') || end == terminal.npos) return reportUnknownOwner(terminal, status);
    const Guid found = nQXMHWCF100::findDevice(std::u16string_view(terminal).substr(1, end - 1));
    if (found.isZero()) return reportUnknownOwner(terminal, status);
    // Both outputs are set only here, so a failure leaves them as they were.
    owner = found, localName = narrow(std::u16string_view(terminal).substr(end + 1));
  }

  // Both names are made full on the same device first, so "PFI0" and "/Dev1/PFI0" are the same on
  // Dev1. After an error the answer is 0.
  u32 isSameTerminal(const Wide& a, const Wide& b, const Guid& device, Status& status) override {
    Wide first, second;
    getFullName(a, device, first, status);
    getFullName(b, device, second, status);
    return status.isNotFatal() && Name(first) == second;
  }

  const u32& getTerminalID(const Guid& device, const std::string& localName, Status& status) override {
    // Static because the function returns a reference, which must outlive the call.
    static constexpr u32 none = 0xFFFFFFFF;
    return status.isFatal() ? none : terminalIDs().get(device, localName);
  }

  u32 hasRoutingAttribute(const Guid&, u32 terminalID, const std::string& attribute, Status& status) override {
    if (status.isFatal() || attribute != "FilterableUserTerminal") return 0;
    const Name* name = terminalIDs().findName(terminalID);
    // The number leads back to the name, of which the first three characters decide: "PFI0" has
    // the attribute. An unknown number gives 0.
    return name && Name(name->substr(0, 3)) == u"PFI";
  }
};
}  // namespace

iTerminalUtilities* tTerminalUtilitiesFactory::createTerminalUtilities(u32, const Wide&, Status& status) {
  return status.isFatal() ? nullptr : new tTerminalUtilities;  // device names are unique over all hosts
}
void tTerminalUtilitiesFactory::destroyTerminalUtilities(iTerminalUtilities*& utilities, Status&) {
  delete std::exchange(utilities, nullptr);
}
}  // namespace nQXMRU220
