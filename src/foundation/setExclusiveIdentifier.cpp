// Names a resource that excludes others by a key and a list of small numbers. Only the driver runtime makes these, by
// name.
#include <algorithm>

#include "platform/qxmdbgu/create.h"
#include "platform/qxmxdfu/identifiers.h"

namespace nQXMRTB100 {
class tSetExclusiveIdentifier : public virtual nQXMRL100::iResourceIdentifier,
                                public virtual nQXORB100::iCloneableExternalizable {
 public:
  u64 getHashCode() const override {
    u64 hash = 0;
    for (const u32 member : members) hash |= u64{1} << (member & 31);
    return hash;
  }
  u32 equalTo(const iResourceIdentifier* other) const override {
    const auto* same = dynamic_cast<const tSetExclusiveIdentifier*>(other);
    return same && key == same->key && members == same->members;
  }
  std::unique_ptr<nQXORB100::iCloneable> clone(i32& code) const override {
    if (code < 0) return nullptr;
    auto copy = std::make_unique<tSetExclusiveIdentifier>();
    copy->key = key;
    copy->members = members;
    return copy;
  }
  void writeExternal(Writer& out, i32& code) const override { write(out, std::tie(key, members), code); }
  void readExternal(Reader& in, i32& code) override { read(in, std::tie(key, members), code); }

 private:
  i32 key = -1;
  std::vector<u32> members;
};

static const auto registration = registered<tSetExclusiveIdentifier>("nQXMRTB100::tSetExclusiveIdentifier");
}  // namespace nQXMRTB100
