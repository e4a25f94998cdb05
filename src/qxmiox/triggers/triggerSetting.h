#pragma once
// Lets errors name the settings of a trigger without knowing its kind.
#include "platform/qxmdbgu/errors.h"

namespace nOSTRAX100 {
enum class eTriggerSetting {
  type,
  source,
  polarity,  // edge, slope or active level
  first,     // level, or top of the window
  second,    // hysteresis, or bottom of the window
  coupling,
};
struct iTriggerAttributeDescriptionSetter {
  virtual ~iTriggerAttributeDescriptionSetter() = default;
  // Adds id and value of the attribute that is in use with the current trigger type; nothing when there is none.
  virtual void describe(eTriggerSetting setting, Description& description, Status& status) = 0;
};
}  // namespace nOSTRAX100
