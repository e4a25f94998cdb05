#pragma once
// Auto-zero once: before a task starts, another one measures the grounds that its channels refer to.
#include <map>

#include "qxmior/cal/internalTask.h"
#include "qxmiox/device/deviceBinding.h"
#include "qxmiox/interfaces.h"

namespace nOSTRAX100 {
class tCorvikAutoZeroCalStep : public nQXMAS100::iCalibrationStep {
 public:
  tCorvikAutoZeroCalStep(iTaskFacade& owner, const tDeviceBinding& device, iPXIe_QVScanlist& scanlist)
      : owner(owner), device(device), scanlist(scanlist) {}
  tCorvikAutoZeroCalStep(const tCorvikAutoZeroCalStep&) = delete;
  ~tCorvikAutoZeroCalStep() override;

  void enroll(Status& status);  // with the task, which runs it when it commits
  void withdraw(Status& status);
  void runCalibrationStep(nQXMAS100::iTask& context, Status& status) override;

  f64 getOffset(const Name& ground) const;  // to add to a channel that refers to it, volts; 0 until it is measured

 private:
  std::map<Name, f64> collectGrounds(Status& status) const;
  void create(std::map<Name, f64> grounds, Status& status);
  void copySpeed(Status& status);
  void measure(Status& status);

  iTaskFacade& owner;
  const tDeviceBinding& device;
  iPXIe_QVScanlist& scanlist;
  nOSTRA100::tInternalTask task;
  std::map<Name, f64> offsets;  // by the physical channels of the grounds, in the order of the task's channels
  u32 speedNumber = 0;
  bool isEnrolled = false;
};
}  // namespace nOSTRAX100
