// What the PXIe-R812 can do: eight isolated voltages, or currents with a terminal block for them.
#include "qxmiorlp/record.h"

#include "families/vondra/ranges.h"

namespace nOSTRALP100 {
namespace {
constexpr auto kInputs = connectorInputs<8>(
    {.terminals = kDifferential, .usages = kIsolatedUsages, .expert = "nOSTRAX100::tPXIe_QVVondraDeviceExpert"});
constexpr text kAccessories[] = {"PXIe QV 8-chan chan-to-chan isolation", "PXIe QV 8-chan isolated current"};
constexpr tConstraintRule kRules[] = {  // the current terminal block has its shunts on the smallest range
    {.kind = eRule::accessoryExcludes, .target = 0, .match = accessory::tbR812C},
    {.kind = eRule::accessoryExcludes, .target = 1, .match = accessory::tbR812C},
    {.kind = eRule::accessoryExcludes, .target = 2, .match = accessory::tbR812C}};
}  // namespace

constexpr tDeviceCaps kR812 = modelRecord(
    "PXIe-R812", product::pxieR812,
    {.syncClass = eSyncClass::sampled,
     .driver = "nOSTRA100::tVondraDriver",
     .channelInterface = "nOSTRA100::tChannelInterfaceSupervisor<nOSTRAP100::tVondraChannelInterfacePrimitive,"
                         "nOSTRA100::tVondraChannelInterfaceSettings>",
     .flashAccessor = "nOSTRA100::tPXIe_QVBaseFlashAccessor",
     .accessoryAllowance = 750,
     .timebase = kDividedTimebase,
     .calibration = kHCal,
     .connector = {.inputs = kInputs, .counters = kCounters, .accessories = kAccessories, .pins = kPins<kTbR812>},
     .input = isolatedInputs({.minimumPeriod = 400, .frontEnd = {.rules = kRules, .current = kVondraCurrent}})});

static const tListed listed{kR812};
}  // namespace nOSTRALP100
