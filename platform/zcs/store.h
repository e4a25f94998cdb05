#pragma once
// The configuration store.
#include <atomic>
#include <optional>

#include "platform/qxmdbgu/status.h"

namespace nQXMHWCF100 {
struct IzcsStorage;
}

namespace zcs {
class tText {  // shared, so that copying an attribute takes no memory
 public:
  tText(const Wide& text) : text(std::make_shared<const Wide>(text)) {}
  operator const Wide&() const { return *text; }

 private:
  std::shared_ptr<const Wide> text;
};
using tAttributeValue = std::variant<u32, bool, tText>;

struct tObject {      // a module (its id is the device GUID), an accessory, or the class of one (its id is
                      // the class id, its name the model name or product type)
  Guid classID = {};  // zero for a class
  Guid parent = {};   // an accessory's module; zero for a module
  Wide name = {};
  std::map<i32, tAttributeValue> attributes = {};
  std::vector<std::byte> calibrationBlob = {};
};
class tStore {  // one for all hosts
 public:
  static tStore& open();
  std::recursive_mutex writerLock;       // held by session readers and writers
  std::map<Guid, tObject> read() const;  // a copy of the working state
  std::optional<tObject> find(const Guid& id);
  void write(const Guid& id, tObject value);
  void remove(const Guid& id);  // with its children
  bool save();                  // the working state becomes the saved one
  void discard();               // back to the saved state

  // For tests: accesses until one finds no object or does not save. Negative: all succeed.
  std::atomic<i64> untilFailure = -1;

 private:
  mutable std::mutex guard;
  std::map<Guid, tObject> saved, working;
};

i32 zcsInitialize(u32 zero);                              // 0; called at most once a process
i32 zcsGetConfiguration(const char16_t* host, u32 flags,  // host null: this computer
                        std::shared_ptr<nQXMHWCF100::IzcsStorage>& storage);
}  // namespace zcs
