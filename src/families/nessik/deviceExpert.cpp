// Nessik: six fast inputs for voltages, strain gauges, accelerometers and, on one of the models, charges.
#include "families/nessik/channelExpert.h"
#include "families/nessik/ranges.h"
#include "families/nessik/timingExpert.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/dsa/internalTerminals.h"
#include "qxmiox/ai/dsa/resamplingInputDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
constexpr tCondition kConditions[] = {{.flag = 8564, .list = 8565, .outlivesError = true},
                                      {.flag = 10726, .list = 10727, .outlivesError = true},
                                      {.flag = 10761, .list = 10762, .outlivesError = true},
                                      {.flag = 12417, .list = 12418, .outlivesError = true},
                                      {.flag = 12424, .list = 12425, .outlivesError = true}};

// Ties the family's types and range tables together for the templates below, which take them from
// here instead of by separate parameters.
struct tNessik {
  using Base = tResamplingDSA_AIDeviceExpert;
  using Channel = tNessikChannelExpert;
  using Settings = nOSTRA100::tNessikChannelConfigSettings;
  using Loader = nOSTRA100::tNessikCalibrationLoader;
  static constexpr bool namesTimingEngine = true;
  static constexpr const tRangeTable &deviceRanges = initNessikDeviceAttributeRanges,
                                     &timingRanges = initNessikTimingAttributeRanges;
};

// Runs the six inputs as one device. Updates settle the settings that channels depend on; a commit
// clears the entries, fills one per channel and then adds what concerns the whole record.
class tNessikDeviceExpert : public tFamilyDeviceExpert<tNessik> {
 public:
  // Packed samples are settled and filters chosen before the base class updates the channels, so
  // that the update works with the current choices.
  void updateChannels(Status& status) override {
    transfers.settlePackedSamples(status);
    forEachChannel(status, [&](tNessikChannelExpert& channel) { channel.filter.chooseFilter(status); });
    tFamilyDeviceExpert<tNessik>::updateChannels(status);
  }

 private:
  tFlaggedChannels& getFlaggedChannels() override { return conditions; }
  tTaps getTaps(bool, Status&) override { return {91, 43}; }
  u64 computeOnboardBufferSize() override {
    constexpr u64 moduleMemory = 8192;  // samples of each channel, behind the buffer of the chip
    // The module's memory adds to what the base class computes: 1000 samples there make 9192 in
    // total.
    return tResamplingDSA_AIDeviceExpert::computeOnboardBufferSize() + moduleMemory;
  }
  // Entries are appended during a commit, so those of the previous one have to go first. The
  // terminal check also starts afresh, otherwise it would compare with channels of an earlier
  // commit.
  void clearEntries() override {
    channelInterface.record.channels.clear();
    terminals = tInternalTerminals(tInternalTerminals::sameSignal);
  }
  // The terminals are checked across channels, with state kept from one call to the next. The
  // entry is appended before it is filled, so a failed commit can leave an incomplete one, which
  // clearEntries() removes.
  void fillEntry(tNessikChannelExpert& channel, Status& status) override {
    terminals.check(*channel.getTerminalSubExpert(), status);
    channel.fillChannelConfigEntry(loader, channelInterface.record.channels.emplace_back(), status);
  }
  bool fillChannels(Status& status) override;
  void fillTimed(Status& status) override;

  tFlaggedChannels conditions{kConditions};
  tInternalTerminals terminals{tInternalTerminals::sameSignal};  // of the running commit
};

bool tNessikDeviceExpert::fillChannels(Status& status) {
  if (!tFamilyDeviceExpert<tNessik>::fillChannels(status)) return false;
  // The lead channel can speak for the others because checkSharedAttribute() requires
  // packedSamples to agree with it. This runs after the base class has filled the channels
  // successfully.
  channelInterface.record.packedSamples = findLeadChannel(status)->hasPackedSamples(status);
  tuneClock(loader, status);
  return status.isNotFatal();
}

// Resampler groups and filters are filled before finishRecord(), which closes the record with
// header and tail and reports whether it changed.
void tNessikDeviceExpert::fillTimed(Status& status) {
  auto& record = channelInterface.record;
  fillResamplers(record.groups, scanlist, 0, status);
  fillFilters(record.filters, scanlist, status);
  isChanged = finishRecord(record.header, record.tail, engine->getEngineMask(scanlist, status), status);
}

// Creates the link from class names given as text to the types, including the settings record that
// the expert fills.
const nQXORB100::tClassImplementation registrations[]{
    registered<tNessikDeviceExpert>("nOSTRAX100::tNessikDeviceExpert"),
    registered<nOSTRA100::tNessikChannelConfigSettings>("nOSTRA100::tNessikChannelConfigSettings"),
    registered<tTopography<tNessik, kEngineInputs>>("nNessik::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
