/*
 * Holds the state of one input between its update and its commit. update() determines the
 * measurement class, and fillChannelConfigEntry() uses it to select checks and constants, so the
 * update has to come first. A helper for the excitation supplies the voltage and its trim code,
 * while another one decides on the digital filter, which in turn affects the gain.
 */
#pragma once
// An input for voltages, with or without an excited sensor, or for charges.
#include "families/nessik/calibrationLoader.h"
#include "families/nessik/digitalFilter.h"
#include "families/nessik/settings.h"
#include "qxmiox/ai/channel/baseChannelExpert.h"
#include "qxmiox/ai/channel/excitationSubExpert.h"
#include "qxmiox/ai/dsa/channelAttributes.h"

namespace nOSTRAX100 {
class tNessikAIExcitationSubExpert : public tAIExcitationSubExpert {  // trims 10 V in steps
 public:
  u32 getCode() const;  // of the trimmed voltage; all ones: not trimmed
  // Returned by reference because the channel expert both reads it and names its id in errors.
  tAttribute<u32>& isSensorExcited() { return isMeasuredExcited; }
  // Gives the requested source, not a coerced or committed one.
  i32 getWantedSource() const { return source.desired; }

 private:
  void chooseExcitationValue(f64& value, f64 requested, tExcitation& chosen, i32 unit, Status& status) override;
  u32 code = 0xFFFFFFFF;
};

class tNessikChannelExpert : public tPXIe_QV_AIBaseChannelExpert, private tResampledChannelAttributes {
 public:
  void update(Status& status) override;
  void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status) override;
  u32 getMeasurementClass() override { return measured; }

  // Appends nothing itself: the caller owns the entry. After an error the entry may be only partly
  // filled and must not be used.
  void fillChannelConfigEntry(nOSTRA100::tNessikCalibrationLoader& constants, nOSTRA100::tNessikChannelEntry& entry,
                              Status& status);
  bool hasPackedSamples(Status& status) { return read(packedSamples, status); }

  // Public because the device expert chooses the filter of each channel before it updates the
  // channels.
  tNessikDigitalFilterSubExpert filter;

 private:
  void registerAttributes(Status& status) override;
  void classifyMeasurement(Status& status);
  void settleTerminals(Status& status);
  void fillCharge(nOSTRA100::tNessikChannelEntry& entry, Status& status);
  void fillVoltage(nOSTRA100::tNessikChannelEntry& entry, Status& status);
  void fillGain(nOSTRA100::tNessikCalibrationLoader& constants, nOSTRA100::tNessikChannelEntry& entry, Status& status);

  // Both are set anew by each classification; getMeasurementClass() gives the initial voltage
  // class until then.
  u32 measured = measurementClass::voltage, usage = 0;
  tNessikAIExcitationSubExpert excitation;

  tAttribute<u32> bypassResampler{attribute::bypassResampler};
  tAttribute<i32> calibrationArea{attribute::calibrationArea};
  tAttribute<u32> lowpassEnable{attribute::lowpassEnable};
  tAttribute<f64> lowpassCutoff{attribute::lowpassCutoffFrequency};
  tAttribute<u32> constantResetMask{attribute::constantResetMask};
  tAttribute<i32> bridgeConfiguration{attribute::bridgeConfiguration};
};
}  // namespace nOSTRAX100
