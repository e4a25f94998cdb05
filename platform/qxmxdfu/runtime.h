#pragma once
// Runtimes: the supervisors of one task, brought up and down together.
#include "platform/qxmxdfu/supervisor.h"

namespace nQXMRL100 {
class iRuntimeSpecificationChangeList {
 public:
  virtual ~iRuntimeSpecificationChangeList() = default;
  virtual void addPrimitive(const iPrimitiveSettings& record, std::string_view supervisorClass,
                            const tEnvironmentID& environment, Status&) = 0;
  virtual void updatePrimitive(const iPrimitiveSettings& record, const tEnvironmentID& environment, u32 changed,
                               Status&) = 0;
  virtual void removePrimitive(u32 primitiveID, const tEnvironmentID& environment, Status&) = 0;
  virtual void clear(Status&) = 0;
};
struct tRuntimeSpecificationChangeListFactory {
  static iRuntimeSpecificationChangeList* createChangeList(Status&);
  static void destroyChangeList(iRuntimeSpecificationChangeList*& list, Status&);  // null allowed; sets null
};
}  // namespace nQXMRL100

namespace nQXMRL110 {
class iRuntime : public virtual nQXMRL100::iPrimitiveSupervisorLookup {
 public:
  virtual void applyChangeList(const nQXMRL100::iRuntimeSpecificationChangeList& list, Status&) = 0;
  virtual void reserve(Status&) = 0;
  virtual void program(Status&) = 0;
  virtual void unprogram(Status&) = 0;
  virtual void unreserve(Status&) = 0;
  virtual void run(const std::vector<nQXMRL100::tControlOperation>& operations, Status&) = 0;
  virtual void control(const nQXMRL100::tControlOperation& operation, Block* input, Block* output, Status&) = 0;
  virtual i32 getState(Status&) = 0;            // 1, 2, 4 or -1
  virtual void start(Status&) = 0;              // gives each supervisor the start action
  virtual u32 reservePrimitiveID(Status&) = 0;  // unique in the whole process, never 0xFFFFFFFF
  virtual void releasePrimitiveID(u32 id, Status&) = 0;
  virtual void abort(Status&) = 0;   // on every supervisor; from any thread
  virtual void unwind(Status&) = 0;  // on every supervisor, last one first
};
struct tRuntimeFactory {
  static iRuntime* createRuntime(Status&);  // this computer
  static iRuntime* createRuntime(std::string_view hostname, Status&);
  static void destroyRuntime(iRuntime*& runtime, Status&);  // null allowed; sets null
};
}  // namespace nQXMRL110

namespace nQXMRL100 {
struct tRecordSnapshot {
  u32 primitiveID = 0xFFFFFFFF;
  std::vector<Guid> devices;  // every GUID in the record but zero ones, in stream order; the first one names the module
  std::vector<std::byte> fields;  // the stream form, for a tArrayObjectReader
};
tRecordSnapshot takeSnapshot(const iPrimitiveSettings& record, Status&);
}  // namespace nQXMRL100
