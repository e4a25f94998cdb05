// What the PXIe-R826 can do: eight isolated voltages, of up to 600 V with a terminal block for them.
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
constexpr auto kInputs = connectorInputs<8>(
    {.terminals = kDifferential, .usages = kIsolatedUsages, .expert = "nOSTRAX100::tYurekDeviceExpert"});
constexpr text kAccessories[] = {"PXIe QV 8-chan chan-to-chan isolation AI 600V"};
constexpr tCalibrationCaps kCalibration = [] {
  auto calibration = kHCal;
  calibration.intervalMonths = 24;
  return calibration;
}();
}  // namespace

constexpr tDeviceCaps kR826 = modelRecord(
    "PXIe-R826", product::pxieR826,
    {.driver = "nOSTRA100::tYurekDriver",
     .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tYurekChannelInterfacePrimitive,"
                         "nOSTRA100::tYurekChannelInterfaceSettings>",
     .flashAccessor = "nOSTRA100::tYurekFlashAccessor",
     .accessoryAllowance = 1000,
     .timebase = kDividedTimebase,
     .calibration = kCalibration,
     .connector = {.inputs = kInputs, .counters = kCounters, .accessories = kAccessories, .pins = kPins<kTbR826>},
     .input = isolatedInputs({.minimumPeriod = 250, .bufferBytes = 16380})});

static const tListed listed{kR826};
}  // namespace nOSTRALP100
