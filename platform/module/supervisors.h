#pragma once
// What runs on the device side of a task or a session. One class serves all names; a name's role tells what its
// messages mean.
#include "platform/module/module.h"
#include "platform/qxmxdfu/calibration.h"
#include "platform/qxmxdfu/runtime.h"

namespace modules {
// Every family adds its own to those that all modules have. The rows must outlive the process's tasks.
void addSupervisors(std::span<const tClassRow> rows);
std::span<const tClassRow* const> supervisorClasses();

struct tSession {  // what one supervisor keeps
  nQXMRL100::tRecordSnapshot record;
  nQXMRL100::tGeneralIdentifier identifier;  // the one in the record that names this module

  i32 area = value::externalCalibrationArea;  // that a session with the memory has selected
  std::map<u32, std::byte> pending;           // written to the memory, not committed
};

struct tMessage {
  u32 roles = 0;  // a bit for each role that knows the message
  u32 number = 0;
  void (*answer)(tSession& session, tModule& module, tCall& call) = nullptr;
};
inline void accept(tSession&, tModule&, tCall&) {}
constexpr u32 rolesOf(std::same_as<eRole> auto... roles) { return ((1u << static_cast<u32>(roles)) | ...); }
std::span<const tMessage> storageMessages();  // of the role eeprom

class tModuleSupervisor : public nQXMRL100::tPassiveSupervisor {
 public:
  explicit tModuleSupervisor(const tClassRow& row) : row(row), className("nOSTRA100::" + std::string(row.name)) {}
  void setSettings(const nQXMRL100::iPrimitiveSettings* settings, Status& status) override;
  void control(u32 action, Block* input, Block* output, Status& status) override;
  void unwind(Status&) override;

 protected:
  const tClassRow& row;
  const std::string className;
  tSession session;

 private:
  Guid findDevice() const;
  void keepRecord(tModule& module);
  void changeState(u32 action);
  void calibrate(u32 number, tCall& call);
  std::unique_ptr<nQXCAL110::iCalibrationManager> manager;  // of the role remote
  std::shared_ptr<tTold> told;                              // null: the module does not know the record yet
};
}  // namespace modules
