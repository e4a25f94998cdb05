#pragma once
// Names of resources, and the base of every settings record.
#include "platform/qxmdbgu/status.h"

enum class eEnvironment : u32 { hostProcess = 1, deviceSide };  // where a supervisor runs

namespace nQXMRL100 {
struct tEnvironmentID {
  eEnvironment kind = {};
  u32 place = 0;  // 10 (this computer) or 11 (another host)
  std::string hostname;
  tEnvironmentID() = default;
  tEnvironmentID(eEnvironment kind) : kind(kind) {}
  void setHostname(std::string_view value) { hostname = value; }
};

struct tGeneralIdentifier {  // names one hardware resource
  Guid device;
  std::string component;
  u32 instance = 0;
  u32 kind = 1;
  tGeneralIdentifier() = default;
  tGeneralIdentifier(const Guid& device, std::string_view component, u32 instance, u32 kind = 1)
      : device(device), component(component), instance(instance), kind(kind) {}
  friend bool operator==(const tGeneralIdentifier&, const tGeneralIdentifier&) = default;
  void writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const;  // kind, GUID, component, instance
  void readExternal(nQXORB100::iObjectReader& reader, i32& code);
};

class iResourceIdentifier : public virtual Object {
 public:
  virtual u64 getHashCode() const = 0;
  virtual u32 equalTo(const iResourceIdentifier* other) const = 0;
  iResourceIdentifier* getNextIdentifier() const { return next; }  // a chain for the host; not owned
  void setNextIdentifier(iResourceIdentifier* value) { next = value; }

 private:
  iResourceIdentifier* next = nullptr;
};

struct tControlOperation {
  u32 primitiveID = 0xFFFFFFFF;
  u32 action = 0;
};

class iPrimitiveSettings : public virtual nQXORB100::iCloneableExternalizable {
 public:
  virtual void setRuntimePrimitiveID(u32 id) = 0;
  virtual u32 getRuntimePrimitiveID() const = 0;
};
class tPrimitiveSettings : public virtual iPrimitiveSettings {  // base of every settings record
 public:
  void setRuntimePrimitiveID(u32 value) override { id = value; }
  u32 getRuntimePrimitiveID() const override { return id; }
  void writeExternal(nQXORB100::iObjectWriter& writer, i32& code) const override;  // the id as u32
  void readExternal(nQXORB100::iObjectReader& reader, i32& code) override;

 private:
  u32 id = 0xFFFFFFFF;
};
}  // namespace nQXMRL100
