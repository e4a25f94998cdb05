/*
 * Declares the expert that holds the settings of one input and translates them for the module. An
 * update classifies the measurement and leaves the result in three fields, which the queries for
 * class and flag return and the filling of the entry uses. So an update has to precede both.
 * Bridge, excitation and filter settings are left to experts of their own.
 */
#pragma once
// An input for bridges, strain gauges and voltages.
#include "families/grolt/bridgeSubExpert.h"
#include "families/grolt/calibrationLoader.h"
#include "families/grolt/digitalFilter.h"
#include "families/grolt/settings.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/channel/excitationSubExpert.h"
#include "qxmiox/ai/dsa/channelAttributes.h"

namespace nOSTRAX100 {
class tGroltChannelExpert : public tPXIe_QV_AIBaseChannelExpert, private tResampledChannelAttributes {
 public:
  void update(Status& status) override;
  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;
  u32 getMeasurementClass() override { return measured; }
  u32 getChannelFlag(Status&) override { return isExcited; }

  void fillChannelConfigEntry(nOSTRA100::tGroltCalibrationLoader& constants, nOSTRA100::tGroltChannelEntry& entry,
                              Status& status);

  // Public, because the shared attribute check of another channel compares its filter with this
  // one.
  tGroltHWTSPLowpassDigitalFilterSubExpert filter;

 private:
  void registerAttributes(Status& status) override;
  void classifyMeasurement(Status& status);
  void measureSensor(Status& status);
  void measureVoltage();
  void refuseSetting(i32 id, Status& status);
  void refuseBridge(i32 otherID, i32 otherValue, Status& status);
  i32 getBridgeMode(Status& status) const;
  void readConstants(nOSTRA100::tGroltCalibrationLoader& constants, nOSTRA100::tGroltChannelEntry& entry,
                     Status& status);

  // Until the first update the input counts as a plain voltage without excitation.
  u32 measured = measurementClass::voltage, usage = usage::voltage;
  bool isExcited = false;  // the module feeds the bridge
  tPXIe_QVGroltBridgeSubExpert bridge;
  tAIExcitationSubExpert excitation;
};
}  // namespace nOSTRAX100
