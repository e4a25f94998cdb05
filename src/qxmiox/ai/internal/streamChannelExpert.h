/*
 * Keeps what diagnostic signals have in common, which is attributes, scaling and read expressions,
 * and leaves the rate, the record entry, the code weight and further attributes to a family. After
 * create, the device expert checks the signals against the first one with checkStreamKind and lets
 * each fill its entry of the record. For reading, buildInputExpressions prepares the expressions
 * that getInputExpressions returns.
 */
#pragma once
// One signal of a diagnostic stream. Its raw codes become volts by a single factor.
#include "platform/qxvdxfu/expressions.h"
#include "qxmior/settings/blocks.h"
#include "qxmiorlp/deviceCaps.h"
#include "qxmiox/attributes.h"
#include "qxmiox/channels/scalingChannelExpert.h"

namespace nOSTRAX100 {
class tInternalStreamChannelExpert : public tScalingChannelExpert,
                                     public virtual iPXIe_QVChannelExpertAccessor,
                                     public virtual nQXMSEL200::iInputProviderExpert {
 public:
  void create(const Wide& name, const tPhysicalChannelConfiguration& configuration, iTaskFacade* context,
              iPXIe_QVBaseDeviceExpertAccessor& device, iPXIe_QVChannelExpertAccessor* lead, Status& status);
  // Nothing to renew: the scaling methods ask the family for its weight at each call.
  void update(Status&) {}
  void buildInputExpressions(u32 streamPrimitiveID, u32& byteOffset, Status& status);

  // What a family knows of its signals
  virtual f64 getStreamRate() const = 0;  // samples a second; the signals of a task must agree
  // The entry has just been appended to a cleared list, so it holds nothing from an earlier commit
  // and the family must set whatever it needs.
  virtual void fillStreamEntry(nOSTRA100::tInternalChannelEntry& entry, Status& status) = 0;

  const Wide& getPhysicalName() const { return physicalName; }
  iAttribute* getAttribute(i32 id, Status& status) override { return map.getAttribute(id, status); }
  // No attribute here varies with a context. Null comes back without an error in the status.
  iAttribute* getAttributeWithContext(i32, const Wide&, Status&) override { return nullptr; }
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override {
    map.exportUserDesiredValues(target, status);
  }
  Object* getInterface(const Class& type, Status& status) override;
  const nQXMSEL200::iInputExpression* getInputExpressions(u32& count, Status& status) override;

  const Wide& getName() override { return name; }
  void checkStreamKind(const tInternalStreamChannelExpert& first, Status& status) const;
  // Not for these signals: notSupported
  u32 getChannelNumber(Status& status) override;
  u32 getIndexInScanlist(Status& status) override;
  void describeTriggerChannel(tInputRangeRecord&, Status& status) override;

 protected:
  // Called at the end of create, and only if the common attributes were registered without a fatal
  // error.
  virtual void registerAttributes(Status& status) = 0;  // the family's own, and the ranges of all
  // Must not be 0, since scaleReverse divides by it. buildInputExpressions stores the value it
  // gets, so a later change reaches the read expression only when that is built again.
  virtual f64 getCodeWeight(Status& status) = 0;        // volts

  f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;

  const nOSTRALP100::tChannelCaps* getSignal(Status& status) const;  // null: notFound

  // Borrowed from the device in create and not released here; null until then.
  const nOSTRALP100::tDeviceCaps* caps = nullptr;
  tAttribute<Name> source{attribute::inputSource};
  tAttribute<f64> minimum{attribute::inputMinimum}, maximum{attribute::inputMaximum};

 private:
  // The key for getSignal. It comes from the configuration, while getName returns the name that
  // create was given.
  Wide physicalName;
  tAttributeEnum<nQXVDXA100::tChannelType> type{attribute::channelType};
  tAttribute<i32> measurementType{attribute::inputMeasurementType}, units{attribute::inputVoltageUnits};
  tAttribute<i32> terminalConfiguration{attribute::inputTerminalConfiguration};
  tAttributeEnum<nQXVDXA100::tDataTransferActiveTransferMode> transferMechanism{attribute::inputTransferMechanism};
  tAttributeEnum<nQXVDXA100::tInputDataTransferCondition> transferCondition{attribute::inputTransferCondition};
  tAttribute<u32> memoryMapped{attribute::inputMemoryMapped}, rawSampleWidth{attribute::rawSampleWidth};
  // linear keeps the address of sample, so a channel must not be copied or moved once its
  // expressions are built.
  nQXMSEL200::tInputDataSpecification sample;
  nQXMSEL200::tInputLinearScaleExpression linear;
};
}  // namespace nOSTRAX100
