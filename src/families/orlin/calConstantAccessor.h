#pragma once
// Through which a calibrating tool writes the constants that only bridge modules have.
#include "qxmior/cal/calibrationAccessors.h"

namespace nOSTRA100 {
struct iOrlinCalConstantAccessor : virtual iCalConstantAccessor {
  QXORB_EXPORTS
  virtual void orlinSetExcitationConstant(u32 channel, u32 level, u8 value, Status& status) = 0;
  virtual void orlinSetQBCConstant(u32 channel, u32 index, f32 value, Status& status) = 0;
  virtual void orlinSetShuntCalAConstant(u32 channel, u32 index, f32 value, Status& status) = 0;
};
}  // namespace nOSTRA100
