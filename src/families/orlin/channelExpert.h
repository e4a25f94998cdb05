#pragma once
// An input for bridges and for sensors that are fed like them.
#include "families/orlin/bridgeSubExpert.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/channel/excitationSubExpert.h"
#include "qxmiox/ai/dsa/channelAttributes.h"

namespace nOSTRAX100 {
class tPXIe_QVOrlinChannelExpert : public tPXIe_QV_AIBaseChannelExpert,
                                   public virtual iAttributeTransaction,
                                   private tResampledChannelAttributes {
 public:
  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;
  void beginTransaction(i32, Status&) override {}
  void endTransaction(i32 id, Status& status) override;

  void fillChannelConfigEntry(const nOSTRA100::tOrlinCalibrationLoader& constants,
                              nOSTRA100::tChannelInterfaceEntry& entry, nOSTRA100::tOrlinChannelDetail& detail,
                              Status& status);
  // Gain and offset depend on the rate of the converter, in samples a second.
  nOSTRA100::tValueTriple getRateCalibration(const nOSTRA100::tOrlinCalibrationLoader& constants, f64 rate,
                                             Status& status);

 private:
  void registerAttributes(Status& status) override;
  void scaleSample(Status& status) override;
  void copySharedAttributes(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;

  tPXIe_QVOrlinBridgeSubExpert bridge;
  tAIExcitationSubExpert excitation;

  tAttribute<u32> lowRateMode{attribute::lowRateMode};
  tAttribute<u32> clocksPerSample{attribute::clocksPerSample};
};
}  // namespace nOSTRAX100
