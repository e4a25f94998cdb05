#pragma once
// An input channel as it is seen through an accessory: its limits and samples are in the accessory's unit.
#include "qxmiorlp/accessoryImage.h"
#include "qxmiox/accessories/wiringSubExpert.h"
#include "qxmiox/attributes.h"
#include "qxmiox/channels/scalingChannelExpert.h"

namespace nOSTRAX100 {
struct tAccessoryBinding {  // what the channels behind one accessory share; its device expert owns it
  iTaskFacade* context = nullptr;
  const nOSTRALP100::tDeviceCaps* caps = nullptr;      // of the module
  const nOSTRALP100::tAccessory* accessory = nullptr;  // null: none that could be used
  Guid device;
  bool isSimulated = false;           // nothing is read from the module
  u32 presence = 0;                   // not 0: something is plugged in
  u32 supervisorID = 0xFFFFFFFF;      // of the accessory in the task's runtime
  std::vector<u32> internalChannels;  // numbers of the channels that do not lead through the accessory
  nOSTRA100::tAccEEPROMDataRetriever eeprom;
};

class tAccChannelExpert : public tScalingChannelExpert, public virtual nQXMSEL200::iInputProviderExpert {
 public:
  // Once, right after creation. The binding and the module's channel outlive this one.
  virtual void initializeAccessoryChannel(const Wide& name, iChannelExpert& channel, tAccessoryBinding& shared,
                                          Status& status);
  const Wide& getName() const { return name; }
  virtual void update(Status& status);  // gives the limits to the module's channel
  virtual void commit(Status& status);  // takes over what the module made of them

  // For accessories with a supervisor for each channel.
  virtual void addCommitOperations(iItemAdder<Op>&, Status&) {}
  virtual void addTimingOperations(iItemAdder<Op>&, Status&) {}
  virtual void addUncommitOperations(iItemAdder<Op>&, Status&) {}

  void setParent(iChannelExpert* channel, Status& status) override;  // takes up the scaling, too
  iAttribute* getAttribute(i32 id, Status& status) override;
  iAttribute* getAttributeWithContext(i32 id, const Wide& context, Status& status) override;
  void exportUserDesiredValues(nQXORB100::iObjectWriter& target, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;
  const nQXMSEL200::iInputExpression* getInputExpressions(u32& count, Status& status) override;

 protected:
  tAccessoryBinding* binding = nullptr;
  iPXIe_QV_AIChannelExpertAccessor* moduleChannel = nullptr;

 private:
  f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) override;
  void findScaling(Status& status);
  // Scales that reverse the order turn the largest value into the module's smallest.
  tAttribute<f64>* getModuleLimit(const tAttribute<f64>& own, Status& status);
  void chooseUnit(Status& status);  // inside the module there is no accessory in the way
  void giveLimit(tAttribute<f64>& own, Status& status);
  void takeLimit(tAttribute<f64>& own, Status& status);
  tAccWiringSubExpert* getWiring(Status& status);

  nOSTRA100::tAccChannelScaling defaultScaling;
  nOSTRA100::tAccChannelScaling* scaling = nullptr;  // null: the accessory leaves the channel as it is
  bool isLinear = false, hasCoefficients = false;
  bool isActive = false;  // a linear scale, while the channel measures at the connector

  tAttribute<f64> maximum{attribute::inputMaximum}, minimum{attribute::inputMinimum};
  tAttribute<f64> coefficients[4]{
      tAttribute<f64>{attribute::accessoryCoefficient0}, tAttribute<f64>{attribute::accessoryCoefficient1},
      tAttribute<f64>{attribute::accessoryCoefficient2}, tAttribute<f64>{attribute::accessoryCoefficient3}};
  std::unique_ptr<tAccWiringSubExpert> wiring;
  nQXMSEL200::tInputPolynomialScaleExpression polynomial;
  const nQXMSEL200::iInputExpression* expression = nullptr;
  u32 expressionCount = 0;
};
}  // namespace nOSTRAX100
