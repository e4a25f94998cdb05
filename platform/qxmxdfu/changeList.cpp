#include "platform/qxmxdfu/changeList.h"

#include "platform/qxmdbgu/create.h"

namespace nQXMRL100 {
namespace {
class tSnapshotWriter : public nQXORB100::tArrayObjectWriter {
 public:
  explicit tSnapshotWriter(tRecordSnapshot& snapshot)
      : tArrayObjectWriter(snapshot.fields), devices(snapshot.devices) {}
  void writeGUID(const Guid& value, i32& code) override {
    if (!value.isZero()) devices.push_back(value);
    tArrayObjectWriter::writeGUID(value, code);
  }

 private:
  std::vector<Guid>& devices;
};
}  // namespace

tRecordSnapshot takeSnapshot(const iPrimitiveSettings& record, Status& status) {
  tRecordSnapshot snapshot;
  if (status.isFatal()) return snapshot;
  snapshot.primitiveID = record.getRuntimePrimitiveID();
  snapshot.fields.reserve(512);  // enough for most; they grow byte by byte
  tSnapshotWriter writer(snapshot);
  nQXORB100::guarded(status.code, [&] { record.writeExternal(writer, status.code); });
  return snapshot;
}

tKeptRecord::tKeptRecord(const iPrimitiveSettings& record, Status& status)
    : type(record.getClass(status.code)), form(takeSnapshot(record, status)) {}

std::unique_ptr<iPrimitiveSettings> tKeptRecord::make(Status& status) const {
  auto record = createAs<iPrimitiveSettings>(type, status);
  if (!record) return nullptr;
  nQXORB100::tArrayObjectReader reader(form.fields);
  nQXORB100::guarded(status.code, [&] { record->readExternal(reader, status.code); });
  return record;
}

void tChangeList::keep(tChange::eKind kind, const iPrimitiveSettings& record, std::string_view supervisorClass,
                       Status& status) {
  auto kept = std::make_shared<const tKeptRecord>(record, status);
  if (!status.isFatal()) changes.push_back({kind, kept->getPrimitiveID(), kept, std::string(supervisorClass)});
}
void tChangeList::addPrimitive(const iPrimitiveSettings& record, std::string_view supervisorClass,
                               const tEnvironmentID&, Status& status) {
  keep(tChange::eKind::add, record, supervisorClass, status);
}
void tChangeList::updatePrimitive(const iPrimitiveSettings& record, const tEnvironmentID&, u32, Status& status) {
  keep(tChange::eKind::update, record, {}, status);
}
void tChangeList::removePrimitive(u32 primitiveID, const tEnvironmentID&, Status& status) {
  if (!status.isFatal()) changes.push_back({tChange::eKind::remove, primitiveID, nullptr, {}});
}
void tChangeList::clear(Status& status) {
  if (!status.isFatal()) changes.clear();
}

iRuntimeSpecificationChangeList* tRuntimeSpecificationChangeListFactory::createChangeList(Status& status) {
  return status.isFatal() ? nullptr : new tChangeList;
}
void tRuntimeSpecificationChangeListFactory::destroyChangeList(iRuntimeSpecificationChangeList*& list, Status&) {
  delete std::exchange(list, nullptr);
}
}  // namespace nQXMRL100
