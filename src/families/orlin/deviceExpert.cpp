// Orlin: eight bridge inputs, each with its own converter, excitation and shunts.
#include "families/orlin/channelExpert.h"
#include "families/orlin/ranges.h"
#include "families/orlin/timingExpert.h"
#include "platform/qxmdbgu/create.h"
#include "qxmiox/ai/device/familyDeviceExpert.h"
#include "qxmiox/ai/device/inputDeviceExpert.h"
#include "qxmiox/routes/topography.h"

namespace nOSTRAX100 {
namespace {
// The channels follow the parts that clock and move their samples.
using enum tControlStep::ePart;
// Commit order is transfer, timing, accessory, channels. A new part has to go in at its place in
// both this list and kUncommit.
constexpr tControlStep kCommit[] = {
    {transfer, action::commit}, {timing, action::commit}, {accessory, action::commit}, {channels, action::commit}};
// The exact reverse of kCommit, so that what was committed last is undone first.
constexpr tControlStep kUncommit[] = {{channels, action::uncommit},
                                      {accessory, action::uncommit},
                                      {timing, action::uncommit},
                                      {transfer, action::uncommit}};
constexpr tControlOrder kOrder{kCommit, controlOrder::kSampledStart, controlOrder::kStop, kUncommit};

struct tOrlin {
  using Base = tPXIe_QV_AIBaseDeviceExpert;
  using Channel = tPXIe_QVOrlinChannelExpert;
  using Settings = nOSTRA100::tOrlinChannelInterfaceSettings;
  using Loader = nOSTRA100::tOrlinCalibrationLoader;
  // A reference can be constexpr here because the table it names has static storage, though
  // ranges.cpp defines it.
  static constexpr const tRangeTable& deviceRanges = initOrlinDeviceAttributeRanges;
};

// Fills the settings record one channel at a time, then adds the calibration that depends on the
// converter rate, and keeps one flag for shunt changes that the module has yet to apply. A
// successful commit or a successful apply message clears the flag.
class tPXIe_QVOrlinDeviceExpert : public tFamilyDeviceExpert<tOrlin> {
 public:
  void updateChannels(Status& status) override {
    // Comes first, so that the base updates its channels with the packing already settled.
    transfers.settlePackedSamples(status);
    tFamilyDeviceExpert<tOrlin>::updateChannels(status);
  }
  void prepare(Status& status) override {
    // With an empty scanlist the timing is left as it was.
    if (scanlist.getNumberOfChannels()) timing->update(*this, scanlist, status);
  }
  // Can set the flag but never clears it: a fatal status leaves an earlier mark standing.
  void markShuntStateChanged(Status& status) override { isShuntPending |= status.isNotFatal(); }
  void applyPendingShuntState(Status& status) override {
    if (!isShuntPending || status.isFatal()) return;
    context->control({getChannelInterfaceRuntimeID(), kRuntimeMsgApplyShuntStates}, nullptr, nullptr, status);
    // If the message failed, the change stays pending and the next call sends it again.
    isShuntPending = status.isFatal();
  }

 private:
  const tControlOrder& getControlOrder() override { return kOrder; }
  void clearEntries() override {
    channelInterface.record.channels.clear();
    channelInterface.record.bridges.clear();
  }
  void fillEntry(tOrlin::Channel& channel, Status& status) override {
    auto& record = channelInterface.record;
    // Both vectors grow in the same call, so an index means the same channel in each.
    channel.fillChannelConfigEntry(loader, record.channels.emplace_back(), record.bridges.emplace_back(), status);
  }
  void fillTimed(Status& status) override {
    const auto* engine = dynamic_cast<tPXIe_QV_DSATimingExpert*>(timing.get());
    if (!engine) return void(status.mergeCode(code::wrongClass));
    auto& constants = channelInterface.record.calibration;
    // Cleared first, or a second call would append another set of constants after the old one.
    constants.clear();
    forEachChannel(status, [&](tOrlin::Channel& channel) {
      // Takes the rate before averaging, not the sample rate: with averaging 3 and divider 1 the
      // converters run at 8 times the sample rate.
      constants.push_back(channel.getRateCalibration(loader, engine->getConverterRate(), status));
    });
  }
  void commitRecords(Status& status) override {
    tFamilyDeviceExpert::commitRecords(status);
    if (status.isNotFatal()) isShuntPending = false;  // the record says it all
  }

  bool isShuntPending = false;  // the module has been told of resistors that it has not switched yet
};

const nQXORB100::tClassImplementation registrations[]{
    registered<tPXIe_QVOrlinDeviceExpert>("nOSTRAX100::tPXIe_QVOrlinDeviceExpert"),
    registered<nOSTRA100::tOrlinChannelInterfaceSettings>("nOSTRA100::tOrlinChannelInterfaceSettings"),
    registered<tTopography<tOrlin, kChipInputs>>("nOrlin::tTopography"),
};
}  // namespace
}  // namespace nOSTRAX100
