#pragma once
// Questions about a task over several devices. What is missing is an answer, no error.
#include "qxmiox/sync/devices.h"

namespace nOSTRAX100::nSyncToolbox {
bool areAllHWTimedSinglePoint(const tSyncDevices& devices, Status& status);  // and set so, not by default

bool supportsSyncStrategy(iDeviceExpertAccessor* expert, const std::string& name, Status& status);
bool supportsQuorlSyncStrategy(iDeviceExpertAccessor* expert, Status& status);

Wide getSampleClockTerminalName(u32 engine, const Wide& device = {});  // "/Dev1/te0/SampleClock"
}  // namespace nOSTRAX100::nSyncToolbox
