// What the PXIe-R904 can do: a power amplifier with two outputs and no tasks.
#include "qxmiorlp/record.h"

namespace nOSTRALP100 {
namespace {
constexpr u8 kUsages[] = {51};
// Both outputs share the one set of capabilities in the second argument, so a change to the
// terminals or the expert applies to ch0 and ch1 alike.
constexpr auto kOutputs = channels({{u"ch0", 0}, {u"ch1", 1}}, {.kind = tChannelCaps::output,
                                                                .terminals = kDifferential,
                                                                .usages = kUsages,
                                                                .expert = "nOSTRAX100::tHaddixDeviceExpert"});
// Starts from a copy of kDividedTimebase and clears two flags, so a later change to another field
// of that shared record also reaches this model.
constexpr tTimebaseCaps kTimebase = [] {
  auto timebase = kDividedTimebase;
  timebase.chipReferenceClock = false;
  timebase.triggerFilters = false;
  return timebase;
}();
}  // namespace

// A power amplifier: outputs that no task writes samples to.
constexpr tDeviceCaps kR904 = modelRecord("PXIe-R904", product::pxieR904,
                                          {.driver = "nOSTRA100::tHaddixDriver",
                                           .flashAccessor = "nOSTRA100::tHaddixCalAccessor",
                                           .firmware = {.interfaceNumber = 0},
                                           .timebase = kTimebase,
                                           .calibration = {.manager = "nOSTRA100::tHaddixCalibrationManager",
                                                           .inputRetriever = {},
                                                           .temperatureSupervisor = {},
                                                           .adjustCode = calibrationStep::adjustHaddix},
                                           .connector = {.outputs = kOutputs}});

// Nothing here refers to this object by name. It exists for what its constructor does with kR904,
// so it must stay.
static const tListed listed{kR904};
}  // namespace nOSTRALP100
