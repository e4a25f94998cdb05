#pragma once
// The base of all analog input channels. A family's channel expert adds attributes and sub-experts, fills its entry of
// the device's settings record and says how raw samples are scaled.
#include "platform/qxvdxfu/expressions.h"
#include "qxmiox/ai/channel/terminalSubExpert.h"
#include "qxmiox/channels/scalingChannelExpert.h"
#include "qxmiox/channels/sharedSettings.h"

namespace nOSTRAX100 {
class tPXIe_QV_AIBaseChannelExpert : public tScalingChannelExpert,
                                     public virtual iPXIe_QV_AIChannelExpertAccessor,
                                     public virtual nQXMSEL200::iInputProviderExpert {
 public:
  // Once, by the device expert that owns the channel. The lead is the first flagged channel, null for the first one.
  void create(const Wide& name, const tPhysicalChannelConfiguration& configuration, iTaskFacade* context,
              iPXIe_QV_AIBaseDeviceExpertAccessor& device, iPXIe_QVChannelExpertAccessor* lead, Status& status);

  // What a device expert asks of its channels, beside the family's own entry. It names them in errors.
  virtual void update(Status&) {}  // after the user has set attributes, before timing is settled
  virtual void checkSharedAttribute(iPXIe_QVChannelExpertAccessor& lead, Status& status);
  virtual void buildInputExpressions(u32 streamPrimitiveID, u32& byteOffset, Status& status);  // see scaleSample
  void commit(Status& status);
  void setSampleDelay(f64 seconds, Status& status);  // from the sample clock to this channel's conversion

  const Wide& getPhysicalName() const { return terminal.getChannelName(); }

  iAttribute* getAttribute(i32 id, Status& status) override { return map.getAttribute(id, status); }
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;
  const nQXMSEL200::iInputExpression* getInputExpressions(u32& count, Status& status) override;

  void validateScaledRange(tAttribute<f64>& limit, const tF64kInterval& range, f64 tolerance, i32 alternativeID,
                           u32 mode, Status& status) override;
  u32 isSimulated() override;
  u32 getChannelNumber(Status& status) override;
  u32 getIndexInScanlist(Status& status) override;
  void describeTriggerChannel(tInputRangeRecord& description, Status& status) override;
  const Wide& getName() override { return name; }
  tPXIe_QV_AITerminalSubExpert* getTerminalSubExpert() override { return &terminal; }
  u32 getMeasurementClass() override { return terminal.getMeasurementClass(); }
  u32 getChannelFlag(Status&) override { return 0; }
  u32 getAccessoryId(Status&) override { return device->getAccessoryID(); }

 protected:
  // In create: registers the family's attributes and sub-experts in the map and applies its range tables.
  virtual void registerAttributes(Status&) {}
  // In create, afterwards, for all but the first channel: see copyFrom.
  virtual void copySharedAttributes(iPXIe_QVChannelExpertAccessor& lead, Status& status);

  f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;

  const nOSTRALP100::tRange* getRange(Status& status) const;  // the range in use; none: notFound

  // What a sample of the converter means, in expressions upon it. Most families take what the range gives.
  virtual void scaleSample(Status& status);
  // The sample is the next one in the scan; the type is one of nQXMSEL200.
  void placeSample(u32 streamPrimitiveID, u32& byteOffset, u32 dataType, u32 width, Status& status);
  void scaleLinearly(f64 gain, f64 offset, Status& status);  // and tells the user the coefficients
  void applyResultScale();                                   // from volts per excitation to volts, where that applies

  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  iPXIe_QV_AIBaseDeviceExpertAccessor* device = nullptr;
  tPXIe_QV_AITerminalSubExpert terminal;
  std::unique_ptr<iPXIe_QV_AIIntervalSubExpert> interval;

  tAttributeEnum<nQXVDXA100::tChannelType> type{attribute::channelType};
  tAttributeEnum<nQXVDXA100::tDataTransferActiveTransferMode> transferMechanism{attribute::inputTransferMechanism};
  tAttributeEnum<nQXVDXA100::tInputDataTransferCondition> transferCondition{attribute::inputTransferCondition};
  tAttribute<u32> memoryMapped{attribute::inputMemoryMapped};
  tAttribute<u32> rawSampleWidth{attribute::rawSampleWidth};  // bits
  tAttribute<std::vector<f64>> scalingCoefficients{attribute::inputScalingCoefficients};
  tAttribute<f64> sampleDelay{attribute::sampleDelay};
  tAttribute<u32> scanlistFlag{attribute::scanlistFlag};
  tAttribute<u32> bypassCalibration{attribute::bypassCalibration};
  tAttribute<Name> attribute6438{6438};
  tAttribute<u32> attribute12692{12692}, attribute9048{9048}, attribute12358{12358};
  tAttribute<i32> attribute80{80};

  // Families register those that they have.
  tAttribute<i32> autoZeroMode{attribute::autoZeroMode}, excitationDacCode{attribute::excitationDacCode};
  tAttributeEnum<nQXVDXA100::tCoupling> coupling{attribute::coupling};
  tAttribute<Name> rangeInitializer{attribute::rangeInitializerClass};
  tAttribute<u32> packedSamples{attribute::packedSamples}, attribute6392{6392};

  nQXMSEL200::tInputDataSpecification sample;
  nQXMSEL200::tInputLinearScaleExpression linear, result;
  const nQXMSEL200::iInputExpression* expression = nullptr;  // head of the channel's expressions

 private:
  bool hasSharedSetting12358() const;
};
}  // namespace nOSTRAX100
