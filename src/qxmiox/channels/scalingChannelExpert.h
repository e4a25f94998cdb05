#pragma once
// Channel experts whose values pass through a scale, on the way to the parent channel and to the provider channel.
#include "qxmiox/channels/channelExpert.h"

namespace nOSTRAX100 {
class tScalingChannelExpert : public tChannelExpert, public virtual iChannelExpertScaler {
 public:
  void initialize(const Wide& name, iTaskFacade* context, iChannelExpert* provider, Status& status) override;
  Object* getInterface(const Class& type, Status& status) override;  // the scaler
  // Directions 0 and 3 run through the parents and are inverse to each other, 1 and 2 through the providers.
  f64 scale(f64 value, u32 a, u32 direction, u32 b, u32* inverted, Status& status) override;

  // Checks a requested limit against what the device reaches, and reports why it cannot be reached. The alternative
  // is the opposite limit, which is to blame where the scale reverses the range. A mode of 1 is for inputs.
  void validateScaledRange(tAttribute<f64>& limit, const tF64kInterval& range, f64 tolerance, i32 alternativeID,
                           u32 mode, Status& status);

 protected:
  // Own part of the way: to the units of the parent, and back. A reversing scale toggles `inverted`, where given.
  virtual f64 scaleForward(f64 value, u32 a, u32 b, u32* inverted, Status& status) = 0;
  virtual f64 scaleReverse(f64 value, u32 a, u32 b, u32* inverted, Status& status) = 0;

 private:
  iChannelExpertScaler* getParentScaler(Status& status);

  iChannelExpertScaler *providerScaler = nullptr, *parentScaler = nullptr;
  bool isParentBound = false;
};

struct tScaledLimits {  // what the device reaches, in its own units and in those of the user
  f64 minimum = 0, maximum = 0;
  f64 scaledMinimum = 0, scaledMaximum = 0;
  bool isInverted = false;
};
// The report of a requested value that the scale allows, but the device does not reach. Nothing for other values.
void reportScaledLimitError(tAttribute<f64>& limit, f64 requested, const tScaledLimits& limits,
                            iAttributeProvider* channel, f64 tolerance, u32 mode, Status& status);
}  // namespace nOSTRAX100
