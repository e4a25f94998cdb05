#pragma once
// One output of a delta-sigma module: its range, the way of its samples from volts to codes, and its part of the
// settings record.
#include "platform/qxvdxfu/expressions.h"
#include "qxmior/settings/blocks.h"
#include "qxmiox/ao/dsa/intervalSubExpert.h"
#include "qxmiox/channels/scalingChannelExpert.h"

namespace nOSTRAX100 {
class tResamplingDSABaseAOChannelExpert : public tScalingChannelExpert,
                                          public virtual iPXIe_QVChannelExpertAccessor,
                                          public virtual nQXMSEL200::iOutputProviderExpert {
 public:
  // Once, by the device expert that owns the channel. The lead is not needed: all channels begin with the defaults.
  void create(const Wide& name, const tPhysicalChannelConfiguration& configuration, iTaskFacade* context,
              iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVChannelExpertAccessor* lead, Status& status);

  // What the device expert asks of its channels. It names them in errors.
  virtual void update(Status& status);  // after the user has set attributes
  void checkAgreement(iPXIe_QVChannelExpertAccessor& lead, Status& status);
  void buildOutputExpressions(u32 streamPrimitiveID, u32& byteOffset, Status& status);

  // `constants` is the family's calibration loader.
  template <class Entry>
  void fillChannelConfigEntry(auto& constants, Entry& entry, Status& status) {
    const nOSTRALP100::tRange* range = interval.getRange();
    if (!range) status.mergeCode(code::notFound);
    if (status.isNotFatal()) {
      entry.channel = hardware;
      entry.range = range->code;
      entry.terminalConfiguration = getTerminalConfigurationIndex(status);
      entry.idleBehavior = getIdleBehaviorCode(status);
      if (isCorrected(status)) {
        const u32 area = static_cast<u32>(read(calibrationArea, status));
        const i32 terminals = terminalConfiguration.coerced;
        entry.gain = constants.getAOGainConstant(area, hardware, terminals, range->code, status);
        entry.offset = constants.getAOOffsetConstant(area, hardware, terminals, range->code, status);
      }
    }
    finishCommit(status);
  }

  const Wide& getPhysicalName() const { return physicalName; }
  u32 getHardwareNumber() const { return hardware; }

  iAttribute* getAttribute(i32 id, Status& status) override { return map.getAttribute(id, status); }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override {
    map.exportUserDesiredValues(target, status);
  }
  Object* getInterface(const Class& type, Status& status) override;
  const nQXMSEL200::iOutputExpression* getOutputExpressions(u32& count, Status& status) override;

  u32 getChannelNumber(Status& status) override { return status.isFatal() ? nOSTRALP100::kNone : hardware; }
  u32 getIndexInScanlist(Status& status) override { return device->getIndexOfChannel(this, status); }
  void describeTriggerChannel(tInputRangeRecord&, Status&) override {}
  const Wide& getName() override { return name; }

 protected:
  virtual void registerAttributes(Status& status) = 0;  // of the family, then the ranges of all

  f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  bool isCorrected(Status& status);  // by the constants of the module
  void finishCommit(Status& status);

  const nOSTRALP100::tAOCaps* caps = nullptr;
  iPXIe_QVBaseDeviceExpertAccessor* device = nullptr;
  tPXIe_QV_AOIntervalSubExpert interval;
  u32 hardware = nOSTRALP100::kNone;

  tAttributeEnum<nQXVDXA100::tUsageTypeAO> outputType{attribute::outputType};
  tAttributeEnum<nQXVDXA100::tTerminalConfiguration> terminalConfiguration{attribute::outputTerminalConfiguration};
  tAttributeEnum<nQXVDXA100::tAOIdleOutputBehavior> idleBehavior{attribute::idleOutputBehavior};
  tAttribute<i32> calibrationArea{attribute::calibrationArea};

 private:
  i32 getTerminalConfigurationIndex(Status& status);
  i32 getIdleBehaviorCode(Status& status);
  f64 getCodeWeight(Status& status);  // volts

  Wide physicalName;
  tAttribute<Name> fullName{attribute::physicalChannelName};
  tAttribute<Name> attribute6438{6438};
  tAttributeEnum<nQXVDXA100::tChannelType> type{attribute::channelType};
  tAttributeEnum<nQXVDXA100::tDataTransferActiveTransferMode> transferMechanism{attribute::outputTransferMechanism};
  tAttributeEnum<nQXVDXA100::tOutputDataTransferCondition> transferCondition{attribute::outputTransferCondition};
  tAttribute<u32> memoryMapped{attribute::outputMemoryMapped};
  tAttribute<std::vector<f64>> scalingCoefficients{attribute::outputScalingCoefficients};
  tAttribute<u32> bypassCalibration{attribute::bypassCalibration};
  tAttribute<u32> useOnlyOnboardMemory{attribute::useOnlyOnboardMemory};
  tAttributeEnum<nQXVDXA100::tResolutionType> resolutionUnits{attribute::outputResolutionUnits};
  tAttribute<f64> resolution{attribute::outputResolution};
  tAttribute<u32> bypassResampler{attribute::bypassResampler};
  tAttribute<f64> delay{attribute::outputDelay};  // written by the timing expert
  tAttribute<i32> delayUnits{attribute::outputDelayUnits};
  tAttribute<f64> extraDelay{attribute::outputExtraDelay};

  // A sample is checked against the limits, then becomes a code.
  nQXMSEL200::tOutputLimitVerifyingExpression limits;
  nQXMSEL200::tOutputLinearScaleExpression toCode;
  nQXMSEL200::tOutputDataSpecification sample;
};
}  // namespace nOSTRAX100
