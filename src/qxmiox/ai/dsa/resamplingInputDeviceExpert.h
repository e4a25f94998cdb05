#pragma once
// The base of the device experts of resampling input modules. tFamilyDeviceExpert adds the channels and the record.
#include "qxmior/settings/blocks.h"
#include "qxmiox/ai/device/inputTransfers.h"
#include "qxmiox/ai/dsa/resamplingDeviceExpert.h"
#include "qxmiox/ai/dsa/resamplingInputTimingExpert.h"
#include "qxmiox/ai/dsa/tapSpecifier.h"
#include "qxmiox/device/flaggedChannels.h"

namespace nOSTRAX100 {
class tResamplingDSA_AIDeviceExpert : public tResamplingDSABaseDeviceExpert,
                                      public virtual iPXIe_QV_AIBaseDeviceExpertAccessor,
                                      public iFIRFilterTapSpecifier {
 public:
  void initialize(iTaskFacade* context, nQXMHWCF100::tDeviceObjectRef object, Status& status) override;
  void prepare(Status& status) override;
  void commit(Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;

  tResamplingDSA_AITimingExpert* getTimingExpert() { return engine; }  // for the device's channels
  u32 getTapCount(u32 stage, f64 rate, u32 index, u32 count, Status& status) override;

 protected:
  // What families give
  virtual tFlaggedChannels& getFlaggedChannels() = 0;
  struct tTaps {  // of the first interpolator or the last decimator, and of the others
    u32 outer = 195, inner = 39;
  };
  virtual tTaps getTaps(bool isDecimating, Status& status);
  virtual u64 computeOnboardBufferSize();  // samples of each channel

  // After the commit of the channels: how each channel of the scanlist is resampled. Keys count from the given one.
  void fillResamplers(std::vector<nOSTRA100::tChannelGroupEntry>& groups, auto& channels, u32 firstKey,
                      Status& status) {
    groups.clear();
    for (const auto& channel : channels) {
      nOSTRA100::tChannelGroupEntry& group = groups.emplace_back();
      group.key = firstKey + channel->getChannelNumber(status);
      engine->fillResamplerSettings(group, status);
      group.delays = {engine->getChannelDelay(0, *channel, status)};
    }
  }
  void fillFilters(std::vector<nOSTRA100::tWordListsEntry>& filters, auto& channels, Status& status) {
    filters.clear();
    for (const auto& channel : channels) {
      nOSTRA100::tWordListsEntry& filter = filters.emplace_back();
      channel->filter.fillRecord(filter, status);
      filter.key = channel->getChannelNumber(status);
    }
  }

  // The end of the record: where the timing comes from, and how samples move. True: it says something else than before.
  u32 finishRecord(nOSTRA100::tChannelConfigHeader& header, nOSTRA100::tChannelSettingsTail& tail, u32 acquisition,
                   Status& status);
  // Of the signal processors that resample in the module: buffered samples and single points have their own.
  nOSTRA100::tGeneralIdentifier getProcessor(u32 number, Status& status);

  std::span<const i32> getAttributeOrder() override;
  iPXIe_QVDataTransferSubExpert* selectDataTransfer(Status& status) override { return transfers.select(status); }
  void initializeTransfers(Status& status) override;

  tResamplingDSA_AITimingExpert* engine = nullptr;  // the device's timing expert
  tInputTransfers transfers;

 private:
  u32 getTriggerPosition(u32 indexInScanlist) override;
};

// Conditions of modules whose channels can excite a sensor. Two of them only mean something with an excitation, and one
// of these cannot be told from a fault while an excited channel is DC coupled.
class tExcitedChannelConditions : public tFlaggedChannels {
 public:
  tExcitedChannelConditions();
  void retrieve(iAttribute& attribute, Status& status) override;

  u32 excitedChannels = 0;  // a bit for each; set by the device's commit, as the next one
  bool isAnyDCCoupled = false;

 protected:
  u32 filterAnswer(const tCondition& condition, u32 answer) override;
};
}  // namespace nOSTRAX100
