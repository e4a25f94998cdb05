/*
 * Answers questions about the devices of one task and spells the name of a sample clock terminal.
 * Both strategy checks end in one query to the device's expert, where a missing interface or a
 * fatal status comes out as false.
 */
#include "qxmiox/sync/toolbox.h"

#include <algorithm>

#include "foundation/text.h"
#include "platform/qxmdbgu/create.h"

namespace nOSTRAX100::nSyncToolbox {
constexpr char kSource[] = "nSyncToolbox";

bool areAllHWTimedSinglePoint(const tSyncDevices& devices, Status& status) {
  // An empty list gives true. The walk ends at the first device that fails, so the devices after
  // it are not looked at.
  return std::ranges::all_of(devices, [&](const tSyncDevice& device) {
    if (!device.timing) raise(status, {code::notFound, kSource, 93});
    auto* type = device.find<i32>(attribute::sampleTimingType, status);
    auto* mode = device.find<i32>(attribute::sampleMode, status);
    return type && mode && isSet(*type) && read(*type, status) != value::onDemand && isSet(*mode) &&
           read(*mode, status) == value::hardwareTimedSinglePoint && status.isNotFatal();
  });
}

bool supportsSyncStrategy(iDeviceExpertAccessor* expert, const std::string& name, Status& status) {
  auto* provider = expert && status.isNotFatal() ? interfaceOf<iSupportedSyncStrategies>(*expert, status) : nullptr;
  if (!provider) return false;
  std::vector<std::string> supported;
  nQXMETL100::tVectorItemAdder<std::string> adder(supported);
  provider->getSupportedSyncStrategies(adder, status);
  return status.isNotFatal() && std::ranges::find(supported, name) != supported.end();
}
bool supportsQuorlSyncStrategy(iDeviceExpertAccessor* expert, Status& status) {
  return supportsSyncStrategy(expert, "nQXMAS100::tQuorlSyncStrategy", status);
}

// Without a device the name has no leading slash: engine 0 gives "te0/SampleClock".
Wide getSampleClockTerminalName(u32 engine, const Wide& device) {
  const Wide terminal = numbered(u"te", engine) + u"/SampleClock";
  return device.empty() ? terminal : u"/" + device + u"/" + terminal;
}
}  // namespace nOSTRAX100::nSyncToolbox
