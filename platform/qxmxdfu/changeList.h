#pragma once
// What a change list holds until a runtime applies it.
#include "platform/qxmxdfu/runtime.h"

namespace nQXMRL100 {
// A settings record in its stream form. Its owner goes on rewriting the record itself, and a clone would share what the
// record points to; every object made from the stream form is independent.
class tKeptRecord {
 public:
  tKeptRecord(const iPrimitiveSettings& record, Status& status);
  std::unique_ptr<iPrimitiveSettings> make(Status& status) const;
  u32 getPrimitiveID() const { return form.primitiveID; }
  const std::vector<Guid>& getDevices() const { return form.devices; }

 private:
  Class type;
  tRecordSnapshot form;
};

struct tChange {
  enum class eKind { add, update, remove } kind;
  u32 primitiveID = 0xFFFFFFFF;
  std::shared_ptr<const tKeptRecord> record;  // null: remove
  std::string supervisorClass;                // only for add
};

// All supervisors run in this process, so the environments select nothing.
class tChangeList : public iRuntimeSpecificationChangeList {
 public:
  void addPrimitive(const iPrimitiveSettings& record, std::string_view supervisorClass, const tEnvironmentID&,
                    Status& status) override;
  void updatePrimitive(const iPrimitiveSettings& record, const tEnvironmentID&, u32, Status& status) override;
  void removePrimitive(u32 primitiveID, const tEnvironmentID&, Status& status) override;
  void clear(Status& status) override;
  const std::vector<tChange>& getChanges() const { return changes; }

 private:
  void keep(tChange::eKind kind, const iPrimitiveSettings& record, std::string_view supervisorClass, Status& status);
  std::vector<tChange> changes;
};
}  // namespace nQXMRL100
