#pragma once
// One output: chooses the range of its converter, checks the limits of the task, and turns volts or amperes into codes.
#include "families/sarnix/referenceSubExpert.h"
#include "platform/qxvdxfu/expressions.h"
#include "qxmior/cal/outputCalibrationDataRetriever.h"
#include "qxmior/settings/output.h"
#include "qxmiox/channels/scalingChannelExpert.h"

namespace nOSTRAX100 {
class tAORefactorChannelExpert : public tScalingChannelExpert,
                                 public virtual iPXIe_QVChannelExpertAccessor,
                                 public virtual nQXMSEL200::iOutputProviderExpert {
 public:
  // Once, by the device expert that owns the channel. The lead is the first channel, null for itself.
  void create(const Wide& name, const tPhysicalChannelConfiguration& configuration,
              const nOSTRALP100::tChannelCaps& output, iTaskFacade* context, iPXIe_QVBaseDeviceExpertAccessor& device,
              iAOCalibrationDataRetriever& calibration, iChannelExpert* provider, tAORefactorChannelExpert* lead,
              Status& status);

  // After an error the status names the channel.
  void update(Status& status);  // after the user has set attributes
  nOSTRA100::tDACChannelEntry buildDACEntry(i32 updateMode, Status& status);
  void buildOutputExpressions(u32 streamPrimitiveID, u32 byteOffset, Status& status);

  const Wide& getPhysicalName() const { return physicalName; }
  tAttribute<u32>& getGroundReference() { return reference.ground; }
  i32 getOutputType() const { return outputType.coerced; }

  // What all channels of a device must agree on
  tAttributeEnum<nQXVDXA100::tDataTransferActiveTransferMode> transferMechanism{attribute::outputTransferMechanism};
  tAttributeEnum<nQXVDXA100::tOutputDataTransferCondition> transferCondition{attribute::outputTransferCondition};
  tAttribute<u32> memoryMapped{attribute::outputMemoryMapped};
  tAttribute<u32> allowGroundReference{attribute::allowGroundReference};
  tAttribute<u32> useOnlyOnboardMemory{attribute::useOnlyOnboardMemory};

  iAttribute* getAttribute(i32 id, Status& status) override;
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;
  const nQXMSEL200::iOutputExpression* getOutputExpressions(u32& count, Status& status) override;

  u32 getChannelNumber(Status&) override { return converter.instance; }
  u32 getIndexInScanlist(Status& status) override { return device->getIndexOfChannel(this, status); }
  void describeTriggerChannel(tInputRangeRecord& description, Status& status) override;
  const Wide& getName() override { return name; }

 protected:
  f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;

 private:
  void settleLimits(Status& status);
  f64 getCodeWidth(Status& status);  // volts or amperes

  const nOSTRALP100::tAOCaps* caps = nullptr;
  iPXIe_QVBaseDeviceExpertAccessor* device = nullptr;
  iAOCalibrationDataRetriever* calibration = nullptr;
  Wide physicalName;
  nQXMRL100::tGeneralIdentifier converter;
  tAORefactorReferenceSubExpert reference;

  tAttributeEnum<nQXVDXA100::tChannelType> type{attribute::channelType};
  tAttributeEnum<nQXVDXA100::tUsageTypeAO> outputType{attribute::outputType};
  tAttributeEnum<nQXVDXA100::tTerminalConfiguration> terminalConfiguration{attribute::outputTerminalConfiguration};
  tAttributeEnum<nQXVDXA100::tVoltageUnits> voltageUnits{attribute::outputVoltageUnits};
  tAttributeEnum<nQXVDXA100::tCurrentUnits> currentUnits{attribute::outputCurrentUnits};
  tAttributeEnum<nQXVDXA100::tResolutionType> resolutionUnits{attribute::outputResolutionUnits};
  tAttributeEnum<nQXVDXA100::tAOIdleOutputBehavior> idleBehavior{attribute::idleOutputBehavior};
  tAttribute<f64> minimum{attribute::outputMinimum}, maximum{attribute::outputMaximum};
  tAttribute<f64> resolution{attribute::outputResolution};
  tAttribute<std::vector<f64>> scalingCoefficients{attribute::outputScalingCoefficients};
  tAttribute<Name> fullName{attribute::physicalChannelName};
  tAttribute<u32> bypassCalibration{attribute::bypassCalibration};
  tAttribute<u32> attribute307{307};
  tAttribute<Name> attribute6438{6438};

  // A sample passes the limits, then the correction of the converter's errors, then becomes a code.
  nQXMSEL200::tOutputLimitVerifyingExpression limits;
  nQXMSEL200::tOutputLinearScaleExpression correction, toCode;
  nQXMSEL200::tOutputDataSpecification sample;
};
}  // namespace nOSTRAX100
